// With CORVANE_PICTURES naming a folder, a picture of each screen is saved there.

#include <cstdlib>

#include "game/core/services/core.h"
#include "game/core/text/languages.h"
#include "game/frontend/account/display_name.h"
#include "game/frontend/cards/unit_tooltip.h"
#include "game/frontend/home/home_place.h"
#include "game/frontend/notices/connection_lost_popup.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/meta/chests/ui/opening/comet_screen.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/ui/dialogs/definitions.h"
#include "game/meta/progression/ui/ladder/tier_progression_screen.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/dialogs.h"
#include "game/meta/store/model/store_messages.h"
#include "game/meta/store/ui/page/jagged_list_game_server.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/platform/model/rating.h"
#include "game/platform/ui/capture/capture_preview_dialog.h"
#include "game/player/model/cards/upgrade_dialog_definition.h"
#include "game/player/model/player_messages.h"
#include "game/player/model/rewards/level_up_info.h"
#include "game/social/model/boards/tournament_helper.h"
#include "game/ui/skin/label_faults.h"
#include "game/widgets/dialogs/account_dialogs.h"
#include "game/widgets/dialogs/advert_dialogs.h"
#include "game/widgets/dialogs/match_dialogs.h"
#include "tests/game/client/frontend/event_visit.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/client/frontend/guild_visit.h"
#include "tests/game/client/online/test_platform.h"

namespace {

// The game has no definition that opens this dialog.
struct DialogDefinition_ChangeName
    : DialogDefinition_Base<DialogInstance<UIDialog_ChangeName, DialogDefinition_ChangeName>> {};

// The name becomes part of the test's name and of the picture files, so it has to be unique and
// made of letters, digits or underscores only.
struct PlayersDevice {
    QM::Language language;
    int width, height;
    const char* name;
};

// Walks through the whole game once for each device. The Look functions below leave the client
// where the next one expects it, mostly at home, so their order in the test matters.
class EveryScreen : public FrontEndClient, public testing::WithParamInterface<PlayersDevice> {
protected:
    // Only prepares the two hooks. The client isn't started here but by the test itself, because
    // the first screens before the front end are to be seen too.
    void SetUp() override {
        changeServerSettings = TestPlatform::BelieveEveryCredential;
        // Screen size and language have to stand before the first frame, so that layouts and texts
        // are built for this device from the beginning.
        beforeFirstFrame = [this] {
            m_platform.HandIn();
            engine::Device::Current().screenWidth = GetParam().width;
            engine::Device::Current().screenHeight = GetParam().height;
            QM::Core::Init();
            QM::Languages::SetCurrentLanguage(GetParam().language);
        };
    }
    void TearDown() override {
        FrontEndClient::TearDown();
        // m_platform is a member of this class and is destroyed before the base class is, so
        // stopping can't be left to the base's destructor.
        Stop();  // while the platform lives
    }

    // The check made for every screen. The wait lets transitions end before the labels are
    // examined, and a fault is reported under the screen's name without ending the walk.
    void LookAt(const std::string& screen) {
        Wait(1.5);
        EXPECT_THAT(LabelFaults(), testing::IsEmpty()) << screen;
        const char* const pictures = std::getenv("CORVANE_PICTURES");
        // Without a folder the test needs no window at all and the label check is all that
        // happens.
        if (!pictures) return;
        engine::Window::Open({.width = GetParam().width, .height = GetParam().height, .offscreen = true});
        engine::Window::TakePicture().SavePng(std::filesystem::path(pictures) /
                                              (screen + "_" + GetParam().name + ".png"));
        engine::Window::Close();
        // Taps go on after the picture, so touch is declared supported again once the window has
        // been opened and closed.
        engine::InputSource::SetTouchSupported(true);
    }
    // Leaves open whatever the button opened. The caller closes it, or goes on from there.
    void LookBehind(const std::string& button, const std::string& screen) {
        Tap(button);
        LookAt(screen);
    }
    template <class Definition>
    void LookAtDialog(Definition dialog, const std::string& name) {
        // Opens the dialog directly from its definition, for dialogs that only appear after
        // certain events in play. It is closed again at once, so that the next dialog isn't queued
        // behind it.
        const DialogInstancePtr shown = dialog.EnqueueNow();
        LookAt(name);
        shown->CloseNow();
    }

    // A plain box stands wherever no feature has anything to show.
    void LookAtFullHome() {
        // Collects the parts of the home screen that must not cover one another. Matchmaking is no
        // HomePlace, so it is added by hand.
        std::vector<const engine::SceneObject*> parts{&At("HomeScreen/Matchmaking")};
        for (const HomePlace* place : At("HomeScreen").GetComponentsBelow<HomePlace>()) {
            // A place that lies inside another plain place belongs to that one and is left out,
            // since the two overlap by design. An outer place that is a layout group doesn't
            // count, because it only arranges the places in it.
            const auto belongsTo = [place](const HomePlace* outer) {
                return outer != place && !outer->GetComponent<engine::LayoutGroup>();
            };
            // The group itself would overlap everything it arranges, so the places inside are
            // compared instead.
            if (place->GetComponent<engine::LayoutGroup>()) continue;
            if (std::ranges::any_of(place->sceneObject().GetComponentsAbove<HomePlace>(), belongsTo)) continue;
            // An empty place gets a box, so that it takes up room and can collide. The boxes
            // aren't taken away here, which is why the plain picture of home comes first.
            if (place->IsEmpty()) CopyOf("ui/shape", &place->sceneObject());
            parts.push_back(&place->sceneObject());
        }
        // The wait in LookAt() also gives the layout time to place the new boxes before their
        // rectangles are read.
        LookAt("home_full");
        const auto lieOverEachOther = [](const engine::SceneObject* one, const engine::SceneObject* other) {
            const engine::Rect a = engine::RectTransform::Of(*one)->WorldRect();
            const engine::Rect b = engine::RectTransform::Of(*other)->WorldRect();
            // Edges that merely touch don't count as overlap: if one part ends at x = 100 and the
            // other begins there, 100 < 100 is false.
            return a.x < b.XMax() && b.x < a.XMax() && a.y < b.YMax() && b.y < a.YMax();
        };
        // Starting at one + 1 compares each pair once and no part with itself; four parts make six
        // comparisons.
        for (auto one = parts.begin(); one != parts.end(); ++one) {
            for (auto other = one + 1; other != parts.end(); ++other) {
                EXPECT_FALSE(lieOverEachOther(*one, *other)) << (*one)->Name() << " and " << (*other)->Name();
            }
        }
    }
    void LookAroundHome() {
        LookAt("home");
        LookBehind("SocialNavButton", "locked");
        Tap("HomeNavButton");
        Wait(1);
        // The first entry spells out std::pair so that the type of the list can be deduced; the
        // others are then converted to it.
        for (const auto& [button, dialog] :
             {std::pair{"Rank", "profile"}, {"OpenNews", "news"}, {"Soft/Buy", "store"}}) {
            LookBehind(button, dialog);
            PressEscape();
        }
        LookAtFullHome();
        const auto levelUp = std::make_shared<LevelUpInfo>();
        levelUp->newLevel = 2;
        levelUp->currencyReward.hardCurrency = 10;
        LookAtDialog(DialogDefinition_UpgradeUnit({}, levelUp), "level_up");
        LookAtDialog(DialogDefinition_ChangeTier(2, 1), "tier");
        LookAtDialog(DialogDefinition_RenamePlayer(), "rename");
        LookAtDialog(DialogDefinition_ChangeName(), "change_name");
        LookAtDialog(DialogDefinition_CometNotifications(), "notifications");
        LookAtDialog(DialogDefinition_ReviewGame(), "rating");
        LookAtDialog(DialogDefinition_CapturePreview(engine::Texture::New(16, 9), true), "photo");
        LookAtDialog(
            DialogDefinition_WatchAdvert(true, QM::Text::Get("STR_DIALOG_COMET_REDUCE_TITLE"),
                                         QM::Text::GetFormatted("STR_DIALOG_COMET_REDUCE_BODY",
                                                                CometDefinition::Get("MatchWinGold").LocalizedName()),
                                         QM::Text::GetFormatted("STR_PERCENTAGE", 25), "MatchWinGold"),
            "advert_offer");
        // The popup is brought up by cutting the connection, not by a definition. The connection
        // has to be restored before the walk goes on, since later steps need the server.
        Levers().SetOffline(true);
        Await("the popup", [] { return ConnectionLostPopup::Instance()->IsShown(); });
        LookAt("connection");
        Levers().SetOffline(false);
    }
    // Fills the four slots one after the other, waiting for each comet to land in its slot before
    // asking for the next. The message then tells the home screen that the slots have changed.
    void LookAtTheComets() {
        for (int slot = 0; slot < 4; ++slot) {
            GachaManager::Dev_AwardNextMatchWinBox();
            Await("a comet", [=] { return Me().Inventory()->GetCometForMatchWinSlot(slot) != nullptr; });
        }
        Messaging::Dispatch(Messages::OnMatchWinGachaBoxesChanged, true);
        Wait(1.5);
        LookBehind("Comets/Slot[0]", "comet_details");
        Tap("Details/Start");
        // The details of slot 3 are opened only once slot 0 is unlocking, so that they are seen in
        // the state where another comet is already under way.
        Await("the start", [] { return Me().Inventory()->AnyMatchWinGachaUnlocking(); });
        LookBehind("Comets/Slot[3]", "comet_details_rush");
        Tap("Comets/Slot[3]");
    }
    // Works on a copy of the current quests and hands it back as an update, with the first two
    // brought to their target score. at() throws if there are fewer than two.
    void LookThroughTheQuests() {
        const auto quests = QuestsProvider::Instance();
        std::vector<Quest> set = quests->CurrentQuests();
        for (Quest* const quest : {&set.at(0), &set.at(1)}) quest->currentScore = quest->targetScore;
        quests->SetUpdatedQuests(set, true);
        Wait(0.7);  // the second one has dropped down when it is looked at
        LookAt("quest_progress");
        LookBehind("QuestsNavButton", "quests");
        LookBehind("DailyList/Reroll", "quest_reroll");
        PressEscape();
        LookBehind("JourneyTab", "quests_journey");
        LookBehind("JourneyList/Info", "quest_info");
        LookBehind("AchievementsTab", "achievements");
        Tap("HomeNavButton");
        Wait(1);
    }
    // The state of the gifts is written straight into the provider, so the pictures don't depend
    // on how long the player has been playing.
    void LookAtTheGifts() {
        const auto gifts = DailyLoginRewardsProvider::Instance();
        DailyLoginRewardsWeek week;
        // The last claim was on day 19,999 and today is day 20,000, so no day was missed and the
        // streak of 5 stands.
        week.daysSinceEpochToday = 20'000;
        week.lastClaimDay = 19'999;
        week.rewardsStreak = week.totalRewardsClaimed = 5;
        week.dailyLoginReward.emplace().SetCurrencyType("softCurrency");
        week.dailyLoginReward->SetAmountToGive(300);
        week.rewardsForWeek.emplace(7, *week.dailyLoginReward);
        week.unbrokenStreakReward = 300;
        gifts->SetDailyLoginRewardsData(week);
        LookBehind("Gift/OpenGift/Gift", "gift");
        LookBehind("DailyLoginRewardsScreen/Info", "gift_factors");
        PressEscape();
        // Now the last claim is three days back, and days 19,998 and 19,999 went by without one.
        // The gift screen is still open and is told of the change by the message.
        week.lastClaimDay = 19'997;
        gifts->SetDailyLoginRewardsData(week);
        Messaging::Dispatch(Messages::OnDailyLoginRewardsUpdate);
        LookAt("gift_missed");
        Tap("DailyLoginRewardsScreen/Leave");
        Wait(1);
    }
    // Goes through the deck, first by viewing cards and then by editing. The part of a card's path
    // after "Card-" is the id of its unit.
    void LookThroughTheCards() {
        LookBehind("DeckNavButton", "deck");
        UnitTooltip::Instance()->Show(*GameConfigurationProvider::GetUnitDefinition("hRanger"));
        LookAt("tooltip");
        PressEscape();
        LookBehind("Squad/Card-generalBrugnarr", "details_general");
        LookBehind("Viewer/Back", "editing");
        Tap("Collection/Card-hRammer");
        Wait(1);
        LookBehind("Facts/AbilityTab", "details_ability");
        Tap("Viewer/Back");
        LookBehind("Squad/Card-uFootman", "details");
        LookBehind("Head/Emblem", "details_alliances");
        LookBehind("Offer/Upgrade", "upgrade");
        // Escape closes only the upgrade dialog. The viewer beneath it still has to be left, and
        // then editing through "Done".
        PressEscape();
        Tap("Viewer/Back");
        Tap("Done");
    }

    void LookThroughTheStore() {
        Tap("StoreNavButton");
        const auto& list = The<JaggedList_GameServer>();
        // Sections can be found and scrolled to only after the list has been filled. A missing
        // section is reported, and the rest are still visited.
        Await("the store", [&] { return list.IsComplete(); });
        for (const char* const section :
             {"yourOffers", "featured", "specials", "dailyDeals", "comets", "hardCurrency", "softCurrency"}) {
            EXPECT_TRUE(list.FindSection(section)) << section;
            Messaging::Dispatch(Messages::OnFTUE_ScrollStoreToRow, StoreScrollPayload{section});
            Wait(0.5);
            LookAt(std::string("store_") + section);
        }
        Tap("HomeNavButton");
    }

    // Shows the store's dialogs without buying anything. The items come from the catalogue by id
    // and are used without a check, so the ids must exist there and the store must have been
    // loaded.
    void LookAtWhatTheStoreTells() {
        const auto sold = [](const char* id) { return StoreManager::Instance()->GetStoreItem(id); };
        const StoreItemPtr pack = sold("treasurePack"), comet = sold("shopComet1");
        LookAtDialog(DialogDefinition_StoreItemDetails_Pack(pack, pack->GetPrimaryCost()), "store_pack");
        LookAtDialog(DialogDefinition_StoreItemDetails_Comet(comet, comet->GetPrimaryCost()), "store_comet");
        LookAtDialog(DialogDefinition_MiniStore(CurrencyType::hardCurrency, 70, true), "store_more_gems");
        LookAtDialog(DialogDefinition_FullScreenStorePack({sold("starterPack"), sold("spellPack")}, false,
                                                          "STR_STORE_SECTION_STARTER"),
                     "store_full_screen");

        RewardItem cards;
        cards.SetUnitId("uFootman");
        cards.SetAmountToGive(20);
        // The deal isn't looked up in the catalogue but put together from one reward, and it
        // borrows the pack's price.
        auto deal = std::make_shared<StoreItem>();
        deal->SetRewardItems({cards});
        LookAtDialog(DialogDefinition_StoreItemDetails_Deal(deal, pack->GetPrimaryCost()), "store_deal");
        LookAtDialog(DialogDefinition_PurchaseSuccess(sold("goldPack3"), sold("goldPack3")->RewardItems(), "", ""),
                     "bought_gold");
        LookAtDialog(DialogDefinition_PurchaseSuccess(pack, pack->RewardItems(), "", ""), "bought_pack");
        LookAtDialog(DialogDefinition_PurchaseSuccess_DailyDeal(cards, ""), "bought_deal");
        LookAtDialog(DialogDefinition_PurchaseSuccess_VipPass(""), "bought_pass");
        LookAtDialog(DialogDefinition_WayfarerEnd(), "wayfarer_end");
    }

    void LookAlongTheRoad() {
        // Awards the difference, so the player ends at 2950 points whatever was gained on the way
        // here. A player with 200 points gets 2750.
        AwardRankPoints(2650 + 300 - Me().RankPoints());
        Await("the season's entry", [] { return SeasonsProvider::Instance()->CurrentSeasonEntry() != nullptr; });
        // Keeps the welcome to the seasons from coming up over the ladder. The same kind of dialog
        // is looked at by itself further down.
        SeasonsProvider::Instance()->SetShouldShowWelcomeToSeasonsTransition(false);
        // One tier of each kind: the tutorial's, a realm, the first league and the last tier.
        for (const auto& [tier, name] :
             {std::pair{0, "ladder_training"}, {1, "ladder_realm"}, {7, "ladder_league"}, {8, "ladder_end"}}) {
            TierProgressionScreen::HighlightTier(tier, StackInteraction::PushOnto);
            LookAt(name);
        }
        LookAtDialog(DialogDefinition_NewSeasonTransition("STR_SEASONS_NEW_SEASON_TRANSITION_TITLE",
                                                          "STR_SEASONS_NEW_SEASON_TRANSITION_DESCRIPTION"),
                     "season_new");
        LookAtDialog(
            DialogDefinition_SeasonsFirstTimeEntry("STR_SEASONS_WELCOME_TITLE", "STR_SEASONS_WELCOME_DESCRIPTION"),
            "season_first");
        LookAtDialog(DialogDefinition_SeasonsInfo(), "season_help");
        LookAtDialog(DialogDefinition_TierGachaDetails(7), "tier_comets");
        LookAtDialog(DialogDefinition_TierDetail(TierDisplayMode::NewTier, 2), "tier_cards");
        LookAtDialog(DialogDefinition_VictoryRewardsVipPassInfo(), "pass_help");
        // The ladder was pushed onto the stack by each call of HighlightTier(), and this clears it
        // away before the home screen's button is tapped.
        GoHome();
        LookBehind("Victory/Open", "victory_rewards");
        GoHome();
    }

    void LookAtTheBoards() {
        Tap("HomeScreen/Ladder");
        LookBehind("TierProgressionScreen/Leaderboards", "board_players");
        LookBehind("GuildsTab", "board_guilds");
        LookBehind("TournamentTab", "tournament_not_entered");
        // The board is changed in place to show three states of one tournament: not entered,
        // entered and over. Taking the second entry as the player's own makes it look entered.
        const auto board = TournamentHelper::RetrieveUnseen();
        board->LocalEntryData = board->LeaderboardEntries.at(1);
        board->DateUpdated += std::chrono::hours(1);  // it isn't asked for again
        // Leaving the tab and coming back makes it show the changed board.
        Tap("GuildsTab");
        LookBehind("TournamentTab", "tournament");
        // An end time this far in the past turns the running tournament into a finished one, so
        // the tab offers the result and then the prize.
        board->TournamentRecord->endTime = 1;
        Tap("GuildsTab");
        LookBehind("TournamentTab", "tournament_result");
        Tap("Result/Continue");
        LookAt("tournament_prize");
        GoHome();
    }

    void LookIntoAChest() {
        GachaAwarded awarded;
        awarded.currencies[CurrencyType::softCurrency] = 12500;
        // The second unit is one the player doesn't own yet, which makes it a new card. back()
        // needs at least one such unit to be left.
        awarded.units = {{"uFootman", 24}, {Me().GetUnownedUnits(CardSortMode::Tier).back(), 2}};
        CometScreenPayload::ShowWithScreenManager(
            CometScreenPayload("MatchWinGold", GachaVisualType::MatchWinGold, awarded, "", false));
        Await("the comet", [] { return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr; });
        LookAt("chest");
        // The names follow the order of the reveals: the currency, the known card, the new card.
        for (const char* reward : {"chest_currency", "chest_card", "chest_new_card"}) {
            Await(reward, [] {
                return The<GachaTapSequence>().State() == GachaTapSequence::RevealAnimationState::RevealingReward;
            });
            Wait(3);
            LookAt(reward);
            Tap("TapArea");
            // Gives the sequence time to leave the revealing state. Otherwise the next Await()
            // could be met by the reward that was just tapped away.
            Wait(0.5);
        }
        LookAt("chest_summary");
        GoHome();
    }

    TestPlatform m_platform;
};

// One long visit in a single session, because starting anew for each screen would repeat the login
// every time. Options and accounts come last, since logging out ends the session that the other
// screens need.
TEST_P(EveryScreen, ShowsItsTextsWhole) {
    Start();
    GoToTheBusiestDay();
    LookBehind("DLG_GDPRConfirmation/Accept", "login");
    Tap("LoginScreen/Continue");
    EnterFrontEnd();
    LookAroundHome();
    LookAtTheComets();
    LookThroughTheQuests();
    LookAtTheGifts();
    LookThroughTheCards();
    LookThroughTheStore();
    LookAtWhatTheStoreTells();
    // Both visits get LookAt() as a callback, so their screens go through the same label check and
    // picture.
    EventVisit(*this, [this](const std::string& name) { LookAt(name); }).SeeAll();
    GuildVisit(*this, [this](const std::string& name) { LookAt(name); }).SeeAll();
    LookAlongTheRoad();
    LookAtTheBoards();
    LookIntoAChest();

    LookBehind("CurrencyOverlay/Options", "options");
    LookBehind("EnterCode", "promo_code");
    Tap("PromoCode/Cancel");
    Tap("About/Credits");
    Wait(6);
    LookAt("credits");
    Tap("CreditsScreen/Back");
    LookBehind("About/Help", "help");
    Tap("DLG_EmbeddedWebView/Done");
    Tap("DLG_General/First");
    LookBehind("About/WhatsNew", "whats_new");
    const int pages = Find("DLG_WhatsNew/Pages")->ChildCount();
    // The first page was seen when the dialog opened, so counting begins at 2. With three pages
    // the button is tapped twice here and once more below to finish.
    for (int page = 2; page <= pages; ++page) LookBehind("DLG_WhatsNew/Continue", "whats_new_" + std::to_string(page));
    Tap("DLG_WhatsNew/Continue");
    LookBehind("LogOutNative", "log_out");
    Tap("DLG_General/Second");
    Tap("LoginScreen/Continue");
    // Logging in again first asks whether the known account is meant. "No" leads back to the login
    // screen, where a new player can begin.
    Await("the card", [] { return FindInReach("ConfirmLoginDetailsScreen/No") != nullptr; });
    LookAt("confirm");
    Tap("ConfirmLoginDetailsScreen/No");
    Tap("LoginScreen/NewPlayer");
    EnterFrontEnd();
    // The player is now a new one, so logging in to the platform meets an account that is already
    // there and the player is asked which to keep.
    TestPlatform::Login();
    Await("the conflict", [] { return FindInReach("DLG_AuthConflict/Theirs") != nullptr; });
    LookAt("conflict");
}

// Besides four languages, these cover three shapes of screen: 16:9 at 1280 by 720, 4:3 at 1024 by
// 768 and 2:1 at 1440 by 720. The device's name ends the test's name, as in
// FrontEnd/EveryScreen.ShowsItsTextsWhole/German.
INSTANTIATE_TEST_SUITE_P(FrontEnd, EveryScreen,
                         testing::Values(PlayersDevice{QM::Language::en_GB, 1280, 720, "English"},
                                         PlayersDevice{QM::Language::ru_RU, 1280, 720, "Russian"},
                                         PlayersDevice{QM::Language::de_DE, 1024, 768, "German"},
                                         PlayersDevice{QM::Language::ja_JP, 1440, 720, "Japanese"}),
                         [](const auto& device) { return device.param.name; });

}  // namespace
