/*
 * Shows the state of the player tournament in two places: over its board and on a panel at home.
 * Both ask TournamentHelper::RetrieveUnseen for the board, derive from it whether the tournament
 * is over and whether the player has entered, and switch their parts to match. Both refresh on
 * being enabled and when the finish timer asks for it. Over the board, a finished tournament the
 * player entered is handed to m_endedDisplay, which reports back through OnClosed.
 */
#include "game/social/ui/boards/tournament_display.h"

#include "game/core/text/text.h"
#include "game/social/model/boards/tournament_helper.h"
#include "game/social/ui/boards/global_leaderboard_screen.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/parts.h"

// --- Over the board

void LeaderboardTournamentDisplay::Describe(engine::TypeBuilder<LeaderboardTournamentDisplay>& type) {
    type.Class<CachedComponent>("LeaderboardTournamentDisplay");
    ENGINE_FIELDS(m_finishTimer, m_enableWhenRunning, m_enableWhenEnded, m_notEnteredRoot, m_titlePrefixLabel,
                  m_positionLabel, m_endedDisplay);
}

std::string LeaderboardTournamentDisplay::GetPositionLabelText(int rank) {
    constexpr const char* c_byUnitsDigit[] = {"STR_POSITION_GENERIC", "STR_POSITION_FIRST", "STR_POSITION_SECOND",
                                              "STR_POSITION_THIRD"};
    // The last digit picks the text, except in the teens: 21 and 101 take the first's, 3 the
    // third's, while 11 and 112 have a tens digit of 1 and take the generic one, as do 4 and 20.
    const int tens = rank / 10 % 10, units = rank % 10;
    return QM::Text::GetFormatted(c_byUnitsDigit[tens != 1 && units > 0 && units < 4 ? units : 0], rank);
}

void LeaderboardTournamentDisplay::UpdateDisplay() {
    RefreshUI();
    // The token is 0 until the handler has been added, so repeated updates don't add a second one.
    // The handler checks its reference because the timer may outlive this component.
    if (m_finishTimer && m_refreshRequests == 0) {
        m_refreshRequests = m_finishTimer->OnTimerRequestsRefresh.Add([self = engine::Ref(this)] {
            if (self) self->RefreshUI();
        });
    }
}

void LeaderboardTournamentDisplay::RefreshUI() {
    // From the tap until it closes the result must stay as it is: a refresh in between could hide
    // it or start it over.
    if (m_endedDisplay && m_endedDisplay->IsBusy()) return;
    const auto board = TournamentHelper::RetrieveUnseen();
    board ? ShowTournament(*board) : ShowNone();
}

void LeaderboardTournamentDisplay::ShowTournament(const TournamentLeaderboardData& board) {
    // Needs a board that has a tournament record; the entry may be null, for a player who hasn't
    // entered.
    const LeaderboardTournamentRecord& record = *board.TournamentRecord;
    const bool isOver = record.TournamentOver(), hasEntered = board.LocalEntryData != nullptr;
    for (const auto& part : m_enableWhenRunning) ShowPart(part, !isOver);
    for (const auto& part : m_enableWhenEnded) ShowPart(part, isOver);
    ShowPart(m_endedDisplay, isOver && hasEntered);
    if (isOver && hasEntered && m_endedDisplay) {
        // Set before Show, so that the result has someone to report to from the start.
        m_endedDisplay->OnClosed = [self = engine::Ref(this)] {
            if (self) self->OnResultClosed();
        };
        m_endedDisplay->Show(board.LocalEntryData, record, board.TournamentRewardsByPosition);
    }
    // Only a running tournament has time to count down.
    if (!isOver && m_finishTimer) m_finishTimer->Start(record.EndTime());
    if (m_titlePrefixLabel)
        m_titlePrefixLabel->SetText(
            QM::Text::Get(isOver ? "STR_TOURNAMENT_TITLEENDEDPREFIX" : "STR_TOURNAMENT_TITLEPREFIX"));
    ShowPart(m_notEnteredRoot, !hasEntered);
    ShowPart(m_positionLabel, hasEntered);
    if (hasEntered && m_positionLabel) m_positionLabel->SetText(GetPositionLabelText(board.LocalEntryData->rank));
}

// The rows below it go, too. The next result, if one waits, comes in as the first did.
void LeaderboardTournamentDisplay::OnResultClosed() {
    ShowPart(m_endedDisplay, false);
    RefreshUI();
    // There may be no such screen above; then the refresh of this display is all that happens.
    if (auto* const screen = sceneObject().GetComponentAbove<GlobalLeaderboardScreen>()) screen->FetchAndRefreshUI();
}

void LeaderboardTournamentDisplay::ShowNone() {
    if (m_titlePrefixLabel) m_titlePrefixLabel->SetText({});
    ShowPart(m_endedDisplay, false);
    ShowPart(m_positionLabel, false);
    // Retrieve can still give a board when RetrieveUnseen gave none. The hint then appears; with
    // no board at all it stays hidden.
    ShowPart(m_notEnteredRoot, TournamentHelper::Retrieve() != nullptr);  // until then the list tells that it comes
}

// --- At home

void TournamentCTAPanel::Describe(engine::TypeBuilder<TournamentCTAPanel>& type) {
    type.Class<CachedComponent>("TournamentCTAPanel");
    ENGINE_FIELDS(m_inactiveState, m_activeState, m_completeState, m_finishTimer, m_positionLabel);
    type.Operation("OnClicked", &TournamentCTAPanel::OnClicked);
}

void TournamentCTAPanel::OnEnabled() {
    RefreshUI();
    if (m_finishTimer && m_refreshRequests == 0) {
        m_refreshRequests = m_finishTimer->OnTimerRequestsRefresh.Add([self = engine::Ref(this)] {
            if (self) self->RefreshUI();
        });
    }
}

void TournamentCTAPanel::OnBoardUpdated(const LeaderboardContext& /*context*/,
                                        const std::shared_ptr<LeaderboardData>& /*board*/) {
    // The arguments aren't needed: RefreshUI fetches the board again and goes by that.
    RefreshUI();
}

void TournamentCTAPanel::RefreshUI() {
    // Passes itself on as listener, so that a board that comes later leads back here through
    // OnBoardUpdated.
    const auto board = TournamentHelper::RetrieveUnseen({this, &TournamentCTAPanel::OnBoardUpdated});
    const bool takesPart = board && board->LocalEntryData;
    // Includes takesPart, so a missing board is never dereferenced and exactly one of the three
    // states below is shown.
    const bool isOver = takesPart && board->TournamentRecord->TournamentOver();
    ShowPart(m_inactiveState, !takesPart);
    ShowPart(m_activeState, takesPart && !isOver);
    ShowPart(m_completeState, isOver);
    // The timer and the place belong to the running state, so the other two need nothing more.
    if (!takesPart || isOver) return;
    if (m_finishTimer) m_finishTimer->Start(board->TournamentRecord->EndTime());
    if (m_positionLabel)
        m_positionLabel->SetText(LeaderboardTournamentDisplay::GetPositionLabelText(board->LocalEntryData->rank));
}

void TournamentCTAPanel::OnClicked() {
    ScreenManager::Instance()->Show<GlobalLeaderboardScreen>(
        std::string(GlobalLeaderboardScreen::c_playerTournamentName));
}
