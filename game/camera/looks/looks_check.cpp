/*
 * Loads every unit of the content and collects a line of text for each fault in its looks, so one
 * unit can add two and an empty result means that none was found. Content that is not a scene
 * object with a UnitBase is passed over.
 */
#include "game/camera/looks/looks_check.h"

#include <algorithm>

#include "game/camera/looks/decal_manager.h"
#include "game/camera/looks/material_fx_manager.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/unit_tower.h"

namespace {

// Every variant of the Spawn needs a Reveal of its own, since a single one without it would leave
// the model dissolved.
bool IsRevealedAsItSpawns(const UnitBase& unit) {
    if (dynamic_cast<const GeneralUnit*>(&unit) || dynamic_cast<const UnitTower*>(&unit)) return false;  // never spawn
    const AnimationSet* const spawn = unit.FindAnimationSet("Spawn");
    const auto reveals = [](const AnimationEventTimeLine& variant) {
        return std::ranges::count(variant.TimeLineData, AnimationEventTimeLine::AnimationEventType::Reveal,
                                  &AnimationEventTimeLineData::EventType) > 0;
    };
    // The test for emptiness is needed because all_of is true of an empty list.
    return spawn && !spawn->Timelines.empty() && std::ranges::all_of(spawn->Timelines, reveals);
}

bool IsInCatalogue(const std::string& decal) {
    const auto* const manager = engine::Resources::Load<QM::DecalManager>("Prefabs/DecalManager");
    // If the prefab cannot be loaded, each decal counts as lacking.
    return manager && std::ranges::count(manager->DecalTypes, decal, &QM::DecalType::Name) > 0;
}

}  // namespace

std::vector<std::string> CheckUnitLooks() {
    std::vector<std::string> faults;
    for (const std::string& path : engine::Content::Paths("units")) {
        const auto* const object = dynamic_cast<const engine::SceneObject*>(engine::Content::Load(path));
        const UnitBase* const unit = object ? object->GetComponent<UnitBase>() : nullptr;
        if (!unit) continue;
        const std::string file = "content/" + path + ".json: ";
        if (const std::string& decal = unit->DeathDecalName(); !decal.empty() && !IsInCatalogue(decal)) {
            faults.push_back(file + "Prefabs/DecalManager has no decal \"" + decal + "\"");
        }
        const auto* const effects = object->GetComponent<MaterialFXManager>();
        if (effects && effects->BeginsFullyDissolved() && !IsRevealedAsItSpawns(*unit)) {
            faults.push_back(file + "it begins dissolved, and no Reveal of its Spawn shows it");
        }
    }
    return faults;
}
