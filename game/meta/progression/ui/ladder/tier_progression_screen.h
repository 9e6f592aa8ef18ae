#pragma once

#include <vector>

#include "engine/canvas/scroll_view.h"
#include "game/core/messages/listening.h"
#include "game/meta/progression/ui/ladder/tier_progression_entry.h"
#include "game/meta/progression/ui/ladder/tier_rewards_progress_bar.h"
#include "game/ui/screens/base_screen.h"

class WayfarerEntry;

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

    using TransitionType = TierTransition;
    struct TransitionSettings {
        static void Describe(engine::TypeBuilder<TransitionSettings>& type);

        TransitionType m_transitionType = TransitionType::LockTier;
        float m_initialDelay = 0;  // all in seconds
        float m_scrollDuration = 0;
        float m_animationDelay = 0;
        engine::Curve m_scrollCurve = engine::Curve::EaseInOut(0, 0, 1, 1);
    };

    static void ShowTierChange(int previousTier, int currentTier, bool isNewTier, StackInteraction stackInteraction);
    static void HighlightTier(int tier, StackInteraction stackInteraction);  // if it is open, it only scrolls

    const Settings& ScreenSettings() const { return m_settings; }
    void FocusOnTier(const Settings& settings);
    void PlayFTUETierUpTransition();  // from the training to the first realm, on the open screen
    bool IsShowingTierChange() const { return m_isShowingTierChange; }
    TierProgressionEntry* EntryOf(int tier) const;  // none for a tier that isn't there

    // --- For its buttons
    void LeaveScreen();  // to home
    void RefreshTierCardLists();
    void ShowBattlePointsTooltip(engine::SceneObject* trigger);
    void ShowFTUECometTooltip(engine::SceneObject* trigger);
    void ShowSeasonsHelpInfo();

    void GoBack() override { LeaveScreen(); }
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    class ChangeInProgress;

    static Settings SettingsFor(int tier);
    bool ShowsTierChange() const { return m_settings.CurrentTier != m_settings.PreviousTier; }
    void ShowOverlays();
    void InitTiers(bool tierChange);
    TierProgressionEntry& EntryAt(std::size_t place, const engine::Ref<TierProgressionEntry>& prototype);
    void SetUpEntry(TierProgressionEntry& entry, int tier, float width, bool tierChange);
    float EntryWidth() const;
    float GetNormalizedPositionForTier(int tier) const;
    void StartTierChange();
    engine::Routine AnimateTierChange();
    engine::Routine PlayTierChange(TransitionSettings timing, Settings change);
    TransitionSettings TimingOf(TransitionType transition) const;
    void OnSeasonsRefreshed();
    void OnNewSeason(const Season* season);
    void OnRankPointsGiven(int change);

    engine::Ref<engine::ScrollView> m_scrollRect;
    engine::Ref<engine::RectTransform> m_entryContainer;
    engine::Ref<TierProgressionEntry> m_realmEntryTemplate, m_leagueEntryTemplate, m_lastLeagueEntryTemplate;
    float m_minEntryAspectRatio = 1;
    float m_maxEntryAspectRatio = 2;
    float m_proportionOfScrollerWidthPerEntry = 0.8f;
    float m_centerScrollPositionOffset = 0.02f;  // of the view's width
    engine::Ref<WayfarerEntry> m_wayfarerEntry;
    engine::Ref<TierProgressionEntry> m_tutorialTierEntry;
    engine::Ref<engine::SceneObject> m_seasonsDivider;
    std::vector<TransitionSettings> m_transitionSettings;
    engine::Ref<TierRewardsProgressBar> m_tierProgressBar;
    engine::Ref<engine::Sprite> m_FTUECometTooltipSprite, m_battlePointsTooltipSprite;

    std::vector<engine::Ref<TierProgressionEntry>> m_spawnedEntries;  // the first holds tier 1
    Settings m_settings;
    bool m_isShowingTierChange = false;
    engine::RoutineHandle m_tierChange;
    QM::Listening m_listening;
};
