/*
 * Declares the widget for one section of the store's list. Init takes the section's data, and the
 * private builders work from it row by row and tile by tile, with templates picked by width,
 * height and type together. Other code reads the section through its ids, its row transforms and
 * the tiles on show. A started item timer does not touch the countdown at once but leaves a flag
 * for later. The handlers belong to this object, so its listening ends when it is destroyed.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "game/core/messages/listening.h"
#include "game/meta/store/model/offers/offer.h"
#include "game/meta/store/ui/page/store_section_configuration.h"
#include "game/widgets/currency/timers/auto_expire_timer.h"
#include "game/widgets/display/bars/notification_counter.h"
#include "game/widgets/navigation/lists/jagged_list_tile.h"

// A section of the store: a heading, perhaps with a countdown, and rows of tiles. The page's layout says which.
class JaggedListSection : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<JaggedListSection>& type);

    // Which template shows a tile of that size and type. There is no nearest fit.
    struct TileTemplateMapping {
        static void Describe(engine::TypeBuilder<TileTemplateMapping>& type);

        int width = 0;
        int height = 0;
        std::string tileType;
        engine::Ref<AbstractJaggedListTile> tileTemplate;
    };

    void Init(const SectionData& sectionData);
    // Callers must expect null: the store's content check takes it to mean that no template fits.
    AbstractJaggedListTile* GetTileTemplate(int width, int height, const std::string& tileType) const;

    const std::string& SectionId() const { return m_sectionId; }
    const std::string& SectionName() const { return m_sectionName; }
    const std::vector<engine::Ref<engine::RectTransform>>& RowTransforms() const { return m_rowTransforms; }
    std::vector<engine::Ref<AbstractJaggedListTile>> ShownTiles() const;
    // The cast gives null for a tile of another kind, which is left out, so the rest keep the
    // order of ShownTiles. The pointers own nothing: use them at once, and do not keep them beyond
    // the life of the tiles.
    template <class T>
    std::vector<T*> GetTilesOfType() const {
        std::vector<T*> found;
        for (const engine::Ref<AbstractJaggedListTile>& tile : ShownTiles()) {
            if (T* const ofType = dynamic_cast<T*>(tile.Get())) found.push_back(ofType);
        }
        return found;
    }

    void LockFocusToTile(const std::string& tileId);  // an empty id frees all
    void SetNotificationCounter(UINotificationCounter* counter) { m_sectionUINotificationCounter = counter; }
    int GetNotificationCount() const;

    void RefreshOffers();
    void SetupOrRefreshEmbelishment_ExpiryTimer();
    void OnBannerInfoButtonClicked();

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override { m_listening.Stop(); }

private:
    static constexpr const char* c_dailyDeals = "dailyDeals";

    void BuildRow(const SectionData::TileRowData& row);
    void BuildTile(const SectionData::TileRowData::TileData& data, int height, engine::SceneObject& row);
    void BeginCountdown();
    AutoExpireTimer& Timer();
    void OnSnapUINotificationUpdate() const;
    void OnOfferExpired(const std::string& offerInstanceId);
    void OnDailyDealExpired();
    // Notes only that a refresh is due, so several timers that start together leave one flag set
    // instead of causing a refresh each.
    void OnStoreItExpTimerStart(const StoreItemPtr& /*item*/) { m_expiryTimerRefreshPending = true; }
    int PrimeTimeDiscountValue() const;

    engine::Ref<engine::SceneObject> m_rowTemplate, m_timerHolder;
    engine::Ref<engine::SceneObject> m_halfRowTemplate;  // decorates a row of which half stays free
    engine::Ref<AutoExpireTimer> m_timerTemplate;
    engine::Ref<engine::SceneObject> m_infoButton;
    engine::Ref<StoreSectionConfiguration> m_sectionConfiguration;
    engine::Ref<engine::Image> m_icon;
    std::vector<TileTemplateMapping> m_tileTemplateMappings;

    std::string m_sectionId, m_sectionName;
    engine::Ref<UINotificationCounter> m_sectionUINotificationCounter;
    bool m_simpleNotificationCount = false;
    // Code that wants what the player sees should ask ShownTiles, not walk this list.
    std::vector<engine::Ref<AbstractJaggedListTile>> m_tileList;  // with those that are hidden
    std::vector<engine::Ref<engine::RectTransform>> m_rowTransforms;
    engine::Ref<AutoExpireTimer> m_instantiatedTimer;
    OfferPtr m_sectionOffer;  // of prime time
    StoreSectionConfiguration::SectionStyle m_cachedStyle = StoreSectionConfiguration::SectionStyle::Default;
    bool m_showingExpiryTimer = false;
    bool m_expiryTimerRefreshPending = false;
    QM::Listening m_listening;
};
