#pragma once

#include <optional>
#include <vector>

#include "game/battleview/views/spells/view.h"

// Keeps an effect at a point of a model, without its scale.
class VFXAttach : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<VFXAttach>& type);

    void OnUpdate() override;

private:
    engine::Ref<engine::Transform> m_srcTransform;
    engine::Ref<engine::Transform> m_attachPoint;
};

// Keeps its object between two others.
class LerpWorldPositions : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LerpWorldPositions>& type);

    void OnLateUpdate() override;

private:
    engine::Ref<engine::Transform> m_srcPos;
    engine::Ref<engine::Transform> m_dstPos;
    float m_lerp = 0;
};

// What is below it is never seen mirrored.
class UnflipParticlesX : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UnflipParticlesX>& type);

    void OnEnabled() override;
    void OnParentChanged() override { OnEnabled(); }  // a pool enables it before it puts it into the arena
};

// Makes objects as large as a stat of the entity says: an aura as its range.
class VFXScalerComponent : public EntityView {
public:
    static void Describe(engine::TypeBuilder<VFXScalerComponent>& type);

    struct StatScaleData {
        static void Describe(engine::TypeBuilder<StatScaleData>& type);

        engine::Ref<engine::Transform> Target;
        float SceneSize = 1;  // the value for which it was made
        std::optional<engine::Vec3> authoredScale;
    };

private:
    void Rewind() override;
    void Show() override { SetEnabled(false); }

    UnitStatType m_statToUse{};
    std::vector<StatScaleData> m_sceneObjectsToScale;
};

// Spins a part of a living unit, at another speed while it attacks.
class RotateOnAttackComponent_View : public EntityView {
public:
    static void Describe(engine::TypeBuilder<RotateOnAttackComponent_View>& type);

private:
    void Show() override;

    engine::Ref<engine::Transform> m_transformToRotate;
    engine::Vec3 m_attackingRotationVector;  // degrees a second
    engine::Vec3 m_idleRotationVector;
};
