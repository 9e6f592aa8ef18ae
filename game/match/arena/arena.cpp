/*
 * Prepares a loaded arena for its match and animates the environment's effects. OnStarted hands
 * the arena to the game manager; Init turns or mirrors the view for the local player, makes it the
 * parent of active pooled objects, combines static meshes, registers the spawn zones and sets up
 * the decals. OnUpdate runs apart from this and advances four timers that it passes to the
 * shaders.
 */
#include "game/match/arena/arena.h"

#include <numbers>

#include "engine/shown/materials/shader_values.h"
#include "engine/time/clock.h"
#include "game/core/pools/pool_manager.h"
#include "game/match/arena/capture_point.h"
#include "game/match/arena/spawn_point.h"
#include "game/match/flow/game_manager.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/battle_presentation.h"

namespace {

// Drops empty references and keeps the order of the others: A, empty, B gives A, B.
template <class T>
std::vector<T*> Existing(const std::vector<engine::Ref<T>>& references) {
    std::vector<T*> present;
    for (const engine::Ref<T>& reference : references) {
        if (T* object = reference.Get()) present.push_back(object);
    }
    return present;
}

}  // namespace

const engine::EnumTable& EnumTableOf(Arena::FlipMode) {
    static constexpr engine::EnumMember members[] = {{"Rotate", 0}, {"MirrorZ", 1}};
    static constexpr engine::EnumTable table{"Arena.FlipMode", members};
    return table;
}

void Arena::Describe(engine::TypeBuilder<Arena>& type) {
    type.Class<engine::Component>("Arena");
    ENGINE_FIELDS(m_flipMode, m_gameplayViewTransform, m_envGrid, m_spatialGrid, m_appealMap, m_territoryGrid,
                  m_territoryManager, m_waypointContainer, m_collisionPolyManager, m_parentsToStaticBatch,
                  m_enableOnlyForIntroAndOutro, m_decalPlane, m_spawnPointsSpawnedOnInit, m_spawnZones);
}

void Arena::OnStarted() {
    GameManager::Instance()->InitGame(*this);
}

void Arena::OnDestroyed() {
    ApplicationFlow::Get().OnUnloadArena();
}

void Arena::Init() {
    m_isFlipped = false;
    // SetFlipped dereferences this transform, so an arena without one stays unflipped.
    if (m_gameplayViewTransform) {
        const MatchHost& match = MatchHost::Get();
        // Around one table the second device looks from the other side.
        const int flippedIndex = !match.IsBluetoothArMatch() || match.IsArHost() ? 1 : 0;
        // Normally player 1 gets the flipped field and player 0 the plain one. On the device that
        // joins a Bluetooth AR match it is the reverse: there player 0 is flipped.
        SetFlipped(match.LocalPlayer()->PlayerIdx() == flippedIndex);
    }
    QM::PoolManager::Instance()->SetActiveObjectParent(m_gameplayViewTransform.Get());
    for (engine::SceneObject* root : Existing(m_parentsToStaticBatch)) MatchView::Get().CombineStaticMeshes(*root);
    RegisterSpawnZones();
    BattleLooks::Get().InitDecals(m_decalPlane.Get());
}

void Arena::RegisterSpawnZones() {
    LockstepEntityManager& entities = *LockstepManager::Instance()->EntityManager();
    // Cleared so that a second call does not keep an earlier point when no zone has one now.
    m_riftdoorCapturePoint = nullptr;
    for (SpawnZone* zone : Existing(m_spawnZones)) {
        entities.RegisterEntity(*zone, nullptr, FixedVec3::Zero);
        CapturePoint* point = zone->GetComponent<CapturePoint>();
        if (!point) continue;
        entities.RegisterEntity(*point, nullptr, FixedVec3::Zero);
        m_riftdoorCapturePoint = point;
    }
}

// Sets absolute values, so repeating a call with the same argument changes nothing further. Rotate
// makes a half turn about y, while MirrorZ negates z, which also swaps left- and right-handedness;
// m_isMirrored is true only for the latter. The view's whole local rotation or scale is
// overwritten, and m_mirrorScale takes the resulting scale, {1, 1, -1} when mirrored.
void Arena::SetFlipped(bool flipped) {
    m_isFlipped = flipped;
    m_isMirrored = flipped && m_flipMode == FlipMode::MirrorZ;
    engine::Transform& view = *m_gameplayViewTransform;
    if (m_flipMode == FlipMode::Rotate) {
        view.SetLocalRotation(engine::Quat::Euler({0, flipped ? 180.0f : 0.0f, 0}));
    } else {
        view.SetLocalScale({1, 1, flipped ? -1.0f : 1.0f});
    }
    m_mirrorScale = view.LocalScale();
}

void Arena::EnableIntroOutroObjects(bool enable) {
    for (engine::SceneObject* object : Existing(m_enableOnlyForIntroAndOutro)) object->SetActive(enable);
}

std::vector<SpawnPoint*> Arena::GetInitSpawnPoints() const {
    return Existing(m_spawnPointsSpawnedOnInit);
}

std::vector<SpawnZone*> Arena::GetSpawnZones() const {
    return Existing(m_spawnZones);
}

void Arena::OnUpdate() {
    constexpr std::array<float, 4> c_speeds = {1.0f / 20, 1, 2, 3};
    constexpr float c_fullTurn = 2 * std::numbers::pi_v<float>;
    for (std::size_t i = 0; i < m_envEffectTimer.size(); ++i) {
        float& timer = m_envEffectTimer[i];
        timer += engine::Clock::DeltaTime() * c_speeds[i];
        // Subtracting keeps the remainder, so a periodic effect runs on without a jump: 6.2 plus
        // 0.5 is 6.7, which becomes about 0.417. One subtraction is enough while a step is below a
        // full turn, which at speed 3 means frames shorter than about 2.09 seconds.
        if (timer > c_fullTurn) timer -= c_fullTurn;
    }
    static const engine::NameHash property("_EnvEffectTimer");
    const auto& [x, y, z, w] = m_envEffectTimer;
    engine::GlobalShaderValues().SetVector(property, {x, y, z, w});
}
