/*
 * Carries out what the simulation asks to be shown, by passing it on to the components and
 * managers that draw it. It registers itself as the BattleLooks when created and withdraws when
 * destroyed. Looks of a unit go to the material effects on its object, or on a tower's models,
 * while shadows, decals and pooled effects go to their own managers. The component stays disabled
 * except between the start of a match and the next late update, when it rehearses the drawing
 * once.
 */
#include "game/camera/looks/arena_looks.h"

#include "engine/window/rehearsal.h"
#include "game/ar/session/toggle_scale_ar.h"
#include "game/battleview/effects/effect_carrier.h"
#include "game/camera/looks/decal_plane.h"
#include "game/camera/looks/material_fx_manager.h"
#include "game/camera/looks/player_material_swapper.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/match/players/player.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_tower.h"

namespace {

// A tower has one on each of its models, everybody else on the entity itself.
std::vector<MaterialFXManager*> MaterialEffectsOf(LockstepEntity& entity) {
    // Models that are switched off are included, so a tower's hidden model already has the right
    // look when its turn comes.
    if (!dynamic_cast<UnitTower*>(&entity)) return entity.sceneObject().GetComponents<MaterialFXManager>();
    return entity.sceneObject().GetComponentsBelow<MaterialFXManager>(engine::Inactive::Include);
}

// Here, and not on the attacker's timeline: a bullet lands later than that knows.
void ShowSparks(LockstepEntity& unit) {
    auto* const effects = unit.GetComponent<UnitEffectsManager>();
    const LockstepAttackable* const health = LockstepAttackable::Of(unit);
    if (!effects || !health) return;
    // The sparks sit at 60 percent of the collision height: 1.2 above the unit's position for a
    // height of 2.
    const engine::Vec3 chest{0, health->CollisionHeight.FloatValue() * 0.6f, 0};
    effects->PlayEffectGroup("Hit", unit.Position.Interpolated() + chest);
}

}  // namespace

void ArenaLooks::Describe(engine::TypeBuilder<ArenaLooks>& type) {
    type.Class<QM::SceneSingleton<ArenaLooks>>("ArenaLooks");
}

void ArenaLooks::OnCreated() {
    OnAwake(this);
    BattleLooks::Set(this);
    // Disabled, it gets no late update until OnMatchStart enables it.
    SetEnabled(false);
    QM::Messaging::AddListener(Messages::OnMatchStart, this, &ArenaLooks::OnMatchStart);
}

ArenaLooks::~ArenaLooks() {
    // Another instance may have registered since; without this test, the old one would remove its
    // successor on leaving.
    if (&BattleLooks::Get() == this) BattleLooks::Set(nullptr);
}

// Once, when the hands are dealt and the intro is about to show: no first flash or card waits for its program.
void ArenaLooks::OnLateUpdate() {
    // Switching itself off is what limits the rehearsal to one frame per match start.
    SetEnabled(false);
    engine::RehearseDrawing();
}

// --- Units

void ArenaLooks::SetOwnerMaterials(LockstepEntity& entity, bool isLocalPlayer) {
    if (auto* const swapper = entity.GetComponent<PlayerMaterialSwapper>()) swapper->Setup(isLocalPlayer);
    for (MaterialFXManager* const effects : MaterialEffectsOf(entity)) {
        // For anything but a tower all effects are on the entity itself, so the rest of the loop
        // concerns tower models alone.
        if (&effects->sceneObject() == &entity.sceneObject()) continue;  // the entity initialises that one
        // The owner's materials go on first, then the renderers are gathered, and only then does
        // the effects' life begin.
        if (auto* const swapper = effects->GetComponent<PlayerMaterialSwapper>()) swapper->Setup(isLocalPlayer);
        effects->FindAndSetRenderers();
        effects->BeginLife();
    }
}

// Like the reveal and the dissolve below, this reaches all models of a tower, shown or not, and
// does nothing for a unit without material effects.
void ArenaLooks::SetFrozenLook(LockstepEntity& unit, FreezeStyle style) {
    for (MaterialFXManager* const effects : MaterialEffectsOf(unit)) effects->SetFrozen(style);
}

void ArenaLooks::StartReveal(LockstepEntity& unit, float seconds) {
    for (MaterialFXManager* const effects : MaterialEffectsOf(unit)) effects->StartReveal(seconds);
}

void ArenaLooks::StartDissolve(LockstepEntity& unit, float seconds) {
    for (MaterialFXManager* const effects : MaterialEffectsOf(unit)) effects->StartDissolve(seconds);
}

void ArenaLooks::FlashHit(LockstepEntity& unit, HitFXStyle style) {
    ShowSparks(unit);
    const auto* const owner = dynamic_cast<const Player*>(unit.Player());
    // A unit whose owner is not a Player takes the colours of its faction. If no colours are
    // found, the flash is left out, but the sparks have been shown already.
    const TeamColors* const colors =
        owner ? owner->GetTeamColors() : GameManager::Instance()->GetTeamColours(unit.Faction());
    const auto* const tower = dynamic_cast<const UnitTower*>(&unit);
    // Only the model in view flashes. Without an active model, a tower has no flash.
    const engine::SceneObject* const model = tower ? tower->ActiveModel() : &unit.sceneObject();
    MaterialFXManager* const effects = model ? model->GetComponent<MaterialFXManager>() : nullptr;
    if (effects && colors) effects->TriggerFlash(style, *colors);
}

// What is below it: the tower switches the object itself. It changes in the middle of a battle, too.
void ArenaLooks::ShowOnlyInView(engine::SceneObject& object, bool augmentedReality) {
    for (const engine::Ref<engine::SceneObject>& child : object.Children())
        child->AddComponent<ToggleScaleAR>().SetShowWhenInAR(augmentedReality);
}

// --- The ground

void ArenaLooks::AddBlobShadow(LockstepEntity& entity, int id, float width, float length) {
    if (!BlobShadowManager::IsInstanceCreated()) return;
    // Entries whose entity went away without a release are swept out here. Calling front() needs a
    // filled list, which holds because an entry is made only by the push_back below.
    std::erase_if(m_blobs, [](const auto& blobs) { return !blobs.second.front()->m_entityRef; });  // left unhurt
    const auto blob = BlobShadowManager::Instance()->AllocBlobShadow(entity, id, width, length);
    m_blobs[entity.EntityId()].push_back(blob);
}

void ArenaLooks::ReleaseBlobShadows(LockstepEntity& entity) {
    // The whole entry must leave the map: the release empties its slots, and the sweep in
    // AddBlobShadow would otherwise follow a null pointer.
    if (auto blobs = m_blobs.extract(entity.EntityId())) BlobShadowManager::ReleaseBlobShadow(blobs.mapped());
}

void ArenaLooks::ClearBlobShadows() {
    // Both lists have to let go, since they share the blobs. The shadows vanish without fading.
    m_blobs.clear();
    if (BlobShadowManager::IsInstanceCreated()) BlobShadowManager::Instance()->Clear();
}

void ArenaLooks::InitDecals(engine::Component* decalPlane) {
    // Without a component, or without a DecalPlane beside it, there is no default plane.
    QM::DecalManager::Instance()->Init(decalPlane ? decalPlane->GetComponent<QM::DecalPlane>() : nullptr);
}

void ArenaLooks::SpawnDecal(std::string_view typeName, engine::Vec3 gameplayPosition) {
    // The search for a plane takes place in the world, so the position is converted first. With
    // the normal upwards and a range of 1, it runs from 0.5 above the place to 0.5 below.
    const engine::Vec3 place = GameManager::GameplayToWorldMatrix().Point(gameplayPosition);
    QM::DecalManager::Instance()->SpawnDecal(typeName, place, {0, 1, 0}, 1.0f);
}

void ArenaLooks::ShowEffect(const engine::SceneObject& effect, engine::Vec3 gameplayPosition) {
    QM::PoolManager::AllocFromPool(effect, QM::PoolManager::Group::FX, gameplayPosition, {});
}

void ArenaLooks::ShowEffectOn(const engine::SceneObject& effect, LockstepEntity& entity) {
    EffectCarrier::Attach(QM::PoolManager::AllocFromPool(effect, QM::PoolManager::Group::FX), entity.transform());
}
