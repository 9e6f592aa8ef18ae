/*
 * Declares the list tile that puts one daily deal on sale and keeps its view in step with
 * messages. The slot reference is what the tile holds on to, while the deal itself is fetched
 * through Deal() and may be missing. Two flags, for a level lock and for a deal already bought,
 * decide together whether the tile is open. The card view and the displayed cost are kept between
 * refreshes.
 */
#pragma once

#include <string>

#include "game/core/messages/listening.h"
#include "game/frontend/cards/card_view.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/ui/input/buttons/button_new.h"
#include "game/widgets/currency/cost.h"
#include "game/widgets/navigation/lists/jagged_list_tile.h"

// A tile for one of today's deals: a card, how many copies, and the price. It stands for a slot, which has another deal
// tomorrow.
class JaggedListTile_DailyDeal : public AbstractJaggedListTile {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_DailyDeal>& type);

    using AbstractJaggedListTile::InitTile;
    void InitTile(const SectionData::TileRowData::TileData& tileData) override;
    int GetNotificationCount() const override;
    void UI_OnPurchaseButtonPressed();

    // Listening lasts as long as the tile and isn't stopped here when the tile is merely disabled.
    void OnDestroyed() override { m_listening.Stop(); }

protected:
    virtual void RefreshButtonAppearance();

private:
    const DailyDeal* Deal() const;  // none, or one that can't be shown, where nothing is on sale
    void ShowDeal();
    void RefreshView();
    bool CanBeShown(const DailyDeal& deal) const;
    void ShowCard(const DailyDeal& deal);
    void ShowLock(const DailyDeal& deal);
    void Listen();
    void OnDailyDealExpired();
    void OnInventoryChanged();
    // Both flags start out false, so this is true before a deal has been looked at; it doesn't
    // prove that there is one.
    bool IsOpen() const { return !m_lockedByLevel && !m_alreadyBought; }

    engine::Ref<SimpleFrontEndCardView> m_cardViewTemplate;
    engine::Ref<engine::RectTransform> m_cardViewHolder;
    engine::Ref<UIText> m_unitNameText, m_debugText;
    engine::Ref<engine::SceneObject> m_cardAmountRoot;
    engine::Ref<UIText> m_cardAmountText;
    engine::Ref<engine::SceneObject> m_levelLockedRoot;
    engine::Ref<UIText> m_levelLockedText;
    engine::Ref<engine::SceneObject> m_alreadyBoughtRoot, m_comingSoonOverlay;
    engine::Ref<UIButton_Cor_New> m_purchaseButton;

    std::string m_dailyDealSlotRef;
    bool m_lockedByLevel = false;
    bool m_alreadyBought = false;
    engine::Ref<SimpleFrontEndCardView> m_instantiatedCardView;
    UICostPtr m_displayedCost;
    QM::Listening m_listening;
};
