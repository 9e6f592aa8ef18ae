/*
 * Keeps the decals of one surface and draws them as a single mesh with one part per material.
 * CreateDecal only queues; each update removes expired decals, places at most one from the queue
 * and rebuilds the mesh if either changed something. All times are by the plane's own clock, which
 * is also given to the shaders. The order of m_decalLists ties mesh parts to the renderer's
 * materials, so it must not change after the start.
 */
#include "game/camera/looks/decal_plane.h"

#include <algorithm>
#include <cmath>

#include "engine/shown/bodies/mesh_collider.h"
#include "engine/shown/models/renderer.h"
#include "engine/shown/new_asset.h"
#include "engine/time/clock.h"
#include "game/camera/looks/arena_looks.h"

namespace QM {
namespace {

using engine::Vec3;

// Grows and shrinks by whole steps, and never below one.
int SteppedCapacity(int capacity, int needed, int step) {
    // With steps of 64, a capacity of 64 and a need for 65 gives 128. It shrinks one step at a
    // time, and only if more than a step is spare: 192 with a need for 100 becomes 128, but 128
    // stays.
    if (needed + step < capacity) return std::max(capacity - step, step);
    return std::max(capacity < needed ? needed / step * step + step : capacity, step);
}

}  // namespace

void DecalInstanceList::RebuildIndices(int firstVertex) {
    const int count = static_cast<int>(m_Instances.size());
    const int length = SteppedCapacity(static_cast<int>(m_aIndices.size()), 6 * count, k_iIndexResizeIncrement);
    // Places left over stay 0, and a triangle with three equal corners draws nothing.
    m_aIndices.assign(static_cast<std::size_t>(length), 0);
    auto next = m_aIndices.begin();
    for (int decal = 0; decal < count; ++decal) {
        // Two triangles per decal: with firstVertex 8, the second decal gets 12, 13, 14 and 12,
        // 14, 15.
        for (const int corner : {0, 1, 2, 0, 2, 3}) *next++ = firstVertex + 4 * decal + corner;
    }
}

void DecalPlane::Describe(engine::TypeBuilder<DecalPlane>& type) {
    type.Class<engine::Component>("QM.DecalPlane");
}

void DecalPlane::OnStarted() {
    if (!ArenaLooks::IsInstanceCreated()) return SetEnabled(false);  // nobody watches
    for (const DecalType& type : DecalManager::Instance()->DecalTypes) {
        // Makes the lists for all types before the renderer gets its materials, so Place finds an
        // existing list and adds no part without a material.
        GetInstanceList(type.Mtl);
        // The plane works on its own copy. Placed decals point into this map, whose elements keep
        // their address.
        m_decalDict[type.Name] = type;
    }
    m_mesh = engine::MakeAsset<engine::Mesh>("Decals");
    auto* const filter = GetComponent<engine::MeshFilter>();
    (filter ? *filter : sceneObject().AddComponent<engine::MeshFilter>()).SetSharedMesh(*m_mesh);
    std::vector<engine::Ref<engine::Material>> materials;
    for (const DecalInstanceList& list : m_decalLists) materials.push_back(list.m_Mtl);
    sceneObject().AddComponent<engine::MeshRenderer>().SetSharedMaterials(std::move(materials));
}

DecalInstanceList& DecalPlane::GetInstanceList(engine::Ref<engine::Material> material) {
    const auto found = std::ranges::find(m_decalLists, material, &DecalInstanceList::m_Mtl);
    return found != m_decalLists.end() ? *found : m_decalLists.emplace_back(DecalInstanceList{material, {}, {}});
}

void DecalPlane::CreateDecal(std::string_view typeName, Vec3 pos, Vec3 normal) {
    // The name is copied because the entry outlasts the call, and the caller's text may not.
    m_decalQueue.push_back({std::string(typeName), pos, normal});
}

void DecalPlane::ToggleDecalCollider(bool enabled) {
    if (auto* const collider = GetComponent<engine::MeshCollider>()) collider->SetEnabled(enabled);
}

void DecalPlane::OnUpdate() {
    m_decalTimer += engine::Clock::DeltaTime();
    const auto isOver = [this](const DecalInstance& decal) { return decal.despawnTime < m_decalTimer; };
    // The |= keeps a flag that is already set and still runs the removal for each list.
    for (DecalInstanceList& list : m_decalLists) m_dirty |= std::erase_if(list.m_Instances, isOver) > 0;
    engine::GlobalShaderValues().SetFloat("_DecalTimer", m_decalTimer);
    if (!m_decalQueue.empty()) {
        // A burst of ten decals takes ten frames to appear, and each one's lifetime starts here,
        // not when it was asked for.
        Place(m_decalQueue.front());
        m_decalQueue.pop_front();
    }
    if (std::exchange(m_dirty, false)) RebuildMesh();
}

void DecalPlane::Place(const DecalQueueEntry& entry) {
    const auto found = m_decalDict.find(entry.m_typeName);
    // An unknown type name is dropped silently.
    if (found == m_decalDict.end()) return;
    const DecalType& type = found->second;
    // LookRotation needs a second direction that is not parallel to the normal, so near-vertical
    // normals, as on flat ground, use the z axis instead of y.
    const Vec3 normal = Normalized(entry.m_normal), across = std::abs(normal.y) > 0.9f ? Vec3{0, 0, 1} : Vec3{0, 1, 0};
    const float spin = m_random.Range(0.0f, 360.0f);
    // A lifetime of 5 becomes 3.75 to 6.25 seconds.
    const float lifetime = type.Lifetime * m_random.Range(0.75f, 1.25f);
    const float scale = m_random.Range(1 - type.SizeVariance, 1 + type.SizeVariance);
    const engine::Quat turned = engine::Quat::LookRotation(normal, across) * engine::Quat::AngleAxis(spin, {0, 0, 1});
    const auto corner = [&](float x, float y) {
        // Corners run from -1 to 1, two units across, hence half the scale.
        return entry.m_pos + turned * Vec3{x * type.Width, y * type.Height, 0} * (scale / 2);
    };
    std::array<Vec3, 4> corners{corner(-1, -1), corner(1, -1), corner(1, 1), corner(-1, 1)};
    // For a decal of 1 by 1 the reach is 0.05: each corner must lie within 0.025 above or below
    // the surface.
    if (!Fits(corners, normal, (type.Width + type.Height) * 0.025f)) return;
    // Only after Fits, which works in world space. Stored in the plane's space, the corners move
    // along with it.
    for (Vec3& place : corners) place = transform().InverseTransformPoint(place);
    GetInstanceList(type.Mtl).m_Instances.push_back({&type, corners, m_decalTimer, m_decalTimer + lifetime, {}});
    m_dirty = true;
}

// A collider that is asked by itself answers whether or not it is switched on.
bool DecalPlane::Fits(const std::array<Vec3, 4>& corners, Vec3 normal, float reach) const {
    // Placing happens in an update, when DecalManager has already switched the default plane's
    // collider off, so the collider has to be asked directly. Without one, nothing fits. A single
    // corner past the edge rejects the decal.
    const auto* const surface = GetComponent<engine::MeshCollider>();
    return surface && std::ranges::all_of(corners, [&](Vec3 corner) {
               const std::optional<float> distance = surface->Meets({corner + normal * (reach / 2), -normal});
               return distance && *distance <= reach;
           });
}

void DecalPlane::RebuildMesh() {
    int decals = 0;
    for (const DecalInstanceList& list : m_decalLists) decals += static_cast<int>(list.m_Instances.size());
    // The vertices get their room first, for all lists together, since the indices set below point
    // into them.
    ResizeVertices(decals);
    int part = 0, vertex = 0;
    for (DecalInstanceList& list : m_decalLists) {
        list.RebuildIndices(vertex);
        // The part number advances for empty lists too, or the later parts would get the wrong
        // material.
        m_mesh->SetTriangles(list.m_aIndices, part++);
        for (const DecalInstance& decal : list.m_Instances) {
            WriteVertices(decal, static_cast<std::size_t>(vertex));
            vertex += 4;
        }
    }
}

void DecalPlane::ResizeVertices(int decals) {
    const int capacity = static_cast<int>(m_mesh->vertices.size()) / 4;
    const int wanted = SteppedCapacity(capacity, decals, c_vertexResizeIncrement);
    if (wanted == capacity) return;
    const auto size = static_cast<std::size_t>(wanted) * 4;
    // This wipes every decal, so it is only for RebuildMesh, which writes them all again. Without
    // a resize, old vertices past the last decal remain, but no triangle uses them.
    m_mesh->vertices.assign(size, {});
    m_mesh->uv.assign(size, {});
    m_mesh->uv2.assign(size, {});
    m_mesh->colors.assign(size, {0, 0, 0, 0});
}

void DecalPlane::WriteVertices(const DecalInstance& decal, std::size_t first) {
    const DecalType& type = *decal.decalType;
    // In the same order as the corners made in Place.
    const engine::Vec2 uv[] = {{type.U0, type.V0}, {type.U1, type.V0}, {type.U1, type.V1}, {type.U0, type.V1}};
    for (std::size_t corner = 0; corner < 4; ++corner) {
        m_mesh->vertices[first + corner] = decal.avCorners[corner];
        m_mesh->uv[first + corner] = uv[corner];
        // The clock starts at 0, so -1 can't be mistaken for a spawn time and marks a decal that
        // doesn't fade in.
        m_mesh->uv2[first + corner] = {decal.despawnTime, type.FadeIn ? decal.spawnTime : -1};
        m_mesh->colors[first + corner] = decal.col;
    }
}

}  // namespace QM
