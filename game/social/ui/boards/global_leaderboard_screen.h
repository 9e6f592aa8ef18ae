/*
 * Declares a screen that switches between leaderboards, each with its own display and its own pair
 * of projected rows. The selection and the surrounding flag together decide which record is
 * wanted; the data and the local entry follow from it and are replaced on a fetch or a redraw. The
 * setups, the button, the tabs and the entry count are registered as fields in Describe, while the
 * rest is state of the running screen.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/online/requests/retry_timer.h"
#include "game/social/ui/boards/leaderboard_rows.h"
#include "game/ui/screens/base_screen.h"
#include "game/widgets/navigation/tabs/tab_group.h"
#include "services/backend/messages.h"

// The game's three boards. Its payload is the id of a tab; without one it shows what it showed before.
class GlobalLeaderboardScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<GlobalLeaderboardScreen>& type);

    // Page ids of the tab group, and thus what a caller can put in the payload.
    static constexpr const char* c_playerLeaderboardName = "player";
    static constexpr const char* c_guildLeaderboardName = "guild";
    static constexpr const char* c_playerTournamentName = "playertournament";

    // Ties a board to the display that draws it. CurrentSetup takes the first match, so a second
    // setup with the same selection would not be found.
    struct LeaderboardSetup {
        static void Describe(engine::TypeBuilder<LeaderboardSetup>& type);

        LeaderboardType selection = LeaderboardType::Player;
        engine::Ref<SocialLeaderboardDisplay> leaderboardDisplay;
        // Copies of the player's row, for when it is out of view.
        engine::Ref<SocialLeaderboardEntry> localProjectedEntryAbove, localProjectedEntryBelow;
    };

    void SetSelectedLeaderboard(int newSelectionOrdinal);
    void SetSelectedLeaderboard(LeaderboardType newSelection, bool forced);
    void ToggleSurrounding();  // the top of the board, or the player's neighbours
    LeaderboardContext CurrentContext() const;
    void FetchAndRefreshUI();

    void Process(float timeStep) override;
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnEnabled() override;

private:
    using UIState = SocialLeaderboardDisplay::UIState;
    using Rewards = std::vector<RewardItem>;

    void Retrieve();
    void OnLeaderboardUpdateReceived(const LeaderboardContext& context, const std::shared_ptr<LeaderboardData>& data);
    const LeaderboardSetup& CurrentSetup() const;
    void RefreshUI(UIState uiState);
    void ShowFocusButton(const IGSLeaderboardEntryData* localEntry) const;
    void FillList(const LeaderboardSetup& setup, const std::vector<LeaderboardEntryPtr>& entries) const;
    void ShowPrize(SocialLeaderboardEntry* row, const IGSLeaderboardEntryData& entry) const;
    void ProjectLocalEntry(const LeaderboardSetup& setup, const IGSLeaderboardEntryData& localEntry,
                           const std::vector<LeaderboardEntryPtr>& entries) const;
    void UpdateProjectedEntries() const;

    bool OnButtonClicked(const std::string& buttonId, ButtonHandler* button);
    void OnGuildReceived(const services::BackendAnswer& answer);

    std::vector<LeaderboardSetup> m_leaderboardSetups;
    engine::Ref<UIButton_Base> m_focusToggleButton;
    // Serves twice: as the last rank for which the focus button stays hidden, and as the number in
    // its label.
    int m_entryCount = 25;
    engine::Ref<UITabGroup> m_tabGroup;
    engine::Ref<engine::SceneObject> m_noEntriesObject, m_loadingObject;

    std::shared_ptr<LeaderboardData> m_leaderboardData;  // none until it was received
    // Written by RefreshUI. It can be null although the record has a local entry, namely once the
    // tournament's results were seen.
    LeaderboardEntryPtr m_shownLocalEntry;
    LeaderboardType m_currentSelection = LeaderboardType::Player;
    // Part of the context, so a change calls for a fetch and not just a redraw.
    bool m_showSurrounding = false;
    // Until this is set, a show without a payload opens the player tab.
    bool m_everSeenDuringLifetime = false;
    // Told of a failure whenever Retrieve comes back empty, and reset by a new choice or a
    // matching answer.
    RetryTimer m_retry;
    QM::Listening m_listening;
};
