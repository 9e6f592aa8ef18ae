#include "game/sim/entities/entity.h"

#include <algorithm>

#include "game/sim/commands/action.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/entities/resource_bar.h"
#include "game/sim/grid/spatial_hash_grid.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/host/match_host.h"

const engine::EnumTable& EnumTableOf(EntitySpawnType) {
    static constexpr engine::EnumMember members[] = {
        {"Default", 0},    {"DefaultSkipVFX", 1}, {"GeneralTroopSpawner", 2},  {"RiftdoorSpawner", 3},
        {"UnitLoader", 4}, {"SpawnOnDeath", 5},   {"InactiveInsideSpawner", 6}};
    static constexpr engine::EnumTable table{"EntitySpawnType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(UnitSubTypes) {
    static constexpr engine::EnumMember members[] = {
        {"None", 0},     {"Hero", 1},       {"Ground", 2},     {"Troop", 4},   {"Air", 8},   {"Building", 16},
        {"Vehicle", 32}, {"Objective", 64}, {"Resource", 128}, {"Short", 256}, {"Tall", 512}};
    static constexpr engine::EnumTable table{"UnitSubTypes", members, true};
    return table;
}

void EntityHealth::Describe(engine::TypeBuilder<EntityHealth>& type) {
    type.Class<engine::Component>("EntityHealth");
    ENGINE_FIELDS(CollisionRadius, CollisionHeight, AttackableRadius);
}

void EntityCollider::Describe(engine::TypeBuilder<EntityCollider>& type) {
    type.Class<engine::Component>("EntityCollider");
    ENGINE_FIELDS(CollisionRadius);
}

void LockstepEntity::Describe(engine::TypeBuilder<LockstepEntity>& type) {
    type.Class<QM::Poolable>("LockstepEntity");
    ENGINE_FIELDS(m_dependentUnitIds, UnitSubtypes, m_unitInfoBarConfig, m_useParentsConfigIfEmpty);
}

LockstepEntity::LockstepEntity() : m_ref(std::make_unique<LockstepEntityReference>()) {}

LockstepEntity::~LockstepEntity() = default;

// --- Steps of its life

void LockstepEntity::PreInit() {
    m_markedForDestroy = false;
    m_stats = nullptr;
    m_statsOverridden = false;

    m_entityComponents = sceneObject().GetComponents<ComponentBase>();
    m_targetingData.clear();
    for (const ComponentBase* component : m_entityComponents) component->CollectTargetingPriorities(m_targetingData);

    m_attackable = GetComponent<EntityHealth>();
    m_isAttackable = m_attackable != nullptr;
    m_collider = GetComponent<EntityCollider>();
    m_hasCollider = m_collider != nullptr;
    m_resourceBar = GetComponent<LockstepResourceBar>();
    m_hasResourceBar = m_resourceBar != nullptr;
    m_actions = GetComponent<LockstepActions>();
    m_hasActions = m_actions != nullptr;
    if (m_hasActions) m_actions->Init(*this);

    m_behaviourTree = GetComponent<engine::BehaviourTree>();
    m_spawnType = EntitySpawnType::Default;
    m_groupIdx = -1;
}

void LockstepEntity::Init(LockstepEntity* parent, FixedVec3 target) {
    m_parent = parent;
    m_initialised = true;
    m_isTargetable = true;
    m_shouldBeLocalAvoided = true;

    if (m_unitInfoBarConfig && m_unitDefinition && (m_unitDefinition->IsSummon() || m_unitDefinition->IsSpell())) {
        Present([&](BattlePresentation& view) { view.ShowBar(*this, HUDBarType::LevelQualityBar); });
    }
    if (m_isAttackable) m_attackable->Init(*this);
    if (m_hasCollider) m_collider->Init(*this);
    if (m_hasResourceBar) m_resourceBar->Init(*this);
    Present([&](BattleLooks& looks) { looks.SetOwnerMaterials(*this, m_player && m_player->IsLocalPlayer()); });

    InitComponents(parent, target);
    UpdateCurrentlyOccupiedTile();
}

void LockstepEntity::InitComponents(LockstepEntity* parent, FixedVec3 target) {
    for (ComponentBase* component : m_entityComponents) {
        component->Init(this, parent ? parent->Ref() : nullptr, target, m_entityMgr, m_player, Fixed::One);
    }
}

void LockstepEntity::DeInit() {
    m_initialised = false;
    ClearCurrentlyOccupiedTile();
    for (ComponentBase* component : m_entityComponents) component->DeInit();
    m_entityComponents.clear();
    if (m_isAttackable) m_attackable->Deinit();
    m_attackable = nullptr;
    m_isAttackable = false;
    m_actions = nullptr;
    m_hasActions = false;
    m_collider = nullptr;
    m_hasCollider = false;
}

void LockstepEntity::LockstepSimulate(Fixed timeStep) {
    Position.BeforeSimulate();
    Orientation.BeforeSimulate();
    if (engine::BehaviourTree* tree = m_behaviourTree.Get()) tree->Tick();
    if (m_hasResourceBar) m_resourceBar->LockstepSimulate(timeStep);
    LockstepSimulateComponents(timeStep);
}

void LockstepEntity::LockstepSimulateComponents(Fixed timeStep) {
    for (ComponentBase* component : m_entityComponents) component->LockstepSimulate(timeStep);
}

void LockstepEntity::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    hash.Add(Position.CalcHashForSyncCheck(), EntitySyncHashID::Position);
    hash.Add(Orientation.CalcHashForSyncCheck(), EntitySyncHashID::Orientation);
    hash.Add(m_groupIdx, EntitySyncHashID::UnitGroupIdx);
    if (m_isAttackable) {
        hash.Add(m_attackable->m_initialHP.RawValue, EntitySyncHashID::Attackable);
        hash.Add(m_attackable->m_currentHP.RawValue, EntitySyncHashID::Attackable);
    }
    if (m_hasResourceBar) hash.Add(m_resourceBar->CalcHashForSyncCheck(), EntitySyncHashID::ResourceBar);
    for (ComponentBase* component : m_entityComponents) component->CalcHashForSyncCheck(hash);
}

Fixed LockstepEntity::GetRadius() const {
    return m_isAttackable ? m_attackable->CollisionRadius : Fixed::Zero;
}

void LockstepEntity::RegisterWithEntityManager(LockstepEntity* parent, FixedVec3 target) {
    LockstepManager::Instance()->EntityManager()->RegisterEntity(*this, parent, target);
}

void LockstepEntity::UnregisterWithEntityManager() {
    if (LockstepEntityManager* manager = LockstepManager::CurrentEntityManager()) manager->UnregisterEntity(*this);
}

void LockstepEntity::SetEntityId(std::int32_t id) {
    m_entityId = id;
    m_entityMgr = LockstepManager::CurrentEntityManager();
}

void LockstepEntity::UnregisterCollider() {
    ClearCurrentlyOccupiedTile();
    if (m_entityMgr) m_entityMgr->UnregisterCollider(*this);
}

// --- Place

void LockstepEntity::UpdateCurrentlyOccupiedTile() {
    SpatialHashGrid* grid = MatchHost::Get().GetSpatialGrid();
    if (!grid) return;
    int tx, ty;
    grid->WorldToTileCoords_Fixed(Position.Current().x, Position.Current().z, tx, ty);
    SpatialHashTile* tile = grid->GetTileAt(tx, ty);
    if (tile == m_curSpatialTile) return;
    ClearCurrentlyOccupiedTile();
    if (tile) tile->m_entsHere.push_back(this);
    m_curSpatialTile = tile;
}

void LockstepEntity::ClearCurrentlyOccupiedTile() {
    if (!m_curSpatialTile) return;
    std::erase(m_curSpatialTile->m_entsHere, this);
    m_curSpatialTile = nullptr;
}

// --- Who it is

LockstepEntity* LockstepEntity::Parent() const {
    return m_parent.Get();
}

void LockstepEntity::SetParentEntity(LockstepEntity* parent) {
    m_parent = parent;
}

void LockstepEntity::SetFaction(EntityFaction faction, bool targetFactionsIncludesNeutral, bool targetOwnFaction) {
    m_faction = faction;
    m_targetFactions = targetOwnFaction ? EntityFactionSet::Everything() : EntityFactionSet::EverythingExcept(faction);
    if (!targetFactionsIncludesNeutral) m_targetFactions.Remove(EntityFaction::Neutral);
}

EntityFactionSet LockstepEntity::TargetFactions() const {
    return m_targetAnyFaction ? EntityFactionSet::Everything() : m_targetFactions;
}

// --- Definition and stats

void LockstepEntity::ApplyUnitDefinition(const UnitDefinition* definition) {
    m_unitDefinition = definition;
    if (!m_stats) m_stats = UnitSource::Get().CreateStats(*this, nullptr);
    if (m_hasResourceBar) m_resourceBar->ApplyUnitDefinition(definition);
    for (ComponentBase* component : m_entityComponents) component->ApplyUnitDefinition(definition);

    using Type = UnitDefinition::UnitType;
    const Type type = definition->GetUnitType();
    if (type == Type::None || type == Type::Group) return;
    m_impactAudioID =
        "Impact_" + std::string(engine::EnumName(type)) + (m_player && m_player->IsLocalPlayer() ? "_Ally" : "_Enemy");
}

void LockstepEntity::SetOverrideStats(UnitStatsInfoPtr statsInfo) {
    m_stats = UnitSource::Get().CreateStats(*this, std::move(statsInfo));
    m_statsOverridden = true;
}

std::string LockstepEntity::UnitId() const {
    return m_unitDefinition ? m_unitDefinition->UnitId() : std::string();
}

QM::QMDataObjectPtr LockstepEntity::HeroAbilityDef() const {
    return m_unitDefinition ? m_unitDefinition->HeroAbilityDef() : nullptr;
}

std::optional<Fixed> LockstepEntity::TryGetStatValueAsFixed(UnitStatType type) const {
    return m_stats ? m_stats->GetStatValue(type, *this, std::nullopt) : std::nullopt;
}

Fixed LockstepEntity::GetStatValueAsFixed(UnitStatType type, std::optional<Fixed> fallback) const {
    return TryGetStatValueAsFixed(type).value_or(fallback.value_or(Fixed::Zero));
}

std::optional<float> LockstepEntity::TryGetStatValueAsFloat(UnitStatType type) const {
    const std::optional<Fixed> value = TryGetStatValueAsFixed(type);
    if (!value) return std::nullopt;
    return value->FloatValue();
}

float LockstepEntity::GetStatValueAsFloat(UnitStatType type, std::optional<float> fallback) const {
    const Fixed whole = Fixed::CreateFromInt(static_cast<int>(fallback.value_or(0.0f)));
    return GetStatValueAsFixed(type, whole).FloatValue();
}

std::optional<int> LockstepEntity::TryGetStatValueAsInt(UnitStatType type) const {
    const std::optional<Fixed> value = TryGetStatValueAsFixed(type);
    if (!value) return std::nullopt;
    return Fixed::RoundToInt(*value);
}

int LockstepEntity::GetStatValueAsInt(UnitStatType type, std::optional<int> fallback) const {
    return Fixed::RoundToInt(GetStatValueAsFixed(type, Fixed::CreateFromInt(fallback.value_or(0))));
}

FixedVec3 LockstepEntity::GetShootPosLocal() const {
    if (!m_isAttackable) return FixedVec3();
    QM::Random& random = LockstepManager::Instance()->GameRNG();
    const Fixed outwards = random.Range01();
    const Fixed upwards = random.Range01();
    const Fixed around = random.Range01();
    const Fixed radius = (outwards * m_attackable->CollisionRadius) * Fixed::Half;
    const Fixed height = ((Fixed::Half + upwards) * Fixed::Half) * m_attackable->CollisionHeight;
    const Fixed angle = (around * Fixed::Pi_BRads) * 2;
    return FixedVec3(radius * Fixed::Sin(angle), height, radius * Fixed::Cos(angle));
}

engine::Vec3 LockstepEntity::GetBlobShadowWorldPos(int id) const {
    if (!m_isAttackable) return {};
    engine::Vec3 place = m_attackable->BlobShadowWorldPos(id);
    place.y = m_hasCollider ? m_collider->GroundHeight().FloatValue() : 0;
    return place;
}

// --- Info bars of the HUD

engine::Asset* LockstepEntity::FindUnitInfoBarFromEnt(const LockstepEntity* entity) {
    while (true) {
        if (engine::Asset* own = entity->m_unitInfoBarConfig.Get()) return own;
        const LockstepEntity* parent = entity->Parent();
        if (!entity->m_useParentsConfigIfEmpty || !parent || parent->IsPlayerDeck())
            return entity->AdditionalBarConfig();
        entity = parent;
    }
}
