#include <gmock/gmock.h>

#include "game/meta/store/ui/page/jagged_list_layout_builder.h"

namespace {

struct AddedTile {
    int width = 0;
    int height = 1;
    bool reduceWidthToFit = false;
};

// The widths of each row's tiles: "2 2 | 2".
std::string RowsOf(const std::vector<AddedTile>& tiles) {
    JaggedListLayoutBuilder builder;
    builder.AddTile("lost", 1, 1, "pack", false);  // there is no section yet
    builder.StartNewSection("featured", "STR_STORE_SECTION_FEATURED", std::nullopt, false);
    for (const AddedTile& tile : tiles) builder.AddTile("tile", tile.width, tile.height, "pack", tile.reduceWidthToFit);
    std::string rows;
    for (const SectionData::TileRowData& row : builder.BuiltLayout().front().tileRows) {
        rows += rows.empty() ? "" : " |";
        for (const auto& tile : row.tiles) rows += " " + std::to_string(tile.tileWidth);
    }
    return rows;
}

TEST(StoreLayout, FillsRowsOfFourCells) {
    EXPECT_EQ(RowsOf({}), "");
    EXPECT_EQ(RowsOf({{2}, {2}, {2}}), " 2 2 | 2");
    EXPECT_EQ(RowsOf({{1}, {1, 2}, {1, 2}}), " 1 | 1 1") << "a row has one height";
    EXPECT_EQ(RowsOf({{3}, {4, 1, true}, {4, 1, true}}), " 3 1 | 4") << "it takes what is left";
    EXPECT_EQ(RowsOf({{3}, {4}}), " 3 | 4");
    EXPECT_EQ(RowsOf({{5}, {1}}), " 5 | 1");
}

}  // namespace
