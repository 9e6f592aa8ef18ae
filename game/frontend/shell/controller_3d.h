#pragma once

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/motion/curve.h"
#include "game/core/messages/listening.h"
#include "game/ui/screens/base_screen.h"

// Keeps the scene behind the home page on, and heard, only while it can be seen. It lies outside what it switches.
class FrontEnd3DController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FrontEnd3DController>& type);

    void OnCreated() override;
    void OnLateUpdate() override;
    void OnDestroyed() override;

private:
    void OnScreenShowStarted(BaseScreen* screen);

    engine::Ref<engine::SceneObject> m_targetObjectToActivate;
    engine::Curve m_scroll2DFadeToSFXVolCurve = engine::Curve::EaseInOut(0, 0, 1, -80);
    float m_previousFade = 0;
    QM::Listening m_listening;
};
