/*
 * Compares the bundles, phases and units that the game asks for by name with the bundle contents,
 * and returns one line of text for each that is missing. The small helpers append to the same
 * list, so a first fault doesn't hide the ones after it. An empty list also comes back when there
 * are no contents to compare with.
 */
#include "game/appflow/units/bundles_check.h"

#include <algorithm>

#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/match/arena/arena_definition_data.h"
#include "game/match/arena/spawn_point.h"
#include "game/online/requests/served_data.h"
#include "game/player/catalogue/unit_catalogue.h"

std::vector<std::string> CheckRequiredBundles() {
    const BundleContents* const contents = BundleContents::Instance();
    if (!contents) return {};
    std::vector<std::string> faults;
    const auto require = [&](bool isThere, const std::string& kind, const std::string& name) {
        if (!isThere) faults.push_back("content/resources/BundleContents.json: no " + kind + " \"" + name + "\"");
    };
    const auto requireUnit = [&](const std::string& id) {
        require(contents->IsInGameUnitBundled(id), "bundle of the unit", id);
    };
    const auto requirePhase = [&](const std::string& id) {
        require(std::ranges::count(contents->DownloadPhases(), id, &DownloadPhase::m_phaseId) > 0, "phase", id);
    };

    using Names = BundleNames;
    for (const char* name :
         {Names::UIGenericUI, Names::UIRovorod, Names::UIGachaBoxes, Names::CometScreen, Names::UnitsCards,
          Names::UnitsMiniCards, Names::UnitsFtueBattle1Cards, Names::UnitsStatsContainers, Names::UnitsMetadata,
          Names::UnitsEmotes, Names::ShopGeneric, Names::ArenaTrainingLevel, Names::ArenaTrainingLevelLoadingScreens}) {
        require(contents->FindPlan(name), "bundle", name);
    }
    for (const char* id :
         {"init", "FirstFTUE", "FirstFTUEFrontend", "SecondFTUE", "SecondFTUEFrontend", "ThirdFTUE", "Core", "All"}) {
        requirePhase(id);
    }
    // This may be the end of the list. The loop below looks at that before it reads the phase, and
    // the absence itself has been noted by requirePhase above.
    const auto init = std::ranges::find(contents->DownloadPhases(), "init", &DownloadPhase::m_phaseId);
    for (const char* name : {Names::UIGenericUI, Names::UnitsMetadata}) {
        const BundleGroup* const group = contents->GetBundleGroupFromBundle(name);
        // Without a group or without the phase there is nothing to look up.
        if (!group || init == contents->DownloadPhases().end()) continue;
        require(std::ranges::count(init->m_bundleGroupsRequired, group->GroupName()) > 0,
                "place in the phase \"init\" for", name);
    }
    for (const UnitDefinition& unit : UnitCatalogue::CurrentOrLocal().Definitions()) requireUnit(unit.UnitId());
    for (const TieredArenaDefinition& arena : ArenaDefinitionData::Instance().TieredArenas()) {
        const std::string scenery = "arena/" + arena.ArenaEnvironment();
        // An arena with a tier below 1 may lack its scenery, but its towers are required all the
        // same.
        if (arena.m_tierNumber >= 1) require(contents->FindPlan(scenery), "bundle", scenery);
        requireUnit(SpawnPointEnvUnit::UnitOfGroup("structureTower", arena.ArenaEnvironmentGroup()));
    }
    const std::size_t tiers = ServedData("properties")["ProgressionSettings"]["tiers"].Size();
    // Counting starts at 2: with three tiers "Tier2" and "Tier3" must exist, with one tier or none
    // no such phase is needed.
    for (std::size_t tier = 2; tier <= tiers; ++tier) requirePhase("Tier" + std::to_string(tier));
    return faults;
}
