#include "game/meta/quests/model/quests/quests_provider.h"

#include "game/meta/quests/model/messages.h"

void QuestsProvider::Describe(engine::TypeBuilder<QuestsProvider>& type) {
    type.Class<Provider>("QuestsProvider");
}

std::vector<Quest> QuestsProvider::CurrentDailyQuests() const {
    return {};
}
std::optional<QM::DateTime> QuestsProvider::NextQuestExpiryTimeUTC() const {
    return std::nullopt;
}

void QuestsProvider::RequestDailyQuests() {}
void QuestsProvider::ForceRequestDailyQuests() {}
void QuestsProvider::SignalQuestProgress(const ProgressMappings& /*progressMappings*/) {}

void QuestsProvider::SetUpdatedQuests(std::vector<Quest> updatedQuests, bool informOfUpdatedQuests) {
    m_quests = std::move(updatedQuests);
    if (informOfUpdatedQuests) Messaging::Dispatch(Messages::OnDailyQuestsReceived, m_quests);
}

void QuestsProvider::SetCycledCometDetail(const CycledCometDetail& detail) {
    m_cycledCometDetail = detail;
    Messaging::Dispatch(Messages::OnDailyQuestsCometCycleReceived, m_cycledCometDetail);
}

void QuestsProvider::SetRerolls(int rerolls) {
    m_rerolls = rerolls;
    Messaging::Dispatch(Messages::OnDailyQuestsRerollCountReceived, m_rerolls);
}

void QuestsProvider::SetRerollTimer(std::int64_t rerollTime) {
    m_rerollTime = rerollTime;
    Messaging::Dispatch(Messages::OnDailyQuestsRerollTimeReceived, m_rerollTime);
}

void QuestsProvider::UpdateSetOfQuests(const std::vector<UpdateQuestData>& /*updatedQuests*/) {}
bool QuestsProvider::MarkQuestAsClaimed(const std::string& /*questId*/, const std::string& /*slotId*/) {
    return false;
}

Quest QuestsProvider::GetQuest(const std::string& /*questId*/, const std::string& /*questSlot*/) const {
    return {};
}
std::optional<Quest> QuestsProvider::GetQuest(const std::string& /*questId*/) const {
    return std::nullopt;
}
QuestsProvider::ClaimableCount QuestsProvider::GetClaimableQuestCount() const {
    return {};
}
int QuestsProvider::GetUnclaimedQuestCount() const {
    return 0;
}
int QuestsProvider::GetClaimedDailyQuestCount() const {
    return 0;
}
std::optional<Quest> QuestsProvider::GetClosestToCompletionDailyQuest() const {
    return std::nullopt;
}
bool QuestsProvider::HasCompletedOneFTUEQuest() const {
    return false;
}

bool QuestsProvider::ShouldRun() const {
    return false;
}
void QuestsProvider::BeginPerformOperation() {}
void QuestsProvider::PerformOperation() {}
void QuestsProvider::EndPerformOperation() {}
