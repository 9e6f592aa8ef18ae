#include "game/meta/progression/model/seasons/arenas_check.h"

#include "engine/objects/scene.h"
#include "game/core/text/text.h"
#include "game/meta/progression/model/seasons/season.h"
#include "game/online/requests/served_data.h"

namespace {

void CheckArena(const ArenaDefinition& arena, const std::string& where, std::vector<std::string>& faults) {
    const auto require = [&](bool isThere, const char* what) {
        if (!isThere) faults.push_back(where + " has no " + what);
    };
    require(engine::Scenes::Exists("arena_crossing_" + arena.ArenaEnvironment()), "scene");
    require(arena.HeaderBackground(), "header");
    require(arena.SpireImage(), "spire");
    require(arena.BadgeImage(), "badge");
    require(engine::Content::Load(arena.m_dialogBackgroundAssetPath), "dialog background");
    for (const std::string& text : {arena.Name(), arena.ShortName(), arena.Subtitle(), arena.RealmNumberTitle()}) {
        require(text != QM::Text::c_missing && text != QM::Text::c_noString, "text for one of its names");
    }
}

}  // namespace

std::vector<std::string> CheckArenas() {
    std::vector<std::string> faults;
    for (const TieredArenaDefinition& arena : ArenaDefinitionData::Instance().TieredArenas()) {
        CheckArena(arena, "content/resources/ArenaDefinitions.json: tier " + std::to_string(arena.TierNumber()),
                   faults);
    }
    const SeasonConfig config = TryReadRecord<SeasonConfig>(ServedData("seasons")).value_or(SeasonConfig());
    for (const League& league : config.leagues) {
        CheckArena(league.definition.ToArena(0), "content/server/seasons.json: " + league.rewardSetId, faults);
    }
    return faults;
}
