#include "game/camera/looks/decal_manager.h"

#include "engine/shown/bodies/collider.h"
#include "game/camera/looks/decal_plane.h"

namespace QM {

void DecalType::Describe(engine::TypeBuilder<DecalType>& type) {
    type.Record("QM.DecalType");
    type.Field("Name", &DecalType::Name);
    type.Field("Mtl", &DecalType::Mtl);
    type.Field("U0", &DecalType::U0);
    type.Field("U1", &DecalType::U1);
    type.Field("V0", &DecalType::V0);
    type.Field("V1", &DecalType::V1);
    type.Field("Width", &DecalType::Width);
    type.Field("Height", &DecalType::Height);
    type.Field("SizeVariance", &DecalType::SizeVariance);
    type.Field("Lifetime", &DecalType::Lifetime);
    type.Field("FadeIn", &DecalType::FadeIn);
    type.Field("ProbeLit", &DecalType::ProbeLit);
}

void DecalManager::Describe(engine::TypeBuilder<DecalManager>& type) {
    type.Class<Singleton<DecalManager>>("QM.DecalManager");
    type.Field("DecalTypes", &DecalManager::DecalTypes);
    type.Field("DecalLayerMask", &DecalManager::DecalLayerMask);
}

void DecalManager::Init(DecalPlane* defaultDecalPlane) {
    m_defaultDecalPlane = defaultDecalPlane;
    if (m_defaultDecalPlane) m_defaultDecalPlane->ToggleDecalCollider(false);
}

void DecalManager::SpawnDecal(std::string_view typeName, engine::Vec3 pos, engine::Vec3 normal, float maxRange) {
    if (m_defaultDecalPlane) m_defaultDecalPlane->ToggleDecalCollider(true);
    const auto hit = engine::FirstHit({pos + normal * (maxRange / 2), -normal}, maxRange, DecalLayerMask);
    DecalPlane* const plane = hit ? hit->collider->GetComponent<DecalPlane>() : nullptr;
    if (plane) SpawnDecal(typeName, pos, normal, *plane);
    if (m_defaultDecalPlane) m_defaultDecalPlane->ToggleDecalCollider(false);
}

void DecalManager::SpawnDecal(std::string_view typeName, engine::Vec3 pos, engine::Vec3 normal, DecalPlane& plane) {
    plane.CreateDecal(typeName, pos, normal);
}

}  // namespace QM
