/*
 * Shows and hides a notice in steps driven by OnUpdate. Show activates the content and starts the
 * tweens forward, Hide plays them in reverse, and OnUpdate returns the state to None once they
 * have stopped. The content is switched off only after the reverse run, so it stays visible while
 * it leaves.
 */
#include "game/frontend/notices/connection_lost_popup.h"

#include "game/core/text/text.h"

void ConnectionLostPopup::Describe(engine::TypeBuilder<ConnectionLostPopup>& type) {
    type.Class<QM::SceneSingleton<ConnectionLostPopup>>("ConnectionLostPopup");
    ENGINE_FIELDS(m_content, m_title, m_body, m_fader, m_tweenerGroup);
}

void ConnectionLostPopup::OnCreated() {
    OnAwake(this);
    UIConnectionLostPopup::Set(this);
}

void ConnectionLostPopup::OnDestroyed() {
    // Clears the shared entry only if it still names this object, so another popup's registration
    // survives.
    if (&UIConnectionLostPopup::Get() == this) UIConnectionLostPopup::Set(nullptr);
    SceneSingleton::OnDestroyed();
}

void ConnectionLostPopup::Show(bool preLocalized, const std::string& titleText, const std::string& bodyText) {
    // m_isShown stays true until the way out has ended, so a Show during it is dropped too.
    if (m_isShown) return;
    m_title->SetText(preLocalized ? titleText : QM::Text::Get(titleText));
    m_body->SetText(preLocalized ? bodyText : QM::Text::Get(bodyText));
    m_content->SetActive(true);
    m_fader->Show();
    m_tweenerGroup->Play(ITweenable::Direction::Forward);
    m_tweeningState = TweeningState::TweeningIn;
    m_isShown = true;
}

void ConnectionLostPopup::Hide() {
    if (!m_isShown || m_tweeningState != TweeningState::None) return;
    m_fader->Hide();
    m_tweenerGroup->PlayReverse();
    m_tweeningState = TweeningState::TweeningOut;
}

void ConnectionLostPopup::OnUpdate() {
    if (m_tweeningState == TweeningState::None || m_tweenerGroup->IsTweening()) return;
    if (IsTweeningOut()) {
        m_content->SetActive(false);
        m_isShown = false;
    }
    m_tweeningState = TweeningState::None;
}
