/*
 * Shows the player that a match is stalled, short of participants or catching up. The waiting
 * message and the black cover poll the session on each update and fade by unscaled time, so they
 * don't depend on the speed of the game. Hiding for missing participants happens only when Refresh
 * is called.
 */
#include "game/battleview/notices/connection.h"

#include <algorithm>
#include <string>

#include "engine/time/clock.h"
#include "game/battleview/hud_parts.h"
#include "game/core/text/text.h"
#include "game/match/flow/game_manager.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/host/match_player.h"
#include "game/sim/sync/net_message.h"

namespace {

std::string WaitingText(int peerId) {
    // Who is waited for himself hears nothing of the server.
    const MatchPlayer* const local = GameManager::Instance()->GetLocalPlayer();
    // The server is named for ids below 1, among them the 0 that OnUpdate passes when only the
    // result is awaited, and for the local player's own id.
    if (peerId < 1 || (local && local->PeerId() == peerId)) return QM::Text::Get("STR_NETWORK_WAITING_FOR_SERVER");
    const MatchPlayer* const player = GameManager::Instance()->GetPlayerByPeerId(peerId);
    return QM::Text::GetFormatted("STR_NETWORK_WAITING_FOR_PLAYER", player ? player->DisplayName() : "[Unknown]");
}

}  // namespace

void HUDNetworkError::Describe(engine::TypeBuilder<HUDNetworkError>& type) {
    type.Class<engine::Component>("HUDNetworkError");
    ENGINE_FIELDS(m_errorRoot, m_canvasGroup, m_errorMessage);
}

void HUDNetworkError::Init() {
    m_errorFade = m_awaitedResultFor = 0;
    m_errorRoot->SetActive(false);
    // A replay has nobody to wait for, so the component gets no updates there.
    SetEnabled(!LockstepManager::Instance()->IsReplay());
}

void HUDNetworkError::OnUpdate() {
    constexpr float c_fadeRate = 6;
    const LockstepManager& session = *LockstepManager::Instance();
    const float seconds = engine::Clock::UnscaledDeltaTime(), delay = session.DelayBeforeDisplayingStallMessage();
    // Counts one unbroken wait: as soon as no result is awaited it starts again from 0.
    m_awaitedResultFor = GameManager::Instance()->AwaitsResult() ? m_awaitedResultFor + seconds : 0;
    const bool isStalled = session.IsMultiplayer() && session.TimeStalled() > delay;
    // A stall counts in multiplayer alone, a late result in any match. A desync silences both.
    const bool shows = (isStalled || m_awaitedResultFor > delay) && !session.HasDesyncOccurred();
    // The text is left alone while fading out, so the last message stays readable until it is
    // gone.
    if (shows) SetPlainText(*m_errorMessage, WaitingText(isStalled ? session.PeerIdCausingStall() : 0));
    // At 6 per second a full fade takes a sixth of a second, about ten frames of 1/60 second.
    m_errorFade = Clamp01(m_errorFade + seconds * (shows ? c_fadeRate : -c_fadeRate));
    m_canvasGroup->SetAlpha(m_errorFade);
    // Stays active until the fade has reached 0. This component must sit outside the root, or
    // hiding the root would end its updates.
    m_errorRoot->SetActive(m_errorFade > 0);
}

void HUDHideIfDisconnected::Describe(engine::TypeBuilder<HUDHideIfDisconnected>& type) {
    type.Class<engine::Component>("HUDHideIfDisconnected");
    ENGINE_FIELDS(RequiredPlayersConnected);
}

void HUDHideIfDisconnected::Refresh() {
    const auto connected =
        std::ranges::count(RealTimeSession::Get().Participants(), true, &RealTimeSession::Participant::isConnected);
    // With 2 required and one of two participants connected, the count is 1 and the object hides.
    sceneObject().SetActive(connected >= RequiredPlayersConnected);
}

void HUDResumeGameFadeToBlack::Describe(engine::TypeBuilder<HUDResumeGameFadeToBlack>& type) {
    type.Class<engine::Component>("HUDResumeGameFadeToBlack");
    ENGINE_FIELDS(m_canvasGroup, m_rootToHide);
}

void HUDResumeGameFadeToBlack::OnUpdate() {
    // A single frame counts for 0.2 seconds at most, so one very long frame after a pause can't
    // use up the 5 second window.
    const float seconds = std::clamp(engine::Clock::UnscaledDeltaTime(), 0.0f, 0.2f);
    m_timeSinceLastPause += seconds;
    const bool resuming = LockstepManager::Instance()->IsFastForwarding() &&
                          GameManager::Instance()->IsInGameplayState() &&
                          (!LockstepManager::Instance()->IsMultiplayer() || RealTimeSession::Get().IsConnected());
    // The cover goes up at once, but only within 5 seconds of a pause. If catching up lasts
    // longer, neither this line nor the next applies: a cover that is up stays up, and one that is
    // down stays down.
    if (resuming && m_timeSinceLastPause < c_timeThresholdToShowResumingOverlay) m_fadeValue = 1;
    if (!resuming) m_fadeValue = Clamp01(m_fadeValue - 4 * seconds);
    m_rootToHide->SetActive(m_fadeValue > 0);
    m_canvasGroup->SetAlpha(m_fadeValue);
}
