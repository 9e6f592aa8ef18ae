/*
 * Leads one new player through the client's screens and dialogs with taps and waits, and records a
 * named step at each stop. The long test is a single journey in a fixed order: later parts build
 * on what earlier ones left behind, such as the photo of the battle or the player's rank. Where
 * play would take too long to reach a state, the code sets it directly, by developer awards,
 * altered local data, dispatched messages or the levers of the test platform. The second test
 * shares the fixture but starts with settings of its own.
 */
#include <gtest/gtest.h>

#include "engine/device/data_folder.h"
#include "game/battleview/hud_parts.h"
#include "game/frontend/cards/unit_tooltip.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/ui/dialogs/definitions.h"
#include "game/meta/progression/ui/ladder/tier_progression_screen.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/dialogs.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/model/rating.h"
#include "game/platform/performance/performance_manager.h"
#include "game/platform/ui/capture/capture_preview_dialog.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/social/model/boards/tournament_helper.h"
#include "game/units/kinds/unit_base.h"
#include "game/widgets/dialogs/advert_dialogs.h"
#include "game/widgets/dialogs/match_dialogs.h"
#include "tests/game/client/frontend/event_visit.h"
#include "tests/game/client/frontend/guild_visit.h"
#include "tests/game/client/journeys/card_player.h"
#include "tests/game/client/journeys/first_hour.h"
#include "tests/game/client/online/test_platform.h"

namespace {

// The first hour, and then every screen and main dialog that it passes by. `tools/screens` keeps the last picture of
// each step.
class Tour : public testing::Test, public RealClient {
protected:
    Tour() {
        Seed(1);
        // A test may assign its own function here before Start; it then replaces this one, and
        // these device values don't apply.
        beforeFirstFrame = [] {  // the same on every machine: one without a graphics card
            engine::Device::Current().drawsInSoftware = true;
            engine::Device::Current().systemMemory = 8000;
            engine::Device::Current().processorCount = 8;
        };
        // Steps with other names get no second picture, since most pages would look the same in
        // both.
        onStep = [this](const std::string& name) {
            if (name == "home" || name == "details") SaveWithGraphicsCard(name);
        };
    }
    // Members of a derived class are destroyed before its bases. A Stop left to the base's
    // destructor would therefore run when platform is already gone.
    ~Tour() override { Stop(); }  // while the platform lives

    // First waits for a control that shows the page has arrived, then 1.5 seconds more for
    // movement to settle, and only then records the step. Callers mostly name the control that
    // they tap next.
    void Look(const std::string& step, const std::string& onceInReach) {
        AwaitInReach(onceInReach);
        Wait(1.5);
        Step(step);
    }
    // The way out serves twice: its coming into reach tells that the page is open, and a tap on it
    // leaves the page. So it must be a control that can't be reached before the page is there.
    void Visit(const std::string& step, const std::string& wayIn, const std::string& wayOut) {
        Tap(wayIn);
        Look(step, wayOut);
        Tap(wayOut);
    }

    // Pages with models look otherwise at High. Flat ones don't.
    void SaveWithGraphicsCard(const std::string& name) {
        // Without a picture folder the performance level isn't touched either.
        if (pictureFolder.empty()) return;
        std::filesystem::create_directories(pictureFolder / "high");
        // High holds for this one picture. The call with an empty value after it ends the
        // exception, so that the following steps don't run at High.
        PerformanceManager::Instance()->SetLevelForNow(PerformanceConfigType::High);
        SavePicture(pictureFolder / "high" / (name + ".png"));
        PerformanceManager::Instance()->SetLevelForNow({});
    }

    // Has to come first, as it starts the client. The legal page is visited from the very first
    // dialog, which is left unanswered for FirstHour.
    void SeeTheBoot() {
        Start();
        Visit("legal_page", "PrivacyPolicy", "DLG_GDPRWebView/First");
    }

    // Awards one comet at a time and waits until the inventory shows it before asking for the
    // next. With one comet owned, before runs through 1, 2 and 3, which makes three awards and
    // four comets. With four or more, nothing is awarded.
    static void FillTheSlots() {
        const auto owned = [] { return PlayerManager::Player().Inventory()->GetOwnedCometNumber(); };
        for (int before = owned(); before < 4; ++before) {
            GachaManager::Dev_AwardNextMatchWinBox();
            Await("a comet", [&] { return owned() > before; });
        }
        Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, true);
    }
    void SeeTheMenus() {
        Tap("CurrencyOverlay/Options");
        Visit("help", "About/Help", "DLG_EmbeddedWebView/Done");
        Tap("DLG_General/First");
        Visit("promo_code", "EnterCode", "PromoCode/Cancel");
        Tap("About/Credits");
        Wait(9);  // they roll in
        Look("credits", "CreditsScreen/Back");
        GoHome();
        Visit("news", "OpenNews", "DLG_EmbeddedWebView/Done");
        Visit("locked_page", "EventsNavButton", "HomeNavButton");
        Tap("Soft/Buy");
        Wait(1.5);
        // An expectation that fails doesn't end the test, so the step below still shows what came
        // up instead.
        EXPECT_EQ(DialogName(), "DLG_MiniStore");
        Step("gold");
        GoHome();
        Wait(1);
        // Escape is pressed at home, where it brings up the question whether to quit. The question
        // is only looked at, and GoHome puts it away.
        Press(engine::Key::Escape);
        Look("quit", "DLG_General/First");
        GoHome();
        // Before the picture of home, so that it shows filled slots, and before the tap on
        // Slot[2], which needs a comet there.
        FillTheSlots();
        Look("home", "HomeScreen/Battle");
        Tap("Slot[2]");
        Look("comet_details", "Details/OpenNow");  // the first one unlocks already
        GoHome();

        Tap("DeckNavButton");
        Look("deck", "DeckScreen/Sort");
        // Called up directly instead of by a tap on a card, so the step doesn't depend on which
        // cards the deck holds.
        UnitTooltip::Instance()->Show(*GameConfigurationProvider::GetUnitDefinition("hRanger"));
        Look("tooltip", "UnitTooltip/AbilityTab");
        GoHome();
    }

    void SeeTheQuests() {
        GachaManager::Dev_AwardCurrency(CurrencyType::questPoints, 60);
        // This is a copy. The change below reaches the provider only through SetUpdatedQuests.
        std::vector<Quest> quests = QuestsProvider::Instance()->CurrentQuests();
        const auto open = std::ranges::find_if(quests, [](const Quest& quest) { return !quest.IsComplete(); });
        // The first quest that is still open moves on by one, say from 2 to 3. Complete ones are
        // passed over, as they have no progress left to show.
        ++open->currentScore;
        QuestsProvider::Instance()->SetUpdatedQuests(quests, true);
        Wait(1);
        Step("quest_progress");
        Wait(1);
        Tap("QuestsNavButton");
        Look("quests", "DailyList/Reroll");
        Tap("DailyList/Reroll");
        Look("quest_exchange", "DLG_DailyQuestRerollPayment/Gems");
        // Leaves the payment dialog without a tap on its button, so the quest isn't exchanged.
        Press(engine::Key::Escape);
        Tap("JourneyTab");
        Look("quests_journey", "JourneyList/Help");
        Tap("AchievementsTab");
        Look("achievements", "Achievements/Viewport");
        GoHome();
    }

    // Builds a week in which the player stayed away, shows it, and then fetches the real data
    // again. The rewards are the provider's own; only the days, the streak and the price for
    // keeping it are made up.
    void SeeTheGiftAfterAMissedDay() {
        const auto gifts = DailyLoginRewardsProvider::Instance();
        DailyLoginRewardsWeek week;
        week.daysSinceEpochToday = gifts->DaysSinceEpochToday();
        // If today is day 20000, the last claim was on day 19997, and days 19998 and 19999 went by
        // without one.
        week.lastClaimDay = week.daysSinceEpochToday - 3;
        week.rewardsStreak = week.totalRewardsClaimed = 4;
        week.rewardsForWeek = *gifts->RewardsForWeek();
        week.dailyLoginReward = *gifts->DailyLoginReward();
        // Worked out from left to right: an amount of 50 becomes 450 and then 90. With 9 / 5 in
        // brackets, whole-number division would make the factor 1.
        week.unbrokenStreakReward = week.dailyLoginReward->AmountToGive() * 9 / 5;
        gifts->SetDailyLoginRewardsData(week);
        Messaging::Dispatch(Messages::OnDailyLoginRewardsUpdate);
        Visit("gift_missed", "OpenGift/Gift", "DailyLoginRewardsScreen/Leave");
        // Otherwise the made-up week would stay in the provider for the rest of the journey.
        gifts->FetchDailyLoginRewardsData();
    }

    void SeeTheStore() {
        Tap("StoreNavButton");
        // Each name is used twice, as the row to scroll to and as the end of the step's name:
        // "comets" gives "store_comets". The three seconds leave time for the scrolling.
        for (const char* const section :
             {"yourOffers", "featured", "specials", "dailyDeals", "comets", "hardCurrency", "softCurrency"}) {
            Messaging::Dispatch(Messages::OnFTUE_ScrollStoreToRow, StoreScrollPayload{section});
            Wait(3);
            Step(std::string("store_") + section);
        }
        GoHome();
    }

    // Shows a dialog without the path that normally leads to it. The instance is kept so that the
    // dialog can be closed from here, without a tap on any of its buttons. The last wait lets it
    // disappear before the next one comes.
    template <class Definition>
    void SeeADialog(const std::string& step, const Definition& dialog) {
        const DialogInstancePtr shown = dialog.EnqueueNow();
        Wait(2);
        Step(step);
        shown->CloseNow();
        Wait(0.5);
    }
    // Takes real items from the store's catalogue, so prices and contents are those of the game.
    // Nothing is bought: even the dialog about a successful purchase is merely shown, with what
    // the pack would contain.
    void SeeWhatTheStoreTells() {
        const auto sold = [](const char* id) { return StoreManager::Instance()->GetStoreItem(id); };
        const StoreItemPtr pack = sold("treasurePack"), comet = sold("shopComet1");
        SeeADialog("store_pack", DialogDefinition_StoreItemDetails_Pack(pack, pack->GetPrimaryCost()));
        SeeADialog("store_comet", DialogDefinition_StoreItemDetails_Comet(comet, comet->GetPrimaryCost()));
        SeeADialog("store_full_screen",
                   DialogDefinition_FullScreenStorePack({sold("starterPack")}, false, "STR_STORE_SECTION_STARTER"));
        SeeADialog("bought", DialogDefinition_PurchaseSuccess(pack, pack->RewardItems(), "", ""));
    }

    void SeeWhatTheDeviceOffers() {
        Wait(4);  // the battle's coins are still flying
        // SeeABattle writes this file, and only when pictures are kept. Without it the texture is
        // made from no bytes at all.
        engine::Texture* const photo =
            engine::Texture::FromBytes(engine::ReadFile(folder / "photo.png").value_or(""));  // of the last battle
        SeeADialog("photo", DialogDefinition_CapturePreview(photo, true));
        SeeADialog("advert_offer", DialogDefinition_WatchAdvert(
                                       true, QM::Text::Get("STR_DIALOG_COMET_REDUCE_TITLE"),
                                       QM::Text::GetFormatted("STR_DIALOG_COMET_REDUCE_BODY",
                                                              CometDefinition::Get("MatchWinGold").LocalizedName()),
                                       QM::Text::GetFormatted("STR_PERCENTAGE", 25), "MatchWinGold"));
        SeeADialog("rating", DialogDefinition_ReviewGame());
    }

    void SeeAChest() {
        // An award put together by hand, so that the three kinds of reward pictured below all
        // occur: a currency, a card, and a card that the player doesn't own yet.
        GachaAwarded awarded;
        awarded.currencies[CurrencyType::softCurrency] = 300;
        awarded.units = {{"uFootman", 12}, {PlayerManager::Player().GetUnownedUnits(CardSortMode::Tier).front(), 2}};
        CometScreenPayload::ShowWithScreenManager(
            CometScreenPayload("MatchWinGold", GachaVisualType::MatchWinGold, awarded, "", false));
        AwaitInReach("TapArea");
        Wait(0.8);
        Step("chest");
        // The first reward follows the opening without a tap, after the wait alone. Each tap then
        // leads on from the reward just pictured, and the third one leads to the summary.
        for (const char* reward : {"chest_currency", "chest_card", "chest_new_card"}) {
            Wait(5);
            Step(reward);
            Tap("TapArea");
        }
        Look("chest_summary", "Done");
        GoHome();
    }

    // At the moment when most are fighting.
    void SeeABattle() {
        EnterBattle();
        Tap("Picker/Toggle");
        Look("emotes", "Picker/Entries");
        Tap("Picker/Toggle");
        Wait(8);
        CardPlayer player;
        // The turn is played in the loop's last clause, so every continue below still plays on.
        // The step is recorded anew whenever the count beats the best so far, and the last picture
        // kept is thus the fullest moment.
        for (int mostUnits = 0; GameManager::Instance()->IsInGameplayState(); player.TakeATurn()) {
            // Own units count only up to one more than the opponent's, so a crowd on one's own
            // side alone scores little. Six against two gives 3 + 2 = 5, while four against four
            // gives 8.
            const int units = std::min(UnitsOf(true), UnitsOf(false) + 1) + UnitsOf(false);
            if (units <= mostUnits) continue;
            Wait(2);
            // During the two seconds the battle may have ended or the camera may have left its
            // usual place. Then mostUnits stays as it was, and a later moment with the same count
            // gets its chance.
            if (!GameManager::Instance()->IsInGameplayState() || BattleCameras::Get().IsCinematicCameraActive())
                continue;
            mostUnits = units;
            Step("battle");
            if (!pictureFolder.empty()) SavePicture(folder / "photo.png");
        }
        GoHome();
    }

    void SeeTheNextRealm() {
        PlayerManager::Instance()->DEV_AwardRankPoints(300);
        Wait(2);
        DialogDefinition_ChangeTier(2, 1).EnqueueNow();
        Look("new_realm", "DLG_ChangeTier/Button");
        GoHome();
        Tap("HomeScreen/Battle");
        // The screen exists while the fade still covers it. Only when the fade is down to zero
        // does a picture show it.
        Await("the loading screen", [] { return Find("LoadingScreen") && !ScreenFade::FadeAmount(); });
        Wait(0.5);
        Step("loading_realm");
        Await("the battle", [] { return GameManager::Instance()->IsInGameplayState(); });
        WinBattle();
        GoHome();
    }

    void SeeTheRoad() {
        // Brings the player to exactly 2850 points, whatever the battles before have earned: with
        // 400 points, 2450 are added.
        PlayerManager::Instance()->DEV_AwardRankPoints(2600 + 250 - PlayerManager::Player().RankPoints());
        // The award takes effect with a delay, and the screens below need the new tier.
        Await("the league", [] { return PlayerManager::Player().ActualTier() == 7; });
        TierProgressionScreen::ShowTierChange(6, 7, true, StackInteraction::PushOnto);
        Await("the promotion", [] { return engine::Scenes::FindFirst<TierProgressionScreen>() != nullptr; });
        // Plain waiting, because the promotion is an animation with no control to wait for. The
        // dialog about the first season follows it without a tap.
        Wait(2.6);
        Step("promotion");
        Look("first_season", "DLG_SeasonsFirstTimeEntry/Button");
        Tap("DLG_SeasonsFirstTimeEntry/Button");
        Tap("TierProgressionScreen/Back");
        Tap("HomeScreen/Ladder");
        Look("ladder_league", "TierProgressionScreen/Help");
        // The same screen again, this time at the lowest tiers, so the ladder is pictured at both
        // ends.
        TierProgressionScreen::HighlightTier(1, StackInteraction::PushOnto);
        Look("ladder", "TierProgressionScreen/Help");
        Visit("seasons_help", "TierProgressionScreen/Help", "DLG_SeasonsInfo/Close");
        // This dialog and the next two are opened directly. Each is closed by its own button
        // before the next one is enqueued, so that they don't cover one another.
        DialogDefinition_TierGachaDetails(1).EnqueueNow();
        Look("realm_comets", "DLG_TierGachaDetails/Close");
        Tap("DLG_TierGachaDetails/Close");
        DialogDefinition_TierDetail(TierDisplayMode::NewTier, 2).EnqueueNow();
        Look("realm_cards", "DLG_TierDetail/Button");
        Tap("DLG_TierDetail/Button");
        DialogDefinition_NewSeasonTransition("STR_SEASONS_NEW_SEASON_TRANSITION_TITLE",
                                             "STR_SEASONS_NEW_SEASON_TRANSITION_DESCRIPTION")
            .EnqueueNow();
        Look("new_season", "DLG_NewSeasonTransition/Button");
        GoHome();
    }
    void SeeTheVictoryRewards() {
        Tap("Victory/Open");
        Look("victory_rewards", "VictoryRewardProgressionScreen/Help");
        Visit("pass_help", "VictoryRewardProgressionScreen/Help", "DLG_VictoryRewardsVipPassInfo/Close");
        // The pass isn't bought. Writing the active season's id into the player's data stands for
        // owning it, and the message below tells the client that goods have arrived.
        GameServerBackend::Instance()->SetPlayerScriptData("vipSeasonIndex",
                                                           SeasonsProvider::Instance()->ActiveSeasonId());
        Messaging::Dispatch(Messages::OnVirtualGoodsRecievedFromServer);
        Look("victory_rewards_with_pass", "VictoryRewardProgressionScreen/Back");
        GoHome();
    }

    void SeeTheBoards() {
        Tap("HomeScreen/Ladder");
        Tap("TierProgressionScreen/Leaderboards");
        Look("board_players", "PlayersTab");
        Tap("GuildsTab");
        Look("board_guilds", "GuildsTab");
        Tap("TournamentTab");
        Look("tournament_to_come", "TournamentTab");
        // This one board is altered in place to show the tournament in three states: still to
        // come, with the player among the entries, and finished.
        const auto board = TournamentHelper::RetrieveUnseen();
        board->LocalEntryData = board->LeaderboardEntries.at(1);
        board->LocalEntryData->isLocal = true;
        board->LocalEntryData->displayName = PlayerManager::Player().DisplayName();
        board->DateUpdated += std::chrono::hours(1);  // it isn't asked for again
        // Leaving the tab and coming back makes it show the altered board. The same is done after
        // the end time is changed.
        Tap("GuildsTab");
        Tap("TournamentTab");
        Look("tournament", "TournamentTab");
        // A moment far in the past, so the tournament counts as over and its result appears.
        board->TournamentRecord->endTime = 1;
        Tap("GuildsTab");
        Tap("TournamentTab");
        Look("tournament_result", "Result/Continue");
        Tap("Result/Continue");
        Wait(1.5);
        Step("tournament_prize");
        GoHome();
    }

    // Has to be the last part of the journey, since it ends the session and changes what the
    // server tells its clients. After each trouble that the client can't get out of, Restart
    // begins anew.
    void SeeTheTroubles() {
        Levers().SetOffline(true);
        Await("the notice", [] { return UIConnectionLostPopup::Get().IsShown(); });
        Wait(1);
        Step("connection_lost");
        Levers().SetOffline(false);
        GoHome();
        Levers().EndSessions(GameServerBackend::Instance()->UserId());
        Look("session_ended", "DLG_General/First");

        Restart();
        // The delay outlasts the two seconds of waiting, so the boot screen is still up when its
        // picture is taken.
        Levers().DelayNext(".propertySet", 5000);
        Wait(2);
        EXPECT_TRUE(Find("BootScreen/Logo"));
        Step("boot");
        Restart();
        // With the oldest version still admitted raised to 9.1.0, any client below that has to
        // update.
        Levers().ChangeData("versions", [](auto& all) { all["oldestClient"] = all["newestClient"] = "9.1.0"; });
        Look("update_required", "DLG_UpdateRequired/Store");
        Restart();
        Own().GetFiles().Replace("corvane/live/config/config.json", R"({"ServerState": 0})");
        Look("maintenance", "DLG_ServerMaintenance");
    }

    TestPlatform platform;

private:
    static int UnitsOf(bool own) {
        return GameManager::Instance()->GetNumEntitiesAlive<UnitBase>(SidePlayer(own)->PlayerIdx());
    }
};

TEST_F(Tour, ReachesEveryScreen) {
    SeeTheBoot();
    FirstHour(*this).Play();
    SeeTheMenus();
    SeeTheQuests();
    SeeTheGiftAfterAMissedDay();
    SeeTheStore();
    SeeWhatTheStoreTells();
    SeeAChest();
    SeeABattle();
    SeeWhatTheDeviceOffers();
    SeeTheNextRealm();
    SeeTheVictoryRewards();
    SeeTheRoad();
    SeeTheBoards();
    // For visits that wait for their pages themselves: the same pause as in Look, but no control
    // to wait for.
    const auto look = [this](const std::string& name) {
        Wait(1.5);
        Step(name);
    };
    EventVisit(*this, look).SeeAll();
    GuildVisit(*this, look).SeeAll();
    SeeTheTroubles();
}

// Only a device with a games service has this screen.
TEST_F(Tour, ReachesTheCardOfAKnownPlayer) {
    // Both hooks must be set before Start, which is when they are used.
    changeServerSettings = TestPlatform::BelieveEveryCredential;
    beforeFirstFrame = [this] { platform.HandIn(); };
    Start();
    for (const char* way : {"DLG_GDPRConfirmation/Accept", "LoginScreen/Continue", "DLG_General/First"}) Tap(way);
    GoHome();
    // The first login has made the player. Logging out leads back to the login screen, where the
    // next Continue meets a player who is already known and asks for confirmation.
    for (const char* way : {"CurrencyOverlay/Options", "LogOutNative", "DLG_General/Second"}) Tap(way);
    Tap("LoginScreen/Continue");
    Look("known_player", "ConfirmLoginDetailsScreen/Yes");
}

}  // namespace
