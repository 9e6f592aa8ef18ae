/*
 * Fills the plain tiles of the store list: a heading with a countdown, a line of text, a picture
 * and a tile that prints its id. Each first lets the base take in the data and then sets its own
 * parts. Only the heading goes on working afterwards: it listens for expired deals and restarts
 * its timer.
 */
#include "game/meta/store/ui/tiles/small_tiles.h"

#include "engine/base/letter_case.h"
#include "engine/content/content.h"
#include "game/core/text/text.h"
#include "game/core/utilities/enum_utils.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/meta/store/model/store_messages.h"

// --- The countdown

void JaggedListTile_TimerHeader::Describe(engine::TypeBuilder<JaggedListTile_TimerHeader>& type) {
    type.Class<AbstractJaggedListTile>("JaggedListTile_TimerHeader");
    ENGINE_FIELDS(m_title, m_timerText, m_timer);
}

void JaggedListTile_TimerHeader::InitTile(const SectionData::TileRowData::TileData& tileData) {
    AbstractJaggedListTile::InitTile(tileData);
    // An id that names no mode falls back to None, which leaves the texts as they are.
    m_timerType = QM::EnumUtils<HeaderMode>::Named(tileData.tileDataId).value_or(HeaderMode::None);
    // The tile may be set up again, perhaps in another mode. Stopping first keeps it from
    // listening twice or for a mode it has left.
    m_listening.Stop();
    if (m_timerType != HeaderMode::None) {
        // The text ids are in capitals: DailyDeals becomes DAILYDEALS and gives
        // STR_STORE_TIMERHEADER_MSG_DAILYDEALS.
        const std::string name = engine::UpperCase(tileData.tileDataId);
        m_title->SetText(QM::Text::Get("STR_STORE_TIMERHEADER_MSG_" + name));
        m_timerText->SetText(QM::Text::Get("STR_STORE_TIMERHEADER_TIMER_" + name));
    }
    if (m_timerType == HeaderMode::DailyDeals)
        m_listening.To(Messages::OnDailyDealExpired, this, &JaggedListTile_TimerHeader::RefreshTimer);
    RefreshTimer();
}

void JaggedListTile_TimerHeader::RefreshTimer() {
    // Asks the provider each time rather than keeping the time, since it changes with the deals.
    m_timer->Start(DailyDealsProvider::Instance()->CurrentDealsExpiryTimeUTC());
}

// --- The others

void JaggedListTile_Text::Describe(engine::TypeBuilder<JaggedListTile_Text>& type) {
    type.Class<AbstractJaggedListTile>("JaggedListTile_Text");
    ENGINE_FIELDS(m_title);
}

void JaggedListTile_Text::InitTile(const SectionData::TileRowData::TileData& tileData) {
    AbstractJaggedListTile::InitTile(tileData);
    // Shares its prefix with the heading above, so both take their texts from the same family of
    // ids.
    m_title->SetText(QM::Text::Get("STR_STORE_TIMERHEADER_MSG_" + engine::UpperCase(tileData.tileDataId)));
}

void JaggedListTile_Simple::Describe(engine::TypeBuilder<JaggedListTile_Simple>& type) {
    type.Class<AbstractJaggedListTile>("JaggedListTile_Simple");
    ENGINE_FIELDS(m_mainImage, m_mainImageResource);
}

void JaggedListTile_Simple::InitTile(const SectionData::TileRowData::TileData& tileData) {
    AbstractJaggedListTile::InitTile(tileData);
    // The picture comes from the tile's own field; the row data has no say in it.
    m_mainImage->SetSprite(engine::Resources::Load<engine::Sprite>(m_mainImageResource));
}

void JaggedListTile_Log::Describe(engine::TypeBuilder<JaggedListTile_Log>& type) {
    type.Class<AbstractJaggedListTile>("JaggedListTile_Log");
    ENGINE_FIELDS(m_dataText);
}

void JaggedListTile_Log::InitTile(const std::string& tileId) {
    AbstractJaggedListTile::InitTile(tileId);
    m_dataText->SetText(tileId);
}
