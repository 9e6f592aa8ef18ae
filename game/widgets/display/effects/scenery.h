#pragma once

#include "engine/objects/component.h"
#include "engine/objects/transform.h"
#include "engine/shown/models/mesh.h"
#include "engine/shown/motion/curve.h"
#include "engine/types/type_info.h"
#include "game/ui/overlays/base_overlay.h"

// Stretches the arc beside it from its own place to a target: see "ui/materials/arc".
class FrontEndArcScaler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FrontEndArcScaler>& type);

    void SetTarget(engine::Ref<engine::Transform> target) { m_targetTransform = target; }
    void Toggle(bool enabled);
    void SetIntensity(float intensity);

    void OnUpdate() override;

private:
    float m_thicknessMultiplier = 1;
    engine::Curve m_alphaCurve = engine::Curve::Linear(0, 0, 1, 1);
    engine::Ref<engine::Transform> m_targetTransform;
    bool m_enabled = false;
};

// The meshes of a cloth whose movement was worked out beforehand.
class FakeCloth : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FakeCloth>& type);

    engine::Mesh* SourceMesh() const { return m_sourceMesh.Get(); }
    engine::Mesh* ProxyMesh() const { return m_proxyMesh.Get(); }
    engine::Mesh* BakedMesh() const { return m_bakedMesh.Get(); }
    void SetBakedMesh(engine::Ref<engine::Mesh> mesh);  // drawn from now on

private:
    engine::Ref<engine::Mesh> m_sourceMesh, m_proxyMesh, m_bakedMesh;
};

// The night sky behind a screen, and the stars before it.
class StarryBackgroundOverlay : public BaseOverlay {
public:
    static void Describe(engine::TypeBuilder<StarryBackgroundOverlay>& type);
};

class StarryBackgroundFrontOverlay : public BaseOverlay {
public:
    static void Describe(engine::TypeBuilder<StarryBackgroundFrontOverlay>& type);
};
