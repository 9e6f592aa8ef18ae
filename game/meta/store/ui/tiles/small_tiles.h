/*
 * Declares list tiles that only show something. They differ in what they take from the row data:
 * the heading reads its id as a mode, the text tile as part of a text id, and the log tile prints
 * it. The heading alone keeps state between calls, namely its mode and its listening.
 */
#pragma once

#include <string>

#include "engine/canvas/image.h"
#include "game/core/messages/listening.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/navigation/lists/jagged_list_tile.h"

// Tiles that sell nothing.

// A heading with the time until the deals change.
class JaggedListTile_TimerHeader : public AbstractJaggedListTile {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_TimerHeader>& type);

    enum class HeaderMode { None, DailyDeals };
    // The numbers must match the order of the enumerators above, None 0 and DailyDeals 1, so a new
    // mode needs an entry here too. Without one its name isn't found and the tile falls back to
    // None.
    friend const engine::EnumTable& EnumTableOf(HeaderMode) {
        static constexpr engine::EnumMember members[] = {{"None", 0}, {"DailyDeals", 1}};
        // Static, because the function returns a reference to it.
        static constexpr engine::EnumTable table{"JaggedListTile_TimerHeader.HeaderMode", members};
        return table;
    }

    using AbstractJaggedListTile::InitTile;
    void InitTile(const SectionData::TileRowData::TileData& tileData) override;  // its id is the mode

    // Set-up begins the listening, so it is the end of the tile that stops it, not its being
    // disabled.
    void OnDestroyed() override { m_listening.Stop(); }

private:
    void RefreshTimer();

    engine::Ref<UIText> m_title, m_timerText;
    engine::Ref<FrontEndTimer> m_timer;

    HeaderMode m_timerType = HeaderMode::None;
    QM::Listening m_listening;
};

// A line of text across the list.
class JaggedListTile_Text : public AbstractJaggedListTile {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_Text>& type);

    using AbstractJaggedListTile::InitTile;
    void InitTile(const SectionData::TileRowData::TileData& tileData) override;  // its id is the end of the text's id

private:
    engine::Ref<UIText> m_title;
};

// A picture.
class JaggedListTile_Simple : public AbstractJaggedListTile {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_Simple>& type);

    using AbstractJaggedListTile::InitTile;
    void InitTile(const SectionData::TileRowData::TileData& tileData) override;

private:
    engine::Ref<engine::Image> m_mainImage;
    // A default only: the field is listed in Describe with the others.
    std::string m_mainImageResource = "pathToResourceInsideResourceFolder";
};

// For developers: shows its id.
class JaggedListTile_Log : public AbstractJaggedListTile {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_Log>& type);

    using AbstractJaggedListTile::InitTile;
    // Takes the plain id instead of the row data, as nothing else is shown.
    void InitTile(const std::string& tileId) override;

private:
    engine::Ref<UIText> m_dataText;
};
