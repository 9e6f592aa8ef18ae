#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/audio/playback/audio_controller.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/frontend/details/camera_controller.h"
#include "game/frontend/details/details_screen.h"
#include "game/frontend/notices/alliance_emblem.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/model/cards/upgrade_dialog_definition.h"
#include "game/player/ui/levels/level_up_panel.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/presence/presence.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/dialogs/store_dialogs.h"
#include "services/disk_space.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

class InTheDetails : public FrontEndClient {
protected:
    void SetUp() override {
        EnterFrontEnd();
        Open(UnitDetailsScreen::LinkPayload{{"unitId", "uFootman"}});
    }
    static void Open(const ScreenPayload& payload) {
        ScreenManager::Instance()->Show<UnitDetailsScreen>(payload, StackInteraction::Reset);
        Wait(2);
    }
    static UnitDetailsScreen& Details() { return The<UnitDetailsScreen>(); }
    static CharacterStage& Stage() { return *Details().GetCharacterStage(); }
    static void Display(const std::string& unitId) {
        Details().DisplayUnitInfo(GameConfigurationProvider::GetUnitDefinition(unitId));
        Wait(1.5);
    }
    static void Hold(const std::string& unitId, int level, int copies) {
        PlayerInventory::InventoryItem item = Me().GetUnitOrDefault(unitId);
        item.level = level;
        item.levelProgress = copies;
        Me().UpdateInventoryItem(item);
        Display(unitId);
    }
};

TEST_F(InTheDetails, ALinkNamesTheUnitOrMeansTheGeneralAndBackLeadsToTheDeck) {
    EXPECT_EQ(Details().ActiveUnitDefinition()->UnitId(), "uFootman");
    EXPECT_FALSE(Find("Foot/Equip")) << "it is in the deck";
    EXPECT_TRUE(Find("Facts/Rating"));
    EXPECT_EQ(The<UIAllianceEmblemDisplay>().Alliance(), UnitDefinition::Alliance::Dawn);
    EXPECT_EQ(At("Facts/Watermark").GetComponent<engine::Image>()->GetSprite(), Details().AllianceSprite());
    PressEscape();
    EXPECT_EQ(Shown(), "DeckScreen");

    for (const UnitDetailsScreen::LinkPayload& link :
         {UnitDetailsScreen::LinkPayload{{"sortMode", "Sideways"}}, {{"unitId", "noSuchUnit"}}}) {
        using List = FrontEndCardList::UnitDisplayType;
        Open(UnitDetailsScreen::TransitionPayload{List::Inventory, CardSortMode::Type, "sFrost"});
        Open(link);
        EXPECT_FALSE(Find("Foot/Equip")) << "it is left from the card before";
        EXPECT_EQ(Details().ActiveUnitDefinition()->UnitId(), Me().EquippedDeck().GeneralUnitId());
        EXPECT_FALSE(Find("Facts/Rating"));
    }
}

TEST_F(InTheDetails, ADoubleClickOnTheEmblemExplainsTheAlliances) {
    TapQuickly(MiddleOf(At("Head/Emblem")), 2, 0.2);
    Wait(1);
    EXPECT_TRUE(Find("Head/Emblem/Bubble"));
    Drag({5, 5}, {5, 5});
    Wait(1);
    EXPECT_FALSE(Find("Head/Emblem/Bubble"));
}

TEST_F(InTheDetails, AnUnknownPayloadShowsNothingAndEndsNothing) {
    PressEscape();
    Open(ScreenPayload(7));
    EXPECT_EQ(Details().UnitName(), "");
    EXPECT_FALSE(Find("Upgrading")) << "there is nothing to upgrade";
    Details().OnUpgradeLevelClicked();
    Details().OnCycleStatDisplay();
    Details().OnAnyExitButtonClicked(true);
    Wait(2);
    EXPECT_EQ(Shown(), "DeckScreen");
    EXPECT_FALSE(The<DeckScreen>().IsEquipping());
}

TEST_F(InTheDetails, TheUpgradeButtonFollowsCopiesGoldAndLevel) {
    const auto& button = The<UpgradeLevelButtonController>();
    Hold("uFootman", 1, 1);
    EXPECT_EQ(TextAt("Missing/Held"), "1/" + std::to_string(button.ProgressCost()));
    EXPECT_FLOAT_EQ(button.CardNormalizedLevelProgress() * static_cast<float>(button.ProgressCost()), 1);
    EXPECT_FALSE(button.ButtonInteractable());

    Hold("uFootman", UnitUpgradeSettings::Current().GetMaxLevel(Details().ActiveUnitDefinition()), 9);
    EXPECT_TRUE(Find("AtHighest") && !Find("Offer/Upgrade"));
    EXPECT_EQ(button.CardLevelProgress(), "9");
    EXPECT_EQ(button.CardNormalizedLevelProgress(), 0);

    Me().ApplyCurrencyDelta(CurrencyType::softCurrency, -Me().GetCurrencyCount(CurrencyType::softCurrency));
    Hold("uFootman", 2, 99);
    EXPECT_FALSE(Find("UpgradeGlow"));
    EXPECT_GT(button.CardNormalizedLevelProgress(), 1);
    Tap("Offer/Upgrade");
    Wait(1);
    EXPECT_EQ(Dialog(), "DLG_MiniStore");
    PressEscape();

    Display("hRanger");
    Details().OnUpgradeLevelClicked();
    EXPECT_FALSE(UIDialogManager::Instance()->IsDialogActiveOrQueued()) << "the player doesn't own it";
}

TEST_F(InTheDetails, ALevelUpShowsGemsElseGoldAndPaysAll) {
    const struct {
        Currencies reward;
        std::string shown;
        CurrencyType currency;
    } levelUps[] = {{{.hardCurrency = 10, .softCurrency = 100}, "10", CurrencyType::hardCurrency},
                    {{.softCurrency = 100}, "100", CurrencyType::softCurrency},
                    {{.shardRare = 5}, "", CurrencyType::UNKNOWN}};
    for (const auto& [reward, shown, currency] : levelUps) {
        SCOPED_TRACE(shown);
        const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
        const auto info = std::make_shared<LevelUpInfo>();
        info->previousLevel = 1;
        info->newLevel = 2;
        info->currencyReward = reward;
        DialogDefinition_UpgradeUnit({}, info).EnqueueNow();
        Await("the panel", [] { return Find("LevelUp/Level") != nullptr; });
        EXPECT_EQ(TextAt("LevelUp/Level"), "1");
        ASSERT_EQ(Find("LevelUp/Reward") != nullptr, !shown.empty());
        if (!shown.empty()) {
            const CurrencyAssetSet& assets = CurrencyAssets::GetAssets(currency);
            EXPECT_EQ(TextAt("LevelUp/Reward/Amount"), shown);
            EXPECT_EQ(At("LevelUp/Reward/Icon").GetComponent<engine::Image>()->GetSprite(), assets.UISprite.Get());
        }
        Wait(3);
        EXPECT_EQ(TextAt("LevelUp/Level"), "2");
        Tap("LevelUp/Collect");
        Wait(2);
        EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::softCurrency), gold + reward.softCurrency);
    }
    EXPECT_THAT(AudioController::UndefinedIDs(), testing::IsEmpty());
}

TEST_F(InTheDetails, AGuildIsAskedForCardsByRarityAndDay) {
    SocialDataStore::Instance()->UpdateGuildProfile("owls", {});
    SocialDataStore::Instance()->SetCurrentGuild("owls");
    const struct {
        const char* unitId;
        bool isWeekend, shown, interactable;
    } cases[] = {{"uLancer", false, true, true},
                 {"uDrake", false, true, false},
                 {"uDrake", true, true, true},
                 {"generalBrugnarr", true, false, false}};
    for (const auto& [unitId, isWeekend, shown, interactable] : cases) {
        SCOPED_TRACE(unitId);
        SetDay(isWeekend ? std::chrono::Saturday : std::chrono::Friday);
        Display(unitId);
        ASSERT_EQ(Find("Viewer/Request") != nullptr, shown);
        if (!shown) continue;
        EXPECT_EQ(At("Viewer/Request").GetComponent<StyledButton>()->Interactable(), interactable);
        EXPECT_EQ(Find("Request/RequestInfo") != nullptr, !interactable);
    }
}

TEST_F(InTheDetails, ADragTurnsTheModelAndTheNextOneFacesThePlayerAgain) {
    const auto facing = [] { return Stage().GetLoadedCharacterTransform()->Rotation() * engine::Vec3{0, 0, 1}; };
    const engine::Vec3 before = facing();
    const engine::Vec2 middle = MiddleOf(At("UnitDetails/Viewer"));
    Drag(middle, middle + engine::Vec2{200, 0});
    Wait(3);
    EXPECT_GT(engine::Length(facing() - before), 0.3f);
    Tap("Viewer/Next");
    Wait(1);
    EXPECT_LT(engine::Length(facing() - before), 0.05f);
}

TEST_F(InTheDetails, InARAModelKeepsItsPlaceAndItsTrueSize) {
    engine::Transform& size = Stage().GetStagedCharacter()->FindChild("Pose/Size")->transform();
    size.SetLocalScale({2, 2, 2});
    ARView::Instance().isOn = true;
    Details().OnArActivated();
    Display("uFootman");
    EXPECT_EQ(size.LocalScale().x, 1);
    EXPECT_FALSE(FindInReach("CurrencyOverlay/Options"));
    Details().OnArDeactivated();
    Wait(1);
    EXPECT_EQ(size.LocalScale().x, 2);
    EXPECT_TRUE(FindInReach("CurrencyOverlay/Options"));

    Stage().GetLoadedCharacterTransform()->SetPosition({3, 0, 1});
    Tap("Viewer/Next");
    Wait(1);
    EXPECT_LT(engine::Length(Stage().GetLoadedCharacterTransform()->Position() - engine::Vec3{3, 0, 1}), 1e-4f);
}

TEST_F(InTheDetails, WithoutRoomForItsBundleAModelWaitsUntilAnotherIsAskedFor) {
    const auto* const entry = BundleContents::Instance()->FindBundleForUnitFrontEnd("uLancer");
    const_cast<std::string&>(entry->m_bundleName) = "units/not_on_the_device";
    services::DiskSpace::SetFreeMegabytes(0);
    Display("uLancer");
    EXPECT_TRUE(Stage().IsLoadingCharacter());
    EXPECT_FALSE(Find("Offer/Upgrade"));
    Display("uArcher");
    EXPECT_TRUE(Stage().GetStagedCharacter());
}

TEST_F(InTheDetails, AContainerKnowsItsStats) {
    const UnitContainerFrontEnd& footman = *Details().ActiveFrontendContainer();
    EXPECT_TRUE(footman.IsStatSupported(footman.m_displayedStat));
    EXPECT_TRUE(footman.GetStatForDefinitionByStatType(UnitStatType::Health, false));
    EXPECT_FALSE(footman.GetStatForDefinitionByStatType(UnitStatType::Health, true));
    EXPECT_FALSE(UnitContainerFrontEnd::Find("structureTower")->IsStatSupported(UnitStatType::AttackDamage));
}

}  // namespace
