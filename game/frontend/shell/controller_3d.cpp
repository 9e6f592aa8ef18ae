#include "game/frontend/shell/controller_3d.h"

#include <string_view>
#include <utility>

#include "engine/base/approximately.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/messages/screen_messages.h"
#include "game/widgets/navigation/carousel_parts.h"

void FrontEnd3DController::Describe(engine::TypeBuilder<FrontEnd3DController>& type) {
    type.Class<engine::Component>("FrontEnd3DController");
    ENGINE_FIELDS(m_targetObjectToActivate, m_scroll2DFadeToSFXVolCurve);
}

void FrontEnd3DController::OnCreated() {
    m_listening.To(Messages::OnScrnShowStart, this, &FrontEnd3DController::OnScreenShowStarted);
}

void FrontEnd3DController::OnDestroyed() {
    m_listening.Stop();
}

void FrontEnd3DController::OnLateUpdate() {
    const ScrollTransitionController* const carousel = ScrollTransitionController::ActiveController();
    if (!carousel || engine::Approximately(carousel->Get2DFadeRaw(), m_previousFade)) return;
    const float fade = carousel->Get2DFadeRaw(), fadeBefore = std::exchange(m_previousFade, fade);
    AudioDirector::Instance()->UpdateFrontendSFXVolParameter(m_scroll2DFadeToSFXVolCurve.Evaluate(fade));
    if (engine::Approximately(fadeBefore, 1)) return m_targetObjectToActivate->SetActive(true);
    if (engine::Approximately(fade, 1)) m_targetObjectToActivate->SetActive(false);
}

void FrontEnd3DController::OnScreenShowStarted(BaseScreen* screen) {
    for (ScreenType type = &screen->Type(); type; type = type->Base()) {
        const std::string_view name = type->ShortName();
        if (name == "HomeScreen") return m_targetObjectToActivate->SetActive(true);
        if (name == "CometScreen" || name == "UnitDetailsScreen" || name == "TierProgressionScreen")
            return m_targetObjectToActivate->SetActive(false);
    }
}
