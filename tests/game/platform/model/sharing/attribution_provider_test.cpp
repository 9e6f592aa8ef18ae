#include "game/platform/model/sharing/attribution_provider.h"

#include <gmock/gmock.h>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/device/device.h"
#include "engine/time/loop.h"
#include "game/core/core_types.h"
#include "game/core/settings/settings.h"
#include "services/install_attribution.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Events and link requests share lastValues, so it holds only the values of the latest call. Link
// callbacks wait in the order of asking, so a test can answer any of them by its index.
struct Service : services::InstallAttribution {
    void SendEvent(const std::string& name, const Values& values) override {
        events.push_back(name);
        lastValues = values;
    }
    bool HasInviteLinks() const override { return hasLinks; }
    void GenerateInviteLink(const Values& parameters,
                            std::function<void(const std::optional<std::string>&)> answered) override {
        lastValues = parameters;
        waiting.push_back(std::move(answered));
    }

    std::string ConversionData() const override { return conversion; }
    std::string OpenAttribution() const override { return opened; }

    std::string conversion, opened;
    std::vector<std::string> events;
    Values lastValues;
    bool hasLinks = true;
    std::vector<std::function<void(const std::optional<std::string>&)>> waiting;
};

class Attribution : public testing::Test {
protected:
    Attribution() {
        QM::RegisterCoreTypes();
        engine::Content::Open();
        services::InstallAttribution::Set(&service);
    }
    // This body runs before the members are destroyed, so the service registered by pointer still
    // exists during the reset.
    ~Attribution() override { engine::ResetProcess(); }
    // Empties the list as it returns it, so each expectation sees only what was sent since the one
    // before.
    std::vector<std::string> Events() { return std::exchange(service.events, {}); }

    Service service;
};

TEST_F(Attribution, MilestonesAreToldOnceEach) {
    // The counts 0, 4, 149 and 175 are no milestones and send nothing.
    for (const int battles : {0, 1, 2, 3, 4, 5, 149, 150, 175, 200}) AttributionProvider::BattleCountCompleted(battles);
    EXPECT_THAT(Events(), ElementsAre("completed_battle_1", "completed_battle_2", "completed_battle_3",
                                      "completed_battle_5", "completed_battle_150", "completed_battle_200"));
    // The second number is how many cards are new. Going from 13 to 18 passes only 16, while going
    // from 11 to 25 below passes 12, 16, 20 and 24 and tells each of them.
    AttributionProvider::CardsCollected(18, 5, 30);
    EXPECT_THAT(Events(), ElementsAre("cards_collected_16"));
    AttributionProvider::CardsCollected(25, 14, 30);
    EXPECT_THAT(Events(),
                ElementsAre("cards_collected_12", "cards_collected_16", "cards_collected_20", "cards_collected_24"));
    // From 21 to 30 the steps 24 and 28 are passed as well, but a complete collection sends only
    // its own event.
    AttributionProvider::CardsCollected(30, 9, 30);
    EXPECT_THAT(Events(), ElementsAre("cards_collected_all_30"));
    for (const int purchases : {5, 6, 10, 11}) AttributionProvider::ReportNumIAPsToAttribution(purchases);
    EXPECT_THAT(Events(), ElementsAre("iap_count_5", "iap_count_10"));
    // The empty argument is told as a question mark, which stands before the price in the joined
    // text below.
    AttributionProvider::ReportIAPPurchaseToAttribution("7", "", "gems1", "1.99", "EUR");
    EXPECT_THAT(Events(), ElementsAre("af_purchase_gems1"));
    EXPECT_EQ(service.lastValues["af_receipt_id"] + service.lastValues["af_revenue"], "?1.99");
}

TEST_F(Attribution, KeepsWhatItIsToldFirst) {
    AttributionProvider provider;
    EXPECT_FALSE(AttributionProvider::GetAppConversionData());
    // The unreadable text is passed over and does not block the next one. Once spring has been
    // taken, autumn no longer replaces it, and this holds separately for the conversion data and
    // the deep link.
    for (const char* const told : {"damaged", R"({"campaign": "spring"})", R"({"campaign": "autumn"})"}) {
        service.conversion = service.opened = told;
        provider.PerformOperation();
    }
    EXPECT_EQ(AttributionProvider::GetAppConversionData()->campaign, "spring");
    EXPECT_EQ(AttributionProvider::GetDeepLinkInfo()->campaign, "spring");
}

TEST_F(Attribution, TheMakersOwnDevicesTellNothing) {
    engine::Device::Current().name = "My Test-Phone 7";
    AttributionProvider::PlayerLevelUp(3);
    AttributionProvider::ReportIAPPurchaseToAttribution("7", "r", "gems1", "1.99", "EUR");
    EXPECT_THAT(Events(), IsEmpty());
}

TEST_F(Attribution, EveryRequestForALinkGetsOneAnswer) {
    std::vector<std::string> links;
    const auto ask = [&] {
        AttributionProvider::GenerateUserInviteLink("Photo", [&](const std::string& link) { links.push_back(link); });
    };
    const std::string store = QM::Settings::Instance().StoreURL();
    ask();
    ask();
    ask();
    EXPECT_EQ(service.lastValues["campaign"], "Photo");
    // The second request is answered before the first, so each answer must find its own caller. An
    // answer without a link becomes the store's address.
    service.waiting[1]("https://invite.example/1");
    service.waiting[0](std::nullopt);
    EXPECT_THAT(links, ElementsAre("https://invite.example/1", store));
    for (int second = 0; second < 12; ++second) engine::Loop::RunFrame(1);
    EXPECT_THAT(links, ElementsAre("https://invite.example/1", store, store)) << "the third waited for ten seconds";
    // The third caller already has the store's address, so this late answer must not call it
    // again; the count of 3 below would show it.
    service.waiting[2]("too late");
    service.hasLinks = false;
    // Without invite links the service is not asked, and the store's address follows in a later
    // frame, so the caller is never called back from within its own call.
    ask();
    EXPECT_EQ(links.size(), 3u) << "never inside the call";
    engine::Loop::RunFrame(0.1);
    engine::Loop::RunFrame(0.1);
    EXPECT_EQ(links.size(), 4u);
}

}  // namespace
