#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/shown/motion/curve.h"
#include "game/core/messages/listening.h"
#include "game/frontend/cards/card_view.h"
#include "game/social/model/donations/donation_requests.h"
#include "game/social/ui/feed/feed_event_panel.h"
#include "game/ui/input/buttons/button_new.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/display/bars/smooth_fill_bar.h"

// A member's request for cards. Whoever holds its button gives some, faster and faster; they are shown at once, and
// sent together after a short pause.
class FeedEventPanel_CardDonationRequest : public FeedEventPanel {
public:
    static void Describe(engine::TypeBuilder<FeedEventPanel_CardDonationRequest>& type);

    void OnDonateButtonPressed();
    void OnDonateButtonReleased() { m_donateButtonIsPressed = false; }

    void Refresh() override;

    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    std::shared_ptr<FeedEventCardDonationRequest> Request() const;  // as the feed has it now
    bool IsOwnRequest() const;
    static bool IsComplete(const FeedEventCardDonationRequest& request);
    static bool HasExpired(const FeedEventCardDonationRequest& request);

    void PopulateInFull(bool inventoryChanged);
    void ShowWhatStays(const FeedEventCardDonationRequest& request);
    int ShowOwnedCards(const FeedEventCardDonationRequest& request, bool inventoryChanged);
    int ShowWhatMayBeGiven(const FeedEventCardDonationRequest& request, int owned);
    void ShowProgress(const FeedEventCardDonationRequest& request);
    void ShowDonateButton(const FeedEventCardDonationRequest& request, int owned, int remaining);
    void DimDonateButton();
    void OnInventoryChanged() { PopulateInFull(true); }

    bool ButtonIsHeld() const;
    void CountTaps(float seconds);
    void PlayTap() const;
    void SendTaps();
    void OnDonationAnswered(bool success, const DonationMade* donation, const std::string& rawError);

    engine::Ref<UIText> m_headerLabel, m_unitNameLabel;
    engine::Ref<SimpleFrontEndCardView> m_unitCardView;
    engine::Ref<UIText> m_localCountText;
    engine::Ref<SmoothFillBar> m_progressBar;
    engine::Ref<UIText> m_progressText;
    engine::Ref<FrontEndTimer> m_timer;
    engine::Ref<UIText> m_remainingDonationsText;
    engine::Ref<UIButton_Cor_New> m_donationButton;
    std::vector<engine::Ref<engine::SceneObject>> m_enableWhenIncomplete, m_enableWhenComplete;
    engine::Curve m_donateAutoTapIntervalCurve = engine::Curve::Linear(0, 2, 2, 8);  // taps a second, by seconds held
    std::string m_audioOnCardGiven, m_audioOnFilled;
    float m_donateFinalizeInterval = 0.6f;  // seconds

    bool m_donateButtonIsPressed = false;
    float m_donateButtonTimePressed = 0;   // seconds
    float m_donateAutoTapTimer = 0;        // until the next tap
    float m_donateFinalizeTimer = 0;       // until they are sent
    std::uint16_t m_totalTimesTapped = 0;  // and not sent yet
    bool m_waitingForServerResponse = false;
    bool m_hasPreviouslyRefreshedUi = false;
    QM::Listening m_inventory;
};
