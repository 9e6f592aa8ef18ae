/*
 * Goes through the unit containers in content and reports stats that status effects need but
 * cannot get. UnitsInContent gathers the units, EffectOf finds the components that name an effect,
 * StatsFor lists the stats that effect draws on, SourcesOf picks the units that must supply them,
 * and MissingValue looks each one up. CheckStatusEffects turns the gaps into lines of text, and an
 * empty list means that none were found. The list of units must stay unchanged during the walk, as
 * SourcesOf returns pointers into it.
 */
#include "game/units/health/status_effects_check.h"

#include <algorithm>

#include "engine/objects/scene_object.h"
#include "game/player/catalogue/stat_list.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/sim/entities/entity.h"
#include "game/units/attacks/attack_component_base.h"
#include "game/units/health/status_effects.h"
#include "game/units/stats/unit_container.h"

namespace {

struct UnitInContent {
    std::string id;
    const UnitContainer* container;
    const LockstepEntity* entity;
};

std::vector<UnitInContent> UnitsInContent() {
    std::vector<UnitInContent> units;
    // A path that loads as something else, has no in-game template or has no entity on that
    // template is passed over without a fault.
    for (const std::string& path : engine::Content::Paths("units/containers")) {
        const auto* const container = dynamic_cast<const UnitContainer*>(engine::Content::Load(path));
        const engine::SceneObject* const object = container ? container->m_inGameTemplate.Get() : nullptr;
        const LockstepEntity* const entity = object ? object->GetComponent<LockstepEntity>() : nullptr;
        // The id is what follows the last slash: "units/containers/archer" gives "archer". A path
        // with no slash is kept whole, because npos + 1 wraps to 0.
        if (entity) units.push_back({path.substr(path.rfind('/') + 1), container, entity});
    }
    return units;
}

// Whatever causes an effect names it by this field, and takes its strength from the unit's stats.
std::optional<StatusEffectType> EffectOf(const engine::Component& part) {
    const engine::MemberInfo* const member = part.Type().FindMember("m_statusEffectType");
    return member ? engine::ValueAs<StatusEffectType>(member->read(part)) : std::nullopt;
}

std::vector<UnitStatType> StatsFor(const StatusEffectData& effect, const engine::Component& part) {
    const StatusEffectData::ValueData& stats = effect.m_valueData;
    std::vector<UnitStatType> types = {stats.DamageStatType, stats.DurationStatType, stats.TickRateStatType};
    const engine::MemberInfo* const range = part.Type().FindMember("m_getRangeFromDef");
    // The range stat is asked for only if the component has this field and it reads true; a
    // component without the field does not need one.
    if (range && engine::ValueAs<bool>(range->read(part)).value_or(false)) types.push_back(stats.RangeStatType);
    // None marks a value that the effect does not use, so it must not be looked up.
    std::erase(types, UnitStatType::None);
    return types;
}

// Empty when the unit's definition states it.
std::string MissingValue(const UnitInContent& unit, UnitStatType type) {
    const UnitStatData* const stat = unit.container->UnitStatsDataContainer.GetStatsData(type);
    // Without stat data there is no definition field to name, so the stat's own name is reported.
    if (!stat) return std::string(engine::EnumName(type));
    // Only stats that come from unit definitions can be missing there; one with another source
    // counts as present.
    if (stat->StatDataSource != StatDataSource::UnitDefinitions) return {};
    const UnitDefinition* const definition = UnitCatalogue::CurrentOrLocal().Find(unit.id);
    return StatList::GetCurrentValue(*stat, definition, 1) ? "" : stat->DefinitionMapping.Text();
}

// Whose stats count: a shot's effect is as strong as each of its shooters says.
std::vector<const UnitInContent*> SourcesOf(const engine::Component& part, const UnitInContent& unit,
                                            const std::vector<UnitInContent>& units) {
    const auto* const attack = dynamic_cast<const AttackComponentBase*>(&part);
    // A part that is no attack, or an attack with data of its own, depends on its own unit's stats
    // alone.
    if (!attack || !attack->UseAttackDataFromParent()) return {&unit};
    std::vector<const UnitInContent*> shooters;
    for (const UnitInContent& other : units) {
        // Shooters are the units that list this one among their dependents. If none does, the
        // result is empty and nothing is reported for the part.
        if (std::ranges::count(other.entity->DependentUnitIds(), unit.id) > 0) shooters.push_back(&other);
    }
    return shooters;
}

}  // namespace

std::vector<std::string> CheckStatusEffects() {
    auto* const effects = dynamic_cast<StatusEffectCollection*>(engine::Content::Load("match/status_effects"));
    if (!effects) return {"content/match/status_effects.json: is missing"};
    std::vector<std::string> faults;
    const std::vector<UnitInContent> units = UnitsInContent();
    for (const UnitInContent& unit : units) {
        for (const engine::Component* part :
             unit.entity->sceneObject().GetComponentsBelow<engine::Component>(engine::Inactive::Include)) {
            const std::optional<StatusEffectType> type = EffectOf(*part);
            if (!type) continue;
            const std::string cause = "\"" + std::string(engine::EnumName(*type)) + "\" of units/" + unit.id;
            const StatusEffectData* const effect = effects->GetEffectDataForType(*type);
            // One line covers the whole effect, since without its row there is no telling which
            // stats it needs.
            if (!effect) {
                faults.push_back("content/match/status_effects.json: no row for the " + cause);
                continue;
            }
            for (const UnitInContent* source : SourcesOf(*part, unit, units)) {
                for (const UnitStatType stat : StatsFor(*effect, *part)) {
                    const std::string missing = MissingValue(*source, stat);
                    if (missing.empty()) continue;
                    faults.push_back("content/resources/units/definitions.json: \"" + source->id + "\" has no \"" +
                                     missing + "\" for the " + cause);
                }
            }
        }
    }
    return faults;
}
