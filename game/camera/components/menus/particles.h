#pragma once

#include <string>

#include "engine/canvas/rect_transform.h"
#include "engine/shown/views/camera.h"
#include "game/battleview/effects/particles_vfx.h"
#include "game/core/messages/listening.h"

class BaseScreen;

// The particles below it are seen while one screen is.
class ParticleGroupVisibilityToggler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ParticleGroupVisibilityToggler>& type);

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnScreenShowStart(BaseScreen* screen);
    void OnScreenHideComplete(BaseScreen* screen);
    void CheckOffers();
    void Show(bool shown);

    engine::Ref<engine::Camera> m_particleCamera;
    std::string m_screenName;  // as in the manifest
    bool m_turnOnDuringPrimeTimeOnly = false;

    ParticleSystems m_particles;
    const engine::TypeInfo* m_screenType = nullptr;
    QM::Listening m_listening;
};

// Keeps the emitter beside it as wide as an element of the interface. Once that has had no width, it stays collapsed.
class ParticleEmitterObjectScaler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ParticleEmitterObjectScaler>& type);

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;

private:
    engine::Ref<engine::RectTransform> m_objectScaler;
    int m_objectDefaultWidth = 0;  // that the emitter was made for

    engine::Ref<engine::ParticleSystem> m_emitter;
    float m_authoredScale = 1;
    int m_lastObjectWidth = 0;
};
