/*
 * Collects sections and packs their tiles into rows in the order they are added. StartNewSection
 * has to come first, since AddTile drops a tile when there is no section. Just the last row is
 * tried for a tile, so gaps in earlier rows stay.
 */
#include "game/meta/store/ui/page/jagged_list_layout_builder.h"

#include <algorithm>

void JaggedListLayoutBuilder::StartNewSection(const std::string& sectionId, const std::string& sectionNameLocId,
                                              const std::optional<SectionData::Embelishments>& embelishments,
                                              bool simpleNotificationCount) {
    SectionData& section = m_builtLayoutData.emplace_back();
    section.sectionId = sectionId;
    section.sectionNameLoc = sectionNameLocId;
    section.embelishments = embelishments;
    section.simpleNotificationCount = simpleNotificationCount;
}

void JaggedListLayoutBuilder::AddTile(const std::string& newTileDataId, int newTileWidth, int newTileHeight,
                                      const std::string& templateType, bool reduceWidthToFit) {
    if (m_builtLayoutData.empty()) return;
    std::vector<SectionData::TileRowData>& rows = m_builtLayoutData.back().tileRows;
    const int widthNeeded = reduceWidthToFit ? 1 : newTileWidth;
    // A row has one height, so a tile of another height begins a new row. With one cell left, a
    // tile of width 2 moves to a new row, or shrinks to 1 if reduceWidthToFit is set.
    const bool fits = !rows.empty() && rows.back().tileHeight == newTileHeight &&
                      rows.back().GetRemainingHorizontalSpace() >= widthNeeded;
    if (!fits) rows.emplace_back().tileHeight = newTileHeight;
    SectionData::TileRowData& row = rows.back();
    const int width = reduceWidthToFit ? std::min(newTileWidth, row.GetRemainingHorizontalSpace()) : newTileWidth;
    row.tiles.push_back({width, newTileDataId, templateType, {}});
}
