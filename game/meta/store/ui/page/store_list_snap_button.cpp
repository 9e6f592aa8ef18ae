/*
 * Keeps a section's button in step with its offers. RefreshOffers asks the provider whether a
 * prime time offer runs in the button's section, and the toggles store the answer in flags that
 * the data binding reads. Init asks once; after that, each refresh or expiry of offers asks again
 * while the button is enabled.
 */
#include "game/meta/store/ui/page/store_list_snap_button.h"

#include "game/meta/store/model/offers/offers_provider.h"
#include "game/meta/store/model/store_messages.h"
#include "game/platform/offers.h"

void StoreListSnapButton::Describe(engine::TypeBuilder<StoreListSnapButton>& type) {
    using Button = StoreListSnapButton;
    type.Class<ListSnapButton>("StoreListSnapButton");
    ENGINE_FIELDS(m_backgroundSprite, m_cometBackgroundSprite);
    type.Member("PrimeTimeActive", [](const Button& button) { return button.m_primeTimeActive; });
    type.Member("CometDiscountActive", [](const Button& button) { return button.m_cometDiscountActive; });
    type.Member("SnapBackground", &Button::SnapBackground);
}

void StoreListSnapButton::Init(const std::string& label, const std::string& sectionId, engine::Ref<engine::Sprite> icon,
                               engine::Ref<engine::ScrollView> scrollView,
                               engine::Ref<engine::RectTransform> targetContent, ClickCallback onClickCallback) {
    // The base goes first, because RefreshOffers reads the section id back through
    // GetSnapSectionId.
    ListSnapButton::Init(label, sectionId, icon, scrollView, targetContent, std::move(onClickCallback));
    m_isCometSnap = sectionId == "comets";
    RefreshOffers();
}

void StoreListSnapButton::OnEnabled() {
    ListSnapButton::OnEnabled();
    m_listening.To(Messages::OnOffersRefreshed, this, &StoreListSnapButton::RefreshOffers);
    m_listening.To(Messages::OnOfferExpired, this, &StoreListSnapButton::OnOfferExpired);
}

void StoreListSnapButton::RefreshOffers() {
    // Without a provider the answer is no, so the button falls back to its plain look.
    const bool isPrimeTime =
        OffersProvider::HasInstance() &&
        OffersProvider::Instance()->GetActiveOfferByStoreSectionId(GetSnapSectionId(), OfferType::PrimeTime);
    TogglePrimeTime(isPrimeTime);
    // The comet discount ends with prime time but does not begin with it: turning it on is left to
    // callers of ToggleCometDiscount.
    if (!isPrimeTime) ToggleCometDiscount(false);
}

void StoreListSnapButton::TogglePrimeTime(bool isActive) {
    m_primeTimeActive = isActive;
    // The flag is read through a bound member, so the binding has to be told of the change.
    DataBinding::MarkChanged(*this);
}

void StoreListSnapButton::ToggleCometDiscount(bool isActive) {
    m_cometDiscountActive = isActive;
    DataBinding::MarkChanged(*this);
}
