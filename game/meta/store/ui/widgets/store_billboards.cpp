/*
 * Chooses and draws what three home billboards advertise: the dearest hard-currency item on offer,
 * prime-time offers in turn, and a store item that is timed or special. In each, TryDisplayContent
 * makes the choice, returns whether there is one, and redraws only if it differs from what was
 * shown. The choice stays in a member that the click handler reads to decide where to lead.
 * ClearAppearance forgets it, so that the next choice counts as new and is drawn again. Messages
 * about offers, items and timers ask for a refresh.
 */
#include "game/meta/store/ui/widgets/store_billboards.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/core/text/text.h"
#include "game/core/utilities/presentation_random.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/meta/store/model/offers/store_pack_interstitials.h"
#include "game/meta/store/model/store_messages.h"
#include "game/widgets/parts.h"

namespace {

// An empty text hides the label, which is how the billboards below switch off labels they don't
// need.
void Say(const engine::Ref<engine::TextLabel>& label, const std::string& text) {
    WriteLabel(label, text);
    ShowPart(label, !text.empty());
}

// At once when its bundle is there, else as soon as that has come.
engine::Routine ShowArt(engine::Ref<engine::Image> image, StoreItemPtr item, bool small) {
    using AssetBundles::AssetBundleManager;
    // The routine may run on for many frames after its caller has returned, so it holds the image
    // and item by value and not by reference.
    const BundleContents* const contents = BundleContents::Instance();
    const std::string bundle = contents ? contents->GetShopArtBundleFromAsset(item->GetAssetName()) : "";
    // Ends with the image untouched when the item has no known bundle, as there would be nothing
    // to wait for.
    if (!image || bundle.empty()) co_return;
    // Noted before the wait, because afterwards the bundle is loaded in either case. The CTA
    // sprite is used only for large art whose bundle was there from the start.
    const bool isThere = AssetBundleManager::IsAssetBundleLoaded(bundle);
    while (!AssetBundleManager::IsAssetBundleLoaded(bundle)) co_await engine::NextFrame{};
    // Checked again, since the image may have gone during the wait.
    if (image) image->SetSprite(isThere && !small ? item->GetCTASprite() : item->LoadPromotionalArt(small));
}

// "50%", and what it is.
struct Percentage {
    std::string value, kind;
};
std::optional<Percentage> PercentageOf(const Offer& offer) {
    // A bonus wins over a discount: 50 and 20 give 50 as an extra, while 0 and 20 give 20 off. If
    // both are below 1 there is nothing to tell.
    const int bonus = offer.GetBonusPercentage(), discount = offer.GetDiscountPercentage();
    if (bonus < 1 && discount < 1) return std::nullopt;
    return Percentage{QM::Text::GetFormatted("STR_PRIME_TIME_CTA_PERCENT_VALUE", bonus >= 1 ? bonus : discount),
                      QM::Text::Get(bonus >= 1 ? "STR_PRIME_TIME_CTA_EXTRA" : "STR_PRIME_TIME_CTA_OFF")};
}

bool HaveOffersAnswered() {
    const auto offers = OffersProvider::Instance();
    // A missing provider, or one that isn't to run, counts as answered, because waiting for it
    // would not end. A failed fetch counts too.
    return !offers || !offers->ShouldRun() || offers->HasFetchedOrFailed();
}

}  // namespace

// --- An offer

void HomeBillboard_GenericOffer::Describe(engine::TypeBuilder<HomeBillboard_GenericOffer>& type) {
    type.Class<HomeBillboard>("HomeBillboard_GenericOffer");
    ENGINE_FIELDS(m_keyArt, m_offerLabel, m_offerTypeLabel, m_offerVirtualGoodLabel, m_offerVirtualGoodSubLabel,
                  m_particles);
}

void HomeBillboard_GenericOffer::OnCreated() {
    Messaging::AddListener(Messages::OnOffersRefreshed, this, &HomeBillboard_GenericOffer::RefreshDataAndDisplay);
    Messaging::AddListener(Messages::OnOfferExpired, this, &HomeBillboard_GenericOffer::RefreshAfter);
}

bool HomeBillboard_GenericOffer::HasFirstAnswer() const {
    return HaveOffersAnswered();
}

bool HomeBillboard_GenericOffer::TryDisplayContent() {
    // The choice starts from nothing each time; the old item and offer are kept only for the
    // comparison at the end. m_offer isn't cleared, so it has a meaning only while m_storeItem is
    // set.
    const StoreItemPtr shownItem = std::exchange(m_storeItem, nullptr);
    const OfferPtr shownOffer = m_offer;
    // Below zero, so that an item whose amount is zero or unknown can still be chosen.
    std::int64_t highest = -1;
    for (const OfferType type : {OfferType::Standard, OfferType::TimedVirtualGood}) {
        if (!OffersProvider::HasInstance()) break;
        for (const OfferPtr& offer : OffersProvider::Instance()->GetActiveGlobalOffersOfType(type)) {
            for (const std::string& id : offer->config.targetItems) {
                const StoreItemPtr item = StoreManager::Instance()->GetStoreItem(id);
                const UICostPtr cost = item ? item->GetPrimaryCost() : nullptr;
                // Amounts in different currencies can't be compared, so only hard currency takes
                // part.
                if (!cost || cost->CurrencyType() != CurrencyType::hardCurrency) continue;
                // On a tie the earlier one stays: of 500, 1200 and 1200 the first 1200 wins, and
                // standard offers are visited before timed goods.
                if (cost->CurrencyAmount().value_or(0) <= highest) continue;
                highest = cost->CurrencyAmount().value_or(0);
                m_storeItem = item;
                m_offer = offer;
            }
        }
    }
    // The offer is compared as well, because the same item may now be sold under another one with
    // its own end and percentage.
    if (m_storeItem && (m_storeItem != shownItem || m_offer != shownOffer)) RefreshUI();
    return m_storeItem != nullptr;
}

void HomeBillboard_GenericOffer::RefreshUI() {
    CountDownTo(m_offer->GetExpiryTime());
    // TryDisplayContent looks through two types of offer, so what isn't Standard here is a
    // TimedVirtualGood.
    m_offer->GetOfferType() == OfferType::Standard ? ShowPercentage() : ShowOwnGood();
    // A routine still waiting for the previous item's bundle would later put the old picture over
    // the new one.
    StopRoutine(m_artRoutine);
    // The listeners are added on creation and not on enabling, so a refresh may come while the
    // billboard is inactive; no routine is started then.
    if (sceneObject().IsActiveInHierarchy()) m_artRoutine = StartRoutine(ShowArt(m_keyArt, m_storeItem, false));
}

void HomeBillboard_GenericOffer::ShowPercentage() {
    // Without a percentage both strings are empty, and Say hides their labels.
    const Percentage percentage = PercentageOf(*m_offer).value_or(Percentage());
    Say(m_offerLabel, percentage.value);
    Say(m_offerTypeLabel, percentage.kind);
    Say(m_offerVirtualGoodLabel, "");
    Say(m_offerVirtualGoodSubLabel, "");
    ShowPart(m_particles, true);
}

void HomeBillboard_GenericOffer::ShowOwnGood() {
    const std::vector<StoreItemPtr> items = m_offer->GetCustomStoreItems();
    // True for an offer of exactly one item, a comet that names units it is sure to contain. The
    // order of the tests matters: the size is checked before front() is used, and the kind before
    // the contents are read.
    const bool namesCards = items.size() == 1 && items.front()->IsInstantGacha() &&
                            !items.front()->RewardItems().front().GetGachaGuaranteedContents().NamedUnits().empty();
    Say(m_offerLabel, "");
    Say(m_offerTypeLabel, "");
    Say(m_offerVirtualGoodLabel,
        QM::Text::Get(namesCards ? "STR_OFFER_CTA_FEAT_UNIT_COMET_TITLE" : "STR_OFFER_CTA_GENERIC_VGOOD_TITLE"));
    Say(m_offerVirtualGoodSubLabel,
        QM::Text::Get(namesCards ? "STR_OFFER_CTA_FEAT_UNIT_COMET_SUBTITLE" : "STR_OFFER_CTA_GENERIC_VGOOD_SUBTITLE"));
    ShowPart(m_particles, false);
}

void HomeBillboard_GenericOffer::ClearAppearance() {
    HomeBillboard::ClearAppearance();
    m_storeItem = nullptr;
}

void HomeBillboard_GenericOffer::OnClicked() {
    // Only comets have a section of their own to open; one made for an offer is found under the
    // player's offers instead.
    if (!m_storeItem || !m_storeItem->IsComet()) return ShowStore("");
    ShowStore(m_storeItem->IsOfferVirtualGood() ? "yourOffers" : "comets");
}

// --- Prime time

void HomeBillboard_PrimeTime::Describe(engine::TypeBuilder<HomeBillboard_PrimeTime>& type) {
    type.Class<HomeBillboard>("HomeBillboard_PrimeTime");
    ENGINE_FIELDS(m_bannerSubTitleText, m_bannerImage, m_hardCurrencySprite, m_softCurrencySprite);
}

void HomeBillboard_PrimeTime::OnEnabled() {
    HomeBillboard::OnEnabled();
    // Listens from enabling on, unlike the generic offer, which does so from its creation.
    m_listening.To(Messages::OnOffersRefreshed, this, &HomeBillboard_PrimeTime::RefreshDataAndDisplay);
    m_listening.To(Messages::OnOfferExpired, this, &HomeBillboard_PrimeTime::RefreshAfter);
}

bool HomeBillboard_PrimeTime::HasFirstAnswer() const {
    return HaveOffersAnswered();
}

bool HomeBillboard_PrimeTime::TryDisplayContent() {
    const std::vector<OfferPtr> offers =
        OffersProvider::HasInstance() ? OffersProvider::Instance()->GetActiveGlobalOffersOfType(OfferType::PrimeTime)
                                      : std::vector<OfferPtr>();
    const OfferPtr shown = std::exchange(m_currentDisplayedOffer, nullptr);
    if (offers.empty()) return false;
    const int count = static_cast<int>(offers.size());
    // The first pick is random, so that not everyone sees the same offer first; later ones go
    // round. Of three offers, index 2 is followed by 0. The modulo also brings the index back into
    // a list that has become shorter: 4 with two offers gives 1.
    m_offerIndex = m_offerIndex == -1 ? QM::PresentationRandom().Range(0, count) : (m_offerIndex + 1) % count;
    m_currentDisplayedOffer = offers[static_cast<std::size_t>(m_offerIndex)];
    // With a single offer the round comes back to it each time, and nothing needs to be drawn.
    if (m_currentDisplayedOffer == shown) return true;
    ShowWhatItGives();
    RefreshCountdownTimer();
    return true;
}

void HomeBillboard_PrimeTime::ShowWhatItGives() {
    if (const auto percentage = PercentageOf(*m_currentDisplayedOffer)) {
        ShowBannerTitle(percentage->value);
        Say(m_bannerSubTitleText, percentage->kind);
    }
    const std::vector<std::string>& sections = m_currentDisplayedOffer->config.UI.storeSectionIds;
    // The first section alone decides the picture, as it does for the click.
    if (!m_bannerImage || sections.empty()) return;
    if (sections.front() == "hardCurrency") m_bannerImage->SetSprite(m_hardCurrencySprite);
    if (sections.front() == "softCurrency") m_bannerImage->SetSprite(m_softCurrencySprite);
}

void HomeBillboard_PrimeTime::RefreshCountdownTimer() {
    if (m_currentDisplayedOffer) CountDownTo(m_currentDisplayedOffer->GetExpiryTime());
}

void HomeBillboard_PrimeTime::ClearAppearance() {
    HomeBillboard::ClearAppearance();
    ShowBannerTitle("");
    Say(m_bannerSubTitleText, "");
    CountDownTo(std::nullopt);
    m_currentDisplayedOffer = nullptr;
    // Makes the next pick random again instead of going on from here.
    m_offerIndex = -1;
}

void HomeBillboard_PrimeTime::OnClicked() {
    if (!m_currentDisplayedOffer) return;
    const std::vector<std::string>& sections = m_currentDisplayedOffer->config.UI.storeSectionIds;
    ShowStore(sections.empty() ? "" : sections.front());
}

// --- A good

void HomeBillboard_StoreItems::Describe(engine::TypeBuilder<HomeBillboard_StoreItems>& type) {
    type.Class<HomeBillboard>("HomeBillboard_StoreItems");
    ENGINE_FIELDS(m_promotionalLabels, m_keyArt);
}

void HomeBillboard_StoreItems::OnEnabled() {
    HomeBillboard::OnEnabled();
    m_listening.To(Messages::OnStoreItemsRefreshed, this, &HomeBillboard_StoreItems::OnStoreItemsRefreshed);
    m_listening.To(Messages::OnStoreItExpTimerStart, this, &HomeBillboard_StoreItems::OnTimerStarted);
}

void HomeBillboard_StoreItems::OnStoreItemsRefreshed() {
    // While nothing is shown, a refresh of the items alone doesn't start a new choice.
    if (IsShowingSomething()) RefreshDataAndDisplay();
}

void HomeBillboard_StoreItems::OnTimerStarted(const StoreItemPtr& item) {
    // Only the item that TryDisplayContent put aside matters; timers of others change nothing
    // here.
    if (!item || item != m_pendingItemToDisplay) return;
    m_pendingItemToDisplay = nullptr;
    RefreshDataAndDisplay();
}

bool HomeBillboard_StoreItems::HasFirstAnswer() const {
    return StoreManager::Instance()->HasAllData();
}

// Those with a countdown come first, and of these the one that ends first.
std::vector<StoreItemPtr> HomeBillboard_StoreItems::DisplayableItems() {
    std::vector<StoreItemPtr> items = StoreManager::Instance()->StoreItems();
    // Keeps what the store itself would show, and of that only items with a countdown, running or
    // pending, and special packs.
    std::erase_if(items, [](const StoreItemPtr& item) {
        return item->ShouldHideInStore() || (!item->IsExpiryTimerRunningOrPending() && !item->IsSpecialPack());
    });
    const auto order = [](const StoreItemPtr& item) {
        const bool isTimed = item->IsExpiryTimerRunningOrPending();
        const std::optional<QM::DateTime> end = item->GetExpiryTimeIfTimerIsActive();
        // Compared from left to right. False sorts before true, so timed items lead; the negated
        // state puts higher states first, and untimed items go by the lowest purchase limit. Then
        // the earlier end wins, 10:00 before 12:00, and an unknown end comes last. The id settles
        // the order of timed items without an end, so that it doesn't change between refreshes.
        return std::tuple(!isTimed, isTimed ? -static_cast<int>(item->GetExpiryTimerState()) : item->PurchaseLimit(),
                          end.value_or(QM::DateTime::max()), isTimed && !end ? item->StoreId() : std::string());
    };
    // Stable, so items with equal keys stay in the store's order and the first one doesn't jump
    // about.
    std::ranges::stable_sort(items, {}, order);
    return items;
}

bool HomeBillboard_StoreItems::TryDisplayContent() {
    const std::vector<StoreItemPtr> items = DisplayableItems();
    const StoreItemPtr shown = m_currentlyDisplayedStoreItem;
    m_currentlyDisplayedStoreItem = items.empty() ? nullptr : items.front();
    if (!m_currentlyDisplayedStoreItem) return false;
    const StoreItem& item = *m_currentlyDisplayedStoreItem;
    const bool isTimed = item.IsExpiryTimerRunningOrPending();
    // The first item is put aside if its countdown hasn't started or is nearly over, and the
    // billboard reports that it has nothing, even if others follow in the list. OnTimerStarted
    // tries again once that item's timer starts.
    if ((isTimed && !item.IsExpiryTimerRunning()) || item.TimerIsAboutToEnd()) {
        m_pendingItemToDisplay = std::exchange(m_currentlyDisplayedStoreItem, nullptr);
        return false;
    }
    const std::optional<QM::DateTime> end = item.GetExpiryTimeIfTimerIsActive();
    // The end is compared too, because the same item may get a new one and then needs a new
    // countdown.
    if (m_currentlyDisplayedStoreItem == shown && end == m_displayedEnd) return true;
    m_displayedEnd = end;
    ShowBannerTitle("");
    // A timed item goes without its name; others have no countdown and show it.
    ShowItemTitle(isTimed ? "" : item.GetLocalisedDisplayData().name);
    if (m_promotionalLabels) m_promotionalLabels->Init(m_currentlyDisplayedStoreItem);
    StopRoutine(m_artRoutine);
    if (sceneObject().IsActiveInHierarchy())
        m_artRoutine = StartRoutine(ShowArt(m_keyArt, m_currentlyDisplayedStoreItem, true));
    RefreshCountdownTimer();
    return true;
}

void HomeBillboard_StoreItems::RefreshCountdownTimer() {
    if (m_currentlyDisplayedStoreItem)
        CountDownTo(m_currentlyDisplayedStoreItem->GetExpiryTimeIfTimerIsActive(),
                    QM::Text::Get("STR_STORE_EXPIRING_PRODUCT_2") + ":");
}

void HomeBillboard_StoreItems::OnUpdate() {
    // Checked on each update, since an item can stop being on sale without a message. The pointer
    // is cleared before the refresh, so the item that has gone isn't taken for the one still
    // shown.
    if (!m_currentlyDisplayedStoreItem || m_currentlyDisplayedStoreItem->ShouldShowInStore()) return;
    m_currentlyDisplayedStoreItem = nullptr;
    RefreshDataAndDisplay();
}

void HomeBillboard_StoreItems::ClearAppearance() {
    HomeBillboard::ClearAppearance();
    m_currentlyDisplayedStoreItem = nullptr;
}

void HomeBillboard_StoreItems::OnClicked() {
    if (!m_currentlyDisplayedStoreItem) return;
    const auto packs = StorePackInterstitialManager::Instance();
    // Starter and tier packs open their own interstitials if the manager exists; without it they
    // lead to a section of the store like the rest.
    if (packs && m_currentlyDisplayedStoreItem->IsStarterPack()) return packs->AttemptShowInterstital_StarterPacks();
    if (packs && m_currentlyDisplayedStoreItem->IsTierPack())
        return packs->AttemptShowInterstital_TierPacks(m_currentlyDisplayedStoreItem->GetUnlockingTier());
    ShowStore(m_currentlyDisplayedStoreItem->IsSpecialPack() ? "specials" : "featured");
}
