/*
 * Plays a new player's first hour through the real client, chapter by chapter, and checks after
 * each deed that the player's data and the screen agree. The chapters share one client and one
 * player, so each builds on what the earlier ones left behind. Most deeds follow one pattern: note
 * the balances, tap, wait for the screen or the rewards to settle, compare. A check that fails
 * throws and ends the play. Several chapters first look whether their work is done already, so
 * that they can be played again after a cut.
 */
#include "tests/game/client/journeys/first_hour.h"

#include "engine/canvas/text_label.h"
#include "engine/time/clock.h"
#include "game/core/text/text.h"
#include "game/frontend/home/reward_reveal.h"
#include "game/frontend/rank/info_widget.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_manager.h"
#include "game/player/ui/currencies/player_currency.h"
#include "tests/game/client/journeys/belongings.h"
#include "tests/game/client/journeys/card_player.h"

namespace {

using QuitType = GameManager::QuitType;

constexpr double c_timeToLook = 1.5;
// Measured on the unscaled clock, so a change of the game's speed doesn't stretch it.
constexpr double c_longestMatch = 400;
constexpr int c_mostMatchesForOneResult = 12;

// `what` is worded as the thing that should be true, because the message puts "it isn't so that"
// before it.
void Expect(bool holds, const std::string& what) {
    if (!holds) throw FirstHour::Disappointed("it isn't so that " + what + ": " + RealClient::Whereabouts());
}

PlayerData& Me() {
    return PlayerManager::Player();
}

std::int64_t Gold() {
    return Me().GetCurrencyCount(CurrencyType::softCurrency);
}

// Fails if the object is missing or has no such component. The reference is meant to be used at
// once, as the next frames may take the object away.
template <class T>
T& Shown(const std::string& path) {
    engine::SceneObject* const object = RealClient::Find(path);
    Expect(object && object->GetComponentBelow<T>(), "\"" + path + "\" is shown");
    return *object->GetComponentBelow<T>();
}

std::string TextAt(const std::string& path) {
    return Shown<engine::TextLabel>(path).Text();
}

// Compares the widgets with the player's data, so call it at home and only after rewards have had
// time to reach their counters.
void ExpectHomeToShowRankAndGold() {
    Expect(Shown<RovorodInfoWidget>("Rank").DisplayedRankPoints() == Me().RankPoints(), "home shows the rank");
    Expect(Shown<UIPlayerCurrency>("Balances/Soft").CompareAgainstCurrentValue(Gold()) == 0, "home shows the gold");
}

// Takes the first card in the order of tiers that is no general and that the finger can reach. The
// deck page must be open, or nothing is in reach and it throws.
std::string SpareCard() {
    for (const std::string& id : Me().GetOwnedUnits(&Me().EquippedDeck(), CardSortMode::Tier)) {
        const bool isGeneral = GameConfigurationProvider::GetUnitDefinition(id)->IsGeneral();
        if (!isGeneral && RealClient::FindInReach("Collection/Card-" + id)) return id;
    }
    throw FirstHour::Disappointed("the collection shows no card: " + RealClient::Whereabouts());
}

std::string CardToUpgrade() {
    for (const std::string& id : Me().EquippedDeck().UnitIds()) {
        if (Me().GetUnitOrDefault(id).LevelUpgradeAvailable()) return id;
    }
    throw FirstHour::Disappointed("no card of the deck can be upgraded");
}

// A setting that was never stored counts as on.
bool IsMusicOn() {
    return engine::StoredSettings::GetInt("MusicEnabled", 1) != 0;
}

}  // namespace

// The order matters: the won comet needs a match won before it, and the return compares everything
// that the chapters before it have gathered. The table is static, so the span stays valid after
// the call.
std::span<const FirstHour::Chapter> FirstHour::Chapters() {
    static constexpr Chapter chapters[] = {
        {"arrival", &FirstHour::Arrive},
        {"free comet", &FirstHour::OpenTheFreeComet},
        {"gift", &FirstHour::TakeTheGiftOfTheDay},
        {"deck", &FirstHour::ChangeTheDeck},
        {"upgrades", &FirstHour::UpgradeToTheNextLevel},
        {"quest", &FirstHour::ClaimAQuest},
        {"name", &FirstHour::TakeAName},
        {"options", &FirstHour::SwitchTheMusicOff},
        {"win", &FirstHour::WinAMatch},
        {"won comet", &FirstHour::StartTheWonComet},
        {"loss", &FirstHour::LoseAMatch},
        {"store", &FirstHour::GoShopping},
        {"return", &FirstHour::ComeBack},
    };
    return chapters;
}

void FirstHour::Play() {
    for (const Chapter& chapter : Chapters()) (this->*chapter.play)();
}

// Waits until the thing can be tapped and then a little longer, so that the step is taken of a
// screen at rest.
void FirstHour::Show(const std::string& step, const std::string& onceInReach) {
    m_client.AwaitInReach(onceInReach);
    m_client.Wait(c_timeToLook);
    m_client.Step(step);
}

// Once the gift is taken, home offers packs: at its first quiet moment, and after some losses.
void FirstHour::AwaitHome() {
    // The offer is closed within the condition, because it can turn up at any moment of the
    // waiting and would keep home covered.
    m_client.Await("home", [] {
        RealClient::TapIfInReach("DLG_FullScreenStorePack/Close");
        return RealClient::IsAtHome();
    });
}

void FirstHour::PassOverOffers() {
    // Without this pause home could count as reached just before an offer opens over it.
    m_client.Wait(c_timeToLook);
    AwaitHome();
}

// --- Menus

void FirstHour::Arrive() {
    // The client may be running already when the chapter begins.
    if (!m_client.IsRunning()) m_client.Start();
    Show("consent", "DLG_GDPRConfirmation/Accept");
    m_client.Tap("DLG_GDPRConfirmation/Accept");
    Show("login", "LoginScreen/NewPlayer");
    m_client.Tap("LoginScreen/NewPlayer");
    AwaitHome();
    Show("home", "HomeScreen/Battle");
    Expect(Me().Level() == 1 && Me().Played() == 0 && Me().EquippedDeck().IsFull(), "a new player is ready to play");
    ExpectHomeToShowRankAndGold();
}

void FirstHour::OpenTheFreeComet() {
    // Nothing to open, as when the chapter is played a second time. The check at the end relies on
    // a comet having been there.
    if (Me().Inventory()->GetPeriodicCometCount() == 0) return;
    const std::int64_t goldBefore = Gold();
    m_client.Tap("FreeComet/Comet");
    SeeWhatACometHolds();
    AwaitHome();
    m_client.Wait(c_timeToLook);
    Expect(Gold() > goldBefore && Me().Inventory()->GetPeriodicCometCount() == 0, "a comet holds gold");
    ExpectHomeToShowRankAndGold();
}

void FirstHour::SeeWhatACometHolds() {
    // Each look taps the reveal one step further, however many things the comet holds, until the
    // summary can be closed. Free and bought comets both end here.
    m_client.Await("the summary", [] {
        RealClient::TapIfInReach("Reveal/TapArea");
        return RealClient::FindInReach("Summary/Done") != nullptr;
    });
    m_client.Tap("Summary/Done");
}

void FirstHour::TakeTheGiftOfTheDay() {
    const auto gifts = DailyLoginRewardsProvider::Instance();
    // Only valid data can say that the gift is taken. While there is none yet, the chapter goes on
    // and waits for the gift to appear.
    if (gifts->HasValidData() && !gifts->IsRewardAvailable()) return;
    Show("home_with_a_gift", "Gift/OpenGift/Gift");
    m_client.Tap("Gift/OpenGift/Gift");
    // Whoever has missed a day begins a new streak.
    const auto way = [] { return RealClient::FindInReach("Again/Take") ? "Again/Take" : "Today/Take"; };
    m_client.Await("a gift", [&] { return RealClient::FindInReach(way()) != nullptr; });
    // Settled only now, when one of the two buttons is in reach; during the wait the choice was
    // made anew at each look.
    const char* const take = way();
    Show("gift_of_the_day", take);
    m_client.Tap(take);
    AwaitHome();
    m_client.Wait(3);  // it flies to its counter
    PassOverOffers();
    Expect(!gifts->IsRewardAvailable(), "there is one gift a day");
    ExpectHomeToShowRankAndGold();
}

void FirstHour::OpenTheDeckPage() {
    m_client.Tap("DeckNavButton");
    Show("deck", "DeckScreen/Sort");
}

void FirstHour::ChangeTheDeck() {
    OpenTheDeckPage();
    Expect(Me().EquippedDeck().IsFull(), "the deck is there");
    // Both names are copied before the drag, since the drag changes the deck that they are read
    // from. The last card of the deck makes room.
    const std::string coming = SpareCard();
    const std::string going = Me().EquippedDeck().UnitIds().back();
    m_client.Carry("Collection/Card-" + coming, "Squad/Card-" + going);
    Show("deck_editing", "Squad/Card-" + coming);
    Expect(Me().IsCardEquipped(coming) && !Me().IsCardEquipped(going), "one card has taken the other's place");
    m_client.GoHome();
}

// Upgrades card after card until the level is no longer 1. It ends in any case: when no card of
// the deck can be upgraded, CardToUpgrade() throws. A player past level 1 upgrades nothing here.
void FirstHour::UpgradeToTheNextLevel() {
    OpenTheDeckPage();
    while (Me().Level() == 1) Upgrade(CardToUpgrade());
    m_client.GoHome();
    m_client.Wait(c_timeToLook);
    ExpectHomeToShowRankAndGold();
}

void FirstHour::Upgrade(const std::string& unitId) {
    // A copy, so that it keeps the old level and progress while the upgrade changes the item.
    const PlayerData::InventoryItem before = Me().GetUnitOrDefault(unitId);
    const std::int64_t goldBefore = Gold();
    const int xpBefore = Me().XP();
    m_client.Tap("Squad/Card-" + unitId);
    Show("details", "Offer/Upgrade");
    m_client.Tap("Offer/Upgrade");
    Show("upgrade", "DLG_UpgradeUnit/Upgrade");
    m_client.Tap("DLG_UpgradeUnit/Upgrade");
    // Ends when no dialog is open. A rise of the player's level puts a reward in between, which is
    // collected from within the condition; without that the dialog would stay and the wait would
    // never be over.
    m_client.Await("the upgrade's end", [&] {
        if (m_client.Find("DLG_UpgradeUnit/LevelUp") && m_client.FindInReach("DLG_UpgradeUnit/Collect")) {
            m_client.Wait(c_timeToLook);  // the reward flies to its counter
            Show("level_up", "DLG_UpgradeUnit/Collect");
            m_client.Tap("DLG_UpgradeUnit/Collect");
            m_client.Wait(c_timeToLook);
        }
        return m_client.DialogName().empty();
    });
    m_client.Wait(3);  // the experience flies in

    const PlayerData::InventoryItem after = Me().GetUnitOrDefault(unitId);
    // An upgrade uses up copies: from level 2 with 12 copies it may go to level 3 with 2, but
    // never to a progress as high as before.
    Expect(after.level == before.level + 1 && after.levelProgress < before.levelProgress, "copies became a level");
    Expect(Me().XP() > xpBefore, "an upgrade brings experience");
    // The reward for a new level may bring more gold than the upgrade cost, so the balance only
    // has to fall while the player is still at level 1.
    Expect(Gold() < goldBefore || Me().Level() > 1, "an upgrade costs gold");
    m_client.Press(engine::Key::Escape);
}

void FirstHour::ClaimAQuest() {
    const auto quests = QuestsProvider::Instance();
    if (!quests->GetQuest("ftueUpgrade")) return;
    const std::int64_t pointsBefore = Me().GetCurrencyCount(CurrencyType::questPoints);
    m_client.Tap("QuestsNavButton");
    Show("quests", "DailyList/Claim");
    // The button in reach may belong to another quest, so it claims one after the other until this
    // one is gone.
    while (quests->GetQuest("ftueUpgrade")) {
        m_client.Tap("DailyList/Claim");
        m_client.Wait(8);  // its rewards fly, and the next one comes
    }
    Expect(Me().GetCurrencyCount(CurrencyType::questPoints) > pointsBefore, "a quest brings points");
    m_client.GoHome();
}

void FirstHour::TakeAName() {
    TakeTheName("Ada");
}

void FirstHour::TakeTheName(const std::string& name) {
    m_client.Tap("PlayerInfoOverlay/Player");
    // A name is typed only once. On a later run the profile is still opened, and the check below
    // compares the name given before.
    if (!Me().HasName()) {
        m_client.Tap("DLG_PlayerProfile/Name");
        m_client.Type(name);
        m_client.Press(engine::Key::Enter);
    }
    Show("profile", "DLG_PlayerProfile/Close");
    Expect(Me().DisplayName() == name, "the player has the name");
    m_client.Tap("DLG_PlayerProfile/Close");
    AwaitHome();
}

void FirstHour::SwitchTheMusicOff() {
    m_client.Tap("CurrencyOverlay/Options");
    Show("options", "Music/Switch");
    // The same switch turns the music on and off, so a tap without this question would turn it on
    // again in a second run.
    if (IsMusicOn()) m_client.Tap("Music/Switch");
    m_client.Tap("OptionsMenuScreen/Back");
    AwaitHome();
    Expect(!IsMusicOn(), "the music is off");
}

// Each thing once, however often it is cut short. A new player has too few gems for it.
void FirstHour::GoShopping() {
    constexpr int c_enoughGems = 200;
    const auto gems = [] { return Me().GetCurrencyCount(CurrencyType::hardCurrency); };
    // Waits for the item first, because the store's items may not have arrived yet and the count
    // is read through the pointer.
    const auto hasBought = [this](const char* id) {
        m_client.Await("the store's items", [&] { return StoreManager::Instance()->GetStoreItem(id) != nullptr; });
        return StoreManager::Instance()->GetStoreItem(id)->PurchasedCount() > 0;
    };
    const auto hasBoughtADeal = [] {
        return std::ranges::any_of(DailyDealsProvider::Instance()->Deals(), &DailyDeal::alreadyBought);
    };
    if (gems() < c_enoughGems) {
        GachaManager::Dev_AwardCurrency(CurrencyType::hardCurrency, c_enoughGems);
        // The award has to reach the balance before the first purchase, or `gemsBefore` would be
        // too low and the comparison would fail.
        m_client.Await("gems", [&] { return gems() >= c_enoughGems; });
    }
    m_client.Tap("StoreNavButton");
    if (!hasBought("goldPack1")) {
        const std::int64_t goldBefore = Gold(), gemsBefore = gems();
        Messaging::Dispatch(Messages::OnFTUE_ScrollStoreToRow, StoreScrollPayload{"softCurrency"});  // has no button
        m_client.Tap("Tile_StoreItem_goldPack1/Buy");
        m_client.Tap("DLG_PurchaseSuccess/Return");
        Expect(Gold() > goldBefore && gems() < gemsBefore, "gems buy gold");
    }
    if (!hasBoughtADeal()) {
        // The section's button and heading are named by the text shown, so the path follows the
        // language: if the text is "Deals", it taps "StoreScreen/Deals" and then "Section:
        // Deals/Buy".
        const std::string deals = QM::Text::Get("STR_STORE_SECTION_DAILYDEALS");
        m_client.Tap("StoreScreen/" + deals);
        m_client.Tap("Section: " + deals + "/Buy");
        m_client.Tap("DLG_PurchaseSuccess_DailyDeal/Button");
        Expect(hasBoughtADeal(), "a deal can be bought once");
    }
    if (!hasBought("shopComet1")) {
        m_client.Tap("StoreScreen/" + QM::Text::Get("STR_STORE_SECTION_COMETS"));
        m_client.Tap("Tile_StoreItem_shopComet1/ButtonPlace");
        m_client.Tap("DLG_StoreItemDetails_Comet/Buy");
        SeeWhatACometHolds();
        Expect(hasBought("shopComet1"), "a comet was bought");
    }
    m_client.GoHome();
    m_client.Wait(c_timeToLook);
    ExpectHomeToShowRankAndGold();
}

// --- Matches

void FirstHour::WinAMatch() {
    // A number that no match is expected to reach, so the finger plays on to the end.
    FightUntil(QuitType::Won, 1000);
}

void FirstHour::StartTheWonComet() {
    if (Me().Inventory()->AnyMatchWinGachaUnlocking()) return;
    m_client.Tap("Slot[0]");
    Show("comet_details", "Details/Start");
    m_client.Tap("Details/Start");
    m_client.Await("the countdown", [] { return RealClient::Find("Slot[0]/TimeLeft") != nullptr; });
    AwaitHome();
}

void FirstHour::LoseAMatch() {
    // One card shows that the finger plays, and then the player stands idle and lets the other
    // side win.
    FightUntil(QuitType::Lost, 1);
}

void FirstHour::FightUntil(QuitType result, int mostCards) {
    // Neither result can be forced, so it fights again until the wanted one comes. After the
    // twelfth match with another result, 12 < 12 fails and the chapter ends.
    for (int matches = 1; Fight(mostCards) != result; ++matches) {
        Expect(matches < c_mostMatchesForOneResult, "a match is ever " + std::string(engine::EnumName(result)));
    }
}

// Plays one whole match, from the button at home back to home, and returns how it ended. The
// figures noted at the start are compared only after the rewards have been shown. The caller
// decides whether the result will do.
QuitType FirstHour::Fight(int mostCards) {
    const auto match = [] { return GameManager::Instance(); };
    const int rankBefore = Me().RankPoints(), wonBefore = Me().Won(), lostBefore = Me().Lost();
    const std::int64_t goldBefore = Gold();

    m_client.Tap("HomeScreen/Battle");
    m_client.Wait(0.5);
    m_client.Step("search");
    m_client.Await(GameStates::ArenaLoader);
    // The screen can be there while the fade still covers it; the step would then show a dark
    // picture.
    m_client.Await("the loading screen", [] { return RealClient::Find("LoadingScreen") && !ScreenFade::FadeAmount(); });
    m_client.Step("loading");
    m_client.Await("the intro", [&] { return match()->IsInGameIntroState() && m_client.IsUncovered(); });
    m_client.Wait(c_timeToLook);
    m_client.Step("intro");
    m_client.Await("the battle", [&] { return match()->IsInGameplayState() && match()->IntroFinished(); });
    m_client.Step("battle");

    CardPlayer player;
    const double end = engine::Clock::SinceStartUnscaled() + c_longestMatch;
    while (m_client.State() == GameStates::InGame && match()->IsInGameplayState()) {
        // Either branch runs at least one frame, without which neither the match nor the clock
        // would move on.
        player.CardsPlayed() < mostCards ? player.TakeATurn() : m_client.Frame();
        Expect(engine::Clock::SinceStartUnscaled() < end, "a match has an end");
    }
    Expect(match()->IsInGameFinishedState(), "the match is played to its end");
    // Asks for 3 cards of a player who may play 1000, and for 1 of a player who may play 1.
    Expect(player.CardsPlayed() >= std::min(mostCards, 3), "a finger plays cards");
    const int winner = match()->WinnerPeerId();
    // A winner of -1 means a tie. If the own id is 1, then 1 is won, 2 is lost and -1 is neither.
    const bool won = winner == match()->GetLocalPlayer()->PeerId(), lost = !won && winner != -1;
    m_client.Step("battle_over");

    Show(won ? "results_won" : lost ? "results_lost" : "results_tied", "Results/Continue");
    // Read before the tap, which closes the results. Only a win has its points compared.
    const std::string shownChange = won ? TextAt("Results/RankPoints") : "";
    m_client.Tap("Results/Continue");
    AwaitHome();
    // Rewards are revealed at home one after the other; until none is left, the counters may lag
    // behind the player's data.
    m_client.Await("the rewards", [] {
        return FrontEndRewardFSM::Instance()->State() == FrontEndRewardFSM::RewardRevealStates::NoRewards;
    });
    PassOverOffers();
    Show("home_after_a_match", "HomeScreen/Battle");

    const int change = Me().RankPoints() - rankBefore;
    // A bool adds 1 or 0, so a win raises one count, a loss the other, and a tie leaves both as
    // they were.
    Expect(Me().Won() == wonBefore + won && Me().Lost() == lostBefore + lost, "the match is in the player's record");
    // From 120 to 150 points the change is 30, and the results must have shown "+30".
    Expect(!won || (change > 0 && shownChange == "+" + std::to_string(change)),
           "a win brings the points that it shows");
    const int lowestRank = PropertyProvider::ProgressionSettings()->GetMinRankPointsForTier(1);
    // At the lowest points of the first tier a loss may cost nothing. Anywhere above, the points
    // must fall.
    Expect(!lost || change < 0 || rankBefore == lowestRank, "a loss costs rank points");
    Expect(Gold() > goldBefore, "a match brings gold");
    ExpectHomeToShowRankAndGold();
    return won ? QuitType::Won : lost ? QuitType::Lost : QuitType::Tied;
}

// --- The next day

void FirstHour::ComeBack() {
    // Both are noted before the restart, as the new start has to load them afresh.
    const std::string player = GameServerBackend::Instance()->UserId();
    const std::string belongings = BelongingsInTheClient();
    m_client.Restart();
    // The news may come up on the way home and is shown as a step of its own; offers are closed as
    // in AwaitHome().
    m_client.Await("home", [&] {
        if (m_client.FindInReach("DLG_WhatsNew/Continue")) {
            Show("whats_new", "DLG_WhatsNew/Continue");
            m_client.Tap("DLG_WhatsNew/Continue");
            m_client.Wait(c_timeToLook);
        }
        RealClient::TapIfInReach("DLG_FullScreenStorePack/Close");
        return m_client.IsAtHome();
    });
    PassOverOffers();
    Show("home_again", "HomeScreen/Battle");
    Expect(GameServerBackend::Instance()->UserId() == player, "the same player is signed in");
    // Compares the two texts as a whole, so a single card or balance that differs is enough to
    // fail. The message holds both, to be laid side by side.
    Expect(BelongingsInTheClient() == belongings,
           "all is still there:\n" + belongings + "\n" + BelongingsInTheClient());
    Expect(!IsMusicOn(), "the music is still off");
    ExpectHomeToShowRankAndGold();
}
