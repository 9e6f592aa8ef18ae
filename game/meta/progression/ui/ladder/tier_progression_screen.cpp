#include "game/meta/progression/ui/ladder/tier_progression_screen.h"

void TierProgressionScreen::Describe(engine::TypeBuilder<TierProgressionScreen>& type) {
    type.Class<BaseScreen>("TierProgressionScreen");
}

void TierProgressionScreen::ShowTierChange(int /*previousTier*/, int /*currentTier*/, bool /*isNewTier*/,
                                           StackInteraction /*stackInteraction*/) {}
void TierProgressionScreen::HighlightTier(int /*tier*/, StackInteraction /*stackInteraction*/) {}

void TierProgressionScreen::FocusOnTier(const Settings& settings) {
    m_settings = settings;
}
void TierProgressionScreen::PlayFTUETierUpTransition() {}

void TierProgressionScreen::LeaveScreen() {}
void TierProgressionScreen::RefreshTierCardLists() {}
void TierProgressionScreen::ShowBattlePointsTooltip(engine::SceneObject* /*trigger*/) {}
void TierProgressionScreen::ShowFTUECometTooltip(engine::SceneObject* /*trigger*/) {}
void TierProgressionScreen::ShowSeasonsHelpInfo() {}
