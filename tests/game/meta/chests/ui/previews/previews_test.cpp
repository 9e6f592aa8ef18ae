/*
 * Checks how a chest's possible contents are described before it is opened: on turning pages, in
 * one list, in a tooltip and in the texts of the store. Preview tests read JSON into
 * GachaPotentialRewards, put a copy of a preview on the home screen with PutAtHome and fill it
 * with Populate. After a short wait Told flattens the visible labels into one string, so order,
 * wording and leftovers are all compared at once. The tooltip and store texts look a chest up by
 * name, so their tests register a GachaDefinition first.
 */
#include "game/core/data/json.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/meta/chests/ui/previews/comet_carousel_helper.h"
#include "game/meta/chests/ui/previews/gacha_details_tooltip.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/online/requests/record.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

class Previews : public FrontEndClient {
protected:
    void SetUp() override { EnterFrontEnd(); }

    // Going through JSON also covers the record reader, for instance a rarity given as the number
    // 2 or as the word "general", and a fractional amount such as 2.5.
    static GachaPotentialRewards Contents(const std::string& json) {
        return ReadRecord<GachaPotentialRewards>(ParseJson(json));
    }
    // On a ground of its own, in the left or right half of the screen.
    template <class Preview>
    static Preview& PutAtHome(const std::string& path, float x, float width) {
        // The panel is copied below the home screen and the preview below the panel, so
        // preview.Parent() is the panel. Moving and sizing that carries the preview along.
        engine::SceneObject& preview = CopyOf(path, &CopyOf("ui/panel", Find("HomeScreen")));
        auto* const rect = engine::RectTransform::Of(*preview.Parent());
        // With both anchors at the centre, the position counts from the middle of the screen and
        // the size delta is the panel's real size. A width of 552 thus gives a panel 624 wide.
        rect->SetAnchorMin({0.5f, 0.5f});
        rect->SetAnchorMax({0.5f, 0.5f});
        rect->SetAnchoredPosition({x, 0});
        rect->SetSizeDelta({width + 72, 800});
        return *preview.GetComponent<Preview>();
    }
    // Its labels that are switched on, in their order, with what is on pages out of view.
    static std::string Told(const engine::SceneObject& object) {
        // Walks the tree depth first, each label's text followed by a semicolon before those of
        // its children. A child that is switched off is left out with all below it, except a page,
        // which is read in any case and put in brackets.
        std::string told;
        if (const auto* const label = object.GetComponent<engine::TextLabel>()) told = label->Text() + ";";
        // A card counts as one word whatever its labels say, so the expected strings don't depend
        // on how a card is drawn.
        if (object.Name() == "Card") return "card;";
        for (const auto& child : object.Children()) {
            const bool isPage = child->Name().starts_with("Page ");
            if (isPage) told += "[";
            if (isPage || child->IsActive()) told += Told(*child);
            if (isPage) told += "]";
        }
        return told;
    }
    void TakePicture(const std::string& name) const {
        if (!pictureFolder.empty()) SavePicture(pictureFolder / (name + ".png"));
    }
};

// The small raised x before an amount. Told returns markup as it is, so this must match the
// widgets' text character for character.
constexpr const char* c_small = "<size=80%><voffset=0.2em>x</voffset></size>";
// Holds the awkward cases together: runes with only a random range and a unit that doesn't exist,
// neither of which may appear; an average of 2.5 cards, shown as 2; a chance of 0.004, shown as 1%
// and not as 0%; and a set with two alternatives at 50% each.
const std::string c_mixed = R"({"gachaTier": 3,
    "currencies": {"hardCurrency": {"guaranteed": 2}, "softCurrency": {"guaranteed": 1200}, "runes": {"randomRange": 5}},
    "cardDropSets": {
        "common": [{"rarity": 0, "guaranteed": 10, "probability": 1}],
        "rare": [{"rarity": 1, "guaranteed": 2.5, "probability": 1}],
        "epic": [{"rarity": 2, "guaranteed": 1, "probability": 0.004}],
        "unknown": [{"unitId": "noSuchUnit", "guaranteed": 1, "probability": 0.5}],
        "best": [{"rarity": "general", "guaranteed": 1, "probability": 0.5},
                 {"unitId": "uArcher", "guaranteed": 3, "probability": 0.5}]}})";

TEST_F(Previews, AMixedChestLiesOnPagesOrInOneList) {
    auto& pages = PutAtHome<GachaRewardsPreview>("frontend/chests/previews/pages", -480, 552);
    auto& list = PutAtHome<GachaRewardsPreview_Simple>("frontend/chests/previews/list", 400, 800);
    const std::string x = c_small;
    for (int time = 0; time < 2; ++time) {  // filled again, it shows the same
        pages.Populate(Contents(c_mixed));
        list.Populate(Contents(c_mixed));
        Wait(0.2);
        // The named card from the "best" set leads the first page, followed by the sure rewards,
        // with gold before gems although the JSON has them the other way round. The epic chance
        // and the choice between alternatives get a page each.
        EXPECT_EQ(Told(At("Pages")), "[card;ARCHER;50% Common card;You get;1,200;2;" + x + "10;" + x + "2;]" +
                                         "[1% chance of;" + x + "1;][Plus one of these;" + x + "1;or;]");
        // The list has the same order without pages, and puts the card's amount, x3, in front of
        // its name.
        EXPECT_EQ(Told(list.sceneObject()),
                  "card;<size=80%><voffset=0.2em><cspace=0.4em>x</cspace></voffset></size>3;ARCHER;50% chance;You get;"
                  "1,200;2;" +
                      x + "10;" + x + "2;1% chance of;" + x + "1;Plus one of these;" + x + "1;or;");
    }
    EXPECT_EQ(pages.GachaTier(), 3);
    TakePicture("mixed");
}

// The first text comes from the contents themselves and serves as the measure. Filling in another
// chest in between makes sure that SetItem really writes the text again, and SetItem with null
// must leave it standing.
TEST_F(Previews, ShowWhatARewardOpens) {
    auto& list = PutAtHome<GachaRewardsPreview_Simple>("frontend/chests/previews/list", 400, 800);
    const RewardItem comet = StoreManager::Instance()->GetStoreItem("shopComet1")->RewardItems().front();
    list.Populate(comet.GetGachaGuaranteedContents());
    Wait(0.2);
    const std::string expected = Told(list.sceneObject());
    list.Populate(Contents(c_mixed));
    list.SetItem(&comet);
    list.SetItem(nullptr);
    Wait(0.2);
    EXPECT_EQ(Told(list.sceneObject()), expected);
}

TEST_F(Previews, ASureCardAndASureGeneralComeFirst) {
    const std::string named = R"({"gachaTier": 1, "currencies": {"softCurrency": {"guaranteed": 50}},
        "specificUnitChance": {"unitId": "uArcher", "chance": 1, "amount": 3}})";
    // A general in a drop set with probability 1, so it is a sure reward, unlike the one in
    // c_mixed at 0.5.
    const std::string general = R"({"gachaTier": 1, "currencies": {"softCurrency": {"guaranteed": 50}},
        "cardDropSets": {"general": [{"rarity": "general", "guaranteed": 1, "probability": 1}]}})";
    auto& pages = PutAtHome<GachaRewardsPreview>("frontend/chests/previews/pages", -480, 552);
    auto& list = PutAtHome<GachaRewardsPreview_Simple>("frontend/chests/previews/list", 400, 800);
    for (int time = 0; time < 2; ++time) {  // what was shown before has gone
        pages.Populate(Contents(named));
        list.Populate(Contents(named));
        Wait(0.2);
        TakePicture("sure_card");
        // A chance of 1 goes without a percentage on the pages, where c_mixed gives "50% Common
        // card". The list below writes "100% chance" all the same.
        EXPECT_EQ(Told(At("Pages")), "[card;ARCHER;Common card;You get;50;]");
        EXPECT_EQ(Told(list.sceneObject()),
                  "card;<size=80%><voffset=0.2em><cspace=0.4em>x</cspace></voffset></size>3;ARCHER;100% chance;You get;"
                  "50;");
        pages.Populate(Contents(general));
        list.Populate(Contents(general));
        Wait(0.2);
        TakePicture("sure_general");
        EXPECT_EQ(Told(At("Pages")), std::string("[") + c_small + "1;You get;50;]") << "large, before the rest";
        // Here the two previews differ: the list keeps the general behind the gold, where the
        // pages put it first.
        EXPECT_EQ(Told(list.sceneObject()), std::string("You get;50;") + c_small + "1;");
    }
}

TEST_F(Previews, PagesTurnByASwipeAndByThemselves) {
    auto& pages = PutAtHome<GachaRewardsPreview>("frontend/chests/previews/pages", -480, 552);
    pages.Populate(Contents(c_mixed));
    const auto page = [] { return Find("Pages")->GetComponentBelow<GachaRewardsPreviewPage>()->sceneObject().Name(); };
    // Drags from the middle of the preview and reads the page name straight afterwards, so the
    // turn has to be complete when the drag ends.
    const auto swipe = [&](engine::Vec2 way) {
        const engine::Vec2 middle = MiddleOf(pages.sceneObject());
        Drag(middle, middle + way);
        return page();
    };
    Wait(0.2);
    EXPECT_EQ(page(), "Page 1");
    EXPECT_EQ(swipe({-150, 0}), "Page 2");
    TakePicture("page_2");
    EXPECT_EQ(swipe({-150, 0}), "Page 3");
    TakePicture("page_3");
    // Pages go round in both directions: a swipe to the left leads from page 3 to page 1, and one
    // to the right from page 1 back to page 3. An upright swipe turns nothing.
    EXPECT_EQ(swipe({-150, 0}), "Page 1");
    EXPECT_EQ(swipe({150, 0}), "Page 3");
    EXPECT_EQ(swipe({0, 150}), "Page 3");
    // No finger is down; within 4.1 s the preview turns by itself, again from the last page to the
    // first.
    Wait(4.1);
    EXPECT_EQ(page(), "Page 1");

    const engine::Vec2 middle = MiddleOf(pages.sceneObject());
    // Both touches are handed to the input with no frame and no move between them. The swipe has
    // to be recognised from where the finger began and ended, here 150 to the left, which leads
    // from page 1 to page 2.
    engine::InputSource::Finger({.phase = engine::TouchPhase::Began, .position = middle});
    engine::InputSource::Finger({.phase = engine::TouchPhase::Ended, .position = middle - engine::Vec2{150, 0}});
    Wait(0.2);
    EXPECT_EQ(page(), "Page 2") << "all its way in one slow frame";
}

TEST_F(Previews, ATooltipTellsWhatAKindHoldsUntilTheNextPress) {
    // Registers the mixed contents as the only tier of MatchWinGold, since ShowGacha is given just
    // the name of a kind.
    GachaDefinitions::Instance().AddOrUpdateGachaDefinition(
        ReadRecord<GachaDefinition>(ParseJson(R"({"gachaBoxType": "MatchWinGold", "dropByTier": [)" + c_mixed + "]}")));
    GachaDetailsTooltip& tooltip = *GachaDetailsTooltip::Instance();
    // Shows the tooltip beside the news button and reports whether it can be seen after 0.5 s. A
    // kind without a definition must leave it hidden.
    const auto show = [&](const std::string& kind) {
        tooltip.ShowGacha(kind, engine::RectTransform::Of(At("OpenNews")), CorvaneTooltip::TooltipPlacement::Right,
                          CorvaneTooltip::TooltipPlacement::Left);
        Wait(0.5);
        return tooltip.IsVisible();
    };
    EXPECT_FALSE(show("noSuchChest"));
    EXPECT_TRUE(show("MatchWinGold"));
    EXPECT_FALSE(Told(At("Pages")).empty());
    TakePicture("tooltip");
    // The press itself hides the tooltip, not the release. Its pages are looked for only 0.5 s
    // after the release and must be gone by then.
    Finger(engine::TouchPhase::Began, {640, 300});
    EXPECT_FALSE(tooltip.IsVisible());
    Finger(engine::TouchPhase::Ended, {640, 300});
    Wait(0.5);
    EXPECT_FALSE(Find("Pages"));
}

TEST_F(Previews, AChestInTheStoreNamesItsBestDrop) {
    const auto& colors = *dynamic_cast<RarityColors*>(engine::Content::Load("ui/rarity_colors"));
    // Makes a store item whose chest has the given drop sets. Each call registers them under the
    // same name, "Sold", and the item refers to the chest by that name alone. Use an item before
    // calling this again, or it describes the later contents.
    const auto sold = [](const std::string& dropSets) {
        GachaDefinitions::Instance().AddOrUpdateGachaDefinition(ReadRecord<GachaDefinition>(
            ParseJson(R"({"gachaBoxType": "Sold", "dropByTier": [{"cardDropSets": )" + dropSets + "}]}")));
        RewardItem chest;
        chest.SetInstantGachaBoxId("Sold");
        StoreItem item;
        item.SetRewardItems({chest});
        return item;
    };
    const std::string epic = R"("epic": [{"rarity": 2, "guaranteed": 1, "probability": 1}])";
    const std::string legendary = R"("best": [{"rarity": 3, "guaranteed": 1, "probability": 0.6}])";
    const std::string named = R"("named": [{"unitId": "uArcher", "guaranteed": 3, "probability": 0.004}])";
    EXPECT_EQ(CometCarouselHelper::GetCarouselDescription(sold("{" + epic + "}"), colors),
              "Always holds: <color=#B45CFF>Epic</color>");
    // The rarer card is named even though it is the less certain one: legendary at 0.6 goes before
    // epic at 1, and "Always holds" turns into "May hold".
    const StoreItem both = sold("{" + epic + "," + legendary + "}");
    EXPECT_EQ(CometCarouselHelper::GetCarouselDescription(both, colors), "May hold: <color=#FFE066>Legendary</color>");
    EXPECT_EQ(CometCarouselHelper::GetCometDropDescription(both),
              "With some luck you will find legendary cards in this comet.");
    // A chance for one particular unit is told as a number, and 0.004 again reads as 1%.
    EXPECT_EQ(CometCarouselHelper::GetCarouselDescription(sold("{" + named + "}"), colors),
              "1% chance of a special card!");
    EXPECT_EQ(CometCarouselHelper::GetOrderedUnitIds(sold("{" + named + "}")), std::vector<std::string>{"uArcher"});

    const auto commons =
        CometCarouselHelper::GetOrderedUnitIds(sold(R"({"all": [{"rarity": 0, "guaranteed": 9, "probability": 1}]})"));
    // A drop set that gives only a rarity yields five entries and then the name of the rarity
    // itself.
    ASSERT_EQ(commons.size(), 6u);
    EXPECT_EQ(commons.back(), "common");
    EXPECT_TRUE(CometCarouselHelper::GetOrderedUnitIds("unknown").empty());
    EXPECT_EQ(CometDefinition::Get("ShopComet1").LocalizedCategory(), "Store");
    // An id the store doesn't know gives an empty text, as it gives an empty list above.
    EXPECT_EQ(CometCarouselHelper::GetCarouselDescription("unknown", colors), "");
    EXPECT_EQ(CometCarouselHelper::GetCarouselDescription("shopComet1", colors),
              "Always holds: <color=#FF9440>Rare</color>");
}

TEST_F(Previews, EachWidgetWritesItsNumbersAsItIsTold) {
    using Currency = ContentInfoCurrency;
    using X = ContentInfoWidget::XFormat;
    engine::SceneObject& home = At("HomeScreen");
    auto& currency = *CopyOf("frontend/chests/previews/currency", &home).GetComponent<Currency>();
    // Shows 12500 in each row while the format chooses what stands around the number, x what
    // stands before it, and separators whether it is written as 12,500.
    const struct {
        CurrencyType type;
        Currency::NumberFormat format;
        X x;
        bool separators;
        const char* text;
    } amounts[] = {
        {CurrencyType::hardCurrency, Currency::NumberFormat::NumberOnly, X::SmallXLow, true,
         "<size=80%>x</size>12,500"},
        {CurrencyType::hardCurrency, Currency::NumberFormat::NumberOnly, X::Plus, false, "+12500"},
        {CurrencyType::softCurrency, Currency::NumberFormat::NumberAndSmallShardType, X::NoX, false, "12500"},
        {CurrencyType::shardEpic, Currency::NumberFormat::NumberAndSmallShardType, X::JustX, false,
         "x12500\n<size=55%>EPIC</size>"},
        {CurrencyType::softCurrency, Currency::NumberFormat::Full, X::NoX, true, "12,500 GOLD"},
        {CurrencyType::softCurrency, Currency::NumberFormat::Icon, X::JustX, true,
         "<sprite=\"CorvaneCurrency\" name=\"softCurrency\">x12,500"}};
    // One widget serves all rows, so each Init must also clear what the row before left behind.
    // The EPIC line of the shard row, for example, mustn't show under the gold after it.
    for (const auto& amount : amounts) {
        currency.Init(amount.type, 12500, amount.format, amount.x, Currency::SubtitleMode::Best, amount.separators);
        EXPECT_EQ(Told(currency.sceneObject()), std::string(amount.text) + ";");
    }

    auto& cards = *CopyOf("frontend/chests/previews/stack", &home).GetComponent<ContentInfoGachaCard>();
    // An average of 2.5 becomes the range 2-3 here, while the previews show a single number.
    cards.Init(UnitStackType::general, DroppableUnitStack(2.5f), false, X::NoX,
               ContentInfoGachaCard::SubtitleMode::NoSubtitle, false, RarityColors::SpriteType::Standard);
    EXPECT_EQ(Told(cards.sceneObject()), "GENERALS: 2-3;");
    // Without a stack type Init changes nothing: the earlier text stays and the 7 doesn't appear.
    cards.Init(std::nullopt, 7, true, X::NoX, ContentInfoGachaCard::SubtitleMode::NoSubtitle);
    EXPECT_EQ(Told(cards.sceneObject()), "GENERALS: 2-3;");

    auto& named = *CopyOf("frontend/chests/previews/named_card", &home).GetComponent<ContentInfoUnitChance_OLD>();
    // The previews leave an unknown unit out, but this widget writes its id in a placeholder, with
    // the chance still in front.
    named.Init("noSuchUnit", 1, 0.5f, ContentInfoUnitChance_OLD::NumberFormat::PercentageAndWordAndUnitName, X::NoX,
               ContentInfoUnitChance_OLD::SubtitleMode::UnitName);
    EXPECT_EQ(Told(named.sceneObject()), "card;50% #CHANCE# : [unknown unit: noSuchUnit];");
}

}  // namespace
