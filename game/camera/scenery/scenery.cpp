/*
 * Turns each scenery part into a mesh when it is created, and supplies the colours and the noise
 * that parts build with. A part looks for the Scenery above it, has its subclass fill a new mesh,
 * then shows that through a filter and a renderer with the shared material.
 */
#include "game/camera/scenery/scenery.h"

#include <cmath>

#include "engine/objects/scene_object.h"
#include "engine/shown/models/renderer.h"
#include "engine/shown/models/still_mesh.h"
#include "engine/shown/new_asset.h"
#include "game/camera/battle/camera_math.h"

void engine::FieldKind<SceneryPaints>::Load(const ContentNode& node, SceneryPaints& paints, Loading& loading) {
    // Loaded apart and then laid over what is there: if grass and stone are known and the file
    // names only stone, grass keeps its colour.
    SceneryPaints named;
    FieldKind<decltype(named.colors)>::Load(node, named.colors, loading);
    for (const auto& [name, color] : named.colors) paints.colors[name] = color;
}

void Scenery::Describe(engine::TypeBuilder<Scenery>& type) {
    type.Class<engine::Component>("Scenery");
    ENGINE_FIELDS(m_paints, m_material);
}

engine::Color Scenery::Paint(const std::string& name) const {
    const auto found = m_paints.colors.find(name);
    return found == m_paints.colors.end() ? engine::Color() : found->second;
}

void SceneryPart::Describe(engine::TypeBuilder<SceneryPart>& type) {
    type.Class<engine::Component>("SceneryPart");
    ENGINE_FIELDS(m_castsShadows);
}

const Scenery* SceneryPart::Root() const {
    return sceneObject().GetComponentAbove<Scenery>(engine::Inactive::Include);
}

void SceneryPart::OnCreated() {
    const Scenery* const scenery = Root();
    if (!scenery) return;
    // The part owns this mesh and destroys it in OnDestroyed.
    m_mesh = engine::NewAsset<engine::StillMesh>(Name());
    Build(*scenery, *m_mesh);
    sceneObject().AddComponent<engine::MeshFilter>().SetSharedMesh(m_mesh);
    auto& renderer = sceneObject().AddComponent<engine::MeshRenderer>();
    renderer.SetSharedMaterial(scenery->SharedMaterial());
    renderer.SetCastsShadows(m_castsShadows);
}

void SceneryPart::OnDestroyed() {
    engine::Destroy(m_mesh.Get());
}

float SceneryNoise::At(int x, int y, int z) {
    // Unsigned, so that negative inputs and overflow wrap in a defined way.
    std::uint32_t mixed = static_cast<std::uint32_t>(x) * 0x9E3779B1u + static_cast<std::uint32_t>(y) * 0x85EBCA77u +
                          static_cast<std::uint32_t>(z) * 0xC2B2AE3Du;
    mixed = (mixed ^ (mixed >> 15)) * 0x2C1B3C6Du;
    mixed = (mixed ^ (mixed >> 12)) * 0x297A2D39u;
    // The upper 24 bits fit a float exactly; divided by 2^23, less 1, they run from -1 to just
    // below 1.
    return static_cast<float>((mixed ^ (mixed >> 15)) >> 8) / (1 << 23) - 1;
}

float SceneryNoise::Rolling(engine::Vec2 place, float size) {
    const engine::Vec2 cell = place / size;
    // Floor, not truncation, keeps the fraction between 0 and 1 below zero as well: -0.5 lies in
    // cell -1, halfway across. Size must not be 0.
    const int x = static_cast<int>(std::floor(cell.x)), y = static_cast<int>(std::floor(cell.y));
    const float across = CameraMath::SmoothStep(cell.x - static_cast<float>(x));
    const auto row = [&](int at) { return engine::Lerp(At(x, at, 0), At(x + 1, at, 0), across); };
    return engine::Lerp(row(y), row(y + 1), CameraMath::SmoothStep(cell.y - static_cast<float>(y)));
}

engine::Color32 SceneryNoise::Shaded(engine::Color color, float brightness) {
    return engine::ToColor32({color.r * brightness, color.g * brightness, color.b * brightness, 1});
}
