/*
 * Gives the engine the names and numbers of the chest enums, and turns a server's text into a
 * GachaVisualType. Each EnumTableOf overload serves one enum and returns a table that lasts as
 * long as the program. The names are plain strings here and the numbers are written out, so both
 * have to be kept in step with the enums in the header by hand.
 */
#include "game/meta/chests/records/gacha_types.h"

#include <optional>

#include "game/core/pools/non_alloc_utils.h"

// The parameter has no name because its value isn't used: its type alone selects the overload.
const engine::EnumTable& EnumTableOf(GachaVisualType) {
    // The header leaves most numbers to be counted on from the last one written there, while here
    // they are spelled out: StoreRare is 6 there, so StoreEpic and StoreGeneral are 7 and 8 here.
    // The numbers have gaps, such as 4, 5 and 9, so a position in this list is not a member's
    // value. A new member needs a line here as well, or it has no name to be found by.
    static constexpr engine::EnumMember members[] = {{"None", -1},
                                                     {"MatchWinBronze", 0},
                                                     {"MatchWinSilver", 1},
                                                     {"MatchWinGold", 2},
                                                     {"StoreResource", 3},
                                                     {"StoreRare", 6},
                                                     {"StoreEpic", 7},
                                                     {"StoreGeneral", 8},
                                                     {"PeriodicFree", 10},
                                                     {"EventFrostOakwarden", 11},
                                                     {"EventFrostCrimsonbrute", 12},
                                                     {"EventCNYGore", 13},
                                                     {"EventCNYGlimz", 14},
                                                     {"AchievementTierChest", 15},
                                                     {"FTUEBox1", 16},
                                                     {"FTUEBox2", 17},
                                                     {"FTUEBox3", 18},
                                                     {"FTUEBox2A", 19},
                                                     {"GuildChestLvl1", 20},
                                                     {"GuildChestLvl2", 21},
                                                     {"GuildChestLvl3", 22},
                                                     {"GuildChestLvl4", 23},
                                                     {"GuildChestLvl5", 24},
                                                     {"GuildChestLvl6", 25},
                                                     {"GuildChestLvl7", 26},
                                                     {"GuildChestLvl8", 27},
                                                     {"GuildChestLvl9", 28},
                                                     {"GuildChestLvl10", 29},
                                                     {"MatchWinEndTutorial", 30},
                                                     {"VictoryChest", 31},
                                                     {"FTUEWidgetChest", 32},
                                                     {"ShopComet1", 40},
                                                     {"ShopComet2", 41},
                                                     {"ShopComet3", 42},
                                                     {"ShopComet4", 43},
                                                     {"ShopComet5", 44},
                                                     {"ShopCometStepUp", 45},
                                                     {"MatchWin1", 50},
                                                     {"MatchWin2", 51},
                                                     {"MatchWin3", 52},
                                                     {"MatchWin4", 53},
                                                     {"Unknown", 60},
                                                     {"EventGeneric_dawn", 70},
                                                     {"EventGeneric_storm", 71},
                                                     {"EventGeneric_grave", 72},
                                                     {"EventGeneric_ruin", 73},
                                                     {"VictoryChestVIPCommon", 80},
                                                     {"VictoryChestVIPRare", 81},
                                                     {"VictoryChestVIPEpic", 82},
                                                     {"VictoryChestVIPLegendary", 83},
                                                     {"VictoryChestVIPGeneral", 84}};
    // The members are static, too, since the table is built from them and is handed out by
    // reference after the function has returned.
    static constexpr engine::EnumTable table{"GachaVisualType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(GachaClaimType) {
    // These names go out as "claimType" when a chest is claimed. The header writes no numbers for
    // this enum, so a member put in the middle there would shift the later ones away from this
    // table; one added at the end shifts nothing.
    static constexpr engine::EnumMember members[] = {
        {"MatchWin", 0}, {"Periodic", 1},       {"GuildChest", 2}, {"VictoryChest", 3}, {"AchievementTierChest", 4},
        {"Promo", 5},    {"FTUEWidgetChest", 6}};
    static constexpr engine::EnumTable table{"GachaClaimType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(UnitStackType) {
    // The names begin with a small letter, just as the enumerators do. Only the four rarities run
    // from 0 to 3; general is -1 and specificUnit is 99, so a value has to be checked before it
    // serves as an index.
    static constexpr engine::EnumMember members[] = {{"common", 0},    {"rare", 1},     {"epic", 2},
                                                     {"legendary", 3}, {"general", -1}, {"specificUnit", 99}};
    static constexpr engine::EnumTable table{"UnitStackType", members};
    return table;
}

// Tries the text as a name and then as a number: "MatchWin1" and "50" both give MatchWin1, and a
// text that is neither gives failureDefault. The text "Unknown" is a name like the others and
// gives 60, so a caller that passes Unknown as its default can't tell the two cases apart.
GachaVisualType GachaVisualTypeParser::TryParseGachaVisualTypeString(const std::string& text,
                                                                     GachaVisualType failureDefault) {
    if (const auto named = engine::EnumFromName<GachaVisualType>(text)) return *named;
    int number = 0;
    // The number counts only if parsing succeeded. It isn't looked up in the table: "5" comes back
    // as the value 5, which no member has, and not as failureDefault.
    return QM::NonAllocUtils::TryParseInt(text, 0, number) ? static_cast<GachaVisualType>(number) : failureDefault;
}
