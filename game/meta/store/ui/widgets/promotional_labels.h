#pragma once

#include <vector>

#include "game/frontend/rewards/content_info_cards.h"
#include "game/frontend/rewards/rewards_list.h"
#include "game/meta/store/model/catalogue/store_item.h"
#include "game/meta/store/ui/widgets/store_item_value_tag.h"

// What lies over the picture of something on sale: its contents, badges such as "New", and how much one saves.
class PromotionalLabels : public UIRewardsList {
public:
    static void Describe(engine::TypeBuilder<PromotionalLabels>& type);

    void Init(const StoreItemPtr& item);  // without an item it is hidden
    void RefreshValueTag(const StoreItem& item);
    void DisableInheritedContents();

    void OnCreated() override;

private:
    void ForgetItem();
    void ShowBadgesOf(const StoreItem& item) const;
    void AddAmountsOf(const StoreItem& currencyPack);
    void AddContentsOfComet(const StoreItem& comet);
    void AddCurrency(CurrencyType currency, const GachaPotentialRewards& contents);
    void ShowContents(bool shown) const;

    engine::Ref<engine::SceneObject> m_currencyCostTemplateObject;  // with a CurrencyPackAmount
    engine::Ref<engine::RectTransform> m_currencyCostParent;
    engine::Ref<engine::SceneObject> m_infoIcon, m_contentsBackground;
    engine::Ref<ContentInfoGachaCard> m_contentTemplateCard;
    engine::Ref<StoreItemValueTag> m_valueTag;
    engine::Ref<engine::SceneObject> m_upsell_new, m_upsell_hot, m_upsell_epicdeal, m_upsell_sale;

    std::vector<engine::Ref<engine::SceneObject>> m_entries;  // beside those of the generic rewards
};

// How much of a currency a pack gives, and how much it gives without the offer that runs.
class CurrencyPackAmount : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CurrencyPackAmount>& type);

    void Show(CurrencyType currency, int amount, std::optional<int> amountWithOffer) const;

private:
    engine::Ref<UIText> m_amount, m_amountBeforeOffer;
};
