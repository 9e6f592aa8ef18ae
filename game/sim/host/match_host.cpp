/*
 * Gives the match's services their answers for when nothing better is handed in, and the searches
 * for a player that hosts share. The searches go through the virtual Players(), so a host that
 * overrides it gets them for its own list; with the empty default they all end in null.
 */
#include "game/sim/host/match_host.h"

#include "game/player/catalogue/stat_sources.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/sync/net_message.h"

const engine::EnumTable& EnumTableOf(HUDBarType) {
    // Each number has to equal that of the enum in battle_presentation.h; a bar added there before
    // Count moves Count here too.
    static constexpr engine::EnumMember members[] = {{"None", -1},
                                                     {"HealthBar_Basic_Shortest", 0},
                                                     {"HealthBar_Basic_Short", 1},
                                                     {"HealthBar_Basic_Medium", 2},
                                                     {"HealthBar_Basic_Long", 3},
                                                     {"HealthBar_Tower", 4},
                                                     {"HealthBar_General", 5},
                                                     {"LevelQualityBar", 6},
                                                     {"Count", 7}};
    static constexpr engine::EnumTable table{"HUDBarType", members};
    return table;
}

const std::vector<MatchPlayer*>& MatchHost::Players() const {
    // Static, because callers get a reference that must outlive the call.
    static const std::vector<MatchPlayer*> nobody;
    return nobody;
}

const std::vector<ArenaSpawnZone*>& MatchHost::SpawnZones() const {
    static const std::vector<ArenaSpawnZone*> none;
    return none;
}

MatchPlayer* MatchHost::LocalPlayer() const {
    for (MatchPlayer* player : Players()) {
        if (player->IsLocalPlayer()) return player;
    }
    return nullptr;
}

MatchPlayer* MatchHost::RemotePlayer() const {
    // The first who isn't local: when nobody is, this is the first in the list.
    for (MatchPlayer* player : Players()) {
        if (!player->IsLocalPlayer()) return player;
    }
    return nullptr;
}

MatchPlayer* MatchHost::GetPlayerByPeerId(int peerId) const {
    for (MatchPlayer* player : Players()) {
        if (player->PeerId() == peerId) return player;
    }
    return nullptr;
}

int UnitSource::GetMaxLevel(const UnitDefinition& definition) const {
    return CardLevelRules::Get().GetMaxLevel(&definition);
}
