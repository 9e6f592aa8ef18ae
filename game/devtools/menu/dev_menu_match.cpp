// What the developers' menu sets for the next match, and results without one.

#include <algorithm>
#include <optional>

#include "engine/content/palette.h"
#include "engine/objects/scene_object.h"
#include "game/ai/opponent/ai_definition.h"
#include "game/devtools/menu/dev_menu_screen.h"
#include "game/devtools/requests/account_requests.h"
#include "game/devtools/soak/dsync_test_manager.h"
#include "game/match/flow/game_manager.h"
#include "game/match/surroundings/match_requests.h"
#include "game/meta/progression/model/recovery.h"
#include "game/online/matchmaking/matchmaking_requests.h"
#include "game/online/requests/request_tracker.h"
#include "game/ui/screens/screen_manager.h"

// The override lives in the GameManager and not in this screen, so the label has to be read back
// from there. RefreshDisplay does that through RefreshMatch.
void DevMenuScreen::CyclePreferredArena() {
    GameManager::Instance()->DevMenu_CycleMatchTierOverride();
    RefreshDisplay();
}

// EnableAI() is a question here despite its name: it gives the present setting, and SetAiEnabled
// stores the opposite.
void DevMenuScreen::ToggleAI() {
    GameManager& match = *GameManager::Instance();
    match.SetAiEnabled(!match.EnableAI());
    RefreshDisplay();
}

// The selection is either -1 or an index into m_usableAiDefs. The -1 has to be turned away first,
// since the cast would make it a huge index. An empty name stands for no choice, both for the
// GameManager and for the label in RefreshMatch.
std::string DevMenuScreen::ForcedAiDefinition() const {
    if (m_selectedAiDefinition == c_noAiDefinitionSelected) return "";
    return m_usableAiDefs[static_cast<std::size_t>(m_selectedAiDefinition)]->Name();
}

void DevMenuScreen::CycleAIDefinition() {
    // Steps through the list and then back to none. With two definitions the selection goes -1, 0,
    // 1, -1. With an empty list the step to 0 already reaches the end, so it stays at -1.
    if (++m_selectedAiDefinition >= std::ssize(m_usableAiDefs)) m_selectedAiDefinition = c_noAiDefinitionSelected;
    GameManager::Instance()->SetForcedAiDefinition(ForcedAiDefinition(), false);
    RefreshDisplay();
}

void DevMenuScreen::ToggleAICopyPlayersDeck() {
    GameManager::Instance()->CycleDeckCopyTarget();
    RefreshDisplay();
}

// --- Developers' own matchmaking

void DevMenuScreen::ToggleDevMatchmaking(bool forceEnable) {
    // A forced call turns it on whatever it was; an unforced one flips the screen's own copy of
    // the flag. The label is not written here but by the answer to the question that
    // RefreshDisplay sends.
    m_devMatchmaking = forceEnable || !m_devMatchmaking;
    GSRequestTracker::Send(Dev_SetUsingDevMatchmakingRequest(m_devMatchmaking));
    RefreshDisplay();
}

void DevMenuScreen::AskForDevMatchmaking() {
    // The answer may come after the screen is gone, so self is tested before any member is
    // touched. An answer without readable data also ends here and leaves flag and label as they
    // were.
    const auto onAnswer = [this, self = engine::Ref<DevMenuScreen>(this)](const services::BackendAnswer& answer) {
        const auto use = self ? ScriptDataOf<DevMatchmakingUse>(answer) : std::nullopt;
        if (!use) return;
        m_devMatchmaking = use->usingDevMatchMaking == 1;
        m_devMatchmakingLabel->SetText(OnOrOff(m_devMatchmaking));
    };
    GSRequestTracker::Send(Dev_GetUsingDevMatchmakingRequest(), onAnswer);
}

// --- Results without a match

void DevMenuScreen::EditInstantWinVps(int difference) {
    constexpr int c_most = 3;
    // Stays within 0 and 3: one more at 3 remains 3, one less at 0 remains 0. A difference of 0
    // just writes the label, which is how RefreshDisplay uses it.
    m_instantWinVps = std::clamp(m_instantWinVps + difference, 0, c_most);
    m_instantMatchResultVictoryPoints->SetText(std::to_string(m_instantWinVps));
}

// Has to switch the label on each time, because RefreshDisplay hides it. It also means that any
// refresh wipes the last outcome off the screen.
void DevMenuScreen::ShowOutcome(const char* color, const char* outcome) {
    m_instantMatchResultOutcome->sceneObject().SetActive(true);
    m_instantMatchResultOutcome->SetColor(engine::Palette::Get(color));
    m_instantMatchResultOutcome->SetText(outcome);
}

// Two requests in a row: the start of a bot match, and its end once the start has been answered
// without errors. Each answer handler holds a reference to the screen and gives up if it is gone.
// onEnd is copied into onStart, so it is still there when this method has long returned.
void DevMenuScreen::InstantBotMatchResult(int simulatedWinnerIdx) {
    const engine::Ref<DevMenuScreen> self(this);
    const auto onEnd = [this, self, simulatedWinnerIdx](const services::BackendAnswer& answer) {
        if (!self) return;
        if (answer.HasErrors()) return ShowOutcome("Ember", "Error");
        // "Error" is for an answer that carries errors, "Invalid" for one that came through but
        // did not report success.
        if (!answer.ScriptData()["success"].AsBool()) return ShowOutcome("Ember", "Invalid");
        ShowOutcome("Leaf", simulatedWinnerIdx == 0 ? "Won" : simulatedWinnerIdx == 1 ? "Lost" : "Tied");
        FetchRanksAgain();  // a battle's own answer would have told of points, comets and victory rewards
    };
    const auto onStart = [this, self, simulatedWinnerIdx, onEnd](const services::BackendAnswer& answer) {
        if (!self) return;
        if (answer.HasErrors()) return ShowOutcome("Ember", "Error");
        // The points go to the winner's side alone. With 2 points chosen, winner 0 sends 2 and 0,
        // winner 1 sends 0 and 2, and a tie sends 0 and 0. They are read when the start is
        // answered, so a change made while waiting still counts.
        const int won = simulatedWinnerIdx == 0 ? m_instantWinVps : 0;
        const int lost = simulatedWinnerIdx == 1 ? m_instantWinVps : 0;
        GSRequestTracker::Send(Matchmaking_EndBotMatchRequest(simulatedWinnerIdx, won, lost), onEnd);
    };
    ShowOutcome("Gold", "Wait...");
    const int ranked = static_cast<int>(MatchConfiguration::MatchType::Ranked);
    GSRequestTracker::Send(Matchmaking_StartBotMatchRequest(ranked, ""), onStart);
}

// --- Matches without a player

void DevMenuScreen::DsyncTest() {
    BeginSoakTest(true);
}

void DevMenuScreen::DsyncTestWithoutRandomDeck() {
    BeginSoakTest(false);
}

void DevMenuScreen::BeginSoakTest(bool randomizesDeck) {
    DsyncTestManager& test = *DsyncTestManager::Instance();
    // The same button stops a running test, whichever of the two had started it.
    if (test.IsTestActive()) return test.EndTest();
    // Set before BeginTest, so that the choice is in place when the test starts.
    test.SetShouldRandomizeDeck(randomizesDeck);
    test.BeginTest();
    if (!test.IsTestActive()) return;  // it has said why not
    // Forced, as a plain toggle would switch it off for a developer who already had it on. It
    // comes after the check above, so a test that did not start changes no matchmaking and leaves
    // the menu open.
    ToggleDevMatchmaking(true);
    m_screenManager->GoBack();
}
