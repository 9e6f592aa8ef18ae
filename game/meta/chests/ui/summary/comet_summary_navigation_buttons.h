#pragma once

#include <string>

#include "engine/time/routine.h"
#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/ui/input/buttons/button.h"
#include "game/widgets/currency/cost.h"
#include "game/widgets/display/bars/notification_counter.h"

// Below a summary: another chest of the same kind, and the end.
class CometSummaryNavigationButtons : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometSummaryNavigationButtons>& type);

    // Tells what another one costs, and the offer behind that price; none and empty where there is none.
    void InitNavButtons(const CometScreenPayload& payload, UICostPtr& displayedCost, std::string& activeOfferId);
    // What the store asks for another one. Without a discount there is one price.
    struct StorePrice {
        UICostPtr cost = {}, primaryCost = {}, discountedCost = {};
    };
    void OfferStoreChest(const StorePrice& price);
    void SetGetMoreCTA(bool isCTA) { m_getMoreButton->SetVisualStyleFromString(isCTA ? "Primary" : "Secondary"); }

private:
    void OfferFreeChest();
    static StorePrice PriceOf(const std::string& storeId, std::string& activeOfferId);
    void ShowPrice(const StorePrice& price);
    void ShowCount(int count);
    void OfferNothing();
    engine::Routine RevealGetMore();

    engine::Ref<UIButton_Cor> m_getMoreButton, m_doneButton;
    engine::Ref<engine::SceneObject> m_getMoreLabel;
    engine::Ref<engine::SceneObject> m_corvaniteCostRoot;  // the price of an offer, with the usual one
    engine::Ref<UIText> m_offerCurrentCostLabel, m_offerPrevousCostLabel;
    engine::Ref<UINotificationCounter> m_getMoreNotification;
    engine::Ref<UIText> m_textAboveGetMoreBtn;
    float m_buttonRevealDelay = 1;

    bool m_shouldShowNotificationCounter = false;
    bool m_shouldShowTextAboveButton = false;
    engine::RoutineHandle m_reveal;
};
