#include "engine/objects/scene.h"
#include "game/client/gallery/player.h"
#include "game/core/data/json.h"
#include "game/core/text/localisation_settings.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/meta/progression/model/seasons/arenas_check.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/player/catalogue/stat_list.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/player/ui/currencies/player_currency.h"
#include "game/player/ui/currencies/reward_lines.h"
#include "game/player/ui/levels/upgrade_dialog.h"
#include "game/player/ui/stats/stats_check.h"
#include "game/ui/input/button_handler.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/skin/label_faults.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "tests/game/client/player/signed_in_player.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using UpgradeState = UIDialog_UpgradeUnit::RequestState;

class PlayerDisplays : public SignedInPlayer {
public:
    static const UnitDefinition* Card(const std::string& id) { return UnitCatalogue::CurrentOrLocal().Find(id); }
    static std::vector<std::string> Values(const std::string& id, int level, StatSource tab = StatSource::Unit) {
        std::vector<std::string> texts;
        for (const auto& row : StatListDisplay::RowsOf(*Card(id), *UnitContainerFrontEnd::Find(id), tab)) {
            texts.push_back(
                BaseStatEntryDisplay::ValueText(row.MetaData, row.Definition, row.FrontEndContainer, level));
        }
        return texts;
    }
    GalleryPlayerScreen& OpenGallery(QM::Language language = QM::Language::en_GB) {
        Enter();
        QM::Languages::SetCurrentLanguage(language);
        UIStage::Show("PlayerGallery");
        return dynamic_cast<GalleryPlayerScreen&>(*ScreenManager::Instance()->CurrentScreen());
    }
    static std::string Counter(const std::string& name) {
        return engine::Scenes::FindObject("Balances")->FindChild(name + "/Amount")->GetComponent<UIText>()->Text();
    }
};

TEST_F(PlayerDisplays, StatsAreWrittenForPlayers) {
    Start();
    EXPECT_THAT(Values("uArcher", 3), ElementsAre("176", "39", "7", "Air, Ground", "Fast"));
    EXPECT_THAT(Values("uDrake", 1), testing::Contains("Very fast"));
    EXPECT_THAT(Values("uSquad", 1), ElementsAre("4", "110", "18", "Ground", "Fast"));
    EXPECT_THAT(Values("sBarrage", 2), ElementsAre("63", "3", "189"));
    EXPECT_THAT(Values("sSkull", 1), ElementsAre("70", "110", "4 s"));
    EXPECT_THAT(Values("sMire", 1), ElementsAre("19", "0.5 s", "50%", "5 s"));
    EXPECT_THAT(Values("generalVesperine", 2, StatSource::Ability), ElementsAre("3", "30 s", "31"));
    EXPECT_THAT(Values("hCaller", 1, StatSource::Ability), ElementsAre("2", "Fast"));

    const std::tuple<QM::DataValue, bool, const char*> numbers[] = {
        {2.5f, false, "2"},         {3.5f, false, "4"},        {0.125f, true, "0.12"}, {Fixed(5) / 2, true, "2.5"},
        {Fixed(5) / 2, false, "3"}, {Fixed(100), true, "100"}, {-1.0f, true, "-1"}};
    for (const auto& [value, decimals, text] : numbers) EXPECT_EQ(StatList::FormatValueObject(value, decimals), text);
    for (const auto& [sum, text] : {std::pair("12 * 3", "36"), {"1 + 2 / 4", "0.75"}, {"12 x 3", ""}, {"1 / 0", ""}}) {
        EXPECT_EQ(StatList::EvaluateExpression(sum, "F2"), text);
    }

    UnitContainerFrontEnd& archer = *UnitContainerFrontEnd::Find("uArcher");
    UnitStat_MetaData circular = *archer.GetDisplayStatTypes()[0].MetaData();
    circular.DisplayFormat = "@Health * 2 + #Multiply(@AttackDamage,0.5)";
    EXPECT_EQ(BaseStatEntryDisplay::ValueText(circular, Card("uArcher"), &archer, 1), "337");
}

TEST_F(PlayerDisplays, EveryCardCanBeReadInEveryLanguage) {
    Start();
    for (const QM::Language language : std::vector(QM::LocalisationSettings::Instance().SupportedLanguages)) {
        Stop();
        GalleryPlayerScreen& gallery = OpenGallery(language);
        const UnitDefinition* const first = gallery.ShownCard();
        do {
            gallery.Turn(1);
            Frame();
            EXPECT_THAT(LabelFaults(), IsEmpty())
                << gallery.ShownCard()->UnitId() << QM::Languages::GetLanguageID(language);
        } while (gallery.ShownCard() != first);
    }
}

TEST_F(PlayerDisplays, ACounterEndsOnTheBalanceWheneverItChanges) {
    OpenGallery();
    EXPECT_EQ(Counter("Soft"), "400");
    Player().ApplyCurrencyDelta(c_gold, 100);
    Frame();
    EXPECT_EQ(Counter("Soft"), "400") << "the coins are still flying";
    for (int gain = 0; gain < 8; ++gain) {
        RunFor(0.25);
        Player().ApplyCurrencyDelta(c_gold, 10);
    }
    Player().ApplyCurrencyDelta(c_gold, 50, PlayerData::CurrencyUpdateMode::Deferred);
    RunFor(6);
    EXPECT_EQ(Counter("Soft"), "580");
    Player().ApplyCurrencyDelta(c_gold, 5'000'000'000, PlayerData::CurrencyUpdateMode::Immediate);
    EXPECT_EQ(Counter("Soft"), "5,000,000,580");
}

TEST_F(PlayerDisplays, ACounterCanChangeItsCurrencyAndNothingIsSoldOverADialogOrAChest) {
    GalleryPlayerScreen& gallery = OpenGallery();
    auto& counter = *engine::Scenes::FindObject("Balances")->FindChild("Soft")->GetComponent<UIPlayerCurrency>();
    counter.SetCurrencyType(CurrencyType::runes);
    Player().ApplyCurrencyDelta(CurrencyType::runes, 7, PlayerData::CurrencyUpdateMode::Immediate);
    EXPECT_EQ(Counter("Soft"), "7");
    const engine::Ref<engine::Object> label =
        engine::Scenes::FindObject("Balances")->FindChild("Hard/Amount")->GetComponent<UIText>();
    ASSERT_TRUE(counter.Type().FindMember("m_targetAmountText")->write(counter, label));
    counter.SetTargetAmount(250);
    EXPECT_EQ(Counter("Hard"), " / 250");

    const auto sells = [&] {
        Frame();
        return counter.sceneObject().FindChild("Buy")->IsActive();
    };
    Messaging::Dispatch(Messages::OnGachaSequenceStarted, nullptr);
    EXPECT_FALSE(sells());
    Messaging::Dispatch(Messages::OnGachaSequenceEnded);
    EXPECT_TRUE(sells());
    gallery.OfferUpgrade();
    RunFor(1);
    EXPECT_FALSE(sells());
}

TEST_F(PlayerDisplays, ALevelsProgressIsFullAtTheHighest) {
    Enter();
    auto& view = engine::SceneObject::New("Level").AddComponent<LevelProgressView>();
    const auto figures = [&](int level, int xp) {
        PlayerDataResponse profile;
        profile.level = level;
        profile.xp = xp;
        view.SetPlayer(std::make_shared<PlayerData>(profile));
        return std::tuple(view.PointsWithinLevel(), view.PointsRemainingToNextLevel(), view.TotalPointsForNextLevel(),
                          view.ProgressToNextLevel());
    };
    const PlayerLevels& levels = *PropertyProvider::PlayerLevels();
    EXPECT_EQ(figures(2, 30), std::tuple(10, 30, 60, 0.25f));
    EXPECT_EQ(figures(static_cast<int>(levels.levels.size()), levels.GetMaximumXP() + 5), std::tuple(0, 0, 0, 1.0f));
}

TEST_F(PlayerDisplays, BarsFillWithTheirProgress) {
    Start();
    for (const char* name : {"ui/player/CardLevelBar", "ui/player/LevelProgressDisplay"}) UIStage::Show(name);
    engine::SceneObject& copies = *engine::Scenes::FindObject("CardLevelBar");
    for (const auto& [progress, width, hasArrow] : {std::tuple(0.99f, 0.99f, false), {1, 1, true}, {2.5f, 1, true}}) {
        copies.GetComponent<CardLevelBar>()->SetLevelProgress(progress);
        EXPECT_EQ(copies.FindChild("Track/Fill")->GetComponent<engine::RectTransform>()->AnchorMax().x, width);
        EXPECT_EQ(copies.FindChild("Arrow")->IsActive(), hasArrow);
    }
    engine::SceneObject& xp = *engine::Scenes::FindObject("LevelProgressDisplay");
    for (const auto& [target, text, fill] : {std::tuple(10, "3 / 10", 0.3f), {0, "3 / 0", 1}}) {
        xp.GetComponent<LevelProgressDisplay>()->SetProgress(3, target);
        EXPECT_EQ(xp.FindChild("Amount")->GetComponent<UIText>()->Text(), text);
        EXPECT_FLOAT_EQ(xp.FindChild("Track/Fill")->GetComponent<engine::Image>()->FillAmount(), fill);
    }
}

TEST_F(PlayerDisplays, TheContentCheckNamesWhatAPlayerWouldMiss) {
    using testing::HasSubstr;
    Start();
    UnitCatalogue::MakeCurrent({QM::Json::Deserialize(R"([{"unitId": "generalNew", "category": "general"},
        {"unitId": "uNew", "playerSpawnable": {}}, {"unitId": "sWave", "playerSpawnable": {}}])",
                                                      true),
                                1});
    EXPECT_THAT(CheckCardDisplays(), ElementsAre(HasSubstr("generalNew can't be equipped"),
                                                 HasSubstr("uNew_StatsContainer.json: the card has no stats"),
                                                 HasSubstr("AbilityDamage has no value")));

    auto& arena = const_cast<TieredArenaDefinition&>(ArenaDefinitionData::Instance().GetTieredArena(2));
    arena.m_arenaEnvironment = arena.m_badgeImageName = arena.m_subtitleId = "moon";
    EXPECT_THAT(CheckArenas(), ElementsAre(HasSubstr("tier 2 has no scene"), HasSubstr("tier 2 has no badge"),
                                           HasSubstr("tier 2 has no text")));
}

TEST_F(PlayerDisplays, HoweverAnUpgradeEndsThePlayerHasWhatTheServerHas) {
    using Dialog = engine::Ref<UIDialog_UpgradeUnit>;
    const char* const upgrade = "Player_UpgradeUnit";
    const auto closeIn = [&](const Dialog& dialog, UpgradeState state) {
        ASSERT_TRUE(RunUntil([&] { return dialog->GetRequestState() == state; }));
        dialog->CloseNow();
    };
    struct Counting : PlayerXpCounter {
        bool IsCounting() const override { return true; }
    } counting;
    const auto startConvey = [] {
        MetaAnimTimelines::Find()->TriggerTimeline(MetaAnimTimelineManager::c_playerGainXpFromUnitID);
    };
    const auto nothing = [](auto&...) {};
    const struct {
        const char* name;
        bool levelsUp;
        int cardLevel;
        std::function<void()> before;
        std::function<void(const Dialog&)> meanwhile;
    } cases[] = {
        {"plain", false, 2, nothing, nothing},
        {"the convey is playing", false, 2, startConvey, nothing},
        {"refused", false, 1, [&] { Levers().FailNext(upgrade, "NO"); }, nothing},
        {"without its card", false, 1, [&] { Levers().AnswerNextWith(upgrade, R"({"scriptData": {}})"); }, nothing},
        {"lost", false, 1, [&] { Levers().LoseNextRequest(upgrade); },
         [&](auto& dialog) { RunUntil([&] { return !dialog; }, 60); }},
        {"closed at the level-up", true, 2, nothing, [&](auto& dialog) { closeIn(dialog, UpgradeState::LevelUp); }},
        {"closed while it waits", true, 2, [&] { Levers().DelayNext(upgrade, 2000); },
         [](auto& dialog) { dialog->CloseNow(); }},
        {"reloaded while XP flies", true, 2, nothing,
         [&](auto&) {
             RunFor(0.2);
             Messaging::Dispatch(Messages::OnRequestReloadGame, "test");
         }},
        {"closed while XP counts", true, 2, [&] { PlayerXpCounter::Set(&counting); },
         [&](auto& dialog) { closeIn(dialog, UpgradeState::AnimatingXP); }},
        {"no timelines", true, 2, [] { engine::DestroyNow(MetaAnimTimelines::Find()); },
         [&](auto& dialog) { closeIn(dialog, UpgradeState::LevelUp); }},
        {"the profile comes anew", true, 2, nothing,
         [&](auto& dialog) {
             RunUntil([&] { return dialog->GetRequestState() == UpgradeState::LevelUp; });
             Session().RefreshPlayerDetails();
             RunFor(3);
             dialog->CloseNow();
         }},
    };
    for (const auto& way : cases) {
        SCOPED_TRACE(way.name);
        Stop();
        std::filesystem::remove_all(folder);
        OpenGallery();
        if (way.levelsUp) PlayerManager::Instance()->DEV_AwardXP(19);
        Heard heard;
        heard.Listen<Messages::OnUpgradeComplete>();
        heard.Listen<Messages::OnUpgradeDialogClosed>();
        const Dialog dialog = Offer("uFootman");
        way.before();
        dialog->OnUpgradeClicked();
        way.meanwhile(dialog);
        RunFor(4);
        EXPECT_FALSE(HasDialog());
        EXPECT_THAT(heard.Take(), testing::Not(IsEmpty()));
        EXPECT_TRUE(engine::SceneObject::New("Button").AddComponent<ButtonHandler>().IsButtonInteractionAllowed("any"));
        EXPECT_EQ(Player().Level(), way.levelsUp ? 2 : 1);
        EXPECT_EQ(Player().EquippedDeck().GetStatsForUnit("uFootman")->unitLevel, way.cardLevel);
        EXPECT_EQ(Counter("Soft"), std::to_string(Player().GetCurrencyCount(c_gold)));
        const std::string belongings = Belongings();
        EnterAgain();
        EXPECT_EQ(belongings, Belongings());
    }
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(PlayerDisplays, ALevelUpIsToldOnceAndItsRewardIsHeldBackUntilItIsShown) {
    OpenGallery();
    PlayerManager::Instance()->DEV_AwardXP(19);
    Heard heard;
    heard.Listen<Messages::OnPlayerLeveledUp>();
    const auto dialog = Offer("uFootman");
    dialog->OnUpgradeClicked();
    ASSERT_TRUE(RunUntil([] { return Player().Level() == 2; }));
    EXPECT_THAT(heard.Take(), testing::SizeIs(1));
    EXPECT_EQ(Player().GetCurrencyCount(c_gold), 400 - 20);
    RunFor(3);
    EXPECT_EQ(dialog->GetRequestState(), UpgradeState::LevelUp);
    dialog->CloseNow();
    EXPECT_THAT(heard.Take(), IsEmpty());
    EXPECT_EQ(Player().GetCurrencyCount(c_gold), 400 - 20 + 100);
}

TEST_F(PlayerDisplays, AnUpgradeForAPlayerWhoHasLeftIsDropped) {
    Enter();
    Levers().AnswerNextWith("Player_UpgradeUnit", R"({"scriptData": {"unitData": {"unitId": "uFootman"},
        "currencies": {"runes": 99}, "xpGained": 9, "upgradeType": "Level"}})");
    Offer("uFootman")->OnUpgradeClicked();
    Messaging::Dispatch(Messages::OnLogout);
    ASSERT_TRUE(RunUntil([] { return !HasDialog(); }, 3));
    RunFor(3);
    EXPECT_EQ(Player().XP(), 0);
    EXPECT_EQ(Player().GetCurrencyCount(CurrencyType::runes), 0);
}

TEST_F(PlayerDisplays, AnUpgradeWhosePriceNoLongerHoldsIsRefused) {
    const std::function<engine::Ref<UIDialog_UpgradeUnit>()> offers[] = {
        [&] {  // confirmed, left by Escape, and offered anew before its answer has come
            Levers().DelayNext("Player_UpgradeUnit", 3000);
            const auto dialog = Offer("uFootman");
            dialog->OnUpgradeClicked();
            dialog->CloseNow();
            return Offer("uFootman");
        },
        [&] {  // another device upgrades the card meanwhile
            const auto dialog = Offer("uFootman");
            Ask("Player_UpgradeUnit", R"({"upgradeType": "Level", "targetUnitId": "uFootman"})");
            return dialog;
        },
    };
    for (const auto& offer : offers) {
        Stop();
        std::filesystem::remove_all(folder);
        Enter();
        offer()->OnUpgradeClicked();
        RunFor(8);
        EXPECT_FALSE(HasDialog());
        EXPECT_EQ(Player().GetUnitOrDefault("uFootman").level, 2);
        EXPECT_EQ(Player().GetCurrencyCount(c_gold), 400 - 20);
    }
}

TEST_F(PlayerDisplays, AnUpgradeWhoseAnswerIsLostShowsAllTheSame) {
    Enter();
    Levers().LoseNextAnswer("Player_UpgradeUnit");
    Offer("uFootman")->OnUpgradeClicked();
    ASSERT_TRUE(RunUntil([] { return !HasDialog(); }, 60));
    RunFor(3);
    EXPECT_EQ(Player().GetUnitOrDefault("uFootman").level, 2);
    EXPECT_TRUE(QuestsProvider::Instance()->GetQuest("ftueUpgrade").value().IsComplete());
    const std::string shown = Belongings();
    EnterAgain();
    EXPECT_EQ(Belongings(), shown);
}

TEST_F(PlayerDisplays, APushedLevelUpPaysOnceAlsoWhenItIsNeverShown) {
    Enter();
    const auto levelUp = ParseJson(R"({"playerLevelUp": {"newLevel": 2, "currencyReward": {"shardRare": 5}}})");
    for (int i = 0; i < 2; ++i) Levers().Push(Session().UserId(), "playerData", levelUp);
    RunFor(3);
    EXPECT_EQ(Player().Level(), 2);
    EXPECT_EQ(Player().GetCurrencyCount(CurrencyType::shardRare), 5);
    UIDialogManager::Instance()->PeekDialog()->CloseNow();
    EXPECT_EQ(Player().GetCurrencyCount(CurrencyType::shardRare), 10);
}

TEST_F(PlayerDisplays, RewardLinesShowTheirAmounts) {
    Start();
    for (const char* name : {"ui/player/CurrencyUI", "ui/player/RewardSubpanel"}) UIStage::Show(name);
    auto& currency = *engine::Scenes::FindObject("CurrencyUI")->GetComponent<CurrencyUI>();
    currency.SetCurrency(c_gold, 1200);
    currency.ShowTooltip();
    EXPECT_EQ(currency.TextObj->Text(), "+1,200");
    EXPECT_TRUE(CorvaneTooltip::Instance()->IsVisible());

    engine::SceneObject& reward = *engine::Scenes::FindObject("RewardSubpanel");
    reward.GetComponent<RewardSubpanel>()->Init(1200, currency.Image->GetSprite(), {1, 0, 0, 1});
    EXPECT_EQ(reward.FindChild("Amount")->GetComponent<UIText>()->Text(), "1200");
}

TEST_F(PlayerDisplays, ACardThatIsNotReadyIsRefusedWithoutAsking) {
    Enter();
    Offer("generalBrugnarr")->OnUpgradeClicked();
    EXPECT_TRUE(AwaitDialog<DialogDefinition_General>());
    EXPECT_THAT(RequestsSeen("Player_UpgradeUnit"), IsEmpty());
}

}  // namespace
