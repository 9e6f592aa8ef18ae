#pragma once

#include <memory>
#include <vector>

#include "engine/objects/component.h"
#include "engine/shown/materials/material.h"
#include "engine/shown/models/mesh.h"
#include "engine/shown/motion/curve.h"
#include "engine/types/gradient.h"

namespace engine {

// Something of a scene object that is drawn while the component is active and enabled. Its materials are shared assets
// until someone asks for its own: from then on it is drawn with copies that nobody else sees.
class Renderer : public Component {
public:
    static void Describe(TypeBuilder<Renderer>& type);

    // The assets. Setting them, even to the same, ends the renderer's own copies.
    const std::vector<Ref<Material>>& SharedMaterials() const { return m_materials; }
    void SetSharedMaterials(std::vector<Ref<Material>> materials);
    Material* SharedMaterial() const;  // the first, or none
    void SetSharedMaterial(Ref<Material> material) { SetSharedMaterials({material}); }

    // The renderer's own copies, made on first request; none for a part without material.
    std::vector<Ref<Material>> Materials();
    Material* OwnMaterial();  // the first, or none

    // What it is drawn with: its own copies where there are any.
    std::vector<Ref<Material>> DrawnMaterials() const;

    // Values for this renderer alone, which win over those of its materials.
    ShaderValues& Values() { return m_values; }
    const ShaderValues& Values() const { return m_values; }

    bool CastsShadows() const { return m_castsShadows; }
    void SetCastsShadows(bool casts) { m_castsShadows = casts; }
    bool ReceivesShadows() const { return m_receivesShadows; }
    void SetReceivesShadows(bool receives) { m_receivesShadows = receives; }
    bool UsesLightProbes() const { return m_usesLightProbes; }
    int SortingOrder() const { return m_sortingOrder; }  // among transparent ones: higher is drawn later
    void SetSortingOrder(int order) { m_sortingOrder = order; }

private:
    std::vector<Ref<Material>> m_materials;
    std::vector<std::unique_ptr<Material>> m_ownMaterials;
    ShaderValues m_values;
    bool m_castsShadows = true;
    bool m_receivesShadows = true;
    bool m_usesLightProbes = true;
    int m_sortingOrder = 0;
};

// Holds the mesh that the MeshRenderer beside it draws.
class MeshFilter : public Component {
public:
    static void Describe(TypeBuilder<MeshFilter>& type);
    Mesh* SharedMesh() const { return m_mesh.Get(); }
    void SetSharedMesh(Ref<Mesh> mesh) { m_mesh = mesh; }

private:
    Ref<Mesh> m_mesh;
};

class MeshRenderer : public Renderer {
public:
    static void Describe(TypeBuilder<MeshRenderer>& type);
};

// A mesh whose vertices follow bones.
class SkinnedMeshRenderer : public Renderer {
public:
    static void Describe(TypeBuilder<SkinnedMeshRenderer>& type);
    Mesh* SharedMesh() const { return m_mesh.Get(); }
    void SetSharedMesh(Ref<Mesh> mesh) { m_mesh = mesh; }

private:
    Ref<Mesh> m_mesh;
    std::vector<Ref<Transform>> m_bones;
};

// A band through points.
class LineRenderer : public Renderer {
public:
    static void Describe(TypeBuilder<LineRenderer>& type);

    std::vector<Vec3> points;
    bool inWorldSpace = true;
    Curve width = Curve::Constant(1);  // from the first point (0) to the last (1)
    Gradient color;
};

// A band that its object leaves behind while it moves.
class TrailRenderer : public Renderer {
public:
    static void Describe(TypeBuilder<TrailRenderer>& type);

    struct Point {
        Vec3 position;  // in the world
        float age = 0;
    };
    const std::vector<Point>& Points() const { return m_points; }  // oldest first
    void Clear() { m_points.clear(); }
    bool IsEmitting() const { return m_emitting; }

    void Advance(float seconds);
    void OnAnimate() override;
    void OnDisabled() override { Clear(); }

    float time = 5;  // seconds until a point is gone
    float minimumDistance = 0.1f;
    Curve width = Curve::Constant(1);  // from the object (0) to the oldest point (1)
    Gradient color;

private:
    std::vector<Point> m_points;
    bool m_emitting = true;
};

}  // namespace engine
