#include "game/match/surroundings/match_surroundings.h"

const engine::EnumTable& EnumTableOf(GameStates) {
    static constexpr engine::EnumMember members[] = {{"None", -1},
                                                     {"Boot", 0},
                                                     {"CleanUp", 1},
                                                     {"BundlePreload", 2},
                                                     {"WaitForAuth", 3},
                                                     {"Login", 4},
                                                     {"BundlesCheckProgress", 6},
                                                     {"BundlesCheckProgressFE", 7},
                                                     {"PrepareGame", 8},
                                                     {"ArenaLoader", 9},
                                                     {"WaitForPlayers", 10},
                                                     {"InGame", 11},
                                                     {"ExitingGame", 12},
                                                     {"Disconnected", 13},
                                                     {"GameResults", 14},
                                                     {"FrontEnd", 15}};
    static constexpr engine::EnumTable table{"GameStates", members};
    return table;
}
