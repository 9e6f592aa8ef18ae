/*
 * Fills the reward cards of a summary: one kind for units, one for currencies, and a list that
 * shows the currencies as plain amounts or as cards. Each card first takes its reward and amount,
 * and passes them to its advert handler only when SetAdvertButton is called, so that call comes
 * last. The currency list keeps what it has made in two pools, one for each form, and hides and
 * refills these instances instead of destroying them.
 */
#include "game/meta/chests/ui/summary/comet_summary_cards.h"

#include "game/online/providers/game_configuration_provider.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/parts.h"

// --- Cards

void CometSummaryCard::Describe(engine::TypeBuilder<CometSummaryCard>& type) {
    type.Class<engine::Component>("CometSummaryCard");
    ENGINE_FIELDS(m_rewardCounter, m_frontEndCardTemplate, m_cardRoot, m_cardViewScale, m_generalContent, m_heroContent,
                  m_otherContent, m_rarityRecolor, m_advertHandler);
}

void CometSummaryCard::MakeCardView() {
    m_cardView = engine::Instantiate(*m_frontEndCardTemplate, &m_cardRoot->sceneObject());
    m_cardView->sceneObject().SetSiblingIndex(0);
    m_cardView->transform().SetLocalScale({m_cardViewScale, m_cardViewScale, m_cardViewScale});
    // These switches are set once, before SetUnitId calls Setup and RefreshUI on the new view.
    m_cardView->ShowLevelProgressContent = m_cardView->ShowUpgradeAvailableContent = true;
    m_cardView->ShowCurrentLevelContent = m_cardView->ShowTooltipWhenClicked = true;
    m_cardView->ShowResourceCostContent = m_cardView->ShowNewCardContent = false;
}

void CometSummaryCard::SetUnitId(const std::string& unitId) {
    m_unitId = unitId;
    // A card that gets another unit keeps its view and only sets it up again.
    if (!m_cardView) MakeCardView();
    m_cardView->Setup(unitId, SimpleFrontEndCardView::DisplayContext::EverywhereElse);
    m_cardView->RefreshUI(0);

    const UnitDefinition* const unit = GameConfigurationProvider::GetUnitDefinition(unitId);
    // For an unknown unit the type parts and the rarity colour stay as they were.
    if (!unit) return;
    // Parts for other units show only when the unit is neither a general nor a hero. A hero that
    // isn't a general hides these and the general parts, and shows the hero parts.
    for (const auto& part : m_otherContent) ShowPart(part, !unit->IsGeneral() && !unit->IsHero());
    for (const auto& part : m_generalContent) ShowPart(part, unit->IsGeneral());
    for (const auto& part : m_heroContent) ShowPart(part, unit->IsHero());
    m_rarityRecolor->SetColorOf(*unit);
}

void CometSummaryCard::SetCardCount(int count) {
    m_currentCountValue = count;
    m_rewardCounter->SetText("+" + std::to_string(count));
}

void CometSummaryCard::SetAdvertButton(bool hasAdvert, bool interactable) {
    // The handler gets the id and count as they are now; a later SetUnitId or SetCardCount reaches
    // it only with the next call of this method.
    m_advertHandler->SetRewardData(CometSummaryAdvertHandler::SelectedRewardType::Units, m_unitId, m_currentCountValue);
    m_advertHandler->SetAdvertButton(hasAdvert, interactable);
}

// --- Currencies

void CometSummaryCurrencyCard::Describe(engine::TypeBuilder<CometSummaryCurrencyCard>& type) {
    type.Class<CurrencyUI>("CometSummaryCurrencyCard");
    ENGINE_FIELDS(m_glowImage, m_borderImage, m_advertHandler, m_introTweener);
}

void CometSummaryCurrencyCard::SetCurrency(CurrencyType currencyType, int currentValue) {
    CurrencyUI::SetCurrency(currencyType, currentValue);
    SetBackgroundColor(CurrencyAssets::GetAssets(currencyType).PrimaryColor);
    // Plays with each call, so an instance that is reused for another currency makes its entrance
    // again.
    if (m_introTweener) m_introTweener->Play(ITweenable::Direction::Forward);
}

void CometSummaryCurrencyCard::SetBackgroundColor(engine::Color color) {
    for (const auto& image : {m_glowImage, m_borderImage}) {
        // Takes over only red, green and blue. An image with an alpha of 0.3 keeps it, whatever
        // alpha the currency's colour has.
        if (image) image->SetColor({color.r, color.g, color.b, image->GetColor().a});
    }
}

void CometSummaryCurrencyCard::SetAdvertButton(bool hasAdvert, bool interactable) {
    // The handler identifies rewards by text, so the currency goes in under its enum name.
    m_advertHandler->SetRewardData(CometSummaryAdvertHandler::SelectedRewardType::Currencies,
                                   std::string(engine::EnumName(m_currencyType)), m_currentValue);
    m_advertHandler->SetAdvertButton(hasAdvert, interactable);
}

void CometSummaryCurrencyRewards::Describe(engine::TypeBuilder<CometSummaryCurrencyRewards>& type) {
    type.Class<engine::Component>("CometSummaryCurrencyRewards");
    ENGINE_FIELDS(m_currencyTemplate, m_currencyCardFormatTemplate);
}

void CometSummaryCurrencyRewards::OnCreated() {
    // The template stands beside its own copies, as CreateCurrencyUI gives them the same parent,
    // and would otherwise show as one more amount.
    ShowPart(m_currencyTemplate, false);
}

void CometSummaryCurrencyRewards::SetCurrencies(const OrderedMap<CurrencyType, int>& currencies, bool isCardView) {
    Instances& used = isCardView ? m_currencyCardInstances : m_currencyInstances;
    const auto& original = isCardView ? m_currencyCardFormatTemplate : m_currencyTemplate;
    // Both pools are hidden first, so changing the form leaves nothing of the other one. It also
    // hides leftovers: with three instances and two currencies, the third stays hidden.
    for (const Instances& instances : {m_currencyInstances, m_currencyCardInstances}) {
        for (const auto& instance : instances) ShowPart(instance, false);
    }
    std::size_t index = 0;
    for (const auto& [type, amount] : currencies) {
        // Has to be switched on here, since a reused instance was just hidden and a new one may
        // come from a hidden template.
        CreateCurrencyUI(type, amount, *original, used, index++).sceneObject().SetActive(true);
    }
}

CurrencyUI& CometSummaryCurrencyRewards::CreateCurrencyUI(CurrencyType type, int value, const CurrencyUI& original,
                                                          Instances& instances, std::size_t index) {
    // Grows the pool by one at most, so the index may not exceed its size. SetCurrencies keeps to
    // this by counting up from 0: with two instances, index 2 makes the third.
    if (index == instances.size())
        instances.emplace_back(engine::Instantiate(original, original.sceneObject().Parent()));
    CurrencyUI& instance = *instances[index];
    instance.sceneObject().SetName("Currency_" + std::string(engine::EnumName(type)));
    instance.SetCurrency(type, value);
    return instance;
}

void CometSummaryCurrencyRewards::SetAdvertButtons(bool supportsAdvert, bool interactable) {
    // Reaches only instances that exist, so SetCurrencies has to make the cards first. Hidden ones
    // are set as well.
    for (const auto& card : m_currencyCardInstances) card->SetAdvertButton(supportsAdvert, interactable);
}

void CometSummaryCurrencyRewards::DisableAllCurrencyCards() {
    // The cards stay in the pool for the next summary. Plain amounts are not touched here.
    for (const auto& card : m_currencyCardInstances) ShowPart(card, false);
}
