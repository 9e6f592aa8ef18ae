/*
 * Describes painted scenery as data. A MeshPaintMesh is one kind of thing with the bounds within
 * which its copies may vary, and a MeshPaintInstance is one placed copy that refers back to its
 * kind. MeshPaint holds the brush settings, the kinds to choose from and the list of copies, while
 * MeshPaintBatch gathers copies with the vertex and index totals of their meshes.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/objects/transform.h"
#include "engine/shown/models/renderer.h"

// What a tool that strews scenery keeps of its work. The game only draws the meshes that came of it.
namespace QM {

class MeshPaintMesh : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<MeshPaintMesh>& type);

    engine::Ref<engine::Mesh> m_mesh;
    engine::Ref<engine::Material> m_material;
    engine::Ref<engine::Mesh> m_bakedShadowCastingMesh;
    engine::Ref<engine::Material> m_bakedShadowCastingMaterial;
    float m_randomSelectionWeight = 1;
    engine::Vec3 m_scaleMin{1, 1, 1};
    engine::Vec3 m_scaleMax{1, 1, 1};
    bool m_alignWithGround = true;
    float m_randomTiltMax = 0;
    float m_placementRadius = 1;
};

struct MeshPaintInstance {
    static void Describe(engine::TypeBuilder<MeshPaintInstance>& type);

    // A reference, so that many instances can share one definition.
    engine::Ref<MeshPaintMesh> m_meshDef;
    engine::Vec3 m_pos;  // seen from the painter
    engine::Quat m_rotation;
    engine::Vec3 m_scale{1, 1, 1};
};

class MeshPaintAsset : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<MeshPaintAsset>& type);

    engine::Ref<engine::Mesh> m_bakedMesh;
};

class MeshPaintEditableInstance : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<MeshPaintEditableInstance>& type);

    engine::Ref<MeshPaintMesh> m_meshDef;
};

class MeshPaint : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<MeshPaint>& type);
    // The values are paired with names by number in EnumTableOf, which has to change along with
    // them.
    enum class BakedLighting { None, Probes_Directional, Probes_Uniform, Lightmapped };

    float m_brushRadius = 1;
    int m_instancePerClick = 3;
    std::string m_restrictToTag;
    std::vector<engine::Ref<MeshPaintMesh>> m_meshPaintMeshes;
    BakedLighting m_bakedLighting = BakedLighting::None;
    engine::Color m_tintMin;
    engine::Color m_tintMax;
    engine::Color m_extraAmbient{0, 0, 0, 1};
    float m_blendTowardsUpNormal = 0.5f;
    engine::Ref<engine::Transform> m_sortingDirection;
    bool m_grassWaveShader = false;
    float m_maxGrassHeight = 1;
    engine::Gradient m_tintOverHeight;
    engine::Ref<MeshPaintAsset> m_asset;
    // Held by value in the component itself, unlike the baked mesh, which is reached through
    // m_asset.
    std::vector<MeshPaintInstance> m_instances;
    std::string m_statsString;
};
const engine::EnumTable& EnumTableOf(MeshPaint::BakedLighting);

// The instances that share a material.
struct MeshPaintBatch {
    // The mesh serves only for counting; the batch keeps no reference to it.
    void AddInstance(const MeshPaintInstance& instance, const engine::Mesh& mesh);
    // Call it after the last AddInstance, since a later one goes to the end, whatever its place.
    void SortInstances(const engine::Transform& parent, engine::Vec3 planeNormal);  // along it, in the world

    engine::Ref<engine::Material> m_material;
    // Neither AddInstance nor SortInstances changes this.
    int m_firstVertex = 0;
    // These two totals match m_instances only while additions go through AddInstance; pushing into
    // the list directly leaves them behind.
    int m_numVertices = 0;
    int m_numIndices = 0;
    std::vector<int> m_indices;
    std::vector<MeshPaintInstance> m_instances;
};

}  // namespace QM
