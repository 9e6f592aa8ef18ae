/*
 * Puts store widgets on the home screen, fills them through Init with an id and reads back what
 * the player would see. Texts and buttons are reached by paths that start with the name of the
 * copied object. The same widget is filled again with other ids, so each Init has to replace what
 * the one before it showed.
 */
#include "game/frontend/rewards/content_info_instant_gacha.h"
#include "game/meta/store/ui/widgets/simple_virtual_good_display.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

class SingleGoods : public FrontEndClient {
protected:
    void SetUp() override { EnterFrontEnd(); }
    template <class Widget>
    static Widget& AtHome(const std::string& path) {
        return *CopyOf(path, Find("HomeScreen")).GetComponent<Widget>();
    }
};

TEST_F(SingleGoods, ShowTheirNameAndPriceAndLeadToTheirDetails) {
    auto& good = AtHome<SimpleVirtualGoodDisplay>("frontend/store/widgets/good");
    const std::string path = good.sceneObject().Name();
    const struct {
        const char *id, *title, *price, *details;
        // Whether the tile has a Tier child after Init: the comet does and the spell pack does
        // not, although both use the same tile.
        bool tellsRealm;
    } goods[] = {{"shopComet1", "Ember Comet", "60", "DLG_StoreItemDetails_Comet", true},
                 {"spellPack", "Book of spells", "120", "DLG_StoreItemDetails_Pack", false}};
    for (const auto& expected : goods) {  // one after the other, in the same tile
        good.Init(expected.id, false);
        Wait(0.2);
        EXPECT_EQ(TextAt(path + "/Title"), expected.title);
        EXPECT_THAT(TextAt(path + "/Buy/AppearanceRoot/Caption/Label"), testing::EndsWith(expected.price));
        EXPECT_EQ(Find(path + "/Tier") != nullptr, expected.tellsRealm);
        // For the spell pack both buttons lead to the same dialog. Without the Escape between
        // them, the wait after Info could be met by the dialog that Buy had opened.
        Tap(path + "/Buy");
        Await("its details", [&] { return Dialog() == expected.details; });
        PressEscape();
        Tap(path + "/Info");
        Await("what is in it", [] { return Dialog() == "DLG_StoreItemDetails_Pack"; });
        PressEscape();
    }
    good.Init("no such good", false);
    EXPECT_FALSE(good.sceneObject().IsActive());
}

TEST_F(SingleGoods, ACometAmongRewardsHasItsNameAndPicture) {
    const auto& comet = AtHome<ContentInfoInstantGacha>("frontend/store/widgets/chest");
    const auto picture = [&] {
        return comet.sceneObject().FindChild("Picture")->GetComponent<engine::Image>()->GetSprite();
    };
    comet.Init("MatchWinGold");
    const engine::Sprite* const gold = picture();
    EXPECT_EQ(TextAt(comet.sceneObject().Name() + "/Name"), "Golden Comet");
    comet.Init("MatchWinSilver");
    EXPECT_EQ(TextAt(comet.sceneObject().Name() + "/Name"), "Silver Comet");
    // Only a change of sprite is checked, by comparing pointers, not which picture belongs to
    // which comet.
    EXPECT_NE(picture(), gold);
}

}  // namespace
