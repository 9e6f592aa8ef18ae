#pragma once

#include "engine/shown/models/renderer.h"
#include "game/match/placement/mesh_builder.h"

// A flat shape on the arena's floor whose size changes with the card. It is built anew when its object becomes active
// and when its owner asks.
class AimingIndicatorComponent : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AimingIndicatorComponent>& type);

    void OnEnabled() override { RebuildMesh(); }
    void OnDestroyed() override;
    void RebuildMesh();
    void SetAlpha(float alpha);
    engine::MeshRenderer& GetRenderer();
    engine::Mesh* GetMesh() const { return m_mesh.Get(); }

protected:
    virtual void Build(MeshBuilder& builder) const = 0;

private:
    engine::Ref<engine::Mesh> m_mesh;
};

// The outline of a rounded box.
class AimingBoxMesh : public AimingIndicatorComponent {
public:
    static void Describe(engine::TypeBuilder<AimingBoxMesh>& type);

    float m_radius = 1;  // of the corners
    float m_width = 5;
    float m_height = 7;
    float m_outerEdgeWidth = 0.5f;
    float m_innerEdgeWidth = 0.5f;
    float m_texVScale = 1;

protected:
    void Build(MeshBuilder& builder) const override;
};

// A cone that opens along +z.
class AimingConeMesh : public AimingIndicatorComponent {
public:
    static void Describe(engine::TypeBuilder<AimingConeMesh>& type);

    float m_innerWidth = 2;
    float m_outerWidth = 4;
    float m_outerDistance = 5;
    float m_innerDistance = 0.5f;
    float m_edgeLineWidth = 0.075f;
    float m_outerFadeDist = 0.25f;
    float m_innerFadeDist = 2;

protected:
    void Build(MeshBuilder& builder) const override;
};

// A ring.
class AimingRangeMesh : public AimingIndicatorComponent {
public:
    static void Describe(engine::TypeBuilder<AimingRangeMesh>& type);

    float m_radius = 5;
    float m_outerEdgeWidth = 0.5f;
    float m_innerEdgeWidth = 0.5f;
    float m_texVScale = 1;

protected:
    void Build(MeshBuilder& builder) const override;
};

// An arched arrow along +z, which is stretched between two places.
class AimingArrowMesh : public AimingIndicatorComponent {
public:
    static void Describe(engine::TypeBuilder<AimingArrowMesh>& type);

    void OnEnabled() override;
    void Show(engine::Vec3 src, engine::Vec3 dst, engine::Color col, float alpha);
    void Hide() { SetVisible(false); }
    void SetVisible(bool visible);

    float m_width = 3;
    int m_subdivs = 32;
    float m_fadePercent = 0.25f;  // of its length, from the root
    float m_baseLength = 10;
    float m_minHeight = 5;
    float m_maxHeight = 1;
    float m_uScale = 1;
    float m_shadowOpacity = 0.25f;
    float m_scrollRate = 2;
    engine::Curve m_yCurve;  // from the first height to the second

protected:
    void Build(MeshBuilder& builder) const override;

private:
    void UpdateShader(engine::Color color);

    // Another object that shows the same mesh as a shadow; may be absent.
    engine::Ref<engine::MeshFilter> m_shadowMeshFilter;
    engine::Ref<engine::MeshRenderer> m_shadowMeshRenderer;
    engine::Vec4 m_uvControl;  // tiling and scroll
};
