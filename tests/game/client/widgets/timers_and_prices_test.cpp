#include <chrono>
#include <limits>
#include <map>
#include <set>
#include <string>
#include <utility>

#include "engine/base/work_done.h"
#include "engine/content/content.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/types/value.h"
#include "game/core/text/date_time_helper.h"
#include "game/meta/store/ui/dialogs/mini_store.h"
#include "game/online/requests/server_time.h"
#include "game/player/catalogue/currency_type.h"
#include "game/player/model/player_manager.h"
#include "game/ui/input/buttons/styled_button.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/paths/stitched_marker.h"
#include "game/widgets/currency/animation_source.h"
#include "game/widgets/currency/cost.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/currency/timers/auto_expire_timer.h"
#include "game/widgets/currency/timers/countdown_widget.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/currency/timers/timed_objects.h"
#include "game/widgets/dialogs/store_dialogs.h"
#include "game/widgets/display/rarity/rarity_colors.h"
#include "game/widgets/navigation/locked_carousel_screens.h"
#include "tests/game/client/widgets/widget_gallery.h"

namespace {

using std::chrono_literals::operator""h;
using std::chrono_literals::operator""s;
using std::chrono_literals::operator""ms;

class TimersTest : public WidgetGalleryTest {
protected:
    static QM::DateTime In(std::chrono::duration<double> time) {
        return ServerTime::UTCTimeNow() + std::chrono::duration_cast<QM::DateTime::duration>(time);
    }
    static std::string TextOf(const engine::Component& label) { return label.GetComponent<UIText>()->Text(); }
};

TEST_F(TimersTest, TellTheTimeLeftInTheUnitThatFits) {
    auto& summary = The<FrontEndTimer>("SeasonTimer");
    auto& plain = The<FrontEndTimer>("ChestTimer");
    auto& brief = The<FrontEndTimer>("Offer", "Shown/Timer");
    const struct {
        FrontEndTimer& timer;
        std::chrono::duration<double> left;
        const char* text;
    } cases[] = {
        {summary, 1.9h, "1:54:00"},     {summary, 1.95h, "2 hours"},    {summary, 2.5h, "2 hours"},
        {summary, 2.95h, "3 hours"},    {summary, 30h, "30 hours"},     {summary, 1.95 * 24h, "2 days"},
        {summary, 13 * 24h, "13 days"}, {summary, 14 * 24h, "2 weeks"}, {plain, 24h, "1d 0h 0m"},
        {plain, 59s, "0:00:59"},        {brief, 3599s, "59:59"},        {brief, 1h, "1h 0m"},
    };
    for (const auto& [timer, left, text] : cases) {
        ASSERT_TRUE(timer.Start(In(left + 1ms)));
        EXPECT_EQ(TextOf(timer), text);
    }
    EXPECT_FALSE(summary.Start(QM::DateTime::min()));
    EXPECT_TRUE(summary.Start(QM::DateTime::max()));
    EXPECT_THAT(TextOf(summary), testing::MatchesRegex("1[0-9]{4} weeks"));
}

TEST_F(TimersTest, RunToTheirEndOnceThoughAStartIsRefused) {
    auto& timer = The<FrontEndTimer>("ChestTimer");
    auto& offer = The<AutoExpireTimer>("Offer");
    auto& lastHour = At("Offer").AddComponent<HideByTimeRemaining>();
    std::string told;
    timer.OnTimerRequestsRefresh.Add([&] { told += "refresh "; });
    timer.OnTimerFinished.Add([&] { told += "finished "; });
    timer.Start(In(2.5s));
    ExpiryTimer item;
    item.SetTimerRunning(In(2.5s));
    offer.SetupFromStoreItem(item);
    The<FrontEndCountdownWidget>("Countdown").EndTime = In(62.25s);
    EXPECT_FALSE(timer.Start(In(0s)));
    EXPECT_FALSE(lastHour.SetEndTime(In(0s)));
    Frames(60);
    EXPECT_EQ(TextOf(timer), "0:00:01");
    EXPECT_EQ(The<UIText>("Countdown").Text(), "0h 1m 1s");
    EXPECT_FALSE(offer.m_expiredTimerLabel->IsActiveAndEnabled());
    Frames(120);
    EXPECT_EQ(told, "refresh finished ");
    EXPECT_EQ(TextOf(timer), "");
    EXPECT_TRUE(offer.m_expiredTimerLabel->IsActiveAndEnabled());
    item.SetTimerUnstarted(1h);
    offer.SetupFromStoreItem(item);
    EXPECT_FALSE(offer.m_timerRoot->IsActive());
}

TEST_F(TimersTest, NothingIsDoneBetweenTwoSeconds) {
    Open(4);
    Rest();
    auto& timer = The<FrontEndTimer>("ChestTimer");
    timer.Start(In(100.9s));
    The<AutoExpireTimer>("Offer").SetupFromEndTime(In(50.9s));
    The<FrontEndCountdownWidget>("Countdown").EndTime = In(50.4s);  // it rounds
    Frames(2);
    const engine::WorkDone before = engine::WorkDone::SoFar();
    Frames(45);
    EXPECT_EQ(engine::WorkDone::Since(before), engine::WorkDone{});
    Frames(15);
    EXPECT_EQ(TextOf(timer), "0:01:39");
    const engine::WorkDone done = engine::WorkDone::Since(before);
    EXPECT_TRUE(done.layouts > 0 && done.meshes > 0 && done.textsFormatted > 0) << done;
    EXPECT_EQ(done.textsSet, 3);
}

using PricesTest = WidgetGalleryTest;

TEST_F(PricesTest, AreWrittenAndComparedWithWhatThePlayerHas) {
    const std::string gold = R"(<sprite="CorvaneCurrency" name="softCurrency">)";
    const UICostPtr offer = UICost::FromInGameCurrency(CurrencyType::softCurrency, 1300, 1500);
    EXPECT_EQ(offer->PreferredPrice(), "1300" + gold);
    EXPECT_EQ(offer->IconAndNumberString(), gold + " 1,300");
    EXPECT_EQ(offer->OfferSavingString(), "200" + gold);
    PlayerManager::Player().UpdateCurrencies({.runes = 16'777'217, .softCurrency = 1299, .shardRare = 5});
    EXPECT_FALSE(offer->PlayerCanAffordThis());
    EXPECT_EQ(UICost::FromKVP("runes", 1)->HowManyCanPlayerAfford(), 16'777'217);
    EXPECT_EQ(UICost::FromKVP("runes", 0)->HowManyCanPlayerAfford(), std::numeric_limits<int>::max());
    EXPECT_EQ(UICost::FromKVP("shardRare", 5)->FallbackPrice(), "Claim");
    EXPECT_THAT(UICost::FromKVP("shardRare", 6)->PreferredPrice(), testing::StartsWith("6<"));
    EXPECT_FALSE(UICost::FromKVP("REAL_MONEY", 1) || UICost::FromKVP("", 1));

    const UICostPtr money = UICost::FromRealMoney("€4.99", "EUR", 4.99);
    EXPECT_EQ(money->FallbackPrice(), "4.99 EUR");
    EXPECT_EQ(UICost::FromRealMoney("free", "EUR", 0)->FallbackPrice(), "free");
    EXPECT_FALSE(money->PlayerCanAffordThis() || money->HowManyCanPlayerAfford());
    EXPECT_EQ(CurrencyAssets::GetAssets(CurrencyType::hardCurrency).GetNameStringWithNumber(1200), "1,200 gems");
}

TEST_F(PricesTest, StandOnButtonsInTheFormThatTheirFontCanDraw) {
    const auto price = [](const std::string& row) {
        const engine::SceneObject& button = At("SectionList", "Viewport/Items/" + row + "/Buy");
        return button.GetComponentBelow<UIText>()->Text() +
               (button.GetComponent<StyledButton>()->Interactable() ? "" : " short");
    };
    EXPECT_THAT(price("Treasure/softCurrency"), testing::MatchesRegex("1300<.*>"));
    EXPECT_EQ(price("Treasure/hardCurrency"), "€4.99");
    EXPECT_EQ(price("Treasure/runes"), "179 THB");
    EXPECT_EQ(price("Shards/shardRare"), "Claim");
    EXPECT_THAT(price("Shards/shardEpic"), testing::MatchesRegex("100<.*> short"));
}

TEST_F(PricesTest, TheMiniStoreIsToldWhatThePlayerLacks) {
    const auto dialog = DialogDefinition_MiniStore(CurrencyType::hardCurrency, 5'000'000'000, true).EnqueueNow();
    Rest();
    EXPECT_EQ(dialog->DialogObjectName(), "DLG_MiniStore");
    EXPECT_TRUE(engine::Scenes::FindFirst<UIDialog_MiniStore>());
    const DialogDefinition_MiniStore& told = *dialog->Definition();
    EXPECT_EQ(told.CurrencyMode, CurrencyType::hardCurrency);
    EXPECT_EQ(told.RequiredCurrencyAmount, 5'000'000'000);
    EXPECT_TRUE(told.ShowGetMoreTitle && told.PreLocalized);
    Escape();
    EXPECT_TRUE(dialog->IsCompleted());
}

TEST_F(PricesTest, ASourceTakesOnlyTheCodesThatTheStoreSells) {
    auto& source = The<CurrencyAnimationSource>("EarnGold");
    for (const auto& [code, marker] : {std::pair{"hardCurrency", "Convey_Hard_Start"},
                                       {"runes", "Convey_Hard_Start"},
                                       {"", "Convey_Hard_Start"},
                                       {"shopShard5", "Convey_ShopShard_Start"},
                                       {"questPoints", "Convey_QuestPoints_Start"}}) {
        source.SetCurrencyType(code);
        source.SetEnabled(false);
        source.SetEnabled(true);
        Frames(1);
        EXPECT_LT(
            Length(StitchedHintRegistry::GetKeyValue(marker)->transform().Position() - source.transform().Position()),
            1e-3f)
            << code;
    }
}

TEST_F(PricesTest, EachRarityHasPicturesOfItsOwnAndAFifthIsRefused) {
    using enum RarityColors::SpriteType;
    const auto& looks = *dynamic_cast<RarityColors*>(engine::Content::Load("ui/rarity_colors"));
    std::set<const engine::Sprite*> pictures{looks.GetGeneralSprite(Standard), looks.GetGeneralSprite(Large),
                                             looks.GetMysterySpriteForGeneral(), looks.GetCardFrameSpriteForGeneral(),
                                             looks.GetBackgroundPanelSpriteForGeneral()};
    for (int rarity = 0; rarity < 4; ++rarity) {
        pictures.insert({looks.GetSpriteForRarity(rarity, Standard), looks.GetSpriteForRarity(rarity, Large),
                         looks.GetMysterySpriteForRarity(rarity), looks.GetCardFrameSpriteForRarity(rarity),
                         looks.GetBackgroundPanelSpriteForRarity(rarity)});
    }
    pictures.erase(nullptr);
    EXPECT_EQ(pictures.size(), 25u);
    EXPECT_THROW(looks.GetColorForRarity(4), engine::Error);
    EXPECT_THROW(looks.GetSpriteForRarity(-1, Large), engine::Error);
}

TEST_F(PricesTest, PagesAreLockedAsTheirDataSays) {
    LockedCarouselScreens::Instance()->m_entries.push_back({"Late", false, 2, true, ""});
    LockedCarouselScreens::Instance()->m_entries.push_back({"Never", true, 0, false, ""});
    EXPECT_TRUE(LockedCarouselScreens::IsScreenVersionLocked("Never"));
    EXPECT_FALSE(LockedCarouselScreens::IsScreenVersionLocked("HomeScreen"));
    EXPECT_FALSE(LockedCarouselScreens::ShouldUnlockFromFTUEProgression("Late"));
    EXPECT_FALSE(LockedCarouselScreens::IsPlayerAtOrAboveUnlockLevel("Late"));
    PlayerManager::Player().SetPlayerLevel(2);
    EXPECT_TRUE(LockedCarouselScreens::IsPlayerAtOrAboveUnlockLevel("Late"));
}

}  // namespace
