/*
 * Runs a soak test on this client. BeginTest resets the counters, wakes the object and its overlay
 * and asks the server for a session; from then on each OnUpdate ticks a behaviour tree that does
 * the playing and redraws the overlay. Finished matches, desyncs and on-screen errors arrive
 * through separate calls, which raise a counter and send an event under the session's id.
 * m_testActive gates these calls, so what arrives outside a test is dropped. EndTest stops the
 * tree, hides the overlay and does nothing when no test runs.
 */
#include "game/devtools/soak/dsync_test_manager.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/base/letter_case.h"
#include "engine/device/device.h"
#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/ai/opponent/ai_definition.h"
#include "game/core/services/module_log.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/settings/settings.h"
#include "game/core/text/text_format.h"
#include "game/devtools/console/global_commands.h"
#include "game/devtools/overlays/on_screen_debug.h"
#include "game/devtools/soak/soak_requests.h"
#include "game/match/flow/game_manager.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/player_manager.h"
#include "game/sim/sync/sync_check.h"
#include "game/ui/dialogs/dialog_manager.h"

namespace {

// The server takes no longer text. Never cut within a character.
std::string CutToFit(const std::string& text) {
    constexpr std::size_t c_most = 60000;
    if (text.size() <= c_most) return text;
    // In UTF-8 a byte of the form 10xxxxxx continues a character, so the cut moves back until the
    // first byte left out begins one. If a three-byte character starts at 59999, byte 60000
    // continues it: end drops to 59999 and the whole character goes. text[end] exists, as the text
    // is longer than c_most here.
    std::size_t end = c_most;
    while (end > 0 && (static_cast<unsigned char>(text[end]) & 0xC0) == 0x80) --end;
    return text.substr(0, end);
}

}  // namespace

void DsyncTestManager::Describe(engine::TypeBuilder<DsyncTestManager>& type) {
    type.Class<Singleton>("DsyncTestManager");
    // The behaviour tree is not among the fields: OnCreated looks it up on the object itself.
    ENGINE_FIELDS(m_aiDefinition, m_overlayCanvas, m_panelImage, m_colorGood, m_colorOk, m_colorWarning, m_colorError,
                  m_textSession, m_textTime, m_textMatchCount, m_textInfo, m_textMatchResults, m_textStats);
}

void DsyncTestManager::OnCreated() {
    OnAwake(this);
    m_behaviourTree = GetComponent<engine::BehaviourTree>();
    SoakTest::Set(this);
    // The report function looks the instance up each time instead of holding a pointer, so a
    // desync reported when there is no manager is dropped.
    LockstepSyncCheckManager::SetDesyncReport([](const std::string& report) {
        if (!IsInstanceValid()) return;
        Instance()->LogTestEventToGameServer("desync", "Arghh - Desync!", report);
        Instance()->IncrementDesyncCount();
    });
    m_overlayCanvas->SetActive(false);
    sceneObject().SetActive(false);
}

void DsyncTestManager::OnDestroyed() {
    // If another test has registered itself since, its entry must stay.
    if (&SoakTest::Get() == this) SoakTest::Set(nullptr);
    Singleton::OnDestroyed();
}

std::string DsyncTestManager::AIDef() const {
    return m_aiDefinition ? m_aiDefinition->Name() : "";
}

bool DsyncTestManager::OpponentsTellErrorsOnly() const {
    // The console's verbose switch lifts the restriction even during a test.
    return m_testActive && !OnDeviceConsoleCommands_Global::DesyncTestVerboseLogging();
}

// --- Begin and end

// Its matches begin at home, like a person's.
bool DsyncTestManager::CanPlay() {
    if (TutorialProgress::Get().IsLastSetComplete() && PlayerManager::Player().EquippedDeck().IsFull()) return true;
    UIDialogManager::Instance()->EnqueueInfoDialog(true, "#Soak test#", "It needs a full deck and a finished training.",
                                                   "STR_OK");
    return false;
}

void DsyncTestManager::BeginTest() {
    // A running test is closed first, even if CanPlay then refuses the new one. Closing it sets
    // m_randomizeDeck back to true, so a caller who wants to keep one deck must say so after
    // BeginTest.
    EndTest();
    if (!CanPlay()) return;
    m_testActive = true;
    m_matchesPlayed = m_onlineMatches = m_exceptions = m_asserts = m_desyncs = 0;
    m_winCount = m_loseCount = m_drawCount = 0;
    // -1 equals no count of matches, so BT_Corvane_IsSameDeckOK sees a deck that is still to be
    // changed even at 0 matches.
    m_matchesPlayedAtLastDeckChange = -1;
    m_testSessionId.clear();
    sceneObject().SetActive(true);
    m_overlayCanvas->SetActive(true);
    m_startTime = std::chrono::time_point_cast<QM::DateTime::duration>(engine::Clock::UtcNow());
    m_awakeScreen = engine::AwakeScreen::Hold();
    if (const auto& build = QM::Settings::Instance().BuildConfig) build->OnScreenDebugUniqueErrorsOnly = true;
    // Stays in place until EndTest puts an empty callback there.
    QM::OnScreenDebug::SetOnScreenDebugCallback(
        [this](const std::string& info, const std::string& callStack, const std::string& errorType, bool exception) {
            OnScreenDebugCallback(info, callStack, errorType, exception);
        });
    // The matchmaking windows are reckoned by the server's clock; without it no match is started.
    ServerTime::Refresh();
    InitTestSession();
}

void DsyncTestManager::InitTestSession() {
    for (const auto& label : {m_textTime, m_textMatchCount, m_textInfo, m_textStats}) label->SetText("");
    m_textSession->SetText("Starting Session");
    const auto onAnswer = [this, life = engine::Ref<DsyncTestManager>(this),
                           number = ++m_testNumber](const services::BackendAnswer& answer) {
        // The life of the manager is checked first, since the other two tests read its members.
        // The number tells tests apart: if test 1 is ended and test 2 begun before the first
        // answer comes, 1 no longer equals 2 and the answer is dropped.
        if (!life || !m_testActive || number != m_testNumber) return;
        if (const auto session = ScriptDataOf<DsyncTestSession>(answer)) {
            m_testSessionId = std::to_string(session->sessionId);
            return m_textSession->SetText("Test Session\n" + m_testSessionId);
        }
        // Events are filed under a session, so without one the test does not go on.
        EndTest();
        QM::ModuleLog::Get("DsyncTest").Warning(answer.body["error"].ToText());
        UIDialogManager::Instance()->EnqueueInfoDialog(true, "#Error#", "#Error starting test session!#", "STR_OK");
    };
    GSRequestTracker::Send(DsyncTest_BeginSessionRequest(engine::Device::Current().model), onAnswer);
}

void DsyncTestManager::EndTest() {
    if (!m_testActive) return;
    m_testActive = false;
    m_awakeScreen.reset();
    if (m_behaviourTree) m_behaviourTree->Stop();
    m_overlayCanvas->SetActive(false);
    sceneObject().SetActive(false);
    m_randomizeDeck = true;
    QM::OnScreenDebug::SetOnScreenDebugCallback({});
}

// --- What happens

void DsyncTestManager::IncrementMatchCount() {
    if (!m_testActive) return;
    ++m_matchesPlayed;
    // The result is read from the GameManager, so this must be called while it still holds the
    // match. A negative winner is a draw; if the local peer is 1, winner 1 is a win and winner 0 a
    // loss.
    const GameManager& match = *GameManager::Instance();
    const Player* const opponent = match.GetRemotePlayer();
    const bool isDraw = match.WinnerPeerId() < 0;
    const bool isWin = !isDraw && match.WinnerPeerId() == match.GetLocalPlayer()->PeerId();
    ++(isDraw ? m_drawCount : isWin ? m_winCount : m_loseCount);
    const std::string details = QM::Format(
        "ArenaLayout = {0}\nArenaEnv = {1}\nOpponent = {2} ({3})\nResult = {4}", match.GetArenaLayoutId(),
        match.GetArenaEnvironmentId(), opponent ? opponent->DisplayName() : "", opponent ? opponent->GuildName() : "",
        isDraw  ? "Tie"
        : isWin ? "Win"
                : "Loss");
    const bool isOnline = LockstepManager::Instance()->IsMultiplayer();
    // Adds 1 or 0. An online match counts in m_matchesPlayed as well, so this is a share of that
    // total.
    m_onlineMatches += isOnline;
    LogTestEventToGameServer(
        "matchcomplete",
        QM::Format(isOnline ? "Match {0} complete (Multiplayer!)" : "Match {0} complete!", m_matchesPlayed), details);
}

void DsyncTestManager::IncrementDesyncCount() {
    if (m_testActive) ++m_desyncs;
}

void DsyncTestManager::LogTestEventToGameServer(const std::string& eventType, const std::string& info,
                                                const std::string& details) {
    if (!m_testActive) return;
    // Only the two free texts are cut; the id and the event's type go as they are.
    GSRequestTracker::Send(DsyncTest_AddEventRequest(m_testSessionId, eventType, CutToFit(info), CutToFit(details)));
}

void DsyncTestManager::OnScreenDebugCallback(const std::string& info, const std::string& callStack,
                                             const std::string& errorType, bool exception) {
    if (!m_testActive) return;
    ++(exception ? m_exceptions : m_asserts);
    // The kind of error, in lower case, becomes the event's type.
    LogTestEventToGameServer(engine::LowerCase(errorType), info, callStack);
}

float DsyncTestManager::GetSecondsUntilNextMatchmakingWindow() {
    constexpr float c_unknown = 999;
    constexpr double c_window = 300;
    if (!ServerTime::IsServerTimeValid()) return c_unknown;
    const QM::DateTime now = ServerTime::UTCTimeNow();
    const std::chrono::duration<double> ofDay = now - std::chrono::floor<std::chrono::days>(now);
    // Rounds up to the next multiple of 300 seconds. At 00:07:30 the day is 450 seconds old:
    // floor(1.5) + 1 is 2, and 600 - 450 leaves 150. Right on a boundary a whole window of 300 is
    // left, so the result does not reach 0.
    return static_cast<float>((std::floor(ofDay.count() / c_window) + 1) * c_window - ofDay.count());
}

// --- What is seen

void DsyncTestManager::SetInfo(const std::string& info) {
    m_textInfo->SetText(info);
}

void DsyncTestManager::OnUpdate() {
    if (m_testActive && m_behaviourTree) {
        // EndTest stops the tree and BeginTest does not start it, so it is enabled here before it
        // is ticked.
        m_behaviourTree->Enable();
        m_behaviourTree->Tick();
    }
    ShowState();
}

void DsyncTestManager::ShowState() {
    const QM::Settings& settings = QM::Settings::Instance();
    const auto sinceStart = std::chrono::duration_cast<std::chrono::seconds>(engine::Clock::UtcNow() - m_startTime);
    const auto seconds = static_cast<int>(sinceStart.count());
    // Minutes are not carried into hours: 3725 seconds show as 62:05.
    m_textTime->SetText(QM::Format("Duration\n{0}:{1:D2}", seconds / 60, seconds % 60));
    m_textMatchCount->SetText(QM::Format("Matches: {0}\nOnline: {1}", m_matchesPlayed, m_onlineMatches));
    m_textMatchResults->SetText(QM::Format("W: {0}\nL: {1}\nD: {2}", m_winCount, m_loseCount, m_drawCount));
    // Asserts and exceptions are counted through the on-screen debug callback, so their numbers
    // are shown only while that reports asserts.
    m_textStats->SetText(settings.OnScreenDebugEnabled() && settings.OnScreenDebugAsserts()
                             ? QM::Format("ASRT: {0}  EXC: {1}\nFASTDESYNC: {2}", m_asserts, m_exceptions, m_desyncs)
                             : QM::Format("ASSERTS OFF!\nDESYNC: {0}", m_desyncs));
    // The gravest finding decides: one desync outweighs asserts, and an assert outweighs online
    // matches.
    m_panelImage->SetColor(m_desyncs > 0         ? m_colorError
                           : m_asserts > 0       ? m_colorWarning
                           : m_onlineMatches > 0 ? m_colorGood
                                                 : m_colorOk);
}
