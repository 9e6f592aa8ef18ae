#pragma once

#include "game/ui/screens/base_screen.h"

// The road through realms and leagues, with the rewards along it. Shows a promotion or a demotion, and the dialogs of a
// new season.
class TierProgressionScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<TierProgressionScreen>& type);

    // Its payload. Without one it shows the player's tier.
    struct Settings {
        int FocusOnTier = 0;
        int PreviousTier = 0;
        int CurrentTier = 0;  // the same when nothing changes
        bool IsNewTier = false;
        bool HideOverlays = false;
        int CurrentSeasonIndex = -1;  // when these settings were made
    };

    static void ShowTierChange(int previousTier, int currentTier, bool isNewTier, StackInteraction stackInteraction);
    static void HighlightTier(int tier, StackInteraction stackInteraction);  // if it is open, it only scrolls

    const Settings& ScreenSettings() const { return m_settings; }
    void FocusOnTier(const Settings& settings);
    void PlayFTUETierUpTransition();  // from the training to the first realm, on the open screen

    // --- For its buttons
    void LeaveScreen();  // to home
    void RefreshTierCardLists();
    void ShowBattlePointsTooltip(engine::SceneObject* trigger);
    void ShowFTUECometTooltip(engine::SceneObject* trigger);
    void ShowSeasonsHelpInfo();

private:
    Settings m_settings;
};
