#pragma once

#include <optional>

#include "engine/canvas/image.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/scene_object.h"
#include "game/core/components/cached_component.h"

namespace QM {

// When a counter writes its label anew: a label that is rebuilt in each frame would measure itself.
class OnceASecond {
public:
    static constexpr float c_updateIntervalDuration = 1;

    bool IsDue();  // to be asked once a frame

private:
    float m_updateIntervalTimer = 0;
};

// How many frames a second, with the fewest and most since it began.
class OnScreenDebugFPS : public CachedComponent {
public:
    static void Describe(engine::TypeBuilder<OnScreenDebugFPS>& type);

    static void Toggle();  // each that there is
    void EnableFps(bool enable);

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    static constexpr float c_warningThreshold = 30;
    static constexpr float c_errorThreshold = 15;

    void Write(float rate);

    engine::Ref<engine::SceneObject> m_fpsCounterRoot;
    engine::Ref<engine::Image> m_fpsPanel;
    engine::Ref<engine::TextLabel> m_fpsCount, m_fpsExtents;
    std::optional<float> m_minFpsSeenDuringInterval, m_maxFpsSeenDuringInterval;
    OnceASecond m_write;
};

class OnScreenDebugDrawCalls : public CachedComponent {
public:
    static void Describe(engine::TypeBuilder<OnScreenDebugDrawCalls>& type);

    void OnUpdate() override;

private:
    engine::Ref<engine::TextLabel> m_drawCount;
    OnceASecond m_write;
};

class OnScreenDebugActiveNetworkType : public CachedComponent {
public:
    static void Describe(engine::TypeBuilder<OnScreenDebugActiveNetworkType>& type);

    void OnUpdate() override;

private:
    engine::Ref<engine::TextLabel> m_activeNetworkType;
    OnceASecond m_write;
};

}  // namespace QM
