#include <gmock/gmock.h>

#include "game/online/session/game_server_backend.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/model/donations/donation_dialogs.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/ui/skin/label_faults.h"
#include "tests/game/social/ui/guild_life.h"

namespace {

class CardRequests : public GuildLife {
protected:
    void BelongForAnHour() {
        Join("foxes");
        Levers().MoveClock(std::chrono::milliseconds(std::chrono::minutes(61)).count());
        GameServerBackend::Instance()->RefreshPlayerDetails();  // any answer tells the time
        Await("the first hour's end", [] { return CardDonationHelper::MeetsCardDonationRequestRequirements(); });
    }
    void LookAt(const std::string& name) {
        Wait(1.5);
        EXPECT_THAT(LabelFaults(), testing::IsEmpty()) << name;
        if (const char* const pictures = std::getenv("CORVANE_PICTURES")) {
            SavePicture(std::filesystem::path(pictures) / (name + ".png"));
        }
    }
};

// From the choice of a card to the hurried wait for the next.
TEST_F(CardRequests, APlayerAsksForCardsAndHurriesToAskAgain) {
    EnterAsFounder();
    BelongForAnHour();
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

// A resident asks for what the player has.
TEST_F(CardRequests, WhoHoldsTheButtonGivesOnceAndMoreAndMore) {
    EnterAsFounder();
    Levers().ChangeData("properties", [](services::Json& data) {  // enough to hold for, whatever card it is
        services::Json limits = services::Json::Array();
        for (int tier = 0; tier < 8; ++tier) limits.Add(services::Json::Array({8, 8, 8}));
        data["CardDonationSettings"]["requestLimits"] = limits;
    });
    BelongForAnHour();
    const auto request = [] {
        const FeedPtr feed = Store().GetFeed(FeedType::Guild, "foxes");
        for (const FeedEventPtr& event : feed ? feed->EventList() : std::vector<FeedEventPtr>()) {
            if (auto asked = std::dynamic_pointer_cast<FeedEventCardDonationRequest>(event)) return asked;
        }
        return std::shared_ptr<FeedEventCardDonationRequest>();
    };
    Await("a request", [&] { return request() != nullptr; });
    GachaManager::Dev_AwardUnits({}, 20);
    Await("enough of them", [] { return Me().GetUnitOrDefault("uFootman").levelProgress >= 20; });

    ScreenManager::Instance()->Show("SocialScreen", SocialScreenPayload{"chat"}, StackInteraction::Replace);
    LookAt("card_asked");
    const int before = request()->ReceivedCount();
    const engine::Vec2 button = MiddleOf(AwaitInReach("SocialScreen/Give"));
    Finger(engine::TouchPhase::Began, button);
    Wait(1.2);
    const std::string shown = TextAt("SocialScreen/Received/Amount");
    Finger(engine::TouchPhase::Ended, button);
    Await("the answer", [&] { return request()->ReceivedCount() > before; });
    Wait(1);
    EXPECT_GE(request()->ReceivedCount(), before + 2);
    EXPECT_EQ(TextAt("SocialScreen/Received/Amount"), shown) << "what was counted is what was given";
    EXPECT_EQ(
        std::ranges::count(Levers().RequestsSeen(), "CardDonation_MakeDonation", &server::Levers::SeenRequest::key), 1);
}

}  // namespace
