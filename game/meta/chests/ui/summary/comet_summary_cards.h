#pragma once

#include <string>
#include <vector>

#include "game/frontend/cards/card_view.h"
#include "game/meta/chests/ui/summary/comet_summary_advert_handler.h"
#include "game/online/requests/record.h"
#include "game/player/ui/currencies/reward_lines.h"
#include "game/widgets/display/rarity/rarity_recolor.h"

// The copies of one card that a chest gave.
class CometSummaryCard : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometSummaryCard>& type);

    void SetUnitId(const std::string& unitId);
    void SetCardCount(int count);
    void SetAdvertButton(bool hasAdvert, bool interactable);

private:
    void MakeCardView();

    engine::Ref<UIText> m_rewardCounter;
    engine::Ref<SimpleFrontEndCardView> m_frontEndCardTemplate;
    engine::Ref<engine::RectTransform> m_cardRoot;
    float m_cardViewScale = 1;
    std::vector<engine::Ref<engine::SceneObject>> m_generalContent, m_heroContent, m_otherContent;
    engine::Ref<RarityRecolor> m_rarityRecolor;
    engine::Ref<CometSummaryAdvertHandler> m_advertHandler;

    engine::Ref<SimpleFrontEndCardView> m_cardView;
    std::string m_unitId;
    int m_currentCountValue = 0;
};

// A currency that a free chest gave, as a card with room for the button of an advert.
class CometSummaryCurrencyCard : public CurrencyUI {
public:
    static void Describe(engine::TypeBuilder<CometSummaryCurrencyCard>& type);

    void SetCurrency(CurrencyType currencyType, int currentValue) override;
    void SetAdvertButton(bool hasAdvert, bool interactable) override;
    void SetBackgroundColor(engine::Color color);

private:
    engine::Ref<engine::Image> m_glowImage, m_borderImage;
    engine::Ref<CometSummaryAdvertHandler> m_advertHandler;
    engine::Ref<Tweener> m_introTweener;
};

// All currencies that a chest gave: plain amounts, or cards.
class CometSummaryCurrencyRewards : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometSummaryCurrencyRewards>& type);
    using Instances = std::vector<engine::Ref<CurrencyUI>>;

    void SetCurrencies(const OrderedMap<CurrencyType, int>& currencies, bool isCardView);
    // The instance at that place, made when there is none yet.
    static CurrencyUI& CreateCurrencyUI(CurrencyType type, int value, const CurrencyUI& original, Instances& instances,
                                        std::size_t index);
    void SetAdvertButtons(bool supportsAdvert, bool interactable);
    void DisableAllCurrencyCards();

    void OnCreated() override;

private:
    engine::Ref<CurrencyUI> m_currencyTemplate, m_currencyCardFormatTemplate;
    Instances m_currencyInstances, m_currencyCardInstances;
};
