#include <gmock/gmock.h>
#include <chrono>
#include <string>
#include <utility>
#include <vector>

#include "engine/content/content.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/types/type_info.h"
#include "game/core/messages/messaging.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/player/catalogue/currency_type.h"
#include "game/player/model/player_data.h"
#include "game/player/model/player_manager.h"
#include "game/ui/dialogs/dialog_displayer.h"
#include "game/widgets/currency/currency_display.h"
#include "game/widgets/currency/display_provider.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/dialogs/store_dialogs.h"
#include "tests/game/client/online/test_client.h"

namespace {

class NotingCounter : public engine::Component, public CurrencyDisplay {
public:
    static void Describe(engine::TypeBuilder<NotingCounter>& type) { type.Class<engine::Component>("NotingCounter"); }

    void RefreshUI(bool instant, const std::string& timelineId, const PlayerData* playerData) override {
        shown += (instant ? "=" : "~") + timelineId +
                 std::to_string(playerData->GetCurrencyCount(CurrencyType::softCurrency)) + " ";
    }

    std::string shown;
};

class SignedInWidgets : public testing::Test, public TestClient {
public:
    void OnArrived(CurrencyType type) { arrived.push_back(type); }
    std::vector<CurrencyType> arrived;
};

TEST_F(SignedInWidgets, CountersFollowTheBalanceAndAGainWithoutOneIsStillTold) {
    using Mode = PlayerData::CurrencyUpdateMode;
    SignIn();
    Messaging::AddListener(Messages::OnCurrencySpewAnimationComplete, this, &SignedInWidgets::OnArrived);
    PlayerData& player = PlayerManager::Player();
    player.UpdateCurrencies({.softCurrency = 100});
    CurrencyDisplayProvider& provider = *CurrencyDisplayProvider::Instance();
    auto& counter = engine::SceneObject::New().AddComponent<NotingCounter>();
    provider.RegisterCurrencyDisplay(CurrencyType::softCurrency, 0, counter);
    const auto shown = [&] { return std::exchange(counter.shown, {}); };

    player.ApplyCurrencyDelta(CurrencyType::softCurrency, 20);
    EXPECT_EQ(shown(), "~120 ~120 ");
    player.ApplyCurrencyDelta(CurrencyType::softCurrency, -5, Mode::Immediate);
    EXPECT_EQ(shown(), "=115 ");
    provider.SetCurrencyDisplayToPrevious(CurrencyType::hardCurrency, 15);
    provider.SetCurrencyDisplayToPrevious(CurrencyType::softCurrency, 15);
    provider.RefreshCurrencyDisplay(CurrencyType::softCurrency, "own", false);
    EXPECT_EQ(shown(), "=100 ~own115 ");
    provider.SetCurrencyDisplayToPrevious(CurrencyType::softCurrency, 200);  // and most of it spent since
    EXPECT_EQ(shown(), "=0 ");

    provider.UnregisterCurrencyDisplay(counter);
    player.ApplyCurrencyDelta(CurrencyType::runes, 3);
    RunFor(2);
    EXPECT_THAT(arrived, testing::ElementsAre(CurrencyType::runes));
    EXPECT_EQ(shown(), "");
}

TEST_F(SignedInWidgets, ATimerAsksForARefreshAtEachRushBucket) {
    SignIn();
    ASSERT_TRUE(RunUntil([] { return PropertyProvider::GachaSettings() != nullptr; }));
    auto& timer = *engine::Instantiate(*dynamic_cast<engine::SceneObject*>(engine::Content::Load("ui/widgets/timer")))
                       .GetComponent<FrontEndTimer>();
    const std::chrono::seconds bucket(PropertyProvider::GachaSettings()->rushTimeBucket);
    const QM::DateTime end = ServerTime::UTCTimeNow() + bucket + std::chrono::seconds(2);
    int refreshes = 0;
    timer.OnTimerRequestsRefresh.Add([&] {
        ++refreshes;
        timer.Start(end);  // as views do that write everything anew
    });
    timer.Start(end);
    RunFor(1);
    EXPECT_EQ(refreshes, 1);
    RunFor(3);
    EXPECT_EQ(refreshes, 2);
}

TEST_F(SignedInWidgets, ARewardThatWasSeenIsResolvedWithTheServer) {
    SignIn();
    DialogDisplayer::Instance()->SetStopOperations(true);
    const auto requestsAfterClosing = [&](const std::string& id) {
        const std::size_t before = Levers().RequestsSeen().size();
        const auto dialog = DialogDefinition_RewardSuccess("", "", {}, "", nullptr, id).EnqueueNow();
        EXPECT_EQ(dialog->DialogObjectName(), "DLG_RewardSuccess");
        UIDialogManager::Instance()->NextDialog();
        dialog->CloseNow();
        RunFor(1);
        return Levers().RequestsSeen().size() - before;
    };
    RunFor(3);
    EXPECT_EQ(requestsAfterClosing(""), 0u);
    EXPECT_EQ(requestsAfterClosing("store|1"), 1u);
}

}  // namespace
