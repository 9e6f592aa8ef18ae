#pragma once

#include <cstdint>

#include "engine/types/enum_table.h"

// A member's name is its short code at the backend, but for the last two, which have none.
enum class CurrencyType : std::int32_t {
    softCurrency = 0,
    hardCurrency = 1,
    runes = 2,
    shardRare = 12,
    shardEpic,
    shardResource,
    shardGeneral,
    shopShard1,
    shopShard2,
    shopShard3,
    shopShard4,
    shopShard5,
    questPoints = 25,
    eventShardFrost = 30,
    eventShardCNY,
    REAL_MONEY = 100,  // of prices; never a balance
    UNKNOWN = -1,
};

inline const engine::EnumTable& EnumTableOf(CurrencyType) {
    static constexpr engine::EnumMember members[] = {
        {"softCurrency", 0}, {"hardCurrency", 1},     {"runes", 2},          {"shardRare", 12},
        {"shardEpic", 13},   {"shardResource", 14},   {"shardGeneral", 15},  {"shopShard1", 16},
        {"shopShard2", 17},  {"shopShard3", 18},      {"shopShard4", 19},    {"shopShard5", 20},
        {"questPoints", 25}, {"eventShardFrost", 30}, {"eventShardCNY", 31}, {"REAL_MONEY", 100},
        {"UNKNOWN", -1}};
    static constexpr engine::EnumTable table{"CurrencyType", members};
    return table;
}
