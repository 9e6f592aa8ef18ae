/*
 * Runs a loading text with a delayed spinner, and a tip picked at random. The indicator adds up
 * unscaled time in each update, so it goes on when game time is slowed or halted. The tip is
 * picked once, at the start, and AreTipsShown is the common test for whether tips appear at all.
 */
#include "game/appflow/screens/indicators.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/services/tutorial_sets.h"
#include "game/core/text/text.h"
#include "game/core/utilities/presentation_random.h"

void LoadingProgressIndicator::Describe(engine::TypeBuilder<LoadingProgressIndicator>& type) {
    type.Class<engine::Component>("LoadingProgressIndicator");
    ENGINE_FIELDS(m_spinnerRoot, m_spinnerGroup, m_spinnerSpinRate, m_timeBeforeShowSpinner, m_progressText);
}

// Empty while there is no content manager.
std::string LoadingProgressIndicator::GetContentUpdateMessage() {
    const engine::Ref<BundledContentManager> content = BundledContentManager::Instance();
    return content ? content->GetMegabytesProgressMessage() : std::string();
}

void LoadingProgressIndicator::OnCreated() {
    // Stays hidden until the first update has a text for it.
    m_progressText->sceneObject().SetActive(false);
    m_spinnerRoot->SetActive(false);
}

void LoadingProgressIndicator::OnUpdate() {
    constexpr float c_alphaRate = 2;
    const float seconds = engine::Clock::UnscaledDeltaTime();
    m_timer += seconds;
    m_progressText->sceneObject().SetActive(true);
    m_progressText->SetText(QM::Text::Get("STR_LOADING"));

    // With a delay of 3 seconds the alpha is held at 0 until then and rises by 2 a second
    // afterwards, so the spinner is fully visible half a second later.
    const float rate = m_timer > m_timeBeforeShowSpinner ? c_alphaRate : -c_alphaRate;
    m_spinnerAlpha = std::clamp(m_spinnerAlpha + rate * seconds, 0.0f, 1.0f);
    m_spinnerGroup->SetAlpha(m_spinnerAlpha);
    m_spinnerRoot->SetActive(m_spinnerAlpha > 0);
    // The angle comes from the whole time and is not added up by frame: at 360 degrees a second,
    // 0.25 seconds give -90.
    m_spinnerRoot->transform().SetLocalRotation(engine::Quat::Euler({0, 0, -m_spinnerSpinRate * m_timer}));
}

void LoadingTip::Describe(engine::TypeBuilder<LoadingTip>& type) {
    type.Class<engine::Component>("LoadingTip");
    ENGINE_FIELDS(m_availableStringIds);
}

bool LoadingTip::AreTipsShown() {
    return TutorialProgress::Get().IsSetComplete(TutorialSets::c_firstBattle);
}

void LoadingTip::OnStarted() {
    if (!AreTipsShown() || m_availableStringIds.empty()) {
        return sceneObject().Parent()->SetActive(false);
    }
    // The size is the upper bound and the result an index, so this relies on Range leaving out its
    // upper end. The check above rules out an empty list.
    const int chosen = QM::PresentationRandom().Range(0, static_cast<int>(m_availableStringIds.size()));
    GetComponent<UIText>()->SetText(QM::Text::Get(m_availableStringIds[static_cast<std::size_t>(chosen)]));
}
