/*
 * Runs data bindings and calls to action on whole objects made from JSON. Bound puts a view beside
 * a DataBinding that reads the view's Data and writes a target, mostly a member of the child
 * Widget. Show stores a value and marks the bindings, and the next frame carries it to the target,
 * so a test runs Frames between showing a value and looking for it. Calls to action go from a
 * message through the manager to the objects an element names.
 */
#include "game/ui/input/buttons/button.h"
#include "game/ui/layout/call_to_action.h"
#include "game/ui/text/data_binding_manager.h"
#include "tests/game/ui/test_widgets.h"

namespace {

// A source that counts its reads, so a test can tell how often a binding was refreshed. Input
// writes the field that Data reads, but through Show, so a binding with Input as its target marks
// itself again.
class TreasureView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<TreasureView>& type) {
        type.Class<DataBindingView>("TreasureView");
        type.Member("Data", &TreasureView::Data);
        type.Member("Input", &TreasureView::m_data, &TreasureView::Show);
    }
    engine::Value Data() const {
        ++reads;
        return m_data;
    }
    void Show(const engine::Value& data) {
        m_data = data;
        RefreshBindings();
    }
    mutable int reads = 0;

private:
    engine::Value m_data;
};

class DataBindingTest : public WidgetsTest {
protected:
    DataBindingTest() { engine::TypeRegistry::Add<TreasureView>(); }

    // The target is pasted in as raw JSON, so it brings its own quotes or is a whole object.
    // Without fields a comma is left before the brace, which the content reader has to accept. The
    // view returned is the one on the root; Widget has another, with no binding beside it.
    TreasureView& Bound(const std::string& target, const std::string& fields = "") {
        Make(R"({"components": [{"class": "TreasureView"},
                    {"class": "DataBinding", "m_source": "./.Data", "m_target": )" +
             target + "," + fields + R"(}],
                 "children": [{"name": "Widget", "components": [{"class": "RectTransform"}, {"class": "UIText", "text": "old"},
                    {"class": "CanvasGroup"}, {"class": "UIButton_Cor"}, {"class": "TreasureView"}]}]})");
        return The<TreasureView>();
    }
};

// The refresh on enabling is turned off, so the count starts at 0 and a mark on Widget's view must
// not make the root view be read.
TEST_F(DataBindingTest, ThreeMarksGiveOneRefreshAndNoneGivesNone) {
    DataBindingManager::Init();
    TreasureView& view = Bound(R"("./Widget.text")", R"("m_autoRefreshOnEnable": false)");
    The<TreasureView>("Widget").Show(1);
    Frames();
    EXPECT_EQ(view.reads, 0);
    EXPECT_TRUE(DataBindingManager::Instance()->HasAnyDataBindingPendingRefresh());

    // The three marks fall into one frame and become one read, which sees the last value, 3. The
    // two further frames find nothing to do.
    for (int gold : {1, 2, 3}) view.Show(gold);
    Frames(3);
    EXPECT_EQ(view.reads, 1);
    EXPECT_EQ(The<UIText>("Widget").Text(), "3");
    EXPECT_FALSE(DataBindingManager::Instance()->HasAnyDataBindingPendingRefresh());

    The<DataBinding>().SetEnabled(false);
    view.Show(4);
    Frames();
    EXPECT_EQ(view.reads, 1);
}

// Nobody calls Show here: each refresh writes Input, which marks the binding again. Three frames
// give exactly three reads; a mark served in the same frame would never come to an end.
TEST_F(DataBindingTest, AMarkMadeDuringTheRefreshWaitsForTheNextFrame) {
    TreasureView& view = Bound(R"("./.Input")");
    view.reads = 0;
    Frames(3);
    EXPECT_EQ(view.reads, 3);
}

TEST_F(DataBindingTest, ValuesAreFormattedAndConvertedForTheirTarget) {
    // The Percent formatter takes its pattern from this text: 0.456 becomes 46 and is shown as
    // "46%".
    WriteTexts(R"(<Str ID="STR_PERCENTAGE" Loc="{0}%"/>)");
    using namespace std::string_literals;
    const engine::Color red{1, 0, 0, 1}, blue{0, 0, 1, 1};
    const engine::Gradient gradient{{{0, red}, {1, blue}}};
    // The edges are a share above 1 held at 100%, a number beyond the int range giving -1, 2.7
    // rounded to 3, and unreadable or empty data giving an alpha of 1. The long integer is 2^53 +
    // 1, which a double can't hold, so it comes out right only if it stays an integer.
    const struct {
        engine::Value data;
        std::string formatter, member;
        engine::Value shown;
    } cases[] = {
        {1234.56f, "FixedPoint1", "text", "1234.6"s},
        {1234.5f, "Numeric2", "text", "1,234.50"s},
        {std::int64_t{9'007'199'254'740'993}, "NumericInt", "text", "9,007,199,254,740,993"s},
        {0.456f, "Percent", "text", "46%"s},
        {1.7f, "Percent", "text", "100%"s},
        {5, "NegateInt", "text", "-5"s},
        {false, "NegateBool", "text", "True"s},
        {{}, "NumericInt", "text", ""s},
        {-0.25f, "NegateFloat", "alpha", 0.25f},
        {"0.5"s, "None", "alpha", 0.5f},
        {"half"s, "None", "alpha", 1.0f},
        {{}, "None", "alpha", 1.0f},
        {2.7f, "None", "styleColorIndex", 3},
        {1e30, "None", "styleColorIndex", -1},
        {gradient, "GradientStart", "color", red},
        {gradient, "GradientEnd", "color", blue},
        {"FALSE"s, "None", "Interactable", false},
        {0, "None", "active", false},
    };
    for (const auto& [data, formatter, member, shown] : cases) {
        Bound("\"./Widget." + member + '"', R"("m_formatterID": ")" + formatter + '"').Show(data);
        Frames();
        EXPECT_TRUE(The<DataBinding>().Target().GetValue() == shown)
            << formatter << " " << member << " " << data.index();
    }
}

// The visual state follows only if the button's setter runs; writing the bare field would leave it
// as it was.
TEST_F(DataBindingTest, ATargetIsWrittenThroughItsSetter) {
    Bound(R"("./Widget.m_interactable")").Show(false);
    Frames();
    EXPECT_EQ(The<UIButton_Cor>("Widget").VisualState(), ButtonVisualState::Inactive);
}

TEST_F(DataBindingTest, NoValueHidesAnObjectHoweverItIsNamed) {
    for (const char* target :
         {R"({"m_component": "./Widget:UIText", "m_propName": "active"})", R"("./Widget.active")"}) {
        // Making the object with an empty value has already hidden Widget. The true shown here
        // arrives with the frame, so the first check still finds it inactive.
        Bound(target).Show(true);
        EXPECT_FALSE(m_made->FindChild("Widget")->IsActive()) << target;
        Frames();
        EXPECT_TRUE(m_made->FindChild("Widget")->IsActive()) << target;
    }
}

TEST_F(DataBindingTest, ContentThatNamesAnUnknownOrUnwritableMemberIsAtFault) {
    using testing::HasSubstr;
    // The first name doesn't exist, the second is a member of Widget's view that was described
    // without a setter.
    for (const std::string member : {"txet", "Data"}) {
        Bound("\"./Widget." + member + '"');
        // Taking the errors out is needed, as the fixture's destructor fails the test on any that
        // are left. Exactly one message may come, naming both the field and the member.
        EXPECT_THAT(std::exchange(m_errors, {}), testing::ElementsAre(AllOf(HasSubstr("m_target"), HasSubstr(member))));
    }
}

// --- Calls to action

class NewCardsManager : public CallToActionManager_QM {
public:
    static void Describe(engine::TypeBuilder<NewCardsManager>& type) {
        type.Class<CallToActionManager_QM>("NewCardsManager");
    }
    using CallToActionManager_QM::ApplyAndNotify;

private:
    void AddListeners() override { Messaging::AddListener("OnNewCard", this, &NewCardsManager::OnNewCard); }
    void OnNewCard() { ListenerCallback(); }
    void SetupDict() override { m_toChangeDict["Quests"] = {.m_isSeen = true}; }
    // Cards is showing but not seen, while Quests is seen but not showing. An element with both
    // keys must therefore not take the one's seen flag for the other's.
    void UpdateCTA() override { m_toChangeDict["Cards"] = {.m_isShowing = true}; }
};

TEST_F(DataBindingTest, ACallToActionIsMarkedUntilAnElementOfThatOneKeyWasSeen) {
    Make(
        R"({"components": [{"class": "CallToActionElement_QM", "ids": ["Cards", "Quests"], "m_CTAObj": "./Glow", "m_unseenObj": "./New"}],
             "children": [{"name": "Glow"}, {"name": "New"},
                          {"name": "Tab", "components": [{"class": "CallToActionElement_QM", "ids": ["Cards"]}]}]})");
    const engine::SceneObject &glow = *m_made->FindChild("Glow"), &unseen = *m_made->FindChild("New");
    EXPECT_FALSE(glow.IsActive());  // nobody to ask yet

    auto& manager = engine::SceneObject::New().AddComponent<NewCardsManager>();
    Frames();
    Messaging::Dispatch("OnNewCard");
    // Switching off an element with two keys doesn't count as seeing them, so New is still active
    // afterwards.
    The<CallToActionElement_QM>().SetEnabled(false);
    The<CallToActionElement_QM>().SetEnabled(true);
    EXPECT_TRUE(glow.IsActive() && unseen.IsActive());

    // Tab has Cards as its only key, so hiding it marks Cards as seen. After the manager has
    // notified, New goes away but Glow stays, because Cards is still showing.
    m_made->FindChild("Tab")->SetActive(false);
    manager.ApplyAndNotify();
    EXPECT_TRUE(glow.IsActive());
    EXPECT_FALSE(unseen.IsActive());
}

}  // namespace
