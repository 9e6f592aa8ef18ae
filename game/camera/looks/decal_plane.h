#pragma once

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/shown/models/mesh.h"
#include "game/camera/looks/decal_manager.h"
#include "game/core/utilities/presentation_random.h"

namespace QM {

struct DecalInstance {
    const DecalType* decalType;
    std::array<engine::Vec3, 4> avCorners;  // in the plane's own space
    float spawnTime;                        // by the plane's clock
    float despawnTime;
    engine::Color32 col;
};

// The decals of one material: one part of the plane's mesh.
struct DecalInstanceList {
    static constexpr int k_iIndexResizeIncrement = 384;
    void RebuildIndices(int firstVertex);

    engine::Ref<engine::Material> m_Mtl;
    std::vector<DecalInstance> m_Instances;
    std::vector<int> m_aIndices;
};

// A surface that takes decals, where the mesh collider beside it is. They are one mesh, and come one a frame.
class DecalPlane : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DecalPlane>& type);

    void CreateDecal(std::string_view typeName, engine::Vec3 pos, engine::Vec3 normal);
    void ToggleDecalCollider(bool enabled);
    DecalInstanceList& GetInstanceList(engine::Ref<engine::Material> material);  // until another one is made

    void OnStarted() override;
    void OnUpdate() override;

private:
    static constexpr int c_vertexResizeIncrement = 64;  // decals

    struct DecalQueueEntry {
        std::string m_typeName;
        engine::Vec3 m_pos;
        engine::Vec3 m_normal;
    };

    void Place(const DecalQueueEntry& entry);
    bool Fits(const std::array<engine::Vec3, 4>& corners, engine::Vec3 normal, float reach) const;
    void RebuildMesh();
    void ResizeVertices(int decals);
    void WriteVertices(const DecalInstance& decal, std::size_t first);

    std::map<std::string, DecalType, std::less<>> m_decalDict;
    std::deque<DecalQueueEntry> m_decalQueue;
    std::vector<DecalInstanceList> m_decalLists;
    std::unique_ptr<engine::Mesh> m_mesh;
    bool m_dirty = false;
    float m_decalTimer = 0;
    Random m_random{1};
};

}  // namespace QM
