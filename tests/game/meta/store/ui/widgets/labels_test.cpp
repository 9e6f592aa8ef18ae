/*
 * Copies one label widget onto a tile in the front end and compares the text it shows for several
 * goods in turn. The goods all go through Init on the same widget, and the visible text is
 * flattened into one string, so a label left over from the good before makes the comparison fail.
 */
#include "game/meta/store/ui/widgets/promotional_labels.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/meta/store/ui/goods.h"

namespace {

class Labels : public FrontEndClient {
protected:
    void SetUp() override { EnterFrontEnd(); }

    // Over a tile, in the middle of the screen.
    static PromotionalLabels& OnATile() {
        engine::SceneObject& tile = CopyOf("ui/shape", Find("HomeScreen"));
        auto* const rect = engine::RectTransform::Of(tile);
        rect->SetAnchorMin({0.5f, 0.5f});
        rect->SetAnchorMax({0.5f, 0.5f});
        rect->SetSizeDelta({776, 420});
        tile.GetComponent<engine::Image>()->SetColor({0.2f, 0.25f, 0.5f, 1});
        return *CopyOf("frontend/store/widgets/labels", &tile).GetComponent<PromotionalLabels>();
    }
    // Depth first, an object's own text before that of its children, each text closed by a
    // semicolon. An inactive object ends the walk for its whole branch, and a child named Card is
    // skipped with everything beneath it.
    static std::string Told(const engine::SceneObject& object) {
        if (!object.IsActive()) return {};
        const auto* const label = object.GetComponent<engine::TextLabel>();
        std::string told = label ? label->Text() + ";" : "";
        for (const auto& child : object.Children()) {
            if (child->Name() != "Card") told += Told(*child);
        }
        return told;
    }
    void TakePicture(const std::string& name) const {
        if (!pictureFolder.empty()) SavePicture(pictureFolder / (name + ".png"));
    }
};

TEST_F(Labels, ShowOneItemAfterTheOther) {
    PromotionalLabels& labels = OnATile();
    const auto pack = Good(R"({"shortCode": "packA", "tags": ["pack", "lbl_new", "lbl_hot", "value_x2.5"]})",
                           R"([{"unitId": "uFootman", "amountToGive": 20}, {"unitId": "hRanger", "amountToGive": 2},
                               {"currencyType": "softCurrency", "amountToGive": 1200}])");
    const auto gold =
        Good(R"({"shortCode": "softCurrency1"})", R"([{"currencyType": "softCurrency", "amountToGive": 6500}])");
    const auto pass = Good(R"({"shortCode": "vipPass", "tags": ["vipPass"]})", R"([{"flag": "vip"}])");
    // At the first tier: 14 common and 5 rare cards for sure, and 150 gold.
    const auto comet = Good(R"({"shortCode": "shopComet1", "tags": ["comet"]})",
                            R"([{"instantGachaBoxId": "ShopComet1", "amountToGive": 1}])");
    // The pack comes first and last, so its labels must also return after a good that shows none.
    // The comet's x19 is the sum of its 14 common and 5 rare cards.
    const std::pair<StoreItemPtr, const char*> cases[] = {
        {pack, "x20;x2;x1,200;New;Hot;x2.5;"},
        {gold, R"(<sprite="CorvaneCurrency" name="softCurrency"> x6,500;)"},
        {comet, "x19;x150;"},
        {pass, ""},
        {pack, "x20;x2;x1,200;New;Hot;x2.5;"}};
    for (const auto& [item, told] : cases) {
        labels.Init(item);
        Wait(0.2);
        EXPECT_EQ(Told(labels.sceneObject()), told) << item->StoreId();
        TakePicture("labels_" + item->StoreId());
    }
    // A null item is valid input and must switch off the widget's own object. Told could not show
    // that, since it gives an empty text for the pass too.
    labels.Init(nullptr);
    EXPECT_FALSE(labels.sceneObject().IsActive());
}

}  // namespace
