/*
 * Holds a store section as rows of tiles, with an optional timer among its embellishments. Each
 * level has a Fields method that pairs its members with their keys in the record, and the nested
 * types are reached through the fields of their parents. The only calculation is the width that a
 * row has left.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "game/online/requests/record.h"

// One section of the store's layout, as the server sends it.
struct SectionData {
    struct TileRowData {
        struct TileData {
            void Fields(RecordFields& field) {
                field("tileWidth", tileWidth)("tileDataId", tileDataId);
                field("tilePrefabType", tilePrefabType)("buttonStyle", buttonStyle);
            }

            int tileWidth = 0;
            std::string tileDataId, tilePrefabType, buttonStyle;
        };

        static constexpr int c_rowWidth = 4;

        void Fields(RecordFields& field) { field("tileHeight", tileHeight)("tiles", tiles); }
        // Tiles of width 2 and 1 leave 1, while 3 and 2 would leave -1 and give 0. The sum is kept
        // in 64 bits because widths come from outside and could overflow an int; negative ones
        // raise the result, hence the upper limit.
        int GetRemainingHorizontalSpace() const {
            std::int64_t left = c_rowWidth;
            for (const TileData& tile : tiles) left -= tile.tileWidth;
            return static_cast<int>(std::clamp<std::int64_t>(left, 0, std::numeric_limits<int>::max()));
        }

        int tileHeight = 0;
        std::vector<TileData> tiles;
    };

    struct Embelishments {
        struct Timer {
            static constexpr const char* c_sectionItemsExpiry = "sectionItemsExpiry";
            void Fields(RecordFields& field) { field("mode", mode); }

            std::string mode;
        };

        void Fields(RecordFields& field) { field("timer", timer); }

        // Empty when the section has no timer, which differs from a timer with an empty mode.
        std::optional<Timer> timer;
    };

    void Fields(RecordFields& field) {
        field("sectionId", sectionId)("sectionNameLoc", sectionNameLoc)("tileRows", tileRows);
        field("embelishmentType", embelishmentType)("embelishments", embelishments);
        field("simpleNotificationCount", simpleNotificationCount);
    }

    std::string sectionId;
    std::string sectionNameLoc;  // a text id
    std::vector<TileRowData> tileRows;
    std::string embelishmentType;
    std::optional<Embelishments> embelishments;
    bool simpleNotificationCount = false;
};
