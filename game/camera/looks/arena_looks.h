#pragma once

#include <map>

#include "game/ar/session/ar_view.h"
#include "game/camera/looks/blob_shadow_manager.h"
#include "game/sim/host/battle_presentation.h"

// Shows what the simulation tells of a battle, for as long as the scene that holds it is loaded. Where there is none,
// nobody watches, and units and ground spare themselves the work.
class ArenaLooks : public QM::SceneSingleton<ArenaLooks>, public BattleLooks {
public:
    static void Describe(engine::TypeBuilder<ArenaLooks>& type);
    ~ArenaLooks() override;

    bool IsWatched() const override { return true; }
    void SetOwnerMaterials(LockstepEntity& entity, bool isLocalPlayer) override;
    void SetFrozenLook(LockstepEntity& unit, FreezeStyle style) override;
    void StartReveal(LockstepEntity& unit, float seconds) override;
    void StartDissolve(LockstepEntity& unit, float seconds) override;
    void FlashHit(LockstepEntity& unit, HitFXStyle style) override;
    bool IsARActive() const override { return ARView::IsOn(); }
    void ShowOnlyInView(engine::SceneObject& object, bool augmentedReality) override;

    void AddBlobShadow(LockstepEntity& entity, int id, float width, float length) override;
    void ReleaseBlobShadows(LockstepEntity& entity) override;
    void ClearBlobShadows() override;
    void InitDecals(engine::Component* decalPlane) override;
    void SpawnDecal(std::string_view typeName, engine::Vec3 gameplayPosition) override;
    void ShowEffect(const engine::SceneObject& effect, engine::Vec3 gameplayPosition) override;
    void ShowEffectOn(const engine::SceneObject& effect, LockstepEntity& entity) override;

    void OnCreated() override;
    void OnLateUpdate() override;

private:
    void OnMatchStart() { SetEnabled(true); }

    std::map<int, BlobShadowManager::Blobs> m_blobs;  // by the entity's id
};
