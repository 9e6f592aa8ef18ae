#include <bit>
#include <map>
#include <numeric>
#include <set>
#include <tuple>

#include "engine/time/clock.h"
#include "game/appflow/offline/offline_match.h"
#include "game/core/data/json.h"
#include "game/core/services/asset_resource.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/match/flow/game_manager.h"
#include "game/match/surroundings/match_units.h"
#include "game/meta/quests/match_rewards.h"
#include "game/meta/quests/model/achievements/achievement_records.h"
#include "game/online/providers/claims/recovery_dialog_definition.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/providers/online_surroundings.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/requests_handler.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/cards/unit_definitions_provider.h"
#include "game/player/model/player_requests.h"
#include "game/player/ui/stats/tower_figures.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/replay/replay.h"
#include "game/sim/replay/replay_recorder.h"
#include "game/social/presence/social_messages.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/ui_surroundings.h"
#include "tests/game/client/online/computer_plays.h"
#include "tests/game/client/player/signed_in_player.h"

namespace {

using services::Json;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Ids = std::vector<std::string>;

template <class Record>
Record Read(std::string_view json) {
    return BaseRequest::ParseResponseOrMessage<Record>(json);
}

// Every value below this one by its path: its kind, and a number's bits.
void ListBits(const QM::DataValue& value, const std::string& path, std::map<std::string, std::string>& bits) {
    if (const QM::DataMapPtr map = value.Map()) {
        for (const auto& [key, member] : *map) ListBits(member, path + "/" + key, bits);
    } else if (const auto* const list = std::get_if<QM::DataListPtr>(&value)) {
        for (std::size_t i = 0; i < (*list)->size(); ++i) ListBits((**list)[i], path + "/" + std::to_string(i), bits);
    } else {
        std::string& text = bits[path] = std::to_string(value.index()) + ": ";
        std::visit(
            [&]<class Kind>(const Kind& held) {
                if constexpr (std::is_same_v<Kind, std::string>) text += held;
                if constexpr (std::is_same_v<Kind, Fixed>) text += "fixed " + std::to_string(held.RawValue);
                if constexpr (std::is_integral_v<Kind>) text += std::to_string(held);
                if constexpr (std::is_floating_point_v<Kind>)
                    text += std::to_string(std::bit_cast<std::uint64_t>(double{held}));
            },
            static_cast<const QM::DataVariant&>(value));
    }
}

class PlayerModel : public SignedInPlayer {
public:
    static void ReadProfile(std::string_view json) {
        Player().OnPlayerDataUpdateRecieved(std::make_shared<QM::QMDataObject>(json));
    }
    // In whole seconds, until there were so many.
    std::vector<long> PausesBetween(const std::string& key, std::size_t requests) {
        std::vector<long> pauses;
        std::size_t seen = RequestsSeen(key).size();
        for (double last = -1; pauses.size() + 1 < requests; ++seen) {
            if (!RunUntil([&] { return RequestsSeen(key).size() > seen; })) break;
            const double now = engine::Clock::SinceStartUnscaled();
            if (last >= 0) pauses.push_back(std::lround(now - last));
            last = now;
        }
        return pauses;
    }
};

TEST_F(PlayerModel, EachWayOfChangingABalanceTellsItsOwn) {
    using Mode = PlayerData::CurrencyUpdateMode;
    Start();
    Heard heard;
    heard.Listen<Messages::OnInventoryChanged>();
    heard.Listen<Messages::OnPlayerDataRefreshed>();
    heard.Listen<Messages::OnCurrencyDeltaApplied>();
    const Ids all = {"OnInventoryChanged", "OnPlayerDataRefreshed", "OnCurrencyDeltaApplied"};
    const Ids quiet = {"OnInventoryChanged", "OnPlayerDataRefreshed"};
    const struct {
        std::function<void()> change;
        int held, owned;
        Ids told;
    } steps[] = {
        {[] { Player().ApplyCurrencyDelta(c_gold, 100); }, 100, 100, all},
        {[] { Player().ApplyCurrencyDelta(c_gold, -150, Mode::Immediate); }, -50, -50, all},
        {[] { Player().ApplyCurrencyDelta("softCurrency", 60, Mode::NoSpews); }, 10, 10, quiet},
        {[] { Player().ApplyCurrencyDelta("REAL_MONEY", 60); }, 10, 10, {}},
        {[] { Player().ApplyCurrencyDelta(c_gold, 50, Mode::Deferred); }, 10, 60, {}},
        {[] { Player().ConsumePendingCurrency(c_gold, 0); }, 10, 60, {}},
        {[] { Player().ConsumePendingCurrency(c_gold, 20); }, 30, 60, all},
        {[] { Player().ConsumeAllPendingCurrencies(); }, 60, 60, {}},
        {[] { Player().ApplyCurrencyDelta(Currencies{.softCurrency = 5}, true); }, 60, 65, {}},
        {[] { Player().UpdateCurrencies({.softCurrency = 7}); }, 7, 7, {"OnInventoryChanged"}},
    };
    for (const auto& step : steps) {
        step.change();
        EXPECT_EQ(Player().GetApparentCurrencyCount(c_gold), step.held);
        EXPECT_EQ(Player().GetCurrencyCount(c_gold), step.owned);
        EXPECT_EQ(heard.Take(), step.told) << step.held;
    }
    Player().ApplyCurrencyDelta(c_gold, INT64_MAX);
    EXPECT_TRUE(Player().CanAfford(c_gold, INT64_MAX));
    EXPECT_EQ(CurrencyHelper::GetShortCurrencyName_LC(CurrencyType::shopShard3), "shopshard3");
    EXPECT_EQ(CurrencyHelper::GetShortCurrencyName_LC(CurrencyType::shardRare), "rare");
    EXPECT_EQ(CurrencyHelper::GetShortExplanationSentence(CurrencyType::REAL_MONEY), "");
    EXPECT_EQ(CurrencyHelper::GetShortExplanationSentence(c_gold), "Upgrades your cards.");
    EXPECT_EQ(PlayerData::GetValue("runes", QM::QMDataObject("runes", 3.9)), 3);
    EXPECT_EQ(PlayerData::GetValue("gold", QM::QMDataObject("runes", 3.9)), 0);
}

TEST_F(PlayerModel, EveryCurrencyHasItsWords) {
    Start();
    for (const engine::EnumMember& member : EnumTableOf(CurrencyType{}).members) {
        const auto type = static_cast<CurrencyType>(member.number);
        const std::string code = CurrencyHelper::GetStringFromCurrencyType(type);
        if (code.empty()) {
            EXPECT_THROW(CurrencyHelper::GetCurrencyTypeFromString(member.name), engine::Error);
            continue;
        }
        EXPECT_EQ(CurrencyHelper::GetCurrencyTypeFromString(code), type);
        RewardItem reward;
        reward.SetCurrencyType(code);
        reward.SetAmountToGive(12);
        EXPECT_THAT(reward.ToString(), testing::HasSubstr("12")) << code;
        for (const std::string& words :
             {CurrencyHelper::GetFullCurrencyName(type), CurrencyHelper::GetTooltipDescription(type),
              CurrencyHelper::GetShortExplanationSentence(type)}) {
            EXPECT_THAT(words, testing::Not(testing::AnyOf("", QM::Text::c_missing))) << code;
        }
    }
    EXPECT_TRUE(CurrencyHelper::IsShardTypeCurrency(CurrencyType::eventShardFrost));
    EXPECT_FALSE(CurrencyHelper::IsShardTypeCurrency(CurrencyType::runes));
}

TEST_F(PlayerModel, AProfileIsReadAsFarAsItMakesSense) {
    Start();
    ReadProfile(R"({"level": 4, "displayName": "Ada", "currencies": {"runes": 9}, "externalIds": {"FB": "x"}})");
    EXPECT_EQ(Player().DisplayName(), "Commander");
    ReadProfile(R"({"level": [], "xp": 30, "hasName": true, "externalIds": {"GY": 1},
                    "currencies": {"runes": "many", "pebbles": 1, "softCurrency": 150}})");
    ReadProfile(R"({"currencies": 7, "externalIds": {"GY": "y"}})");
    EXPECT_EQ(Player().DisplayName(), "Ada");
    EXPECT_EQ(Player().Level(), 4);
    EXPECT_EQ(Player().XP(), 30);
    EXPECT_EQ(Player().GetCurrencyCount(CurrencyType::runes), 9);
    EXPECT_EQ(Player().GetCurrencyCount(c_gold), 150);
    EXPECT_TRUE(Player().HasExternalID(SocialPlatform::FACEBOOK));
    EXPECT_FALSE(Player().HasExternalID(SocialPlatform::NATIVE));
    EXPECT_EQ(PlayerData(Read<PlayerDataResponse>(R"({"won": 2, "tied": 1})")).Played(), 3);
    const auto achievements = Read<PlayerAchievementData>(R"({"achievementTierProgress": {"first": {"complete": true}},
        "achievementProgress": {"wins": {"currentScore": 4}}})");
    EXPECT_TRUE(achievements.achievementTierProgress.at("first").complete);
    EXPECT_EQ(achievements.achievementProgress.at("wins").currentScore, 4);

    struct : TutorialProgress {
        bool IsLastSetComplete() const override { return false; }
    } learning;
    Player().SetRankPoints_FTUE(99);
    TutorialProgress::Set(&learning);
    Player().SetRankPoints_FTUE(40);
    TutorialProgress::Set(nullptr);
    EXPECT_EQ(Player().RankPoints(), 40);
    EXPECT_EQ(Player().VisibleRankPoints(), 0);

    struct : GuildMembership {
        std::optional<GuildSummary> CurrentGuild() const override { return GuildSummary{"g1", "Owls", ""}; }
    } owls;
    GuildMembership::Set(&owls);
    Messaging::Dispatch(Messages::OnGuildProfileUpdate, "g2");
    EXPECT_FALSE(Player().IsInGuild());
    Messaging::Dispatch(Messages::OnPlayerGuildStateChanged);
    EXPECT_EQ(LocalProfile::Get().GuildName(), "Owls");
    GuildMembership::Set(nullptr);
}

TEST_F(PlayerModel, DecksAndUpgradesOutlastARestartAndALogoutLeavesNothing) {
    Enter();
    DeckData& deck = Player().EquippedDeck();
    const Ids before = deck.UnitIds();
    EXPECT_FALSE(deck.ReplaceCard("uFootman", "uArcher")) << "it is in the deck already";
    EXPECT_FALSE(deck.ReplaceCard("uFootman", "generalLordArgentor"));
    EXPECT_FALSE(deck.ReplaceCard("uFootman", "uNobody"));
    EXPECT_EQ(deck.UnitIds(), before);
    EXPECT_TRUE(deck.ReplaceCard("uLancer", "uGunner"));
    EXPECT_TRUE(deck.ReplaceCard("generalBrugnarr", "generalLordArgentor"));
    EXPECT_EQ(deck.GetIndexOfUnit("uGunner"), 1);
    const std::string edited = deck.ToString();
    Player().SendDeckUpdatesToServerIfRequired();
    EXPECT_TRUE(Player().SetDeckIndex(2, true));
    RunFor(1);
    EXPECT_FALSE(deck.IsDirty());
    for (const char* card : {"uFootman", "uArcher", "uGunner", "uSquad", "uLancer"}) {
        Offer(card)->OnUpgradeClicked();
        RunFor(1);
    }
    ASSERT_TRUE(HasDialog()) << "the level-up";
    UIDialogManager::Instance()->CurrentDialog()->CloseNow();
    const std::string belongings = Belongings();

    EnterAgain();
    EXPECT_EQ(Player().Level(), 2);
    EXPECT_EQ(Belongings(), belongings);
    EXPECT_EQ(Player().GetDeckAtIndex(0).GetStatsForUnit("uGunner")->unitLevel, 2);
    EXPECT_EQ(Player().GetEquippedDeckIndex(), 2);
    EXPECT_EQ(Player().GetDeckAtIndex(0).ToString(), edited);
    const auto stats = ScriptDataOf<ReceivedPlayerStats>(
        Ask(services::BackendClient::Current(), PlayerStats_GetRequest(Session().UserId()).Request()));
    EXPECT_EQ(stats.value().playerStats.value().ownedUnitCount, std::ssize(Player().Inventory()->unitList));

    Levers().DelayNext("Player_SetDeck", 500);
    Player().SetDeckIndex(1, true);
    Session().LogOut();
    RunFor(0.9);
    EXPECT_FALSE(Player().HasReceivedInventory());
    EXPECT_FALSE(Player().HasReceivedDecks());
    EXPECT_EQ(Player().GetCurrencyCount(c_gold), 0);
    EXPECT_TRUE(GameConfigurationProvider::GotUnitDefs());
}

TEST_F(PlayerModel, TheServersDecksAreMergedAndOnlyChangesAreTold) {
    Start();
    Heard heard;
    heard.Listen<Messages::OnDeckChanged>();
    heard.Listen<Messages::OnInventoryChanged>();
    const auto receive = [&](const std::string& deck) {
        const auto received = Read<ReceivedDecks>(R"({"selectedDeck": 5, "decks": [{"idx": 3}, )" + deck + "]}");
        Player().UpdateDecks(received.decks, received.selectedDeck);
        return heard.Take();
    };
    const Ids told = {"OnDeckChanged", "OnInventoryChanged"};
    DeckData& deck = Player().EquippedDeck();
    EXPECT_EQ(receive(R"({"units": [{"unitId": "a"}, {"unitId": "b"}]})"), told);
    EXPECT_EQ(receive(R"({"units": [{"unitId": "b"}, {"unitId": "a"}]})"), told);
    deck.AddUnit("a", 1, deck.RemoveUnit("a"), false);
    EXPECT_THAT(receive(R"({"units": [{"unitId": "b"}, {"unitId": "a"}]})"), IsEmpty());
    EXPECT_FALSE(deck.IsDirty());
    EXPECT_EQ(&deck, &Player().EquippedDeck());
    Player().UpdateDecks({}, 1);
    EXPECT_EQ(heard.Take(), Ids{"OnDeckChanged"}) << "another one is equipped";
    EXPECT_EQ(QM::Json::Serialize(*deck.ToQMDataObject()->GetQMDataObject("general")),
              R"({"unitId":"NONE","level":0})");

    DeckData tooLong("general", {"1", "2", "3", "4", "5", "6", "7", "8"});
    EXPECT_TRUE(tooLong.RefreshCard({"2", 4}));
    EXPECT_EQ(*tooLong.Units().at(1), (UnitStatsInfo{"2", 4}));
    EXPECT_TRUE(tooLong.IsDirty());
}

// The boot waits for them.
TEST_F(PlayerModel, DataWhosePushWasMissedAreAskedForAgain) {
    Enter();
    Player().SetHasLoadedFullPlayerData(false);
    RunFor(1);
    EXPECT_TRUE(Player().HasLoadedFullPlayerData());
}

TEST_F(PlayerModel, CardsThatWereLookedAtOrPlayedAreNewNoMore) {
    Enter();
    const Ids fresh = Player().Inventory()->GetNewCardsIds();
    ASSERT_GE(fresh.size(), 2u);
    PlayerData::InventoryItem looked = Player().GetUnitOrDefault(fresh[0]);
    looked.isNewCard = false;
    Player().MarkUnitSeen(looked);
    Player().Inventory()->MarkAllCardsInDeckAsSeen(DeckData("generalBrugnarr", {"uFootman", fresh[1]}));
    RunFor(1);
    EnterAgain();
    EXPECT_EQ(Player().Inventory()->GetNewCardsIds(), Ids(fresh.begin() + 2, fresh.end()));
}

TEST_F(PlayerModel, ACardGrowsByItsOwnTableAndWithoutOneNotAtAll) {
    Start();
    UnitCatalogue::CurrentOrLocal();
    Read<UnitUpgradeSettings>(R"({"rarities": [{"cardLevel": [{"cardsNeeded": 2, "softCurrency": 5}]}],
        "general": {"cardLevel": [{"cardsNeeded": 3}, {"cardsNeeded": 4}]}})")
        .MakeCurrent();
    Player().ApplyCurrencyDelta(c_gold, 5, PlayerData::CurrencyUpdateMode::Deferred);
    const std::pair<PlayerData::InventoryItem, bool> cards[] = {
        {{{"uFootman", 1}, 2}, true},        {{{"uFootman", 1}, 1}, false},        {{{"uFootman", 2}, 99}, false},
        {{{"generalBrugnarr", 2}, 4}, true}, {{{"generalBrugnarr", 2}, 3}, false}, {{{"uDrake", 1}, 99}, false},
        {{{"uNobody", 1}, 99}, false}};
    for (const auto& [card, grows] : cards) {
        EXPECT_EQ(card.LevelUpgradeAvailable(), grows) << card.unitId << " " << card.level << " " << card.levelProgress;
    }
    Player().ApplyCurrencyDelta(c_gold, -1);
    EXPECT_FALSE(cards[0].first.LevelUpgradeAvailable());
}

TEST_F(PlayerModel, TheAnswerToAnEditLeavesALaterOneAlone) {
    Enter();
    DeckData& deck = Player().EquippedDeck();
    const std::pair<const char*, const char*> edits[] = {{"uLancer", "uGunner"},
                                                         {"generalBrugnarr", "generalLordArgentor"}};
    for (const auto& [out, in] : edits) {
        ASSERT_TRUE(deck.ReplaceCard(out, in));
        Player().SendDeckUpdatesToServerIfRequired();
    }
    const std::string edited = deck.ToString();
    Heard heard;
    heard.Listen<Messages::OnDeckChanged>();
    RunFor(1);
    EXPECT_THAT(heard.Take(), IsEmpty());
    EXPECT_EQ(deck.ToString(), edited);
    EXPECT_FALSE(deck.IsDirty());
}

TEST_F(PlayerModel, ARefusedDeckSpringsBack) {
    Enter();
    const std::string confirmed = Player().EquippedDeck().ToString();
    ASSERT_TRUE(Player().EquippedDeck().ReplaceCard("generalBrugnarr", "generalDuskAugur"));  // not owned
    Player().SendDeckUpdatesToServerIfRequired();
    RunFor(1);
    EXPECT_EQ(Player().EquippedDeck().ToString(), confirmed);
    Levers().FailNext("Player_SetDeck", "BUSY");
    Player().SetDeckIndex(2, true);
    RunFor(1);
    EXPECT_EQ(Player().GetEquippedDeckIndex(), 0);

    Player().DsyncTest_ShuffleEquippedDeck();
    const DeckData shuffled = Player().EquippedDeck();
    RunFor(1);
    EXPECT_TRUE(Player().LastKnownServerEquippedDeck()->MatchesOtherDeck(shuffled, false));
    Player().EquippedDeck().DevClear();
    Player().SendDeckUpdatesToServerIfRequired();
    EXPECT_FALSE(Player().EquippedDeck().HasGeneral());
    RunFor(1);
    EXPECT_EQ(Player().EquippedDeck().ToString(), shuffled.ToString());

    // What became of this one nobody knows until the server is asked.
    Levers().LoseNextAnswer("Player_SetDeck");
    Player().DsyncTest_ShuffleEquippedDeck();
    const DeckData saved = Player().EquippedDeck();
    RunFor(12);
    EXPECT_TRUE(Player().LastKnownServerEquippedDeck()->MatchesOtherDeck(saved, false));
    EXPECT_EQ(Player().EquippedDeck().ToString(), saved.ToString());

    const DeckData drawn = DeckData::ConstructRandomDeck();
    EXPECT_TRUE(drawn.IsFull());
    for (const std::string& card : drawn.UnitIds()) EXPECT_FALSE(UnitCatalogue::Current().Find(card)->IsGeneral());
}

TEST_F(PlayerModel, AChangeThatNeverReachedTheServerIsSavedAfterwards) {
    Enter();
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"a card", [] { Player().EquippedDeck().ReplaceCard("uLancer", "uGunner"); }},
        {"another deck", [] { Player().SetDeckIndex(2, true); }},
        {"a card, then another deck",
         [] {
             Player().EquippedDeck().ReplaceCard("uLancer", "uGunner");
             Player().SendDeckUpdatesToServerIfRequired();
             Player().SetDeckIndex(2, true);
         }},
    };
    const auto loseIt = [&] { Levers().LoseNextRequest("Player_SetDeck"); };
    const auto breakLine = [&] { Levers().SetOffline(true); };
    const auto bringServersDecks = [&] { Session().RefreshPlayerDetails(); };
    const auto awaitProfile = [&] {
        Levers().SetOffline(true);
        RunFor(3);
        const std::size_t asked = RequestsSeen(".accountDetails").size();
        Levers().DelayNext(".accountDetails", 4000);
        Levers().SetOffline(false);
        ASSERT_TRUE(RunUntil([&] { return RequestsSeen(".accountDetails").size() > asked; }));
    };
    const std::tuple<const char*, std::function<void()>, std::function<void()>> mishaps[] = {
        {"just before a break", loseIt, breakLine},
        {"during a break", breakLine, [] {}},
        {"lost alone", loseIt, [] {}},
        {"lost before the server tells its own decks", loseIt, bringServersDecks},
        {"after a break, before the profile has come", awaitProfile, [] {}},
    };
    const auto decks = [] {
        std::string all;
        for (int index = 0; index < PlayerData::MaxEquippedDecks; ++index) {
            all += Player().GetDeckAtIndex(index).ToString() + "\n";
        }
        return all;
    };
    for (const auto& [when, before, after] : mishaps) {
        for (const auto& [name, change] : changes) {
            SCOPED_TRACE(std::string(name) + ", " + when);
            Player().SetDeckIndex(0, true);
            Player().EquippedDeck().ReplaceCard("uGunner", "uLancer");
            Player().SendDeckUpdatesToServerIfRequired();
            RunFor(1);
            before();
            RunFor(0.5);
            change();
            Player().SendDeckUpdatesToServerIfRequired();
            RunFor(0.5);
            after();
            const std::string changed = decks();
            const int chosen = Player().GetEquippedDeckIndex();
            RunFor(15);
            Levers().SetOffline(false);
            ASSERT_TRUE(RunUntil(GameServerBackend::IsSignedIn));
            RunFor(3);
            EXPECT_EQ(decks(), changed);
            EXPECT_EQ(Player().GetEquippedDeckIndex(), chosen);
            EXPECT_EQ(Ask("Player_GetDecks").ScriptData()["selectedDeck"].AsInt(), chosen);
            EXPECT_TRUE(Player().LastKnownServerEquippedDeck()->MatchesOtherDeck(Player().EquippedDeck(), false));
        }
    }
}

TEST_F(PlayerModel, ABreakDoesNotUndoWhatAnotherDeviceHasChanged) {
    Enter();
    const auto other = AnotherDevice();
    std::string userName, password;
    GameServerBackend::GetSavedCredentials(userName, password);
    Ask(*other, services::BackendRequest::Authentication(userName, password));
    Player().UpdateInventoryItem(Player().GetUnitOrDefault("uFootman"));  // as after an upgrade
    ASSERT_TRUE(Player().EquippedDeck().IsDirty());
    DeckData edited = Player().EquippedDeck().CreateCopy();
    ASSERT_TRUE(edited.ReplaceCard("uLancer", "uGunner"));
    Ask(*other, Player_SetDeckRequest(0, 0, edited).Request());
    Levers().SetOffline(true);
    RunFor(1);
    Player().SendDeckUpdatesToServerIfRequired();  // as the deck page does for each such change
    Levers().SetOffline(false);
    EXPECT_TRUE(RunUntil([] { return Player().EquippedDeck().IsUnitEquipped("uGunner"); }));
}

TEST_F(PlayerModel, AnswersForAPlayerWhoHasLeftAreDroppedAndAskedAnew) {
    Enter();
    Messaging::Dispatch(Messages::OnLogout);
    Levers().AnswerNextWith("Player_GetInventory", R"({"scriptData": {"playerInventory": {"unitList": []}}})");
    const auto sent = [&] { return RequestsSeen("Player_GetInventory").size(); };
    ASSERT_TRUE(RunUntil([&, before = sent()] { return sent() > before; }));
    ASSERT_FALSE(Player().HasReceivedInventory());
    Messaging::Dispatch(Messages::OnLogout);
    ASSERT_TRUE(RunUntil([] { return Player().HasReceivedInventory(); }));
    EXPECT_TRUE(Player().IsUnitOwned("uFootman"));
}

TEST_F(PlayerModel, AnswersInFlightAcrossAnAccountSwapAreDroppedAndAskedAnew) {
    Enter();
    Json otherDecks = Ask("Player_GetDecks").body;
    otherDecks["scriptData"]["selectedDeck"] = 1;
    const std::pair<std::string, std::string> staleAnswers[] = {
        {"Player_GetInventory", R"({"scriptData": {"playerInventory": {"unitList": []}}})"},
        {"Player_GetDecks", otherDecks.ToText()}};
    for (const auto& stale : staleAnswers) {
        SCOPED_TRACE(stale.first);
        Messaging::Dispatch(Messages::OnLogout);
        Session().RefreshPlayerDetails();
        Levers().AnswerNextWith(stale.first, stale.second);
        const auto sent = [&] { return RequestsSeen(stale.first).size(); };
        ASSERT_TRUE(RunUntil([&, before = sent()] { return sent() > before; }));
        ASSERT_FALSE(stale.first == "Player_GetDecks" ? Player().HasReceivedDecks() : Player().HasReceivedInventory());

        const PlayerDataPtr former = PlayerManager::Instance()->PlayerData();
        Messaging::Dispatch(Messages::OnAccountSwapped);
        Messaging::Dispatch(Messages::OnRequestReloadGame, "account_swapped");
        ASSERT_TRUE(RunUntil([&] { return &Player() != former.get() && Player().HasReceivedDecks(); }));
        EXPECT_EQ(&Player().EquippedDeck(), &Player().GetDeckAtIndex(0));
        ASSERT_TRUE(RunUntil(HasEverything));
        EXPECT_TRUE(Player().IsUnitOwned("uFootman"));
    }
}

TEST_F(PlayerModel, ANewNameShowsAtOnceAndThenTheServersHolds) {
    Enter();
    Heard heard;
    heard.Listen<Messages::OnPlayerDataRefreshed>();
    const std::string former = Player().DisplayName();
    PlayerManager::Instance()->SetLocalDisplayName("Marrow");
    EXPECT_EQ(Player().DisplayName(), "Marrow");
    EXPECT_EQ(Session().DisplayName(), "Marrow");
    EXPECT_THAT(heard.Take(), SizeIs(1));
    RunFor(1);
    EXPECT_EQ(Player().DisplayName(), former);  // the server was never told

    GSRequestsHandler::RenamePlayer(
        "Marrow", [](const services::BackendAnswer&) { PlayerManager::Instance()->SetLocalDisplayName("Marrow"); });
    RunFor(1);
    EXPECT_EQ(Player().DisplayName(), "Marrow");

    Session().ChangeDisplayName("Sorrel");
    EXPECT_EQ(Session().DisplayName(), "Sorrel");
    Session().RefreshPlayerDetails();
    RunFor(1);
    EXPECT_EQ(Player().DisplayName(), "Sorrel");
}

TEST_F(PlayerModel, WhatStartUpWaitsForIsAskedForAgainAndAgain) {
    for (const char* key : {"GetUnitDefinitions", "Player_GetInventory"}) {
        Stop();
        Start();
        Levers().FailNext(key, "BUSY");
        Levers().AnswerNextWith(key, R"({"scriptData": {"results": [7], "playerInventory": 7}})");
        Levers().FailNext(key, "BUSY");
        SignIn();
        EXPECT_THAT(PausesBetween(key, 3), ElementsAre(4, 8)) << key;
        EXPECT_TRUE(RunUntil(HasEverything));
    }
    Stop();
    Start();
    for (int i = 0; i < 4; ++i) Levers().FailNext("Player_GetDecks", "BUSY");
    SignIn();
    EXPECT_TRUE(RunUntil(HasEverything, 60));
}

TEST_F(PlayerModel, WhoAsksForTheInventoryAgainIsAnsweredOnceWhateverFails) {
    Enter();
    const std::size_t before = RequestsSeen("Player_GetInventory").size();
    Ask("DEV_AwardToInventory", R"({"softCurrency": 5000})");
    const int gold = Player().GetCurrencyCount(c_gold);
    Levers().FailNext("Player_GetInventory", "BUSY");
    Levers().AnswerNextWith("Player_GetInventory", R"({"scriptData": {"playerInventory": 7}})");
    int answers = 0;
    PlayerInventoryProvider::FetchAgain([&] { ++answers; });
    ASSERT_TRUE(RunUntil([&] { return answers > 0; }, 20));
    EXPECT_EQ(Player().GetCurrencyCount(c_gold), gold + 5000);
    RunFor(10);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(RequestsSeen("Player_GetInventory").size(), before + 3);

    for (const double outage : {30, 300}) {
        Levers().SetOffline(true);
        answers = 0;
        PlayerInventoryProvider::FetchAgain([&] { ++answers; });
        RunFor(outage);
        const std::size_t sent = RequestsSeen("Player_GetInventory").size();
        Levers().SetOffline(false);
        ASSERT_TRUE(RunUntil([&] { return answers > 0; }, 12)) << outage << " s";
        RunFor(5);
        EXPECT_EQ(RequestsSeen("Player_GetInventory").size(), sent + 2) << outage << " s: each sign-in asks, too";
    }
    answers = 1;

    // Nor is it asked for a player who has logged out meanwhile.
    Levers().FailNext("Player_GetInventory", "BUSY");
    PlayerInventoryProvider::FetchAgain([&] { ++answers; });
    RunFor(1);
    Messaging::Dispatch(Messages::OnLogout);
    ASSERT_TRUE(RunUntil(HasEverything));
    RunFor(5);
    EXPECT_EQ(answers, 1);
}

TEST_F(PlayerModel, TheCollectionHasTwelveOrders) {
    Start();
    const auto card = [](const char* id, const char* kind, int tier, int cost, const char* alliance, int rarity) {
        return Json::Object({{"unitId", id},
                             {"category", kind},
                             {"unlockedAtTier", tier},
                             {"alliance", alliance},
                             {"rarity", rarity},
                             {"collectableState", "GACHA_DROP"},
                             {"playerSpawnable", Json::Object({{"resourceCost", cost}})}});
    };
    const Json cards = Json::Array({card("a", "spell", 2, 3, "dawn", 9), card("B", "hero", 1, 3, "ruin", 3),
                                    card("c", "general", 2, 0, "dawn", 0), card("D", "hero", 3, 1, "storm", 3),
                                    card("a", "general", 9, 9, "storm", 2), 7});
    UnitCatalogue::MakeCurrent({QM::Json::Deserialize(cards.ToText(), true), 1});
    const auto owner = Read<PlayerInventory>(R"({"unitList": [{"unitId": "a", "level": 5}, {"unitId": "B"},
        {"unitId": "c", "level": 2}, {"unitId": "D", "level": 2}, {"unitId": "withdrawn"}]})");
    const auto joined = [](const Ids& ids) { return std::accumulate(ids.begin(), ids.end(), std::string()); };
    const std::tuple<CardSortMode, const char*, const char*> orders[] = {
        {CardSortMode::Tier, "DcaB", "BacD"},     {CardSortMode::Power, "cDaB", "cDaB"},
        {CardSortMode::Type, "cBDa", "cBDa"},     {CardSortMode::Level, "aDcB", "aBcD"},
        {CardSortMode::Alliance, "DBca", "DBac"}, {CardSortMode::Rarity, "cDBa", "cBDa"}};
    for (const auto& [mode, owned, unowned] : orders) {
        EXPECT_EQ(joined(owner.GetOwnedUnits(nullptr, mode)), owned) << engine::EnumName(mode);
        EXPECT_EQ(joined(PlayerInventory().GetUnownedUnits(mode)), unowned) << engine::EnumName(mode);
    }
    EXPECT_EQ(PlayerInventory::GetMaxUnitsAvailable(), 4);
    const DeckData deck("c", {"a"});
    EXPECT_EQ(joined(owner.GetOwnedUnits(&deck, CardSortMode::Power)), "DB");
}

TEST_F(PlayerModel, ServedCardsAreTheLocalOnesAndAMatchKeepsItsOwn) {
    Start();
    const UnitCatalogue& local = UnitCatalogue::CurrentOrLocal();
    Enter();
    const UnitCatalogue& served = UnitCatalogue::Current();
    ASSERT_NE(&served, &local);
    ASSERT_EQ(served.UnitIds(), local.UnitIds());
    std::vector<QM::QMDataObjectPtr> forwards, backwards;
    std::map<std::string, std::string> servedBits, localBits;
    for (const UnitDefinition& unit : local.Definitions()) {
        const QM::QMDataObjectPtr& theirs = served.Find(unit.UnitId())->BaseData();
        ListBits(theirs, unit.UnitId(), servedBits);
        ListBits(unit.BaseData(), unit.UnitId(), localBits);
        forwards.push_back(unit.BaseData());
        backwards.insert(backwards.begin(), theirs);
    }
    EXPECT_THAT(servedBits, testing::ContainerEq(localBits));
    EXPECT_THAT(localBits, testing::Contains(testing::Pair(testing::_, testing::HasSubstr(": fixed "))));
    EXPECT_EQ(UnitDefinitionsProvider::GetDefHash(forwards), UnitDefinitionsProvider::GetDefHash(backwards));
    EXPECT_EQ(UnitDefinitionsProvider::StringDevHash("a\\b"), 3105);

    UnitDefinitionsProvider::Instance()->BeginPerformOperation();  // as after each reconnection
    RunFor(1);
    EXPECT_EQ(&UnitCatalogue::Current(), &served);  // each new one would stay until the end

    const UnitDefinition* const footman = served.Find("uFootman");
    Levers().AnswerNextWith("GetUnitDefinitions", R"({"scriptData": {"results": [{"unitId": "uFootman"}]}})");
    UnitDefinitionsProvider::Instance()->BeginPerformOperation();
    RunFor(1);
    EXPECT_EQ(UnitCatalogue::Current().Revision(), -1);
    EXPECT_EQ(footman->AttackableDef()->GetInt("health"), 300);
}

TEST_F(PlayerModel, OnlyCardsGoIntoDecksAndTheComputerCopiesOneWhenTold) {
    Enter();
    for (const auto& [unitId, isCard] : {std::pair("uFootman", true), {"structureTower", false}, {"nobody", false}})
        EXPECT_EQ(GameConfigurationProvider::IsUnitPlayable(unitId), isCard) << unitId;
    GameManager& match = *GameManager::Instance();
    match.CycleDeckCopyTarget();
    MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Multiplayer,
                                               MatchmakingManager::MatchEntryPoint::RemotePvp);
    ASSERT_TRUE(RunUntil([&] { return match.IsInGameplayState(); }, 90));
    const DeckData* const copy = match.GetUnitLoader()->GetDeckData(match.GetRemotePlayer()->PeerId());
    EXPECT_TRUE(copy->MatchesOtherDeck(Player().GetDeckAtIndex(0), false));
}

TEST_F(PlayerModel, AMatchWithAnUpgradedDeckReplaysThoughAnotherCatalogueCameDuringIt) {
    Enter();
    for (const char* card : {"uFootman", "uArcher"}) {
        Ask(services::BackendClient::Current(), Player_UpgradeUnitRequest(UpgradeMethod::Level, card, 1).Request());
    }
    PlayerManager::Instance()->DEV_AwardXP(20);
    RunFor(1);
    EnterAgain();
    ASSERT_EQ(Player().Level(), 2);
    ASSERT_EQ(Player().EquippedDeck().GetStatsForUnit("uArcher")->unitLevel, 2);
    LetTheComputerPlay();  // the computer plays the player's cards
    MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Multiplayer,
                                               MatchmakingManager::MatchEntryPoint::RemotePvp);
    ASSERT_TRUE(RunUntil([] { return GameManager::Instance()->IsInGameplayState(); }, 90));
    const auto& entities = LockstepManager::Instance()->EntityManager()->GetEntities();
    const auto tower = std::ranges::find_if(entities, [](const LockstepEntity* entity) {
        return entity->UnitId() == "structureTower" && entity->Player()->IsLocalPlayer();
    });
    ASSERT_NE(tower, entities.end());
    EXPECT_EQ((*tower)->Attackable()->m_initialHP.IntValue(), TowerFigures::AtLevel(2).health);
    const QM::QMDataObjectPtr document = GameManager::Instance()->GetReplayRecorder()->Document();
    Levers().AnswerNextWith("GetUnitDefinitions", R"({"scriptData": {"results": [{"unitId": "uFootman"}]}})");
    UnitDefinitionsProvider::Instance()->BeginPerformOperation();
    ASSERT_TRUE(RunUntil([&] { return !IsInMatch(); }, 400));
    EXPECT_EQ(UnitCatalogue::Current().Revision(), -1);
    const std::string recording = QM::Json::Serialize(*document);
    Stop();

    engine::Content::Open();
    OfflineMatch replay(std::make_shared<GameReplay>(std::make_shared<QM::QMDataObject>(std::string_view(recording))));
    const OfflineMatch::Result& result = replay.Run();
    EXPECT_EQ(result.divergence, "");
    EXPECT_GT(result.frames, 900);
}

TEST_F(PlayerModel, EveryTierHasAnArenaOfItsOwnAndTheTutorialsIsOnlyShown) {
    Enter();
    ArenaDefinitionData& arenas = ArenaDefinitionData::Instance();
    const int realms = PropertyProvider::ProgressionSettings()->LeaguesTierThreshold() - 1;
    std::set<std::string> looks;
    for (int tier = 1; tier <= realms; ++tier) {
        const TieredArenaDefinition& arena = arenas.GetTieredArena(tier);
        EXPECT_EQ(arenas.Dev_CycleArenas(), &arena);
        EXPECT_EQ(arenas.GetArenaDefByName(arena.ArenaEnvironment()), &arena);
        looks.insert(arena.m_badgeImageName);
    }
    EXPECT_EQ(arenas.Dev_CycleArenas(), arenas.GetSpecialArena("traininglevel"));
    EXPECT_EQ(arenas.Dev_CycleArenas(), nullptr);
    EXPECT_EQ(arenas.Dev_CycleArenas(), &arenas.GetTieredArena(1));
    EXPECT_FALSE(arenas.GetArenaDefByName("traininglevel")->IsPlayable());
    EXPECT_THROW(arenas.GetTieredArena(realms + 1), engine::Error);
    std::set<const ArenaDefinition*> drawn;
    for (int draw = 0; draw < 500; ++draw) drawn.insert(arenas.Dev_GetRandomArena());
    EXPECT_THAT(drawn, SizeIs(arenas.TieredArenas().size()));
    for (const League& league : SeasonsProvider::Instance()->GetActiveSeason()->config.leagues) {
        EXPECT_TRUE(league.tier.SpireImage());
        looks.insert(league.tier.m_badgeImageName);
    }
    EXPECT_THAT(looks, SizeIs(PropertyProvider::ProgressionSettings()->NumTiers()));
}

TEST_F(PlayerModel, ADialogBackgroundWhoseBundleFailsIsNone) {
    Start();
    struct : QM::BundleDelivery {
        std::string GetLoadingScreenBundleFromAsset(const std::string&) const override { return "broken"; }
    } failing;
    ArenaDefinition arena;
    arena.m_dialogBackgroundAssetPath = "ui/icons/star";
    std::vector<bool> handedOver;
    for (QM::BundleDelivery* bundles : std::initializer_list<QM::BundleDelivery*>{&failing, nullptr, &failing}) {
        QM::BundleDelivery::Set(bundles);
        engine::Routines::Start(
            arena.LoadOrGetDialogBackgroundAsync([&](auto* picture) { handedOver.push_back(picture); }));
    }
    QM::BundleDelivery::Set(nullptr);
    EXPECT_THAT(handedOver, ElementsAre(false, true, true));
}

TEST_F(PlayerModel, RewardsGoWhereTheyBelong) {
    Start();
    Player().UpdateInventoryWithMatchWinBox(0, "early");
    Enter();
    const auto rewards = Read<std::vector<RewardItem>>(R"([
        {"rewardItemByTier": [{"currencyType": "runes", "amountToGive": 1}, {"currencyType": "runes", "amountToGive": 5}]},
        {"unitId": "generalDuskAugur", "amountToGive": 3}, {"unitId": "uNobody", "amountToGive": 3},
        {"unitId": "uFootman", "amountToGive": 3, "instantGachaBoxId": "gold"},
        {"gachaBoxType": "wood", "gachaBoxAwardedSlotIndex": 2}, {"gachaBoxType": "wood", "gachaBoxAwardedSlotIndex": 99},
        {"flag": "vIP"}])");
    const int footmen = Player().GetUnitOrDefault("uFootman").levelProgress;
    ReadProfile(R"({"tier": 5})");
    RewardHelper::ProcessRewardItems(rewards, false);
    PlayerInventory& inventory = *Player().Inventory();
    EXPECT_EQ(Player().GetCurrencyCount(CurrencyType::runes), 5);
    EXPECT_TRUE(inventory.GetUnit("generalDuskAugur").value().isNewCard);
    EXPECT_EQ(Player().GetUnitOrDefault("uFootman").levelProgress, footmen);
    EXPECT_EQ(inventory.GetOwnedCometNumber(), 1);
    EXPECT_TRUE(inventory.GetCometForMatchWinSlot(2));
    EXPECT_EQ(rewards[4].ToString(), "Comet");
    EXPECT_EQ(rewards[3].GetGachaGuaranteedContents().ContextId(), "gacha|gold");
    EXPECT_EQ(UnitAward(rewards[1]).count, 3);
    EXPECT_TRUE(rewards[6].IsVip());
    EXPECT_FALSE(rewards[0].IsVip());
    EXPECT_EQ(Read<CurrencyDropData>(R"({"guaranteed": 10, "randomRange": 5})").MaxDrop(), 15);

    RewardItem fixed = rewards[0];
    fixed.SetUnitId("");
    ReadProfile(R"({"tier": 0})");
    EXPECT_EQ(rewards[0].AmountToGive(), 1);
    EXPECT_EQ(fixed.AmountToGive(), 5);
    while (inventory.SetNextPeriodicCometAsPending()) continue;
    EXPECT_EQ(inventory.GetPeriodicCometCount(), PropertyProvider::GachaSettings()->periodicGachaBoxSlots);

    Levers().Push(Session().UserId(), "specificInventoryUnitUpdate",
                  ParseJson(R"({"inventoryItem": {"unitId": "uFootman", "level": 6}})"));
    RunFor(0.3);
    EXPECT_EQ(Player().EquippedDeck().GetStatsForUnit("uFootman")->unitLevel, 6);
}

TEST_F(PlayerModel, ChestSlotsAreReplacedAndTellWhatUnlocks) {
    Enter();
    GachaDefinitions::Instance().AddOrUpdateGachaDefinition(
        Read<GachaDefinition>(R"({"gachaBoxType": "wood", "unlockDuration": 60})"));
    Heard heard;
    heard.Listen<Messages::OnMatchWinGachaBoxesChanged>();
    heard.Listen<Messages::OnPeriodicGachaBoxesChanged>();
    const PlayerInventory& inventory = *Player().Inventory();
    const auto startedAgo = [](int seconds) {
        return R"([null, {"gachaBoxType": "wood", "isUnlocking": true, "unlockStartTime": )" +
               std::to_string(ServerTime::UnixMillisecondsNow() - seconds * 1000) + "}]";
    };
    const struct {
        std::string slots;
        bool waits, unlocks, hasBegun;
    } cases[] = {{"[null]", false, false, false},
                 {R"([{"gachaBoxType": "wood"}])", true, false, false},
                 {startedAgo(10), false, true, true},
                 {startedAgo(70), false, false, true}};
    for (const auto& chests : cases) {
        SCOPED_TRACE(chests.slots);
        Player().UpdateInventoryWithMatchWinBoxes(Read<PlayerInventory::MatchWinSlots>(chests.slots));
        EXPECT_THAT(heard.Take(), ElementsAre("OnMatchWinGachaBoxesChanged"));
        EXPECT_EQ(inventory.AnyMatchWinGachaReadyToUnlock(), chests.waits);
        EXPECT_EQ(inventory.AnyMatchWinGachaUnlocking(), chests.unlocks);
        EXPECT_EQ(inventory.AnyMatchWinGachaUnlockingOrUnlocked(), chests.hasBegun);
    }

    Player().UpdateInventoryWithPeriodicBoxes(std::vector<PeriodicGachaBox>{{true}, {false}}, 5);
    Player().UpdateInventoryWithPeriodicBoxes(std::nullopt, 6);
    EXPECT_THAT(heard.Take(), ElementsAre("OnPeriodicGachaBoxesChanged"));
    EXPECT_EQ(inventory.GetPeriodicCometCount(), 1);
    EXPECT_EQ(inventory.lastPeriodicGachaAward, 5);
}

TEST_F(PlayerModel, VictorySlotsCoolDownForAllButTheVip) {
    Start();
    Levers().ChangeData("properties", [](Json& data) { data["VictoryChestSettings"]["victoryPointRequirement"] = 3; });
    Enter();
    Player().UpdateVictoryRewardsSlots(Read<std::vector<VictoryRewardsSlot>>(R"([{"progress": 1}])"));
    Player().UpdateVictoryRewardsSlots(Read<std::vector<VictoryRewardsSlot>>(
        R"([{"progress": 3}, {"progress": 3, "availableAt": 9000000000000}, {"progress": 2}])"));
    EXPECT_EQ(Player().VictoryRewardsSlots()[0].newProgress, 2);
    EXPECT_EQ(Player().EarliestIncompleteVictoryRewardsSlot(), &Player().VictoryRewardsSlots()[2]);
    EXPECT_EQ(Player().LatestCompleteVictoryRewardsSlot(), &Player().VictoryRewardsSlots()[1]);
    EXPECT_EQ(Player().EarliestTimerSlotIndex(), 1);
    EXPECT_EQ(Player().TotalClaimableSlots(), 1);
    Session().SetPlayerScriptData("vipSeasonIndex", SeasonsProvider::Instance()->ActiveSeasonId());
    EXPECT_EQ(Player().EarliestTimerSlotIndex(), std::nullopt);
    EXPECT_EQ(Player().TotalClaimableSlots(), 4) << "both sides of two slots";
}

TEST(Ladder, APlayerHoldsATierWithinItsBufferAndLevelsFollowTheirTable) {
    const auto ladder = Read<ProgressionSettings>(R"({"tierDropBuffer": 20, "leaguesTierThreshold": 3,
        "finalRankPointsMax": 250, "tiers": [{}, {"rankPointsMin": 100}, {"rankPointsMin": 250}]})");
    for (const auto& [points, held, tier] :
         {std::tuple(260, 2, 3), {230, 3, 3}, {229, 3, 2}, {240, 2, 2}, {-5, 1, 1}}) {
        EXPECT_EQ(ladder.GetTierForRankPoints(points, held), tier) << points;
    }
    EXPECT_EQ(ladder.GetProgressToNextTier(2, 175), 0.5f);
    EXPECT_EQ(ladder.GetProgressToNextTier(3, 250), 1) << "over no span at all";
    EXPECT_EQ(ladder.TierToLeague(2, true), -1);
    EXPECT_EQ(ladder.TierToLeague(2, false), 0);

    const auto levels =
        Read<PlayerLevels>(R"({"levels": [{}, {"cumulativeXpRequired": 100}, {"cumulativeXpRequired": 250}]})");
    EXPECT_EQ(levels.GetLevelForCumulativeXP(99), 1);
    EXPECT_EQ(levels.GetRelativeXPWithinLevel(120), 20);
    EXPECT_EQ(levels.GetRelativeXPWithinLevel(250), 0);
    EXPECT_EQ(levels.GetRelativeXPForNextLevel(2, 120), 150);

    const auto league = [](const char* json) { return Read<LeagueArenaDefinition>(json).ToArena(7); };
    EXPECT_EQ(league(R"({"color": "#000", "secondaryColor": "#f00"})").SecondaryColor(), (engine::Color{1, 0, 0, 1}));
    EXPECT_EQ(league(R"({"color": "red", "secondaryColor": "#f00"})").SecondaryColor(), engine::Color());
}

TEST_F(PlayerModel, TheNextSeasonIsWaitedForAndBeginsOnceWithThePredictedPoints) {
    Enter();
    SeasonsProvider& seasons = *SeasonsProvider::Instance();
    EXPECT_FALSE(seasons.CurrentSeasonEntry());
    PlayerManager::Instance()->DEV_AwardRankPoints(3101);
    ASSERT_TRUE(RunUntil([&] { return seasons.CurrentSeasonEntry(); }));
    EXPECT_TRUE(seasons.ShouldShowWelcomeToSeasonsTransition());
    EXPECT_EQ(seasons.GetLeagueFromPlayerTier(8)->tier.TierNumber(), 8);
    const SeasonPass& pass = SeasonPass::Get();
    EXPECT_EQ(pass.CurrentSeasonIndex(), seasons.ActiveSeasonId());
    EXPECT_TRUE(pass.IsLeagueTier(7) && !pass.IsLeagueTier(6));
    EXPECT_EQ(pass.GachaLeagueTier(8), 1);
    EXPECT_EQ(pass.GachaLeagueTier(6), std::nullopt);
    seasons.CurrentSeasonEntry()->MarkLeagueRewardClaimed("first");
    EXPECT_TRUE(seasons.IsLeagueRewardAlreadyClaimed("first"));
    const int ended = seasons.ActiveSeasonId(), predicted = seasons.GetNextSeasonPredictedRankPoints();
    EXPECT_EQ(predicted, 2950);

    struct : FrontEndPresence {
        bool IsActive() const override { return true; }
    } frontEnd;
    engine::SceneObject::New("Screens").AddComponent<ScreenManager>();
    Heard heard;
    heard.Listen<Messages::OnGotNewActiveSeason>();
    const char* const fetch = "Seasons_GetCurrentSeason";
    const std::string stale = Ask(fetch).WholeJson();
    for (int i = 0; i < 3; ++i) Levers().AnswerNextWith(fetch, stale);
    Levers().MoveClock(std::chrono::duration_cast<std::chrono::milliseconds>(*seasons.GetActiveSeason()->EndDate() -
                                                                             ServerTime::UTCTimeNow())
                           .count() +
                       1000);
    Ask("Player_ValidateLevel");
    ServerTime::Refresh();
    RunFor(3);
    EXPECT_EQ(seasons.ActiveSeasonId(), ended) << "it is noticed in the front end only";
    FrontEndPresence::Set(&frontEnd);
    EXPECT_THAT(PausesBetween(fetch, 4), ElementsAre(2, 4, 8));
    RunFor(5);
    FrontEndPresence::Set(nullptr);
    EXPECT_THAT(heard.Take(), SizeIs(1));
    ASSERT_TRUE(seasons.CurrentSeasonEntry());
    EXPECT_EQ(seasons.CurrentSeasonEntry()->seasonIndex, ended + 1);
    EXPECT_EQ(Player().RankPoints(), predicted);
    EXPECT_TRUE(seasons.ShouldShowSeasonTransition());
    EXPECT_FALSE(seasons.IsLeagueRewardAlreadyClaimed("first"));
}

TEST_F(PlayerModel, AFormerWayfarerIsToldOnceAndAFailedEnrolmentIsTriedAgain) {
    Enter();
    SeasonsProvider& seasons = *SeasonsProvider::Instance();
    const auto failToEnrol = [&](int highestRankPoints) {
        Levers().FailNext("Seasons_EnrollPlayer", "BUSY");
        ReadProfile(R"({"tier": 7, "highestRankPoints": )" + std::to_string(highestRankPoints) + "}");
        RunFor(0.5);
        return seasons.ShouldShowWayfarerEndTransition();
    };
    EXPECT_FALSE(failToEnrol(6999));
    EXPECT_TRUE(failToEnrol(7000));
    seasons.SetShouldShowWayfarerEndTransition(false);
    EXPECT_FALSE(failToEnrol(7000));
    EXPECT_THAT(RequestsSeen("Seasons_EnrollPlayer"), SizeIs(3));
    EXPECT_FALSE(seasons.CurrentSeasonEntry());
    EXPECT_FALSE(seasons.ShouldShowWelcomeToSeasonsTransition());
}

TEST_F(PlayerModel, AClaimPaysOnceAndOneCutOffByARestartIsShownAtHome) {
    Enter();
    std::vector<int> paid;
    const auto claim = [&] {
        return MatchRewardsClaimProvider::Instance()->StartClaim(
            "MatchPlayed", "", [&](bool, const ConsumedRewards* data) {
                paid.push_back(data ? data->results.at(0).rewardItems.at(0).AmountToGive() : 0);
                if (data) Player().OnPlayerDataUpdateRecieved(data->playerData);
            });
    };
    const std::int64_t before = Player().GetCurrencyCount(c_gold);
    for (int round = 0; round < 3; ++round) {
        Ask("Matchmaking_StartBotMatch", R"({"type": 1})");
        Ask("Matchmaking_EndBotMatch", R"({"winnerIdx": 0, "playerScore": 3, "opponentScore": 0})");
        if (round > 0) Levers().LoseNextAnswer("ConsumePendingRewards");
        ASSERT_TRUE(claim());
        RunFor(round < 2 ? 40 : 1);
    }
    EXPECT_FALSE(claim());
    EXPECT_THAT(paid, ElementsAre(20, 20));

    EnterAgain();
    struct : RecoveredRewards {
        bool IsHomeScreen(const BaseScreen&) const override { return true; }
    } home;
    RecoveredRewards::Set(&home);
    Messaging::Dispatch(Messages::OnScrnShowCompl, &engine::SceneObject::New("Home").AddComponent<BaseScreen>());
    const auto* const recovered = AwaitDialog<DialogDefinition_TrackedResponseRecovery>();
    RecoveredRewards::Set(nullptr);
    ASSERT_TRUE(recovered);
    EXPECT_EQ(recovered->Reward->AmountToGive(), 20);
    EXPECT_EQ(Player().GetCurrencyCount(c_gold), before + 60);
}

TEST_F(PlayerModel, AtRestNothingIsSentOrRefreshed) {
    Enter();
    Heard heard;
    heard.Listen<Messages::OnInventoryChanged>();
    heard.Listen<Messages::OnPlayerDataRefreshed>();
    const std::size_t sent = Levers().RequestsSeen().size();
    RunFor(5);
    EXPECT_EQ(Levers().RequestsSeen().size(), sent);
    EXPECT_THAT(heard.Take(), IsEmpty());
}

}  // namespace
