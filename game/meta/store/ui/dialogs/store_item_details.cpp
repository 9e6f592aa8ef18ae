/*
 * Drives the details dialog of a store item and its variants for comets, deals and packs. Setup
 * copies the definition, calls BuildContents and then enters the Viewing state; each variant's
 * BuildContents runs the base one first. Buy switches to Waiting and calls StartPurchase, which
 * deals override because they are bought another way. Comets and packs take their offer id from
 * their data view, so that view has to be set up before OfferId is asked.
 */
#include "game/meta/store/ui/dialogs/store_item_details.h"

#include <algorithm>

#include "game/core/text/text.h"
#include "game/core/utilities/extension_methods.h"
#include "game/meta/chests/ui/previews/comet_carousel_helper.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/meta/store/ui/widgets/price_button.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/model/currencies.h"
#include "game/ui/text/label_format.h"
#include "game/widgets/parts.h"

void UIDialog_StoreItemDetails::Describe(engine::TypeBuilder<UIDialog_StoreItemDetails>& type) {
    type.Class<UIDialog>("UIDialog_StoreItemDetails");
    ENGINE_FIELDS(m_purchaseButton, m_parentPanel, m_closeButton, m_viewingPanel, m_viewingPanelAlphaDuringPurchase,
                  m_purchaseInProgressPanel);
    type.Operation("OnPurchaseClicked", &UIDialog_StoreItemDetails::OnPurchaseClicked);
}

void UIDialog_StoreItemDetails::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    const auto* const details = dynamic_cast<const StoreItemDetails*>(&definition);
    // A definition of another type makes the cast give null. Then, as with a missing item, the
    // earlier details and contents stay untouched.
    if (!details || !details->StoreItem) return;
    // Must come before BuildContents, which reads the details from this member. The copy also
    // frees the dialog from the lifetime of the definition passed in.
    m_details = *details;
    sceneObject().SetActive(true);
    BuildContents();
    SetUIState(PurchaseState::Viewing);
}

void UIDialog_StoreItemDetails::BuildContents() {
    // Ends only the base part when there is no button; a variant carries on with its own contents
    // after this call.
    if (!m_purchaseButton) return;
    ShowPart(m_purchaseButton, m_details.DisplayPurchaseUI);
    ShowPrice(*m_purchaseButton, m_details.Cost);
}

void UIDialog_StoreItemDetails::SetUIState(PurchaseState state) {
    const bool isViewing = state == PurchaseState::Viewing;
    m_viewingPanel->SetAlpha(isViewing ? 1 : m_viewingPanelAlphaDuringPurchase);
    m_viewingPanel->SetInteractable(isViewing);
    ShowPart(m_closeButton, isViewing);
    ShowPart(m_purchaseInProgressPanel, !isViewing);
}

void UIDialog_StoreItemDetails::Buy(const UICostPtr& cost, const std::string& offerId) {
    SetUIState(PurchaseState::Waiting);
    // Starting a purchase may already close the dialog, when a top-up is shown, so the instance is
    // held here rather than read from the member afterwards.
    const DialogInstancePtr self = m_displayedInstance;
    // Only a refusal has to be closed here. After TopupShown the dialog has closed itself and
    // queued its return, and after Started the completion callback closes it. Without this line a
    // refusal would leave the player in the Waiting state with no close button.
    if (StartPurchase(self, cost, offerId) == PurchaseStart::Refused) self->CloseNow();
}

PurchaseStart UIDialog_StoreItemDetails::StartPurchase(const DialogInstancePtr& self, const UICostPtr& cost,
                                                       const std::string& offerId) const {
    return BuyFromDialog(self, Item(), cost, offerId);
}

// --- A comet

void UIDialog_StoreItemDetails_Comet::Describe(engine::TypeBuilder<UIDialog_StoreItemDetails_Comet>& type) {
    type.Class<UIDialog_StoreItemDetails>("UIDialog_StoreItemDetails_Comet");
    ENGINE_FIELDS(m_storeItemDetailsDataView, m_gachaPreview, m_cometDescription, m_rarityColors,
                  m_scrollListContentLayoutElement);
    type.Operation("OnShardClaimClicked", &UIDialog_StoreItemDetails_Comet::OnShardClaimClicked);
}

void UIDialog_StoreItemDetails_Comet::BuildContents() {
    UIDialog_StoreItemDetails::BuildContents();
    // The preview is optional, and front() must not be called on an empty list. Only the first
    // reward is previewed.
    if (m_gachaPreview && !Item().RewardItems().empty()) {
        m_gachaPreview->Populate(Item().RewardItems().front().GetGachaGuaranteedContents());
        m_gachaPreview->SetEnabled(false);
    }
    // The width is the one the parent panel has at the moment the contents are built.
    if (m_scrollListContentLayoutElement) m_scrollListContentLayoutElement->SetMinWidth(ParentPanel()->GetRect().width);
    m_storeItemDetailsDataView->SetupData(Details().StoreItem, Details().Cost);
    m_storeItemDetailsDataView->PopulateBindings();
    Explain();
}

void UIDialog_StoreItemDetails_Comet::Explain() const {
    // Only a comet that is also an offer's virtual good is described by its own text. If either
    // condition fails, the text is the drop description for its store id, with the rarity colours.
    if (!Item().IsComet() || !Item().IsOfferVirtualGood()) {
        m_cometDescription->SetText(CometCarouselHelper::GetCometDropDescription(Item().StoreId(), *m_rarityColors));
        return;
    }
    // The sentence of an offer's comet may tell the chance of the cards that it names.
    const float chance = Item().RewardItems().empty()
                             ? 0
                             : Item().RewardItems().front().GetGachaGuaranteedContents().NamedUnitTotalChance();
    m_cometDescription->SetText(FormatLabel(Item().GetLocalisedDisplayData().description, PercentOf(chance)));
}

std::string UIDialog_StoreItemDetails_Comet::OfferId() const {
    const OfferPtr& offer = m_storeItemDetailsDataView->ProductOffer();
    // An item without an offer gives an empty id.
    return offer ? offer->offerInstanceId : "";
}

void UIDialog_StoreItemDetails_Comet::OnShardClaimClicked() {
    // Both a shard cost and enough shards are needed; otherwise the click does nothing, and no
    // top-up is offered. The purchase is made without an offer id, even if the item has an offer.
    const UICostPtr shards = Item().TryGetOptionalShardCost(false);
    if (shards && shards->PlayerCanAffordThis()) Buy(shards, {});
}

// --- A deal

void UIDialog_StoreItemDetails_Deal::Describe(engine::TypeBuilder<UIDialog_StoreItemDetails_Deal>& type) {
    type.Class<UIDialog_StoreItemDetails>("UIDialog_StoreItemDetails_Deal");
    ENGINE_FIELDS(m_timer, m_unitName, m_unitInfo);
}

void UIDialog_StoreItemDetails_Deal::BuildContents() {
    UIDialog_StoreItemDetails::BuildContents();
    // The countdown belongs to the current deals as a whole, not to this item. It is set before
    // the check for rewards, so it shows even when there is no card.
    m_timer->ShowTimer(DailyDealsProvider::Instance()->CurrentDealsExpiryTimeUTC());
    if (Item().RewardItems().empty()) return;
    // A deal is represented by its first reward: this card gives the picture, the amount, the name
    // and, in StartPurchase, the unit id to buy.
    const RewardItem& card = Item().RewardItems().front();
    m_unitInfo->Init(card.UnitId(), card.AmountToGive(), ContentInfoUnit::NumberFormat::NumberOnly,
                     ContentInfoWidget::XFormat::JustX, ContentInfoUnit::SubtitleMode::NoSubtitle);
    const UnitDefinition* const unit = GameConfigurationProvider::GetUnitDefinition(card.UnitId());
    PopulateOptionalText(m_unitName, unit ? unit->UnitName() : "");
}

// The catalogue doesn't hold today's deals.
PurchaseStart UIDialog_StoreItemDetails_Deal::StartPurchase(const DialogInstancePtr& self, const UICostPtr& cost,
                                                            const std::string& offerId) const {
    // An item the catalogue knows takes the ordinary path, and so does one without rewards, since
    // it has no card to name the deal by. That second check also keeps front() below valid.
    if (StoreManager::Instance()->GetStoreItem(Item().StoreId()) || Item().RewardItems().empty())
        return UIDialog_StoreItemDetails::StartPurchase(self, cost, offerId);
    return BuyDealFromDialog(self, Item().RewardItems().front().UnitId(), cost);
}

// --- A pack

void UIDialog_StoreItemDetails_Pack::ImageLayout::Describe(engine::TypeBuilder<ImageLayout>& type) {
    type.Record("UIDialog_StoreItemDetails_Pack.ImageLayout");
    ENGINE_FIELDS(StoreID, Layout);
}

void UIDialog_StoreItemDetails_Pack::Describe(engine::TypeBuilder<UIDialog_StoreItemDetails_Pack>& type) {
    type.Class<UIDialog_StoreItemDetails>("UIDialog_StoreItemDetails_Pack");
    ENGINE_FIELDS(m_packImage, m_packImageOverrides, m_title, m_description, m_expiryTimer, m_valueTag, m_purchaseCount,
                  m_purchaseUIElements, m_shardsRoot, m_shardsText, m_contentTemplateMappings, m_rewardsParent,
                  m_gachaPreview, m_specificUnitParent, m_storeItemDetailsDataView);
}

void UIDialog_StoreItemDetails_Pack::BuildContents() {
    UIDialog_StoreItemDetails::BuildContents();
    // Widgets made for a pack shown earlier would otherwise pile up with the new ones. Either
    // parent may be absent.
    for (const auto& parent : {m_rewardsParent, m_specificUnitParent}) {
        if (parent) QM::ExtensionMethods::DestroyActiveChildren(&parent->sceneObject());
    }
    // Hidden before the loop, because AddReward shows it again on meeting an immediate gacha. A
    // pack of one unit and one currency therefore leaves it hidden.
    ShowPart(m_gachaPreview, false);
    for (const RewardItem& reward : Item().RewardItems()) AddReward(reward);
    if (m_valueTag) m_valueTag->Setup(Item());
    if (m_purchaseCount) Item().SetupPurchaseCounterUI(*m_purchaseCount);
    // These elements follow the same flag as the purchase button, which the base has already
    // handled.
    for (const auto& element : m_purchaseUIElements) ShowPart(element, Details().DisplayPurchaseUI);
    ShowShards();
    ShowPicture();
    if (m_expiryTimer) m_expiryTimer->SetupFromStoreItem(Item());
    // The view is optional; without it OfferId returns an empty string.
    if (!m_storeItemDetailsDataView) return;
    m_storeItemDetailsDataView->SetupData(Details().StoreItem, Details().Cost);
    m_storeItemDetailsDataView->PopulateBindings();
}

// Finds the template mapped to the reward's kind and puts the new widget under m_rewardsParent.
// Callers check the result for null before using it.
template <class Widget>
Widget* UIDialog_StoreItemDetails_Pack::MakeWidget(RewardItem::RewardUIType type) const {
    return ContentsPreview::MakeWidget<Widget>(m_contentTemplateMappings, type, m_rewardsParent->sceneObject());
}

void UIDialog_StoreItemDetails_Pack::AddReward(const RewardItem& reward) const {
    // Units and currencies each get a widget of their own, while an immediate gacha fills the one
    // shared preview. Other kinds of reward are passed over and leave nothing on the dialog.
    switch (reward.GetRewardType()) {
        case RewardItem::RewardType::Unit:
            if (auto* const card = MakeWidget<ContentInfoUnit>(RewardItem::RewardUIType::SpecificUnitGuaranteed)) {
                card->Init(reward.UnitId(), reward.AmountToGive(), ContentInfoUnit::NumberFormat::NumberAndUnitName,
                           ContentInfoWidget::XFormat::SmallXWithSpace, ContentInfoUnit::SubtitleMode::NoSubtitle);
            }
            return;
        case RewardItem::RewardType::Currency:
            if (auto* const currency = MakeWidget<ContentInfoCurrency>(RewardItem::RewardUIType::Currency)) {
                currency->Init(CurrencyHelper::GetCurrencyTypeFromString(reward.CurrencyType()), reward.AmountToGive(),
                               ContentInfoCurrency::NumberFormat::Full, ContentInfoWidget::XFormat::SmallXWithSpace,
                               ContentInfoCurrency::SubtitleMode::Best, true);
            }
            return;
        case RewardItem::RewardType::GachaImmediate:
            ShowPart(m_gachaPreview, true);
            if (m_gachaPreview) m_gachaPreview->Populate(reward.GetGachaGuaranteedContents());
            return;
        default:
            return;
    }
}

void UIDialog_StoreItemDetails_Pack::ShowShards() const {
    if (!m_shardsRoot) return;
    // Shards matter only if the item is an instant gacha and also has a shard cost. The amount is
    // written only then, as the text is hidden otherwise.
    const bool takesShards = Item().IsInstantGacha() && Item().HasOptionalShardCost();
    ShowPart(m_shardsRoot, takesShards);
    if (takesShards) m_shardsText->SetText(Item().GetPlayerShardsAmountString());
}

void UIDialog_StoreItemDetails_Pack::ShowPicture() const {
    const auto found = std::ranges::find(m_packImageOverrides, Item().StoreId(), &ImageLayout::StoreID);
    // The default layout is set explicitly when no override matches, so that the cropping of a
    // pack shown before doesn't carry over.
    m_packImage->SetLayoutParams(found != m_packImageOverrides.end() ? found->Layout
                                                                     : AutocroppedImage::LayoutParams());
    StoreManager& store = *StoreManager::Instance();
    // The picture made for the popup is preferred, and the ordinary one stands in for it. For an
    // asset named "pack_a" this tries "pack_a_popup" first and then "pack_a".
    engine::Sprite* const own = store.GetOrLoadSprite(Item().GetAssetName() + "_popup");
    engine::Sprite* const picture = own ? own : store.GetOrLoadSprite(Item().GetAssetName());
    ShowPart(m_packImage, picture != nullptr);  // without one it would be a white box
    if (picture) m_packImage->SetTexture(picture->GetTexture());
}

// Setup ends by entering Viewing, so this is also where the title and description are first
// written; BuildContents leaves them alone. Waiting replaces both texts, and a return to Viewing
// would bring back the item's own.
void UIDialog_StoreItemDetails_Pack::SetUIState(PurchaseState state) {
    UIDialog_StoreItemDetails::SetUIState(state);
    const bool isWaiting = state == PurchaseState::Waiting;
    const StoreItem::LocalisedTexts texts = Item().GetLocalisedDisplayData();
    m_title->SetText(isWaiting ? QM::Text::Get("STR_STORE_PURCHASE_INPROGRESS_TITLE") : texts.name);
    m_description->SetText(isWaiting ? QM::Text::Get("STR_WAIT") : texts.description);
}

// The price shown is that of the offer.
std::string UIDialog_StoreItemDetails_Pack::OfferId() const {
    const OfferPtr offer = m_storeItemDetailsDataView ? m_storeItemDetailsDataView->ProductOffer() : nullptr;
    return offer ? offer->offerInstanceId : "";
}
