/*
 * Fades one overlay by moving its alpha towards the end that Show or HideNoMessage last chose, a
 * step in each update. Created, it registers as the UILoadingScreens, and then also answers for
 * the other loading screens: all are finished when none is active and this overlay has gone.
 */
#include "game/appflow/screens/general_purpose.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/appflow/screens/loading_screen.h"
#include "game/core/services/tutorial_progress.h"

void LoadingScreenGeneralPurpose::Describe(engine::TypeBuilder<LoadingScreenGeneralPurpose>& type) {
    type.Class<Singleton>("LoadingScreenGeneralPurpose");
    ENGINE_FIELDS(m_root, m_canvasGroup, m_fadeRate);
}

void LoadingScreenGeneralPurpose::Hide() {
    HideNoMessage();
    // Goes out as the fade begins, not when the overlay has gone.
    QM::Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "ExitLoadingScreen");
}

bool LoadingScreenGeneralPurpose::AreFinished() const {
    return LoadingScreen::NumActiveScreens() == 0 && IsFullyInvisible();
}

int LoadingScreenGeneralPurpose::NumActive() const {
    return LoadingScreen::NumActiveScreens();
}

void LoadingScreenGeneralPurpose::OnCreated() {
    m_root->SetActive(false);
    OnAwake(this);
    UILoadingScreens::Set(this);
}

void LoadingScreenGeneralPurpose::OnUpdate() {
    if (!IsFading()) return;
    const float step = static_cast<float>(m_fadeDir) * m_fadeRate * engine::Clock::UnscaledDeltaTime();
    // At a rate of 4, frames of 0.1 seconds give 0.4, 0.8 and then 1.2, cut to 1. The exact
    // comparisons with 0 and 1 depend on this clamp.
    m_fadeValue = std::clamp(m_fadeValue + step, 0.0f, 1.0f);
    m_root->SetActive(m_fadeValue > 0);
    m_canvasGroup->SetAlpha(m_fadeValue);
}

void LoadingScreenGeneralPurpose::OnDestroyed() {
    // Another screen may have registered since, and must not be taken out.
    if (&UILoadingScreens::Get() == this) UILoadingScreens::Set(nullptr);
    Singleton::OnDestroyed();
}
