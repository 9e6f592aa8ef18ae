/*
 * Declares three billboards for the home screen that advertise goods and offers of the store
 * through the common interface of HomeBillboard. What is on display is held in a pointer, and
 * IsShowingSomething answers from that pointer alone, so the code that fills or clears the widgets
 * has to keep it in step with them. Two of the classes also hold the handle of a routine for their
 * art, as such work can outlast the call that began it.
 */
#pragma once

#include "engine/canvas/image.h"
#include "game/frontend/home/home_billboard.h"
#include "game/meta/store/model/offers/offer.h"
#include "game/meta/store/ui/widgets/promotional_labels.h"

// The dearest good that an offer is about.
class HomeBillboard_GenericOffer : public HomeBillboard {
public:
    static void Describe(engine::TypeBuilder<HomeBillboard_GenericOffer>& type);

    // The good decides, not m_offer: with an offer set but no good, the billboard still counts as
    // showing nothing.
    bool IsShowingSomething() const override { return m_storeItem != nullptr; }
    bool TryDisplayContent() override;
    // Empty, so a refresh of the countdown leaves this billboard as it is.
    void RefreshCountdownTimer() override {}
    void ClearAppearance() override;
    void OnClicked() override;

    void OnCreated() override;

protected:
    bool HasFirstAnswer() const override;

private:
    void RefreshUI();
    void ShowPercentage();
    void ShowOwnGood();

    engine::Ref<engine::Image> m_keyArt;
    engine::Ref<engine::TextLabel> m_offerLabel, m_offerTypeLabel;
    engine::Ref<engine::TextLabel> m_offerVirtualGoodLabel, m_offerVirtualGoodSubLabel;
    engine::Ref<engine::SceneObject> m_particles;

    StoreItemPtr m_storeItem;
    OfferPtr m_offer;
    engine::RoutineHandle m_artRoutine;
};

// Prime time: offers for whole sections of the store, in turn.
class HomeBillboard_PrimeTime : public HomeBillboard {
public:
    static void Describe(engine::TypeBuilder<HomeBillboard_PrimeTime>& type);

    bool IsShowingSomething() const override { return m_currentDisplayedOffer != nullptr; }
    bool TryDisplayContent() override;
    void RefreshCountdownTimer() override;
    void ClearAppearance() override;
    void OnClicked() override;

    void OnEnabled() override;

protected:
    bool HasFirstAnswer() const override;

private:
    void ShowWhatItGives();

    engine::Ref<engine::TextLabel> m_bannerSubTitleText;
    engine::Ref<engine::Image> m_bannerImage;
    engine::Ref<engine::Sprite> m_hardCurrencySprite, m_softCurrencySprite;

    OfferPtr m_currentDisplayedOffer;
    // No offer has the index -1; one step on from it is 0, the first of a list.
    int m_offerIndex = -1;
};

// The good of the store that leaves it next, or the rarest.
class HomeBillboard_StoreItems : public HomeBillboard {
public:
    static void Describe(engine::TypeBuilder<HomeBillboard_StoreItems>& type);

    bool IsShowingSomething() const override { return m_currentlyDisplayedStoreItem != nullptr; }
    bool TryDisplayContent() override;
    void RefreshCountdownTimer() override;
    void ClearAppearance() override;
    void OnClicked() override;

    void OnEnabled() override;
    void OnUpdate() override;

    static std::vector<StoreItemPtr> DisplayableItems();  // the first one is shown

protected:
    bool HasFirstAnswer() const override;

private:
    void OnStoreItemsRefreshed();
    void OnTimerStarted(const StoreItemPtr& item);

    engine::Ref<PromotionalLabels> m_promotionalLabels;
    engine::Ref<engine::Image> m_keyArt;

    StoreItemPtr m_currentlyDisplayedStoreItem;
    // Empty when there is no end to hold, so no date has to stand for "none".
    std::optional<QM::DateTime> m_displayedEnd;
    // Kept apart from the displayed item, so a pending one alone leaves IsShowingSomething false.
    StoreItemPtr m_pendingItemToDisplay;  // its countdown hasn't begun
    engine::RoutineHandle m_artRoutine;
};
