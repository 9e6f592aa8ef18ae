/*
 * Builds one section of the store out of its data: rows of tiles made from templates and, where
 * asked for, a countdown. After Init, messages about offers, deals and badges keep it current. The
 * tiles of all rows sit in one list, from which the badge count, the lock and the usual countdown
 * are worked out. A prime time offer found for the section's id replaces its usual style until a
 * refresh finds none.
 */
#include "game/meta/store/ui/page/jagged_list_section.h"

#include <algorithm>
#include <chrono>

#include "engine/base/letter_case.h"
#include "engine/base/log.h"
#include "engine/objects/scene_object.h"
#include "game/core/text/text.h"
#include "game/meta/store/items/expirable.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/meta/store/model/store_messages.h"
#include "game/meta/store/ui/page/section_icons.h"
#include "game/meta/store/ui/widgets/offer_values.h"
#include "game/platform/offers.h"
#include "game/player/model/currencies.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/parts.h"

using SectionStyle = StoreSectionConfiguration::SectionStyle;

void JaggedListSection::TileTemplateMapping::Describe(engine::TypeBuilder<TileTemplateMapping>& type) {
    type.Record("TileTemplateMapping");
    ENGINE_FIELDS(width, height, tileType, tileTemplate);
}

void JaggedListSection::Describe(engine::TypeBuilder<JaggedListSection>& type) {
    type.Class<DataBindingView>("JaggedListSection");
    ENGINE_FIELDS(m_rowTemplate, m_halfRowTemplate, m_timerHolder, m_timerTemplate, m_infoButton,
                  m_sectionConfiguration, m_icon, m_tileTemplateMappings);
    type.Member("SectionTitle", &JaggedListSection::SectionName);
    type.Member("SectionName", &JaggedListSection::SectionName);
    type.Member("SectionId", &JaggedListSection::SectionId);
    type.Member("PrimeTimeActive", [](const JaggedListSection& section) { return section.m_sectionOffer != nullptr; });
    type.Member("PrimeTimeDiscountValue", &JaggedListSection::PrimeTimeDiscountValue);
    type.Member("PrimeTimeDateTime",
                [](const JaggedListSection& section) { return OfferEndOrNow(section.m_sectionOffer); });
    type.Operation("OnBannerInfoButtonClicked", &JaggedListSection::OnBannerInfoButtonClicked);
}

void JaggedListSection::OnCreated() {
    m_listening.To(Messages::OnSnapUINotificationUpdate, this, &JaggedListSection::OnSnapUINotificationUpdate);
    m_listening.To(Messages::OnOffersRefreshed, this, &JaggedListSection::RefreshOffers);
    m_listening.To(Messages::OnOfferExpired, this, &JaggedListSection::OnOfferExpired);
    m_listening.To(Messages::OnDailyDealExpired, this, &JaggedListSection::OnDailyDealExpired);
}

// --- Building it

void JaggedListSection::Init(const SectionData& sectionData) {
    m_sectionId = sectionData.sectionId;
    m_sectionName = QM::Text::Get(sectionData.sectionNameLoc);
    m_simpleNotificationCount = sectionData.simpleNotificationCount;
    // Set before RefreshOffers, which looks up the offer by m_sectionId and falls back on this
    // style.
    m_cachedStyle = m_sectionId == "comets" ? SectionStyle::Comet : SectionStyle::Default;
    RefreshOffers();
    // The info button explains a currency, so it shows only where the section's id names one; the
    // click handler looks the currency up by the same id.
    ShowPart(m_infoButton, CurrencyHelper::IsValidCurrencyTypeString(m_sectionId));
    SetName("Section: " + m_sectionName);
    for (const SectionData::TileRowData& row : sectionData.tileRows) BuildRow(row);
    const auto& embelishments = sectionData.embelishments;
    // Comes after the rows, as the countdown may be taken from the tiles' expiry times.
    if (embelishments && embelishments->timer &&
        embelishments->timer->mode == SectionData::Embelishments::Timer::c_sectionItemsExpiry)
        BeginCountdown();
    if (m_icon) m_icon->SetSprite(SectionIcon(m_sectionId, true));
    RefreshBindings();
}

void JaggedListSection::BuildRow(const SectionData::TileRowData& data) {
    engine::SceneObject& row = engine::Instantiate(*m_rowTemplate, &sceneObject());
    row.SetName("Row [" + std::to_string(m_rowTransforms.size()) + "]");
    row.SetActive(true);
    // All rows share m_tileList, so this marks where the new row's tiles begin.
    const std::size_t tilesBefore = m_tileList.size();
    for (const SectionData::TileRowData::TileData& tile : data.tiles) BuildTile(tile, data.tileHeight, row);
    constexpr int c_half = SectionData::TileRowData::c_rowWidth / 2;
    // The filler goes in when exactly half the row is free: with four cells that is 2, not 1 or 3.
    // The space is reckoned from the data, so a tile that couldn't be built still counts as taking
    // its cells.
    if (m_halfRowTemplate && data.GetRemainingHorizontalSpace() == c_half)
        engine::Instantiate(*m_halfRowTemplate, &row);
    const auto isShown = [](const engine::Ref<AbstractJaggedListTile>& tile) { return !tile->IsHidden(); };
    // any_of over no tiles is false, so a row whose tiles were all left out is hidden too.
    row.SetActive(
        std::any_of(m_tileList.begin() + static_cast<std::ptrdiff_t>(tilesBefore), m_tileList.end(), isShown));
    // Hidden rows are kept here as well, so an index matches the row's place in the data.
    m_rowTransforms.push_back(engine::RectTransform::Of(row));
}

void JaggedListSection::BuildTile(const SectionData::TileRowData::TileData& data, int height,
                                  engine::SceneObject& row) {
    AbstractJaggedListTile* const tileTemplate = GetTileTemplate(data.tileWidth, height, data.tilePrefabType);
    if (!tileTemplate) return;
    AbstractJaggedListTile& tile = engine::Instantiate(*tileTemplate, &row);
    try {
        tile.InitTile(data);
        // Listed once InitTile has succeeded, so a tile that throws never gets into m_tileList and
        // the rest of the section is still built.
        m_tileList.emplace_back(tile);
    } catch (const std::exception& error) {
        engine::Log(engine::LogLevel::Error,
                    "The store's tile \"" + data.tileDataId + "\" is left out: " + error.what());
        tile.sceneObject().SetActive(false);
        engine::Destroy(&tile.sceneObject());
    }
}

// Width, height and type must all match exactly: a tile that the layout narrowed from 2 cells to 1
// needs a mapping for width 1. BuildTile leaves out a tile that has none.
AbstractJaggedListTile* JaggedListSection::GetTileTemplate(int width, int height, const std::string& tileType) const {
    const auto found = std::ranges::find_if(m_tileTemplateMappings, [&](const TileTemplateMapping& mapping) {
        return mapping.width == width && mapping.height == height && mapping.tileType == tileType;
    });
    return found == m_tileTemplateMappings.end() ? nullptr : found->tileTemplate.Get();
}

std::vector<engine::Ref<AbstractJaggedListTile>> JaggedListSection::ShownTiles() const {
    std::vector<engine::Ref<AbstractJaggedListTile>> shown;
    std::ranges::copy_if(m_tileList, std::back_inserter(shown),
                         [](const engine::Ref<AbstractJaggedListTile>& tile) { return tile && !tile->IsHidden(); });
    return shown;
}

void JaggedListSection::LockFocusToTile(const std::string& tileId) {
    // An empty id unlocks all tiles; any other locks those that don't bear it.
    for (const engine::Ref<AbstractJaggedListTile>& tile : m_tileList)
        tile->SetLockedState(!tileId.empty() && tile->TileId() != tileId);
}

// --- Its countdown

void JaggedListSection::BeginCountdown() {
    m_showingExpiryTimer = true;
    m_listening.To(Messages::OnStoreItExpTimerStart, this, &JaggedListSection::OnStoreItExpTimerStart);
    // Daily deals share one end, which the provider knows; other sections ask their tiles.
    if (m_sectionId != c_dailyDeals) return SetupOrRefreshEmbelishment_ExpiryTimer();
    Timer().SetupFromEndTime(DailyDealsProvider::Instance()->CurrentDealsExpiryTimeUTC());
}

AutoExpireTimer& JaggedListSection::Timer() {
    // Made on first use, so a section where no end is known goes without a timer.
    if (!m_instantiatedTimer) m_instantiatedTimer = engine::Instantiate(*m_timerTemplate, m_timerHolder.Get());
    return *m_instantiatedTimer;
}

void JaggedListSection::SetupOrRefreshEmbelishment_ExpiryTimer() {
    constexpr std::chrono::seconds c_sameEnd(30);
    std::optional<QM::DateTime> candidate;
    for (const IExpirable* const tile : GetTilesOfType<IExpirable>()) {
        if (!tile->IsExpiryTimeKnownAndActive()) continue;
        // Looks for the earliest end, but lets differences of up to 30 seconds pass: after
        // 12:00:00, a tile ending at 11:59:40 changes nothing, while one ending at 11:59:20 takes
        // over.
        if (!candidate || tile->ExpiryTimeUTC() + c_sameEnd < *candidate) candidate = tile->ExpiryTimeUTC();
    }
    if (candidate) Timer().SetupFromEndTime(*candidate);
}

void JaggedListSection::OnUpdate() {
    // Clearing the flag as it is read turns several requests within a frame into one refresh.
    if (std::exchange(m_expiryTimerRefreshPending, false)) SetupOrRefreshEmbelishment_ExpiryTimer();
}

void JaggedListSection::OnDailyDealExpired() {
    // Tests the timer instead of calling Timer(), so that a section without a countdown doesn't
    // get one here.
    if (m_sectionId == c_dailyDeals && m_instantiatedTimer)
        m_instantiatedTimer->SetupFromEndTime(DailyDealsProvider::Instance()->CurrentDealsExpiryTimeUTC());
}

// --- Prime time

void JaggedListSection::RefreshOffers() {
    m_sectionOffer = OffersProvider::Instance()->GetActiveOfferByStoreSectionId(m_sectionId, OfferType::PrimeTime);
    // Without an offer the style goes back to the cached one, so this method both begins and ends
    // prime time.
    if (m_sectionConfiguration)
        m_sectionConfiguration->SetSectionStyle(m_sectionOffer ? SectionStyle::PrimeTime : m_cachedStyle);
    RefreshBindings();
}

void JaggedListSection::OnOfferExpired(const std::string& offerInstanceId) {
    // The end of other offers is ignored. For its own, the section asks the provider again, so an
    // offer that follows takes over at once.
    if (m_sectionOffer && m_sectionOffer->offerInstanceId == offerInstanceId) RefreshOffers();
}

int JaggedListSection::PrimeTimeDiscountValue() const {
    // This is the offer's bonus percentage, not its discount.
    return m_sectionOffer ? m_sectionOffer->GetBonusPercentage() : c_noOfferPercentage;
}

void JaggedListSection::OnBannerInfoButtonClicked() {
    const std::optional<CurrencyType> currency = CurrencyHelper::Find(m_sectionId);
    if (!currency || !CorvaneTooltip::Instance()) return;
    // The key is built from the enum's name: softCurrency gives STR_SOFTCURRENCY_NODIGIT.
    std::string title = QM::Text::Get("STR_" + engine::UpperCase(engine::EnumName(*currency)) + "_NODIGIT");
    std::string text = CurrencyHelper::GetTooltipDescription(*currency);
    // Prime time has its own texts for these two currencies; others keep their usual tooltip even
    // during an offer.
    if (m_sectionOffer && (*currency == CurrencyType::softCurrency || *currency == CurrencyType::hardCurrency)) {
        title = QM::Text::Get("STR_PRIME_TIME");
        text = QM::Text::Get(*currency == CurrencyType::softCurrency ? "STR_PRIME_TIME_INFO_COINS"
                                                                     : "STR_PRIME_TIME_INFO_CORVANITE");
    }
    CorvaneTooltip::Instance()->ShowStandardMode(title, text, CurrencyAssets::GetAssets(*currency).UISprite,
                                                 engine::RectTransform::Of(*m_infoButton), {}, true);
}

// --- Its badge

int JaggedListSection::GetNotificationCount() const {
    const std::vector<engine::Ref<AbstractJaggedListTile>> tiles = ShownTiles();
    // With three shown tiles that report 0, 2 and 0, the simple count is 3 and the sum below is 2.
    if (m_simpleNotificationCount) return static_cast<int>(tiles.size());
    int count = 0;
    for (const engine::Ref<AbstractJaggedListTile>& tile : tiles) count += tile->GetNotificationCount();
    return count;
}

void JaggedListSection::OnSnapUINotificationUpdate() const {
    // The counter is handed over with the snap button, so a section without a button has none to
    // update.
    if (m_sectionUINotificationCounter)
        m_sectionUINotificationCounter->SetNotificationCounterDisplay(GetNotificationCount());
}
