/*
 * Fills the overlay of a store item according to its kind: amounts for currency packs, sure
 * contents for comets, and generic rewards with badges and a value tag for other packs. Init first
 * clears whatever the previous item left and then builds anew, so one overlay can serve many
 * items. Entries made here are kept in m_entries for ForgetItem to destroy, while generic rewards
 * are cleared through the base class. CurrencyPackAmount writes a single currency entry.
 */
#include "game/meta/store/ui/widgets/promotional_labels.h"

#include <algorithm>
#include <utility>

#include "game/core/text/text_format.h"
#include "game/core/utilities/saturated.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/player/model/currencies.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/parts.h"

namespace {

// Contents that list each drop by itself give no totals.
int SureCardsIn(const GachaPotentialRewards& contents) {
    // A total above zero is used as it is. Otherwise the least amounts of the sure drops are added
    // up: drops of at least 5 and 10 cards give 15.
    int cards = contents.MinTotalCardCount();
    if (cards > 0) return cards;
    for (const DroppableUnitStack& drop : contents.UnitDrops_Definitely())
        cards = QM::SaturatedSum(cards, drop.MinDrop());
    return cards;
}

}  // namespace

void PromotionalLabels::Describe(engine::TypeBuilder<PromotionalLabels>& type) {
    type.Class<UIRewardsList>("PromotionalLabels");
    ENGINE_FIELDS(m_currencyCostTemplateObject, m_currencyCostParent, m_infoIcon, m_contentsBackground,
                  m_contentTemplateCard, m_valueTag, m_upsell_new, m_upsell_hot, m_upsell_epicdeal, m_upsell_sale);
}

void PromotionalLabels::OnCreated() {
    UIRewardsList::OnCreated();
    // A template that is an object of the scene would show as an entry of its own, so it is
    // hidden; AddAmountsOf activates each copy.
    if (m_currencyCostTemplateObject && !m_currencyCostTemplateObject->IsTemplate())
        m_currencyCostTemplateObject->SetActive(false);
}

void PromotionalLabels::Init(const StoreItemPtr& item) {
    UIRewardsList::Init();
    // Comes before the check for an item, so that an overlay hidden now doesn't keep old entries
    // for later.
    ForgetItem();
    sceneObject().SetActive(item != nullptr);
    if (!item) return;

    // Not part of the chain below: a currency pack that is neither a comet nor a pack goes on to
    // the last branch, which hides the inherited contents but not m_currencyCostParent.
    if (item->IsCurrencyPack()) AddAmountsOf(*item);
    ShowPart(m_infoIcon, !item->IsCurrencyPack());
    if (item->IsInstantGacha()) {
        AddContentsOfComet(*item);
    } else if (item->IsPack() || item->IsSpecialPack()) {
        ShowGenericRewards(item->RewardItems());
        ShowBadgesOf(*item);
        RefreshValueTag(*item);
    } else {
        DisableInheritedContents();
    }
}

void PromotionalLabels::ForgetItem() {
    ForgetRewards();
    // The list is emptied as it is handed over, so no entry is destroyed twice.
    for (const auto& entry : std::exchange(m_entries, {})) engine::Destroy(entry.Get());
    for (const auto& badge : {m_upsell_new, m_upsell_hot, m_upsell_epicdeal, m_upsell_sale}) ShowPart(badge, false);
    ShowPart(m_valueTag, false);
    // Undoes DisableInheritedContents, which the previous item may have called for.
    ShowContents(true);
}

void PromotionalLabels::ShowBadgesOf(const StoreItem& item) const {
    ShowPart(m_upsell_new, item.ShowUpsell_New());
    ShowPart(m_upsell_sale, item.ShowUpsell_Sale());
    ShowPart(m_upsell_hot, item.ShowUpsell_Hot());
    ShowPart(m_upsell_epicdeal, item.ShowUpsell_Epic());
}

void PromotionalLabels::RefreshValueTag(const StoreItem& item) {
    // Can be called by itself to update the tag without rebuilding the entries.
    if (m_valueTag) m_valueTag->Setup(item);
}

void PromotionalLabels::DisableInheritedContents() {
    ShowContents(false);
}

void PromotionalLabels::ShowContents(bool shown) const {
    ShowPart(m_contentsParent_Units, shown);
    ShowPart(m_contentsParent_Currencies, shown);
    ShowPart(m_contentsBackground, shown);
}

void PromotionalLabels::AddAmountsOf(const StoreItem& currencyPack) {
    // Without a template or a parent no amounts are shown, and the offers aren't asked.
    if (!m_currencyCostTemplateObject || !m_currencyCostParent) return;
    const std::vector<RewardItem> offered =
        OffersProvider::Instance()->GetOfferRewardsbyProductId(currencyPack.StoreId());
    for (const RewardItem& reward : currencyPack.RewardItems()) {
        // Rewards are paired by currency. If the pack holds 500 and the offer gives 600 of the
        // same one, Show gets 500 and 600; without a match it gets only 500.
        const auto withOffer = std::ranges::find(offered, reward.CurrencyType(), &RewardItem::CurrencyType);
        engine::SceneObject& entry =
            engine::Instantiate(*m_currencyCostTemplateObject, &m_currencyCostParent->sceneObject());
        entry.SetActive(true);
        m_entries.emplace_back(&entry);
        if (const auto* const amount = entry.GetComponent<CurrencyPackAmount>()) {
            amount->Show(CurrencyHelper::GetCurrencyTypeFromString(reward.CurrencyType()), reward.AmountToGive(),
                         withOffer != offered.end() ? std::optional(withOffer->AmountToGive()) : std::nullopt);
        }
    }
}

void PromotionalLabels::AddContentsOfComet(const StoreItem& comet) {
    // Only the first reward is read, so a comet must have at least one.
    const GachaPotentialRewards& contents = comet.RewardItems().front().GetGachaGuaranteedContents();
    const int cards = SureCardsIn(contents);
    // A comet that assures no cards gets no card entry, rather than one that says zero.
    if (cards > 0 && m_contentTemplateCard && m_contentsParent_Units) {
        ContentInfoGachaCard& entry =
            engine::Instantiate(*m_contentTemplateCard, &m_contentsParent_Units->sceneObject());
        entry.sceneObject().SetActive(true);
        entry.ShowTotal(cards);
        m_entries.emplace_back(&entry.sceneObject());
    }
    AddCurrency(CurrencyType::softCurrency, contents);
    AddCurrency(CurrencyType::runes, contents);
}

void PromotionalLabels::AddCurrency(CurrencyType currency, const GachaPotentialRewards& contents) {
    // The least amount is what a player is sure to get; at zero no entry is made.
    const int amount = contents.GetCurrencyDropData(currency).MinDrop();
    engine::SceneObject* const entry = amount > 0 ? CreateCurrencyUIEntry(currency, amount) : nullptr;
    if (entry) m_entries.emplace_back(entry);
}

// --- An amount

void CurrencyPackAmount::Describe(engine::TypeBuilder<CurrencyPackAmount>& type) {
    type.Class<engine::Component>("CurrencyPackAmount");
    ENGINE_FIELDS(m_amount, m_amountBeforeOffer);
}

void CurrencyPackAmount::Show(CurrencyType currency, int amount, std::optional<int> amountWithOffer) const {
    // The amount with the offer takes the main place: 500 with an offer of 600 reads "x600" here
    // and "x500" in the second label.
    m_amount->SetText(CurrencyAssets::GetInlineSprite(currency) + " " +
                      QM::Format("x{0:N0}", amountWithOffer.value_or(amount)));
    if (m_amountBeforeOffer) m_amountBeforeOffer->SetText(QM::Format("x{0:N0}", amount));
    // Without an offer both labels would say the same, so the second is hidden.
    ShowPart(m_amountBeforeOffer, amountWithOffer.has_value());
}
