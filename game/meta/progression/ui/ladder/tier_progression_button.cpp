/*
 * Opens the ladder from a button at the tier that matters most to the player, and keeps the
 * button's reward mark up to date by refreshing its bindings on reward and player messages while
 * it is enabled.
 */
#include "game/meta/progression/ui/ladder/tier_progression_button.h"

#include "game/core/services/tutorial_progress.h"
#include "game/core/services/tutorial_sets.h"
#include "game/frontend/rank/tier_views.h"
#include "game/match/flow/game_manager.h"
#include "game/meta/chests/opening/opening_comet.h"
#include "game/meta/progression/model/tier_ladder.h"
#include "game/meta/progression/model/track/rewards.h"
#include "game/meta/progression/ui/ladder/tier_progression_screen.h"
#include "game/player/model/player_messages.h"

void TierProgressionButton::Describe(engine::TypeBuilder<TierProgressionButton>& type) {
    type.Class<DataBindingView>("TierProgressionButton");
    type.Operation("OpenScreen", &TierProgressionButton::OpenScreen);
    type.Member("RewardReadyToClaim", [](const TierProgressionButton&) {
        return RovorodRewardsProgressProvider::Instance()->RewardReadyToClaim() != nullptr;
    });
}

void TierProgressionButton::OnEnabled() {
    m_listening.To(Messages::OnRovorodRewardsDataReceived, this, &TierProgressionButton::Refresh);
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &TierProgressionButton::Refresh);
    Refresh();
}

void TierProgressionButton::OpenScreen() {
    // Comes before the early return, so a press that opens nothing still drops the pending change.
    PlayerManager::Player().SetPendingVisibleRankPointChange(0);
    if (!GameManager::Instance()->IsInIdleState() || OpeningComet::IsOpeningComet() || TierLadder::Get().IsActive())
        return;
    int tier = PlayerManager::Player().ActualTier();
    // Later choices win over earlier ones: the player's actual tier gives way to the tier of a
    // claimable reward, and both give way to 0, the tutorial entry, until the ladder tutorial is
    // complete.
    const RovorodRewardItem* const reward = RovorodRewardsProgressProvider::Instance()->RewardReadyToClaim();
    if (reward) tier = CurrentLadder().GetTierForRankPoints(reward->rankPointsRequired, 0);
    if (!TutorialProgress::Get().IsSetComplete(TutorialSets::c_ladder)) tier = 0;
    TierProgressionScreen::HighlightTier(tier, StackInteraction::PushOnto);
}
