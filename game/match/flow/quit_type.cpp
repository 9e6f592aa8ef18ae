#include "game/match/flow/quit_type.h"

const engine::EnumTable& EnumTableOf(QuitType) {
    static constexpr engine::EnumMember members[] = {
        {"None", 0},        {"Quit", 1},         {"Won", 2},      {"Lost", 3},          {"Tied", 4},
        {"ReplayEnded", 5}, {"Disconnected", 6}, {"Desynced", 7}, {"SessionKilled", 8}, {"ReloadApplication", 9},
        {"Processing", 10}};
    static constexpr engine::EnumTable table{"GameManager.QuitType", members};
    return table;
}
