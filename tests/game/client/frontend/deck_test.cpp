#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <vector>

#include "engine/content/content.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/camera/components/meshes/card_uvs.h"
#include "game/core/text/text.h"
#include "game/frontend/cards/mini_cards.h"
#include "game/frontend/cards/unit_tooltip.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/frontend/details/details_screen.h"
#include "game/frontend/player/profile_dialog.h"
#include "game/frontend/player/spire_view.h"
#include "game/match/flow/game_manager.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/screen_image_capture.h"
#include "game/player/model/player_manager.h"
#include "game/social/presence/presence.h"
#include "game/ui/screens/screen_manager.h"
#include "services/disk_space.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

class OnTheDeckPage : public FrontEndClient, public QM::MessageTarget {
protected:
    void SetUp() override {
        EnterFrontEnd();
        ScreenManager::Instance()->Show<DeckScreen>();
        Wait(1.5);
        Messaging::AddListener(Messages::OnDeckScreenCardAdded, this, &OnTheDeckPage::OnAdded);
    }

    static std::vector<std::string> Units() { return Me().EquippedDeck().UnitIds(); }
    static DeckScreen& Page() { return *ScreenManager::Instance()->GetLoadedScreenByType<DeckScreen>(); }
    static UnitDetailsScreen& Details() {
        return *ScreenManager::Instance()->GetLoadedScreenByType<UnitDetailsScreen>();
    }
    static std::string Spare() {  // an owned card outside the deck, and no general
        for (const std::string& id : Me().GetOwnedUnits(&Me().EquippedDeck(), CardSortMode::Tier)) {
            if (!GameConfigurationProvider::GetUnitDefinition(id)->IsGeneral()) return id;
        }
        throw engine::Error("the player has no spare card");
    }
    static void FreeASocket() {
        Me().EquippedDeck().RemoveUnit(Units().back());
        Me().EquippedDeck().BroadcastDeckChanged(DeckData::Source::Client);
        Messaging::Dispatch(Messages::OnInventoryChanged);
        Wait(0.5);
    }

    static void Touch(engine::TouchPhase phase, engine::Vec2 position, double seconds) {
        engine::InputSource::Finger({.phase = phase, .position = position});
        Wait(seconds);
    }
    static void Carry(const std::string& unitId, const std::string& onto) {
        Touch(engine::TouchPhase::Began, MiddleOf(*Find("Collection/Card-" + unitId)), 0.7);
        const engine::Vec2 target = MiddleOf(*Find(onto));
        Touch(engine::TouchPhase::Moved, target, 0.2);
        Touch(engine::TouchPhase::Ended, target, 0.5);
    }

    void OnAdded(const std::string& unitId) { m_added.push_back(unitId); }
    std::vector<std::string> m_added;
};

TEST_F(OnTheDeckPage, ADropFollowsTheRules) {
    enum class Onto { ThirdCard, General, LastSocket, Nothing };
    enum class Outcome { Replaces, Appends, Nothing };
    const struct {
        const char* story;
        Onto onto;
        bool hasRoom;
        std::optional<std::size_t> enforcedPlace;
        bool replacementDisabled;
        bool accepted;
        Outcome outcome;
    } drops[] = {
        {"a card takes another's place", Onto::ThirdCard, false, {}, false, true, Outcome::Replaces},
        {"beside the deck", Onto::Nothing, false, {}, false, false, Outcome::Nothing},
        {"a full deck accepts it, and stays", Onto::General, false, {}, false, true, Outcome::Nothing},
        {"not the card that the lesson names", Onto::ThirdCard, false, 0, false, false, Outcome::Nothing},
        {"the card that the lesson names", Onto::ThirdCard, false, 2, false, true, Outcome::Replaces},
        {"no replacing", Onto::ThirdCard, false, {}, true, false, Outcome::Nothing},
        {"a free socket, when a card is named", Onto::LastSocket, true, 0, false, false, Outcome::Nothing},
        {"a free socket", Onto::LastSocket, true, {}, true, true, Outcome::Appends},
    };
    for (const auto& drop : drops) {
        SCOPED_TRACE(drop.story);
        if (drop.hasRoom && Me().EquippedDeck().IsFull()) FreeASocket();
        std::vector<std::string> expected = Units();
        const std::string card = Spare();
        DeckScreen::SetEnforceReplaceId(drop.enforcedPlace ? std::optional(expected[*drop.enforcedPlace])
                                                           : std::nullopt);
        DeckScreen::SetDisableReplacement(drop.replacementDisabled);
        m_added.clear();

        const std::string targets[] = {"Squad/Card-" + expected[2], "Socket1", "Socket8", "Collection/Hollow"};
        Carry(card, targets[static_cast<int>(drop.onto)]);

        if (drop.outcome == Outcome::Replaces) expected[2] = card;
        if (drop.outcome == Outcome::Appends) expected.push_back(card);
        EXPECT_EQ(Units(), expected);
        EXPECT_EQ(m_added, drop.accepted ? std::vector{card} : std::vector<std::string>());
        EXPECT_FALSE(Page().IsEquipping());
    }
    const std::vector<std::string> edited = Units();
    Restart();
    EnterFrontEnd();
    EXPECT_EQ(Units(), edited);
}

TEST_F(OnTheDeckPage, AHeldCardOnlyGrowsUntilItLifts) {
    const std::string card = "Collection/Card-" + Spare();
    Touch(engine::TouchPhase::Began, MiddleOf(*Find(card)), 0);
    float scale = 1;
    for (const double end = engine::Clock::SinceStart() + 0.8; engine::Clock::SinceStart() < end;) {
        Frame();
        const float now = Find(card + "/Scale")->transform().LocalScale().x;
        EXPECT_GE(now, scale);
        scale = now;
    }
    EXPECT_FLOAT_EQ(scale, 1.25f);
    Touch(engine::TouchPhase::Ended, MiddleOf(*Find(card)), 0.5);
}

TEST_F(OnTheDeckPage, ADeckThatTheServerRefusesSpringsBack) {
    const std::vector<std::string> before = Units();
    const std::string card = Spare();
    Levers().FailNext("Player_SetDeck", "NO");
    Carry(card, "Squad/Card-" + before[0]);
    Wait(1);
    EXPECT_EQ(m_added, std::vector{card});
    EXPECT_EQ(Units(), before);
    EXPECT_TRUE(Find("Squad/Card-" + before[0]));
    EXPECT_TRUE(Find("Collection/Card-" + card));
}

TEST_F(OnTheDeckPage, TheMouseCarriesAGeneralToTheGeneralsPlace) {
    engine::InputSource::SetTouchSupported(false);
    engine::InputSource::MoveMouse(MiddleOf(*Find("Collection/Viewport")));
    Wait(0.1);
    engine::InputSource::Scroll({0, -1});
    Wait(1);
    EXPECT_EQ(Page().State(), DeckScreen::ScreenState::Editing);
    engine::InputSource::MoveMouse(MiddleOf(*Find("Card-generalLordArgentor")));
    engine::InputSource::Press(engine::MouseButton::Left);
    Wait(0.5);
    engine::InputSource::MoveMouse(MiddleOf(*Find("Socket1")));
    Wait(0.2);
    engine::InputSource::Release(engine::MouseButton::Left);
    Wait(0.2);
    EXPECT_EQ(Me().EquippedDeck().GeneralUnitId(), "generalLordArgentor");
}

TEST_F(OnTheDeckPage, ATestBattleReturnsToIt) {
    Tap("TestBattle");
    Await("the battle", [] { return GameManager::Instance()->IsInGameplayState(); });
    WinBattle();
    Await("the end", [] { return State() != GameStates::InGame; });
    EnterFrontEnd();
    Wait(1);
    EXPECT_EQ(Shown(), "DeckScreen");
    EXPECT_TRUE(FindInReach("Squad/Card-" + Units()[0]));
}

TEST_F(OnTheDeckPage, AMiniDeckHidesItsFreePlaces) {
    auto& row = CopyOf("frontend/cards/mini_deck", Find("Collection"));
    row.GetComponent<MiniDeckDisplay>()->Refresh(DeckData("generalBrugnarr", {"hRanger", "uArcher", "noSuchUnit"}));
    EXPECT_EQ(row.GetComponentsBelow<MicroFrontEndCardView>().size(), 4u);
    EXPECT_TRUE(Find("Leader/General") && Find("Unit1/Hero"));
    EXPECT_FALSE(Find("Unit2/Hero"));
    EXPECT_EQ(At("Unit1/Frame").GetComponent<GenerateCardRingUVs>()->VerticalOffset(), -0.65f);
    EXPECT_EQ(At("Unit2/Frame").GetComponent<GenerateCardRingUVs>()->VerticalOffset(), -2);
}

TEST_F(OnTheDeckPage, OnlyThePlayersScrollingBeginsEditingAndTheBackKeyEndsIt) {
    Tap("Sort");
    Tap("Deck2");
    Wait(0.5);
    EXPECT_EQ(Me().GetEquippedDeckIndex(), 1);
    EXPECT_EQ(engine::StoredSettings::GetInt("CardSortMode"), static_cast<int>(CardSortMode::Power));
    EXPECT_EQ(Page().State(), DeckScreen::ScreenState::Normal);

    const engine::Vec2 list = MiddleOf(*Find("Collection/Viewport"));
    Drag(list, list + engine::Vec2{0, 200});
    Tap("Done");
    Wait(1);
    EXPECT_EQ(Page().State(), DeckScreen::ScreenState::Normal);

    Drag(list, list + engine::Vec2{0, 200});
    EXPECT_TRUE(MatchInviteLocks::AnyIsHeld());
    PressEscape();
    EXPECT_EQ(Shown(), "HomeScreen");
    EXPECT_FALSE(MatchInviteLocks::AnyIsHeld());

    const engine::Vec2 tab = MiddleOf(*Find("DeckNavButton"));
    Touch(engine::TouchPhase::Began, tab, 0);
    Touch(engine::TouchPhase::Ended, tab, 0.1);
    EXPECT_EQ(Shown(), "HomeScreen");
    EXPECT_TRUE(Find("DeckScreen/Sort"));
    EXPECT_FALSE(Find("DeckScreen/Done")) << "on its way back the page still shows the editing";
}

TEST_F(OnTheDeckPage, ItsListTakesNothingFromHomeWhileThatSnapsBack) {
    Show("HomeScreen");
    const engine::Vec2 home = MiddleOf(At("HomeScreen")), aside = home + engine::Vec2{0.8f * home.x, 0};
    Touch(engine::TouchPhase::Began, home, 0);
    Touch(engine::TouchPhase::Moved, aside, 0.5);
    Touch(engine::TouchPhase::Ended, aside, 0.05);
    const engine::Vec2 list{0.2f * home.x, 0.6f * home.y};
    Touch(engine::TouchPhase::Began, list, 0);
    Touch(engine::TouchPhase::Moved, list + engine::Vec2{0, 100}, 0);
    Touch(engine::TouchPhase::Ended, list + engine::Vec2{0, 100}, 1);
    EXPECT_EQ(Shown(), "HomeScreen");
    EXPECT_TRUE(FindInReach("DeckNavButton"));
}

TEST_F(OnTheDeckPage, ACardIsEquippedFromItsDetailsByATapOnTheOneThatGoes) {
    const std::string card = Spare(), leaving = Units()[1];
    Tap("Collection/Card-" + card);
    Wait(2);
    Tap("Viewer/Next");
    Tap("Viewer/Previous");
    Tap("Equip");
    Wait(2);
    ASSERT_TRUE(Page().IsEquipping());
    Tap("Squad/Card-" + leaving);
    EXPECT_EQ(Units()[1], card);
}

TEST_F(OnTheDeckPage, EveryCardHasAModelAndTheArrowsWrapAroundTheDeck) {
    Tap("Squad/Card-" + Me().EquippedDeck().GeneralUnitId());
    Tap("Facts/AbilityTab");
    EXPECT_FALSE(Find("Equip"));
    Tap("Viewer/Previous");
    EXPECT_EQ(Details().ActiveUnitDefinition()->UnitId(), Units().back());
    Tap("Viewer/Next");
    EXPECT_TRUE(Details().ActiveUnitDefinition()->IsGeneral());

    std::vector<std::string> cards = Me().GetOwnedUnits(nullptr, CardSortMode::Tier);
    for (const std::string& id : Me().GetUnownedUnits(CardSortMode::Tier)) cards.push_back(id);
    for (const std::string& id : cards) {
        Details().DisplayUnitInfo(GameConfigurationProvider::GetUnitDefinition(id));
        Await(id, [] { return Details().ActiveFrontendContainer() != nullptr; });
        EXPECT_TRUE(Details().GetCharacterStage()->GetStagedCharacter()) << id;
    }
    PressEscape();
    EXPECT_EQ(Shown(), "DeckScreen");
}

TEST_F(OnTheDeckPage, CardsAreUpgradedFromTheirDetailsThroughALevelUp) {
    Tap("Squad/Card-uFootman");
    Wait(2);
    std::string tower;
    for (int page = 0; page < 16 && Me().Level() == 1; ++page) {
        const UnitDefinition& unit = *Details().ActiveUnitDefinition();
        if (const auto card = Me().GetUnitOrDefault(unit.UnitId()); card.LevelUpgradeAvailable()) {
            Tap("Offer/Upgrade");
            Tap("DLG_UpgradeUnit/Upgrade");
            Await("the dialog's end", [&] {
                if (const auto* health = Find("LevelUp/TowerHealth")) tower = health->GetComponent<UIText>()->Text();
                EXPECT_FALSE(Find("LevelUp/TowerAttack"));
                if (!tower.empty()) TapIfInReach("DLG_UpgradeUnit/Collect");
                return !UIDialogManager::Instance()->IsDialogActiveOrQueued();
            });
            Wait(3);  // the arrows wait for the experience to fly in
            EXPECT_EQ(Details().SubTitle(), unit.GetLevelAndQualityDescription(card.level + 1));
        }
        Tap("Viewer/Next");
        Wait(0.5);
        EXPECT_NE(Details().ActiveUnitDefinition(), &unit);
    }
    EXPECT_EQ(Me().Level(), 2);
    EXPECT_EQ(tower, std::to_string(TowerFigures::AtLevel(2).health));
}

TEST_F(OnTheDeckPage, HomePointsToTheNextCardsOnceTheLastOnesAreUpgraded) {
    const auto isHinted = [] { return Find("DeckNavButton/Message") != nullptr; };
    const auto upgradable = [] {
        return std::ranges::count_if(Me().Inventory()->unitList,
                                     &PlayerInventory::InventoryItem::LevelUpgradeAvailable);
    };
    const auto footman = [] { return Me().GetUnitOrDefault("uFootman"); };
    Show("HomeScreen");
    GachaManager::Dev_AwardCurrency(CurrencyType::softCurrency, 50'000);
    GachaManager::Dev_AwardUnits({}, 100);
    Await("the hint", isHinted);
    Await("its end", [&] { return !isHinted(); });
    const auto told = upgradable();

    Show("DeckScreen");
    Tap("Squad/Card-uFootman");
    while (footman().LevelUpgradeAvailable()) {
        Tap("Offer/Upgrade");
        Tap("DLG_UpgradeUnit/Upgrade");
        Await("the dialog's end", [] {
            TapIfInReach("DLG_UpgradeUnit/Collect");
            return !UIDialogManager::Instance()->IsDialogActiveOrQueued();
        });
        Wait(3);
    }
    EXPECT_EQ(upgradable(), told - 1);
    GoHome();
    Wait(1);
    EXPECT_FALSE(isHinted()) << "what was told is no news";
    GachaManager::Dev_AwardUnits({}, 1000);
    Await("as many as before", [&] { return upgradable() == told; });
    GameServerBackend::Instance()->RefreshPlayerDetails();  // as after each battle
    Await("the next hint", isHinted);
}

TEST_F(OnTheDeckPage, TheProfileShowsTheTowerOfLevelAndTier) {
    UIDialog_PlayerProfile::Enqueue();
    Wait(1.5);
    SpireView& view = *Find("DLG_PlayerProfile/Spire")->GetComponent<SpireView>();
    EXPECT_EQ(view.SpireHealth(), 2000);
    EXPECT_FALSE(Find("Spire/SpireDamage"));
    const engine::Sprite* const first = view.SpireImage();
    view.SetSpire(3, 2);
    EXPECT_GT(view.SpireHealth(), 2000);
    EXPECT_TRUE(first && view.SpireImage() && view.SpireImage() != first);
    view.SetSpire(3, -1);
    Wait(0.1);
    EXPECT_FALSE(Find("Spire/SpirePicture"));
}

TEST_F(OnTheDeckPage, TheCaptureButtonTakesAPictureForATapAndNoneForAHold) {
    struct Counter : ScreenImageCapture {
        void OnCaptureScreenPressed() override { ++pictures; }
        int pictures = 0;
    } capture;
    Tap("Squad/Card-uFootman");
    Wait(2);
    ScreenImageCapture::Set(&capture);
    EXPECT_EQ(Details().AllianceSprite() != nullptr, Details().HasAlliance());
    EXPECT_FALSE(Find("Viewer/Capture"));
    for (const auto& part : Find("UnitDetails/Viewer")->Children()) {
        if (part->Name() == "Capture") part->SetActive(true);
    }
    Tap("Viewer/Capture");
    EXPECT_EQ(capture.pictures, 1);
    const engine::Vec2 button = MiddleOf(*Find("Viewer/Capture"));
    Touch(engine::TouchPhase::Began, button, 0.66);
    EXPECT_NEAR(Find("Capture/HoldFill")->GetComponent<engine::Image>()->FillAmount(), 0.5, 0.1);
    Touch(engine::TouchPhase::Ended, button, 0.2);
    EXPECT_EQ(capture.pictures, 1);
    ScreenImageCapture::Set(nullptr);

    Details().DisplayUnitInfo(GameConfigurationProvider::GetUnitDefinition("generalLordArgentor"));
    EXPECT_TRUE(Details().AllianceSprite());
}

TEST_F(OnTheDeckPage, AnEpicCardIsRequestedOnlyAtTheWeekend) {
    Tap("Squad/Card-uDrake");
    Wait(2);
    const std::string explanation = "DLG_CardRequestWeekendConstraint";
    SetDay(std::chrono::Monday);
    Details().OnDonationRequestButtonClicked();
    Await("the reason", [&] { return DialogName() == explanation; });
    UIDialogManager::Instance()->CompleteCurrentDialog("");
    Await("its end", [] { return DialogName().empty(); });
    SetDay(std::chrono::Sunday);
    Details().OnDonationRequestButtonClicked();
    Wait(0.5);
    EXPECT_NE(DialogName(), explanation);
}

TEST_F(OnTheDeckPage, EscapeClosesTheTooltipAndNothingElse) {
    int closings = 0;
    UnitTooltip::Instance()->Show(*GameConfigurationProvider::GetUnitDefinition("hRanger"), nullptr,
                                  [&] { ++closings; });
    Await("its stats", [] { return !Find("UnitTooltip/Stats")->GetComponent<StatListDisplay>()->Entries().empty(); });
    Tap("UnitTooltip/AbilityTab");
    EXPECT_TRUE(UnitTooltip::Instance()->IsShowingAbility());
    PressEscape();
    EXPECT_EQ(closings, 1);
    EXPECT_EQ(Shown(), "DeckScreen");
    EXPECT_FALSE(Find("UnitTooltip/Shade"));
}

TEST_F(OnTheDeckPage, GainedCopiesAreCountedUp) {
    PlayerInventory::InventoryItem item = Me().GetUnitOrDefault(Spare());
    item.levelProgress = 5;
    Me().UpdateInventoryItem(item);
    auto& view = *Find("Card-" + item.unitId)->GetComponentBelow<SimpleFrontEndCardView>();
    view.RefreshUI(3);
    EXPECT_EQ(view.QuantityOwned(), 2);
    Wait(1.2);
    EXPECT_EQ(view.QuantityOwned(), 5);
    EXPECT_TRUE(view.QuantityOwnedString().starts_with("5/"));
}

TEST_F(OnTheDeckPage, OnlyACardThatIsStillToBeDownloadedNeedsRoom) {
    services::DiskSpace::SetFreeMegabytes(0);
    const std::string onDevice = Spare();
    Carry(onDevice, "Squad/Card-" + Units()[0]);
    EXPECT_EQ(Units()[0], onDevice);

    const std::string missing = Spare();
    const auto* const entry = BundleContents::Instance()->FindBundleForUnitInGame(missing);
    const_cast<std::string&>(entry->m_bundleName) = "units/not_on_the_device";
    Carry(missing, "Squad/Card-" + onDevice);
    EXPECT_EQ(Units()[0], onDevice);
    AwaitInReach("DLG_Info/Button");
    const std::string name = GameConfigurationProvider::GetUnitDefinition(missing)->UnitName();
    EXPECT_THAT(At("DLG_Info").GetComponentsBelow<UIText>(),
                testing::Contains(testing::Property(&UIText::Text, testing::HasSubstr(name))));
    Tap("DLG_Info/Button");
    Wait(1);

    services::DiskSpace::SetFreeMegabytes(1000);
    Carry(missing, "Squad/Card-" + onDevice);
    EXPECT_EQ(Units()[0], missing);
}

TEST_F(OnTheDeckPage, ALessonCanBlockDetailsAndNameTheOneTarget) {
    DeckScreen::SetBlockUnitDetails(true);
    Tap("Squad/Card-" + Units()[0]);
    Wait(1);
    EXPECT_EQ(Shown(), "DeckScreen");

    DeckSquadPanel::SetEnforceReplaceId(Units()[1]);
    for (const FrontEndCard* card : At("DeckScreen/Squad").GetComponentsBelow<FrontEndCard>())
        EXPECT_EQ(card->CardState() == CardState::Disabled, card->UnitId() != Units()[1]) << card->UnitId();
    Touch(engine::TouchPhase::Began, MiddleOf(At("Collection/Card-" + Spare())), 0.7);
    for (const FrontEndCard* card : At("DeckScreen/Squad").GetComponentsBelow<FrontEndCard>())
        EXPECT_EQ(card->CardState() == CardState::ActiveDragReceiver, card->UnitId() == Units()[1]) << card->UnitId();
    engine::Loop::ApplicationPaused(true);
    EXPECT_FALSE(Page().IsEquipping());
}

TEST_F(OnTheDeckPage, AClearedDeckHasNoAverageAndIsFilledFromTheDetails) {
    Levers().AnswerNextWith("Player_SetDeck", R"({"scriptData": {}})");
    Page().OnClearDeckClicked();
    Wait(1);
    EXPECT_EQ(TextAt("Heading/AverageCost"), "");
    EXPECT_THAT(At("DeckScreen/Squad").GetComponentsBelow<FrontEndCard>(), testing::IsEmpty());
    for (const char* unitId : {"generalBrugnarr", "uLancer"}) {
        Levers().AnswerNextWith("Player_SetDeck", R"({"scriptData": {}})");
        Page().OnCardClicked(*At(std::string("Collection/Card-") + unitId).GetComponent<FrontEndCard>());
        Tap("Equip");
        Wait(2);
    }
    EXPECT_EQ(TextAt("Heading/AverageCost"), "4.0");
}

TEST_F(OnTheDeckPage, AStoredSortModeOutOfRangeIsTier) {
    for (const auto& [stored, label] : {std::pair{5, "STR_DECK_SORT_RARITY"}, {6, "STR_DECK_SORT_TIER"}}) {
        engine::StoredSettings::SetInt("CardSortMode", stored);
        Restart();
        EnterFrontEnd();
        EXPECT_EQ(TextAt("Sort/Label"), QM::Text::Get(label));
    }
}

TEST_F(OnTheDeckPage, ACardShowsItsHighestLevelOrOnlyItsRarity) {
    PlayerInventory::InventoryItem item = Me().GetUnitOrDefault("uFootman");
    auto& view = *At("Squad/Card-uFootman").GetComponentBelow<SimpleFrontEndCardView>();
    item.level = UnitUpgradeSettings::Current().GetMaxLevel(GameConfigurationProvider::GetUnitDefinition("uFootman"));
    Me().UpdateInventoryItem(item);
    view.RefreshUI(0);
    EXPECT_EQ(view.QuantityOwnedString(), std::to_string(item.levelProgress));
    EXPECT_FALSE(view.BelowMaxLevel());
    EXPECT_EQ(view.ProgressToNextLevel(), 1);

    view.Setup("hMiner", SimpleFrontEndCardView::DisplayContext::DailyDeals);  // which this player doesn't own
    view.RefreshUI(0);
    EXPECT_EQ(view.QuantityOwnedString(), "0");
    EXPECT_EQ(view.ProgressToNextLevel(), 0);

    auto* const art = dynamic_cast<engine::Sprite*>(engine::Content::Load("ui/rarity/common_mystery"));
    view.Setup(CardRewardData{.rarity = 2, .raritySprite = art});
    view.RefreshUI(0);
    EXPECT_EQ(At("Squad/Card-uFootman/Art").GetComponent<engine::Image>()->GetSprite(), art);
    EXPECT_FALSE(Find("Squad/Card-uFootman/Cost") || Find("Squad/Card-uFootman/Alliance"));
    EXPECT_TRUE(Find("Squad/Card-uLancer/Cost") && Find("Squad/Card-uLancer/Alliance"));
}

}  // namespace
