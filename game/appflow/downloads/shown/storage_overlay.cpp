#include "game/appflow/downloads/shown/storage_overlay.h"

#include "engine/time/clock.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/core/text/text.h"

void AssetBundlePopupErrorOverlay::Describe(engine::TypeBuilder<AssetBundlePopupErrorOverlay>& type) {
    type.Class<QM::SceneSingleton<AssetBundlePopupErrorOverlay>>("AssetBundlePopupErrorOverlay");
    ENGINE_FIELDS(m_content, m_title, m_body, m_fader, m_tweenerGroup);
}

void AssetBundlePopupErrorOverlay::Show(bool preLocalized, const std::string& titleText, const std::string& bodyText) {
    if (m_isShown) return;
    m_content->SetActive(true);
    m_title->SetText(preLocalized ? titleText : QM::Text::Get(titleText));
    m_body->SetText(preLocalized ? bodyText : QM::Text::Get(bodyText));
    m_fader->Show();
    m_tweenerGroup->Play(ITweenable::Direction::Forward);
    m_tweeningState = TweeningState::TweeningIn;
    m_timeShownFor = 0;
    m_isShown = true;
}

void AssetBundlePopupErrorOverlay::Hide() {
    if (!m_isShown || m_tweeningState != TweeningState::None) return;
    m_fader->Hide();
    m_tweenerGroup->PlayReverse();
    m_tweeningState = TweeningState::TweeningOut;
}

void AssetBundlePopupErrorOverlay::OnUpdate() {
    if (m_tweeningState != TweeningState::None && !m_tweenerGroup->IsTweening()) {
        m_isShown = std::exchange(m_tweeningState, TweeningState::None) == TweeningState::TweeningIn;
        m_content->SetActive(m_isShown);
    }
    if (!m_isShown || (m_timeShownFor += engine::Clock::DeltaTime()) < c_timeToShowFor) return;
    m_timeShownFor = 0;
    if (BundledContentManager::PollStorageSpace(1) != BundledContentManager::StorageSpaceState::Full) Hide();
}
