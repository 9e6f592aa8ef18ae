#pragma once

#include <optional>
#include <string>

#include "engine/time/routine.h"
#include "game/platform/model/adverts/advertising_provider.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/model/donations/donation_dialogs.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/input/buttons/button_new.h"
#include "game/ui/tweens/tweener.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/currency/timers/subtraction_effect.h"

// How long the player has to wait until he may ask for cards again, and both ways to shorten that.
class UIDialog_CardRequestRushTimer : public UIDialogOf<DialogDefinition_CardRequestRushTimer> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_CardRequestRushTimer>& type);

    static constexpr const char* c_advertPlacementId = "carddonationtimerreduction";

    void OnRushViaAdvertClicked();
    void OnRushViaCurrencyClicked();

    void OnUpdate() override;
    void OnDismiss() override;

private:
    enum class RushMethod { Advert, Payment };

    void Fill(const DialogDefinition_CardRequestRushTimer& definition) override;
    void RefreshUI();
    void ShowPrice();
    void ShowAdvertOffer(bool isUsed);
    void SetRushMethodBeingProcessed(std::optional<RushMethod> method);

    void OnAdvertCompleted(AdvertisingProvider::ShowResult result);
    engine::Routine RushOnceOnline();
    void Rush(RushMethod method);
    void OnRushResponseReceived(bool success, const RushedRequestWait* rush, const std::string& rawError);

    engine::Ref<FrontEndTimer> m_timer;
    engine::Ref<FrontEndTimerSubtractionEffect> m_timerSubtraction;
    engine::Ref<UIButton_Base_New> m_advertButton, m_currencyButton;
    engine::Ref<engine::SceneObject> m_advertNotice;  // holds the next
    engine::Ref<UIText> m_reductionLabel;
    engine::Ref<Tweener> m_pendingResponseSpinner;  // may be none

    std::optional<QM::DateTime> m_latestKnownEndTime;
    std::optional<RushMethod> m_rushMethodBeingProcessed;
    std::optional<CardDonationHelper::Price> m_price;  // as it was shown last
};
