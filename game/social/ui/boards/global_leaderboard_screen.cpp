/*
 * Shows one leaderboard at a time, fetching its record through the memory database and rebuilding
 * the rows when data arrives or the choice changes. SetSelectedLeaderboard and ToggleSurrounding
 * both end in FetchAndRefreshUI, which asks for the record of CurrentContext. A record at hand is
 * drawn at once; otherwise a loading state is drawn and a retry timer runs until the callback
 * delivers. RefreshUI leaves the local entry in m_shownLocalEntry, from which Process keeps
 * deciding whether a copy of that row has to stand in for it.
 */
#include "game/social/ui/boards/global_leaderboard_screen.h"

#include <algorithm>

#include "engine/canvas/canvas_update.h"
#include "game/core/text/text.h"
#include "game/core/text/text_format.h"
#include "game/online/requests/request_tracker.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/model/guilds/guild_requests.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/presence/presence.h"
#include "game/social/ui/boards/tournament_display.h"
#include "game/ui/input/button_handler.h"
#include "game/widgets/parts.h"

void GlobalLeaderboardScreen::LeaderboardSetup::Describe(engine::TypeBuilder<LeaderboardSetup>& type) {
    type.Record("GlobalLeaderboardScreen.LeaderboardSetup");
    ENGINE_FIELDS(selection, leaderboardDisplay, localProjectedEntryAbove, localProjectedEntryBelow);
}

void GlobalLeaderboardScreen::Describe(engine::TypeBuilder<GlobalLeaderboardScreen>& type) {
    type.Class<BaseScreen>("GlobalLeaderboardScreen");
    ENGINE_FIELDS(m_leaderboardSetups, m_focusToggleButton, m_entryCount, m_tabGroup, m_noEntriesObject,
                  m_loadingObject);
    // The cast picks the int overload; a second one takes a LeaderboardType, so the bare name
    // would be ambiguous.
    type.Operation("SetSelectedLeaderboard", static_cast<void (GlobalLeaderboardScreen::*)(int)>(
                                                 &GlobalLeaderboardScreen::SetSelectedLeaderboard));
    type.Operation("ToggleSurrounding", &GlobalLeaderboardScreen::ToggleSurrounding);
}

// --- Coming and going

void GlobalLeaderboardScreen::OnEnabled() {
    // The button and the current board's panels stay hidden until RefreshUI decides about them.
    ShowPart(m_focusToggleButton, false);
    CurrentSetup().leaderboardDisplay->HideAllEntries();
}

void GlobalLeaderboardScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowStarted(payload, stackInteraction);
    const auto* const page = payload.As<std::string>();
    // Kept to tell whether activating a page changed the selection. If it did,
    // SetSelectedLeaderboard has already fetched and drawn the new board, and drawing it again
    // below would be wasted.
    const LeaderboardType before = m_currentSelection;
    if (page && !page->empty()) {
        m_tabGroup->ActivatePage(*page);
    } else if (!m_everSeenDuringLifetime) {
        m_tabGroup->ActivatePage(c_playerLeaderboardName);
    }
    if (!m_leaderboardData) {
        FetchAndRefreshUI();
    } else if (m_currentSelection == before) {
        // Same board with data at hand: drawing is enough, and it catches up on an update that
        // came while the screen was inactive.
        RefreshUI(UIState::GotData);
    }
    m_everSeenDuringLifetime = true;
    // From here until OnHideCompleted the screen handles taps on rows and holds its invite lock;
    // whatever is started here has to be ended there.
    m_listening.AsConsumerTo(Messages::OnButtonClicked, this, &GlobalLeaderboardScreen::OnButtonClicked);
    MatchInviteLocks::Add(*this);
}

void GlobalLeaderboardScreen::OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnHideCompleted(payload, stackInteraction);
    m_listening.Stop();
    MatchInviteLocks::Remove(*this);
}

void GlobalLeaderboardScreen::Process(float timeStep) {
    BaseScreen::Process(timeStep);
    // Calls Retrieve and not FetchAndRefreshUI, so that the timer isn't reset between attempts at
    // the same record.
    if (m_retry.TakeIfDue()) Retrieve();
    // Repeated on each call because scrolling moves the local row in and out of view without any
    // new data.
    UpdateProjectedEntries();
}

// --- Which board

void GlobalLeaderboardScreen::SetSelectedLeaderboard(int newSelectionOrdinal) {
    SetSelectedLeaderboard(static_cast<LeaderboardType>(newSelectionOrdinal), false);
}

void GlobalLeaderboardScreen::SetSelectedLeaderboard(LeaderboardType newSelection, bool forced) {
    // Choosing the same board again neither fetches nor leaves the surrounding view, unless it is
    // forced.
    if (newSelection == m_currentSelection && !forced) return;
    m_currentSelection = newSelection;
    // Cleared before the fetch, because CurrentContext makes this flag part of what is asked for.
    m_showSurrounding = false;
    FetchAndRefreshUI();
}

void GlobalLeaderboardScreen::ToggleSurrounding() {
    m_showSurrounding = !m_showSurrounding;
    FetchAndRefreshUI();
}

// Identifies the record wanted right now. Retrieve asks with it and OnLeaderboardUpdateReceived
// checks late answers against it, so whatever decides which data is shown has to be part of it.
// The guild id is filled in for the guild board only.
LeaderboardContext GlobalLeaderboardScreen::CurrentContext() const {
    const bool isGuilds = m_currentSelection == LeaderboardType::Guild;
    return LeaderboardContext(m_currentSelection, m_showSurrounding,
                              isGuilds ? SocialDataStore::Instance()->CurrentGuildId() : std::string());
}

void GlobalLeaderboardScreen::FetchAndRefreshUI() {
    m_retry.Reset();
    Retrieve();
}

void GlobalLeaderboardScreen::Retrieve() {
    // Overwrites the former data even when the result is null, so the rows of the previous board
    // can't be drawn under the new selection. A null result leaves the record to the callback or
    // to the next retry.
    m_leaderboardData = QM::MemoryDatabase::RetrieveRecord<LeaderboardData>(
        CurrentContext(), {this, &GlobalLeaderboardScreen::OnLeaderboardUpdateReceived});
    if (!m_leaderboardData) m_retry.OnFailure();  // nobody tells when a fetch fails
    RefreshUI(m_leaderboardData ? UIState::GotData : UIState::Fetching);
}

void GlobalLeaderboardScreen::OnLeaderboardUpdateReceived(const LeaderboardContext& context,
                                                          const std::shared_ptr<LeaderboardData>& data) {
    // An answer may arrive after another tab was chosen or the view was toggled; it must not
    // replace the data of the board now selected.
    if (!context.IsEquals(CurrentContext())) return;
    m_retry.Reset();
    m_leaderboardData = data;
    if (IsActiveAndEnabled()) RefreshUI(UIState::GotData);  // else when it is shown again
}

// Throws when no setup has the current selection, so each board that can be selected needs an
// entry in m_leaderboardSetups. Process ends up here too, by way of UpdateProjectedEntries.
const GlobalLeaderboardScreen::LeaderboardSetup& GlobalLeaderboardScreen::CurrentSetup() const {
    const auto setup = std::ranges::find(m_leaderboardSetups, m_currentSelection, &LeaderboardSetup::selection);
    if (setup != m_leaderboardSetups.end()) return *setup;
    throw engine::Error(QM::Format("Got undefined leaderboard selection '{0}'. Check setup.",
                                   std::string(engine::EnumName(m_currentSelection))));
}

// --- What it shows

void GlobalLeaderboardScreen::RefreshUI(UIState uiState) {
    const LeaderboardSetup& setup = CurrentSetup();
    SocialLeaderboardDisplay& display = *setup.leaderboardDisplay;
    // The present one stays active: a prize may be coming in over it.
    for (const LeaderboardSetup& each : m_leaderboardSetups)
        if (each.leaderboardDisplay != setup.leaderboardDisplay) ShowPart(each.leaderboardDisplay, false);

    const bool isTournament = m_currentSelection == LeaderboardType::PlayerTournament;
    const auto* const tournament = dynamic_cast<const TournamentLeaderboardData*>(m_leaderboardData.get());
    std::vector<LeaderboardEntryPtr> entries;
    // Without data this stays null, which hides the focus button and both projected rows.
    m_shownLocalEntry = nullptr;
    if (m_leaderboardData) {
        // A copy, since the tournament case below may clear the list while the record has to keep
        // its entries.
        entries = m_leaderboardData->LeaderboardEntries;
        m_shownLocalEntry = m_leaderboardData->LocalEntryData;
    }
    // These two objects serve the other boards; a tournament explains itself through its header.
    ShowPart(m_noEntriesObject, !isTournament && m_leaderboardData && entries.empty());
    ShowPart(m_loadingObject, !isTournament && !m_leaderboardData);
    if (isTournament) {
        if (auto* const header = display.GetComponent<LeaderboardTournamentDisplay>()) header->UpdateDisplay();
        const bool isSeen = tournament && tournament->TournamentRecord && tournament->TournamentRecord->resultsSeen;
        // Once the results were seen, or when the player has no entry, a tournament is drawn
        // without rows and without a projected entry.
        if (isSeen || !m_shownLocalEntry) {
            entries.clear();
            m_shownLocalEntry = nullptr;
        }
    }
    // Has to come before FillList, which only appends. It also hides the display's panels, and the
    // matching one is switched on again further down.
    display.ClearAllEntries();
    ShowPart(setup.leaderboardDisplay, true);
    ShowFocusButton(m_shownLocalEntry.get());
    FillList(setup, entries);
    if (isTournament && m_leaderboardData && entries.empty()) {
        display.HideAllEntries();  // what stands over the board tells why
    } else {
        display.ShowPopulatedEntriesOrMessage(uiState);
    }
    // The list must not be empty here, because ProjectLocalEntry reads its front and back.
    if (m_shownLocalEntry && !entries.empty()) ProjectLocalEntry(setup, *m_shownLocalEntry, entries);
    UpdateProjectedEntries();
    // Brings the layout up to date with the rows and the separator just added, since the scrolling
    // below measures heights.
    engine::CanvasUpdate::UpdateNow();
    if (m_shownLocalEntry && m_showSurrounding) {
        display.GoToEntry(m_shownLocalEntry->rank);
    } else {
        display.GoToTop();
    }
}

void GlobalLeaderboardScreen::ShowFocusButton(const IGSLeaderboardEntryData* localEntry) const {
    if (!m_focusToggleButton) return;
    const bool isTournament = m_currentSelection == LeaderboardType::PlayerTournament;
    // With m_entryCount at 25, a player ranked 25 gets no button, because the top view covers that
    // rank, while one ranked 26 does.
    m_focusToggleButton->sceneObject().SetActive(!isTournament && localEntry && localEntry->rank > m_entryCount);
    if (isTournament) return;
    const bool isGuilds = m_currentSelection == LeaderboardType::Guild;
    // The label names the view that a press leads to, not the one being shown.
    m_focusToggleButton->SetTextManual(
        m_showSurrounding
            ? QM::Text::GetFormatted("STR_LEADERBOARD_FOCUS_TOP", m_entryCount)
            : QM::Text::Get(isGuilds ? "STR_LEADERBOARD_FOCUS_LOCALGUILD" : "STR_LEADERBOARD_FOCUS_LOCALPLAYER"));
}

void GlobalLeaderboardScreen::FillList(const LeaderboardSetup& setup,
                                       const std::vector<LeaderboardEntryPtr>& entries) const {
    SocialLeaderboardDisplay& display = *setup.leaderboardDisplay;
    for (const LeaderboardEntryPtr& entry : entries) {
        if (entry->IsSeparator()) {
            // A separator takes no row from the display and so doesn't count as an item when the
            // display checks whether it is empty.
            display.AddNewSeparator(false, true);
        } else {
            ShowPrize(display.AddNewEntryForDisplay(*entry), *entry);
        }
    }
}

// Does nothing unless the data is a tournament's with its record and the row is of the tournament
// kind. That lets callers pass rows of any board, and a null row as well.
void GlobalLeaderboardScreen::ShowPrize(SocialLeaderboardEntry* row, const IGSLeaderboardEntryData& entry) const {
    const auto* const board = dynamic_cast<const TournamentLeaderboardData*>(m_leaderboardData.get());
    auto* const shown = dynamic_cast<SocialLeaderboardEntry_CorvanePlayerTournament*>(row);
    if (!board || !board->TournamentRecord || !shown) return;
    const std::vector<Rewards>& byPosition = board->TournamentRewardsByPosition;
    // Ranks count from 1 and the prizes from 0. With three prizes, rank 3 takes index 2, while
    // ranks 0 and 4 are given an empty list.
    const bool hasPrize = entry.rank >= 1 && entry.rank <= std::ssize(byPosition);
    shown->SetFinished(board->TournamentRecord->TournamentOver());
    shown->PopulateAvailableRewards(hasPrize ? byPosition[static_cast<std::size_t>(entry.rank - 1)] : Rewards());
}

void GlobalLeaderboardScreen::ProjectLocalEntry(const LeaderboardSetup& setup,
                                                const IGSLeaderboardEntryData& localEntry,
                                                const std::vector<LeaderboardEntryPtr>& entries) const {
    // Both copies are filled whatever the rank, because scrolling decides later which one is
    // needed; UpdateProjectedEntries only switches them on and off.
    for (const auto& projected : {setup.localProjectedEntryAbove, setup.localProjectedEntryBelow}) {
        if (!projected) continue;
        projected->SetupEntry(localEntry);
        ShowPrize(projected.Get(), localEntry);
    }
    // The separator marks the gap between the listed rows and a local rank outside them. With
    // ranks 30 to 40 listed, rank 12 gets one at the start, rank 57 one at the end and rank 35
    // none.
    if (localEntry.rank < entries.front()->rank) {
        setup.leaderboardDisplay->AddNewSeparator(true, true);
    } else if (entries.back()->rank < localEntry.rank) {
        setup.leaderboardDisplay->AddNewSeparator(false, true);
    }
}

void GlobalLeaderboardScreen::UpdateProjectedEntries() const {
    const LeaderboardSetup& shown = CurrentSetup();
    int highest = 0, lowest = 0;
    const bool anyIsVisible = m_shownLocalEntry && shown.leaderboardDisplay->GetRanksVisibleInViewport(highest, lowest);
    // Goes through the setups of all boards, so that copies left over from a board no longer shown
    // are hidden, too.
    for (const LeaderboardSetup& setup : m_leaderboardSetups) {
        const bool isShown = anyIsVisible && &setup == &shown;
        // A smaller number is a better rank. With 5 and 12 reported as visible, rank 3 shows the
        // copy above, rank 20 the one below and rank 8 neither. The entry is dereferenced only if
        // isShown holds, which implies that there is one.
        ShowPart(setup.localProjectedEntryAbove, isShown && m_shownLocalEntry->rank < highest);
        ShowPart(setup.localProjectedEntryBelow, isShown && lowest < m_shownLocalEntry->rank);
    }
}

// --- Taps on rows

bool GlobalLeaderboardScreen::OnButtonClicked(const std::string& buttonId, ButtonHandler* /*button*/) {
    const std::string prefix = SocialLeaderboardEntry::ButtonHandlerIdPrefix();
    if (!buttonId.starts_with(prefix)) return false;
    // What follows the prefix is a guild's id on the guild board and a player's id otherwise.
    const std::string id = buttonId.substr(prefix.size());
    if (m_currentSelection == LeaderboardType::Guild) {
        // The answer comes later, so the callback is bound through WhileAlive, and OnGuildReceived
        // checks again whether the screen is still active.
        GSRequestTracker::Send(Guilds_GetRequest(id), WhileAlive(this, &GlobalLeaderboardScreen::OnGuildReceived));
    } else {
        SocialDataStore::Instance()->ShowArbitraryPlayerProfile(id);
    }
    return true;
}

void GlobalLeaderboardScreen::OnGuildReceived(const services::BackendAnswer& answer) {
    const auto received = ScriptDataOf<ReceivedGuild>(answer);
    if (!received || !received->guild || !IsActiveAndEnabled()) return;
    SocialDataStore& store = *SocialDataStore::Instance();
    // The profile goes into the store first, because the dialog is built from the store's guild
    // and not from the answer. If the store has none under that id, no dialog opens.
    store.ApplyKnownGuilds(GuildSource::Leaderboard, {received->guild->profile});
    if (const GuildPtr guild = store.GetGuild(received->guild->teamId))
        DialogDefinition_JoinGuild(guild->Profile()).EnqueueNow();
}
