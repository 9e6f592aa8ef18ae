#pragma once

#include <string>

#include "engine/types/enum_table.h"

// How a chest looks. The server names them.
enum class GachaVisualType {
    None = -1,
    MatchWinBronze = 0,
    MatchWinSilver,
    MatchWinGold,
    StoreResource,
    StoreRare = 6,
    StoreEpic,
    StoreGeneral,
    PeriodicFree = 10,
    EventFrostOakwarden,
    EventFrostCrimsonbrute,
    EventCNYGore,
    EventCNYGlimz,
    AchievementTierChest,
    FTUEBox1,
    FTUEBox2,
    FTUEBox3,
    FTUEBox2A,
    GuildChestLvl1,
    GuildChestLvl2,
    GuildChestLvl3,
    GuildChestLvl4,
    GuildChestLvl5,
    GuildChestLvl6,
    GuildChestLvl7,
    GuildChestLvl8,
    GuildChestLvl9,
    GuildChestLvl10,
    MatchWinEndTutorial,
    VictoryChest,
    FTUEWidgetChest,
    ShopComet1 = 40,
    ShopComet2,
    ShopComet3,
    ShopComet4,
    ShopComet5,
    ShopCometStepUp,
    MatchWin1 = 50,
    MatchWin2,
    MatchWin3,
    MatchWin4,
    Unknown = 60,
    EventGeneric_dawn = 70,
    EventGeneric_storm,
    EventGeneric_grave,
    EventGeneric_ruin,
    VictoryChestVIPCommon = 80,
    VictoryChestVIPRare,
    VictoryChestVIPEpic,
    VictoryChestVIPLegendary,
    VictoryChestVIPGeneral,
};
const engine::EnumTable& EnumTableOf(GachaVisualType);

class GachaVisualTypeParser {
public:
    // A member's name or its number.
    static GachaVisualType TryParseGachaVisualTypeString(const std::string& text, GachaVisualType failureDefault);
};

// Why the player may open a chest.
enum class GachaClaimType {
    MatchWin,
    Periodic,
    GuildChest,
    VictoryChest,
    AchievementTierChest,
    Promo,
    FTUEWidgetChest
};
const engine::EnumTable& EnumTableOf(GachaClaimType);

// What a stack of cards is known to be: of a rarity, generals, or one named card.
enum class UnitStackType { common, rare, epic, legendary, general = -1, specificUnit = 99 };
const engine::EnumTable& EnumTableOf(UnitStackType);
