#include "game/meta/quests/model/quests/quest_claims.h"

void QuestClaimProvider::Describe(engine::TypeBuilder<QuestClaimProvider>& type) {
    type.Class<TrackedResponseFlowManager>("QuestClaimProvider");
}

bool QuestClaimProvider::StartClaim(const std::string& /*questId*/, const std::string& /*slot*/,
                                    int /*specficRewardBeingClaimed*/, bool /*claimAllRewards*/, bool /*isFixedQuest*/,
                                    std::function<void(bool success)> /*callback*/) {
    return false;
}

bool QuestClaimProvider::HandleHomescreenTrackedResponseResolution(const QuestClaim& /*claim*/) {
    return false;
}

// --- Another quest

const engine::EnumTable& EnumTableOf(Quests_RerollRequest::RerollRequestType) {
    static constexpr engine::EnumMember members[] = {{"Advert", 1}, {"HardCurrency", 2}};
    static constexpr engine::EnumTable table{"Quests_RerollRequest.RerollRequestType", members};
    return table;
}

Quests_RerollRequest::Quests_RerollRequest(const std::string& questId, const std::string& slot,
                                           RerollRequestType rerollRequestType)
    : BaseRequest("Quests_Reroll") {
    SetEventAttribute("questId", questId);
    SetEventAttribute("slot", slot);
    SetEventAttribute("rerollRequestType", std::string(engine::EnumName(rerollRequestType)));
}
