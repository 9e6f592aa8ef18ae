#include <gmock/gmock.h>

#include "engine/device/input.h"
#include "engine/window/window.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/model/donations/donation_dialogs.h"
#include "game/ui/skin/label_faults.h"
#include "tests/game/social/ui/guild_life.h"

namespace {

class CardRequests : public GuildLife {
protected:
    void EnterGuild() {
        EnterAsFounder();
        Levers().ChangeData("properties", [](services::Json& data) {
            data["CardDonationSettings"]["minGuildMembershipTimeBeforeDonatingInHours"] = 0;
        });
        Join("foxes");
    }
    void LookAt(const std::string& name) {
        Wait(1.5);
        EXPECT_THAT(LabelFaults(), testing::IsEmpty()) << name;
        const char* const pictures = std::getenv("CORVANE_PICTURES");
        if (!pictures) return;
        engine::Window::Open({.width = 1280, .height = 720, .offscreen = true});
        engine::Window::TakePicture().SavePng(std::filesystem::path(pictures) / (name + ".png"));
        engine::Window::Close();
        engine::InputSource::SetTouchSupported(true);
    }
};

// From the choice of a card to the hurried wait for the next.
TEST_F(CardRequests, APlayerAsksForCardsAndHurriesToAskAgain) {
    EnterGuild();
    CardDonationHelper::TryOpenNewCardDonationRequest();
    LookAt("card_choice");
    Tap("DLG_CardRequestUnitPicker/Card-uFootman");
    Await("the wait", [] { return CardDonationHelper::GetCardRequestBlockData().endTime.has_value(); });
    Wait(1);

    CardDonationHelper::TryOpenNewCardDonationRequest("uFootman");
    LookAt("card_wait");
    const std::int64_t gems = Me().GetCurrencyCount(CurrencyType::hardCurrency);
    Tap("DLG_CardRequestRushTimer/Hurry");
    Await("the next question", [] { return Dialog() == "DLG_CardRequestConfirmation"; });
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::hardCurrency), gems - 20);
    LookAt("card_confirmation");
    PressEscape();

    SetDay(std::chrono::Friday);
    DialogDefinition_CardRequestWeekendConstraint().EnqueueNow();
    LookAt("card_weekend");
    PressEscape();
    DialogDefinition_CardRequestCompletedNotice("uFootman", 5, 8, 0, {{"p", "Ada"}, {"q", "Бен"}}).EnqueueNow();
    LookAt("card_request_over");
}

}  // namespace
