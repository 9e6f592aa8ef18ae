/*
 * Meets a request to reload in one of three ways: at once, after a fade, or by leaving the match
 * with a signal set for the reload. The message leads to Reload, and from there to ReloadNow,
 * directly or at the end of the fade.
 */
#include "game/appflow/root/reload_required.h"

#include "game/appflow/states/corvane_fsm.h"
#include "game/core/messages/application_messages.h"
#include "game/match/flow/game_manager.h"

namespace {

// A tutorial's match is prepared before the machine has come to it.
bool IsMatchUnderWay() {
    return CorvaneFSM::Instance()->IsInGameOrStarting() || !GameManager::Instance()->IsInIdleState();
}

}  // namespace

void ReloadRequired::Describe(engine::TypeBuilder<ReloadRequired>& type) {
    type.Class<engine::Component>("ReloadRequired");
}

void ReloadRequired::OnCreated() {
    m_listening.To(Messages::OnRequestReloadGame, this, &ReloadRequired::OnRequestReloadGame);
}

void ReloadRequired::OnDestroyed() {
    m_listening.Stop();
}

void ReloadRequired::DEV_RequestReloadAfterTestFinished(const std::string& reason) {
    // The type must be set before the dispatch, because the handler reads it.
    SetReloadType(ReloadType::TestFinished);
    QM::Messaging::Dispatch(Messages::OnRequestReloadGame, reason);
}

void ReloadRequired::Reload() {
    if (m_reloadType != ReloadType::FadingOut || IsMatchUnderWay()) return ReloadNow();
    m_fade.FadeOutThen([this] { ReloadNow(); });
}

// A match may have begun while the screen faded.
void ReloadRequired::ReloadNow() {
    // Drops a fade that is still running when a direct request overtakes it, lest its end reload a
    // second time.
    m_fade.Cancel();
    if (m_reloadType != ReloadType::ExitingGame && !IsMatchUnderWay()) return CorvaneFSM::Instance()->ReloadGame();
    // Set before the exit, so that the signal already stands when the machine begins to leave.
    GameManager::Instance()->SetReloadSignaled(true);
    CorvaneFSM::Instance()->ExitGame();
}
