#pragma once

#include <set>
#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/meta/chests/ui/ladder/step_up_comet_reward_pip.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/ui/layout/configurable_layout_groups.h"

class BaseScreen;

// The ladder of a chest that the store sells by an offer: a row of pips, one for each purchase, with the rewards that
// they earn. It claims what is due, one after the other.
class StepUpCometLadder : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<StepUpCometLadder>& type);

    enum class LadderPipType {
        EmptyProgressPip,
        UnlockingProgressPip,
        FullProgressPip,
        CurrencyRewardPip,
        UnitRewardPip,
        FinalRewardPip
    };
    friend const engine::EnumTable& EnumTableOf(LadderPipType) {
        static constexpr engine::EnumMember members[] = {{"EmptyProgressPip", 0}, {"UnlockingProgressPip", 1},
                                                         {"FullProgressPip", 2},  {"CurrencyRewardPip", 3},
                                                         {"UnitRewardPip", 4},    {"FinalRewardPip", 5}};
        static constexpr engine::EnumTable table{"StepUpCometLadder.LadderPipType", members};
        return table;
    }
    struct StepUpPipEnumPair {
        static void Describe(engine::TypeBuilder<StepUpPipEnumPair>& type);

        LadderPipType type = LadderPipType::EmptyProgressPip;
        engine::Ref<engine::SceneObject> pipTransform;
    };

    // The tier counts from 0. With `unlockingPip` the newest step is shown as it comes, and rewards are claimed.
    void SetRewardsAndProgress(const Offer& offer, const OffersProvider::PlayerOfferRecord* record, int rewardsTier,
                               bool unlockingPip);
    // Claims what was earned earlier, but not received.
    void ClaimWhatIsDue(const Offer& offer, const OffersProvider::PlayerOfferRecord& record);

    // --- Its steps
    void SetRewards(std::vector<RewardItem> rewards, int stepsBetweenRewards);
    void SetProgress(int completedPips, bool unlockingPip);
    void RecreateLadder(const std::set<int>& claimedRewards);
    void CheckRewardClaim(const OffersProvider::PlayerOfferRecord& record);

    const std::vector<LadderPipType>& LadderPips() const { return m_ladderPips; }
    StepUpCometRewardPip* RewardPip(int rewardIndex) const;  // none beyond the last, or for one that can't be shown

private:
    static bool IsReward(LadderPipType type) { return type >= LadderPipType::CurrencyRewardPip; }
    static LadderPipType PipFor(const RewardItem& reward, bool isLast);
    engine::SceneObject* MakePip(LadderPipType type, engine::SceneObject& parent) const;

    std::vector<StepUpPipEnumPair> m_pipMappings;
    engine::Ref<ConfigurableHorizontalLayoutGroup> m_layoutGroup;

    std::vector<LadderPipType> m_ladderPips;
    std::vector<RewardItem> m_pipRewards;
    std::vector<engine::Ref<StepUpCometRewardPip>> m_rewardPipInstances;
    int m_stepsBetweenRewards = -1;
};

// Shows the 3D chest of the store's tile through the camera that fits the running offer.
class StepUpCometRenderGroupToggler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<StepUpCometRenderGroupToggler>& type);

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    void CheckOffers();
    void OnScreenShown(BaseScreen* screen);
    void OnScreenHidden(BaseScreen* screen);

    engine::Ref<engine::SceneObject> m_groupRoot, m_regularCamera, m_wideCamera;

    bool m_regularOfferActive = false;
    bool m_wideOfferActive = false;  // it has a ladder
    QM::Listening m_listening;
};
