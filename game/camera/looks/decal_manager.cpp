/*
 * Finds the surface under a place with a short ray and hands the decal to the DecalPlane there.
 * The default plane's collider is switched on only during that search. Init has to come before a
 * spawn that relies on the default plane.
 */
#include "game/camera/looks/decal_manager.h"

#include "engine/shown/bodies/collider.h"
#include "game/camera/looks/decal_plane.h"

namespace QM {

void DecalType::Describe(engine::TypeBuilder<DecalType>& type) {
    type.Record("QM.DecalType");
    ENGINE_FIELDS(Name, Mtl, U0, U1, V0, V1, Width, Height, SizeVariance, Lifetime, FadeIn, ProbeLit);
}

void DecalManager::Describe(engine::TypeBuilder<DecalManager>& type) {
    type.Class<Singleton<DecalManager>>("QM.DecalManager");
    ENGINE_FIELDS(DecalTypes, DecalLayerMask);
}

void DecalManager::Init(DecalPlane* defaultDecalPlane) {
    m_defaultDecalPlane = defaultDecalPlane;
    if (m_defaultDecalPlane) m_defaultDecalPlane->ToggleDecalCollider(false);
}

void DecalManager::SpawnDecal(std::string_view typeName, engine::Vec3 pos, engine::Vec3 normal, float maxRange) {
    if (m_defaultDecalPlane) m_defaultDecalPlane->ToggleDecalCollider(true);
    // The ray starts half the range out along the normal. Only the first collider counts: if it
    // has no DecalPlane, there is no decal, even with a plane behind it.
    const auto hit = engine::FirstHit({pos + normal * (maxRange / 2), -normal}, maxRange, DecalLayerMask);
    DecalPlane* const plane = hit ? hit->collider->GetComponent<DecalPlane>() : nullptr;
    if (plane) SpawnDecal(typeName, pos, normal, *plane);
    if (m_defaultDecalPlane) m_defaultDecalPlane->ToggleDecalCollider(false);
}

void DecalManager::SpawnDecal(std::string_view typeName, engine::Vec3 pos, engine::Vec3 normal, DecalPlane& plane) {
    // This only queues the decal; the plane may still turn it down later.
    plane.CreateDecal(typeName, pos, normal);
}

}  // namespace QM
