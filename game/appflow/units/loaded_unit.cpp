/*
 * Brings one unit of a match from its bundle to entities on the field. UpdateLoading is polled
 * until it returns false; when the container arrives, TakeContainer makes the template, fills its
 * pool and begins the sound. Spawn copies entities from that template and gives them owner,
 * faction, stats and definition. The stat data is a bare pointer into this container or, once
 * borrowed, into another unit's, so it holds only as long as that container does.
 */
#include "game/appflow/units/loaded_unit.h"

#include "engine/objects/layers.h"
#include "game/audio/mix/audio_controller_assistant.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/core/pools/pool_manager.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/stats/unit_stats.h"

namespace {

// None for an index that no player has, which Spawn takes as a unit without an owner.
MatchPlayer* PlayerWithIndex(int playerIdx) {
    for (MatchPlayer* player : MatchHost::Get().Players()) {
        if (player->PlayerIdx() == playerIdx) return player;
    }
    return nullptr;
}

void PutOnLayer(engine::SceneObject& object, int layer) {
    object.SetLayer(layer);
    for (const auto& child : object.Children()) PutOnLayer(*child, layer);
}

}  // namespace

LoadedUnit::LoadedUnit(std::string unitId, const UnitDefinition* definition, std::string bundleName,
                       engine::SceneObject& categoryRoot)
    : m_unitId(std::move(unitId)),
      m_unitDef(definition),
      m_unitCategoryRoot(categoryRoot),
      m_load(std::move(bundleName), m_unitId, engine::TypeInfo::Of<UnitContainer>()) {}

bool LoadedUnit::UpdateLoading() {
    if (!m_load.Poll()) return true;
    // m_container marks that this is done, so the template, the pool and the sound are made once
    // however often this is polled.
    if (!m_container) TakeContainer(static_cast<UnitContainer&>(*m_load.Asset()));
    // A sound that is missing or has failed doesn't hold up the match; only one still loading
    // does.
    return m_audioLoader && m_audioLoader->CurrentState == AudioControllerLoader::State::Loading;
}

void LoadedUnit::TakeContainer(UnitContainer& container) {
    m_container = container;
    // Stat data borrowed before the container arrived stays in place.
    if (!m_statDataContainer) m_statDataContainer = &container.UnitStatsDataContainer;
    if (container.m_inGameTemplate) {
        m_templateInstance = engine::Instantiate(*container.m_inGameTemplate, m_unitCategoryRoot.Get());
        m_templateInstance->SetName(m_unitId);
        PutOnLayer(*m_templateInstance, engine::LayerByName("Units"));
        const int count = container.m_numToPreAlloc;
        // A count of 4 gives the pool the numbers 4 and 8; with 0 no pool is prepared.
        if (count > 0) QM::PoolManager::InitPool(*m_templateInstance, count, count * 2);
    }
    if (AudioDirector_QM::IsInstanceValid()) {
        m_audioLoader = AudioControllerAssistant::Instance()->LoadAudioController(container.m_audioController,
                                                                                  c_audioControllerGroup);
    }
}

void LoadedUnit::OnUnload() {
    // The template was copied from the container, so it goes before the container's bundle is
    // released.
    if (m_templateInstance) engine::Destroy(m_templateInstance.Get());
    m_load.Release();
    // The pointer may lead into the container just released.
    m_statDataContainer = nullptr;
    if (AudioControllerAssistant::IsInstanceValid())
        AudioControllerAssistant::Instance()->UnloadAudioController(m_audioLoader);
}

std::vector<std::string> LoadedUnit::GetDependentUnitIds() const {
    // Before loading there is no template, so an empty list doesn't yet mean that the unit depends
    // on nothing. UnitLoader therefore asks again at each update.
    const auto* const entity = m_templateInstance ? m_templateInstance->GetComponent<LockstepEntity>() : nullptr;
    return entity ? entity->DependentUnitIds() : std::vector<std::string>();
}

void LoadedUnit::BorrowStatData(const StatsData_Container* ofParent) {
    if (ofParent) m_statDataContainer = ofParent;
}

LockstepEntity* LoadedUnit::Spawn(LockstepEntity* parent, FixedVec3 pos, EntitySpawnType spawnType, int playerIdx,
                                  std::optional<Fixed> orientation, UnitStatsInfoPtr overrideStats) {
    if (!m_templateInstance) return nullptr;
    // SpawnInternal receives this to set up the copy. The template itself stays as it is, and
    // serves the next spawn.
    const auto prepare = [&](LockstepEntity& entity) {
        const UnitBase* const body = entity.AsUnit();
        // An entity without an owner keeps the faction of its template, unless it can be captured:
        // then it starts out neutral.
        if (MatchPlayer* owner = PlayerWithIndex(playerIdx)) {
            entity.SetPlayer(owner);
            entity.SetFaction(owner->Faction(), true, entity.TargetsOwnFaction());
        } else if (body && body->IsCapturable()) {
            entity.SetFaction(EntityFaction::Neutral, false, false);
        }
        if (overrideStats) {
            entity.SetOverrideStats(overrideStats);
            // The cast counts on the stats being UnitStats, the kind that UnitLoader::CreateStats
            // makes.
            if (m_unitDef) static_cast<UnitStats&>(*entity.Stats()).SetUnitStatsData(m_statDataContainer);
        }
        // Without an orientation the entity keeps the one it has.
        if (orientation) entity.Orientation.Init(*orientation);
        if (m_unitDef) entity.ApplyUnitDefinition(m_unitDef);
    };
    return &LockstepManager::Instance()->EntityManager()->SpawnInternal(*m_templateInstance, parent, pos, spawnType,
                                                                        prepare);
}
