#pragma once

#include <string>
#include <vector>

#include "game/widgets/navigation/lists/section_data.h"

// Puts tiles into rows of four cells, section after section.
class JaggedListLayoutBuilder {
public:
    void StartNewSection(const std::string& sectionId, const std::string& sectionNameLocId,
                         const std::optional<SectionData::Embelishments>& embelishments, bool simpleNotificationCount);
    // Into the last section. A tile that doesn't fit begins a new row, or takes the width that is left there.
    void AddTile(const std::string& newTileDataId, int newTileWidth, int newTileHeight, const std::string& templateType,
                 bool reduceWidthToFit);

    const std::vector<SectionData>& BuiltLayout() const { return m_builtLayoutData; }

private:
    std::vector<SectionData> m_builtLayoutData;
};
