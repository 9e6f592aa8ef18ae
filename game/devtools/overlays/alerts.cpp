/*
 * Queues messages and shows them one by one on a canvas. DisplayAlert starts the showing only when
 * nothing is on show; from then on OnUpdate times each message and hides it, and Reset brings up
 * the next until the queue is empty.
 */
#include "game/devtools/overlays/alerts.h"

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"

namespace QM {

void OnScreenDebugAlerts::Describe(engine::TypeBuilder<OnScreenDebugAlerts>& type) {
    type.Class<Singleton>("QM.OnScreenDebugAlerts");
    ENGINE_FIELDS(m_debugCanvas, m_serverMessageText, m_tweener);
}

void OnScreenDebugAlerts::OnCreated() {
    OnAwake(this);
    m_debugCanvas->SetActive(false);
}

void OnScreenDebugAlerts::DisplayAlert(const std::string& message) {
    m_queuedMessages.push(message);
    // The message on show has already left the queue, so a size of 1 doesn't mean idle: the canvas
    // tells that.
    if (m_queuedMessages.size() == 1 && !m_debugCanvas->IsActive()) ShowNextPendingAlert();
}

void OnScreenDebugAlerts::ShowNextPendingAlert() {
    if (m_queuedMessages.empty()) return;
    m_serverMessageText->SetText(m_queuedMessages.front());
    m_queuedMessages.pop();
    m_debugCanvas->SetActive(true);
    if (m_tweener) m_tweener->Play(Tweener::Direction::Forward);
    m_shownSince = engine::Clock::SinceStartUnscaled();
}

void OnScreenDebugAlerts::HideOrBeginHidingAlert() {
    if (!m_tweener) return Reset();
    m_tweener->PlayReverse();
    m_isHiding = true;
}

void OnScreenDebugAlerts::Reset() {
    m_isHiding = false;
    m_debugCanvas->SetActive(false);
    ShowNextPendingAlert();
}

void OnScreenDebugAlerts::OnUpdate() {
    if (!m_debugCanvas->IsActive()) return;
    // m_isHiding is set only where there is a tweener, so it needs no check here.
    if (m_isHiding) {
        if (!m_tweener->IsTweening()) Reset();
    } else if (engine::Clock::SinceStartUnscaled() >= m_shownSince + c_secondsShown) {
        HideOrBeginHidingAlert();
    }
}

}  // namespace QM
