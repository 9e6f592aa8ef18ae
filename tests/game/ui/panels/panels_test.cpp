/*
 * Builds panels, info panels and tooltips from small JSON trees, steps frames by hand and reads
 * their state back. Panels are sent in and out through their tween calls and must report an
 * arrival or departure just once, however it comes about. The panel manager loads by name, so its
 * list and scene are written as files first. The Tooltips fixture writes one template and one
 * element with a button, and most tooltip tests copy or name that template. Halfway values are
 * read after a fixed count of frames, so a change to the frame step or to a default duration
 * shifts the expected numbers.
 */
#include "engine/canvas/canvas_group.h"
#include "engine/device/input.h"
#include "engine/objects/scene.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/panels/info_panel.h"
#include "game/ui/panels/panel_manager.h"
#include "game/ui/panels/panel_tweener.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tooltips/creators.h"
#include "game/ui/tooltips/layout_variants.h"
#include "game/ui/tweens/kinds/placement.h"
#include "tests/game/ui/test_widgets.h"

namespace {

using Panels = WidgetsTest;
using PanelState = UIPanel::PanelState;

// One tweener here really runs. Beside it stand a null entry, a tween of no length, one on an
// inactive object and one that is switched off midway. The panel must not wait for a report from
// any of these four, or it would stay in TweeningIn for good.
TEST_F(Panels, TweensThatNeverReportCountAsFinished) {
    Make(R"({"place": {"size": [9, 9]}, "components": [
        {"class": "UIPanel", "m_tweeners": ["./", null, "*/Instant", "*/Inactive", "*/CutShort"]}, {"class": "CanvasGroup"},
        {"class": "UIPanelTweener", "m_alphaTweenType": "Linear", "m_scaleTweenType": "Linear", "m_posTweenType": "Linear",
         "m_startScale": 0.5, "m_startPosOffset": [0, -200]}], "children": [
        {"name": "Instant", "components": [{"class": "TweenScale", "m_duration": 0}]},
        {"name": "Inactive", "active": false, "components": [{"class": "TweenScale"}]},
        {"name": "CutShort", "components": [{"class": "TweenScale", "m_duration": 99}]}]})");
    auto& panel = The<UIPanel>();
    int arrivals = 0;
    panel.OnTweenInFinish = [&] { ++arrivals; };
    panel.TweenPanelIn();
    Frames(2);
    EXPECT_EQ(panel.State(), PanelState::TweeningIn);
    // Two frames are half of the tweener's run, so each value is midway: scale 0.5 + (1 - 0.5) / 2
    // = 0.75, offset -200 / 2 = -100, alpha 0.5.
    EXPECT_FLOAT_EQ(panel.transform().LocalScale().x, 0.75f);
    EXPECT_FLOAT_EQ(panel.transform().LocalPosition().y, -100);
    EXPECT_FLOAT_EQ(The<engine::CanvasGroup>().Alpha(), 0.5f);
    // This tween would run for 99, far beyond the frames stepped here. Switching its object off is
    // what lets the panel arrive within the next four.
    m_made->FindChild("CutShort")->SetActive(false);
    Frames(4);
    EXPECT_EQ(panel.State(), PanelState::Shown);
    EXPECT_EQ(arrivals, 1);

    // Puts the tweeners at the far end of the way out beforehand, so TweenPanelOut has nothing to
    // wait for and must reach Hidden without a frame passing.
    panel.Skip(Tweener::Direction::Reverse);
    panel.TweenPanelOut();  // all finish inside the call
    EXPECT_EQ(panel.State(), PanelState::Hidden);
    EXPECT_FALSE(m_made->IsActive());

    panel.TweenPanelIn();
    panel.ShowAndSkip();  // ends that transition without a word
    // These frames give the dropped transition a chance to report late. The count must stay at the
    // 1 of the first run.
    Frames(2);
    EXPECT_EQ(panel.State(), PanelState::Shown);
    EXPECT_EQ(The<engine::CanvasGroup>().Alpha(), 1);
    EXPECT_EQ(arrivals, 1);
}

// Whoever is locked while a panel is there waits for that word.
TEST_F(Panels, TellOnceThatTheyHaveGoneWhicheverWay) {
    // Counts the messages and ignores the panel id, since a single panel exists at a time.
    struct Listener : QM::MessageTarget {
        Listener() { QM::Messaging::AddListener(Messages::OnPanelTransitionOutFinish, this, &Listener::OnGone); }
        void OnGone(const std::string& /*panelId*/) { ++gone; }
        int gone = 0;
    } listener;
    const std::pair<const char*, void (*)(UIPanel&)> ways[] = {
        {"by its tweens", [](UIPanel& panel) { panel.TweenPanelOut(); }},
        {"at once", [](UIPanel& panel) { panel.HideAndReset(false); }},
        {"on its way out",
         [](UIPanel& panel) {
             // Two departures overlap: the tweens have begun when the panel is hidden at once.
             // Together they may send one message, not two.
             panel.TweenPanelOut();
             panel.HideAndReset(true);
         }},
        {"with its scene", [](UIPanel& panel) { engine::DestroyNow(&panel.sceneObject()); }}};
    for (const auto& [name, leave] : ways) {
        auto& panel = MakeWith<UIPanel>(R"({"class": "UIPanel", "m_tweeners": ["./"]}, {"class": "TweenScale"})");
        // Hiding a panel that was never shown must stay silent, or a listener would be told of a
        // departure without an arrival.
        panel.HideAndReset(false);
        EXPECT_EQ(listener.gone, 0) << name << ": it was never shown";
        panel.TweenPanelIn();
        Frames(2);
        // One of the ways destroys the panel's object, so the reference must not be used after
        // this call.
        leave(panel);
        Frames(8);
        // The exchange reads the count and puts it back to 0, so the next way starts afresh even
        // if this check fails.
        EXPECT_EQ(std::exchange(listener.gone, 0), 1) << name;
        // Destroying what is left of a panel that has already gone must not announce it a second
        // time.
        engine::DestroyNow(m_made.Get());
        EXPECT_EQ(listener.gone, 0) << name;
    }
}

TEST_F(Panels, APanelStretchesFromOneAreaToAnother) {
    auto& tween = MakeWith<UIPanelTweener>(
        R"({"class": "RectTransform"}, {"class": "UIPanelTweener", "m_anchorTweenType": "Linear"})");
    // The first two points are the lower and upper anchors at the start, the last two those at the
    // end. Midway the upper one is at 0.5 + (1 - 0.5) / 2 = 0.75 on both axes.
    tween.SetAnchorPointTweenValues({0.5f, 0.5f}, {0.5f, 0.5f}, {0, 0}, {1, 1});
    tween.Play(Tweener::Direction::Forward);
    Frames(2);
    EXPECT_EQ(The<engine::RectTransform>().AnchorMax(), (engine::Vec2{0.75f, 0.75f}));
    // No size beyond the anchors means that the rectangle fills exactly the area between them.
    EXPECT_EQ(The<engine::RectTransform>().SizeDelta(), engine::Vec2{});
}

// Three panels lie in one scene but belong to two groups, so asking for both groups could bring
// the scene in twice.
TEST_F(Panels, AGroupIsLoadedOnceAndTakesItsScenesWithIt) {
    Write("list.json", R"({"asset": "UIPanelList", "m_panels": [
        {"m_panelId": "Buy", "m_sceneName": "Shop", "m_panelGroupId": "shop"},
        {"m_panelId": "Sell", "m_sceneName": "Shop", "m_panelGroupId": "shop"},
        {"m_panelId": "Help", "m_sceneName": "Shop", "m_panelGroupId": "help"}]})");
    Write("scenes/Shop.json",
          R"({"objects": [{"name": "Root", "components": [{"class": "UIPanelRegister"}], "children": [
        {"name": "A", "components": [{"class": "UIPanel", "m_panelId": "Buy"}]},
        {"name": "B", "components": [{"class": "UIPanel", "m_panelId": "Sell"}]},
        {"name": "C", "components": [{"class": "UIPanel", "m_panelId": "Help"}]}]}]})");
    MakeWith<UIPanelLoader>(R"({"class": "UIPanelLoader", "m_panelListsToRegister": ["list"],
        "m_panelGroupsToPreload": ["shop"], "m_panelGroupsToUnloadOnDestroy": ["shop"]})");
    UIPanelManager& panels = *UIPanelManager::Instance();
    // Help is known from the list and counts as loading, although the loader preloads only the
    // other group. Other is in no list, so there is nothing to load.
    EXPECT_EQ(panels.RequestPanel("Help"), UIPanelLoadState::Loading);
    EXPECT_EQ(panels.RequestPanel("Other"), UIPanelLoadState::NotLoaded);
    Frames(3);
    // A single child proves that both groups were served by one load. It is an ASSERT because the
    // next line reads child 0.
    ASSERT_EQ(panels.sceneObject().ChildCount(), 1);
    EXPECT_EQ(panels.sceneObject().Child(0).Name(), "Root [Shop]");
    // Loaded panels stay switched off until someone shows them.
    EXPECT_FALSE(panels.GetPanel("Sell")->sceneObject().IsActive());

    // The loader gives up its group as it is destroyed, and the scene goes with it. Help lay in
    // the same scene, so it has to be loaded again and must not pass for present.
    engine::DestroyNow(m_made.Get());
    EXPECT_EQ(panels.GetPanel("Buy"), nullptr);
    EXPECT_EQ(panels.RequestPanel("Help"), UIPanelLoadState::Loading);
    Frames(3);
    EXPECT_NE(panels.GetPanel("Help"), nullptr);
}

TEST_F(Panels, EachKindOfInfoLineIsACopyOfItsOwnTemplate) {
    Write("gem.svg", R"(<svg width="8" height="8"/>)");
    Make(R"({"place": "fill", "components": [{"class": "UIInfoPanel_QM", "m_subtitleTemplate": "*/Subtitle",
        "m_bodyTextTemplate": "*/Body", "m_imageTemplate": "*/Picture", "m_expandingSpace": "*/Space", "m_prominentButton": "*/Buy",
        "m_allTemplates": ["*/Subtitle", "*/Body", "*/Picture", "*/Space", "*/Buy"]}], "children": [
        {"name": "Subtitle", "place": "fill", "components": [{"class": "UIText"}, {"class": "UIInfoElement_Text", "m_text": "*/Subtitle"}]},
        {"name": "Body", "place": "fill", "components": [{"class": "UIText"}, {"class": "UIInfoElement_Text", "m_text": "*/Body"}]},
        {"name": "Picture", "place": "fill", "components": [{"class": "Image"}, {"class": "UIInfoElement_Image", "m_image": "*/Picture"}]},
        {"name": "Space", "place": "fill", "components": [{"class": "UIInfoElement_Static"}]},
        {"name": "Buy", "place": "fill", "components": [{"class": "UIText"}, {"class": "UIButton_Cor", "m_labelTextObject": "*/Buy"},
            {"class": "UIInfoElement_Button", "m_button": "*/Buy"}]}]})");
    auto& panel = The<UIInfoPanel_QM>();
    auto* const gem = dynamic_cast<engine::Sprite*>(engine::Content::Load("gem"));
    // Without this stop a sprite that failed to load would be null on both sides of the comparison
    // below, and the image check would pass for nothing.
    ASSERT_TRUE(gem);
    panel.AddSubtitle("Gems");
    panel.AddBodyText("They shine.");
    panel.AddImage(gem);
    panel.AddExpandingSpace();
    panel.AddProminentButton("Buy one", {});
    // Lookups by name reach the copies, as the texts handed to the Add calls show.
    EXPECT_EQ(The<UIText>("Subtitle").Text(), "Gems");
    EXPECT_EQ(The<UIText>("Body").Text(), "They shine.");
    EXPECT_EQ(The<engine::Image>("Picture").GetSprite(), gem);
    // Three lines come before the space, which fits a step of 0.1 for each: 3 x 0.1 = 0.3, with no
    // base delay set.
    EXPECT_FLOAT_EQ(The<RevealableUIElement>("Space").RevealDelay(), 0.3f);
    EXPECT_EQ(The<UIText>("Buy").Text(), "Buy one");
}

TEST_F(Panels, AnInfoPanelRevealsItsLinesOneAfterTheOther) {
    Make(R"({"place": "fill", "components": [{"class": "VerticalLayoutGroup", "spacing": 5}, {"class": "UIInfoPanel_QM",
        "m_titleTemplate": "*/Title", "m_normalButton": "*/Go_TEMPLATE", "m_fixedSpace": "*/Gap", "m_allTemplates": ["*/Title", "*/Go_TEMPLATE", "*/Gap"]}],
        "children": [
        {"name": "Title", "place": "fill", "components": [{"class": "UIText"}, {"class": "UIInfoElement_Text", "m_text": "*/Title"}]},
        {"name": "Gap", "place": "fill", "components": [{"class": "LayoutElement"}, {"class": "UIInfoElement_DesiredHeight", "m_layout": "*/Gap"}]},
        {"name": "Go_TEMPLATE", "place": "fill", "components": [{"class": "UIButton_Cor"}, {"class": "TweenScale", "m_delay": 1},
            {"class": "UIInfoElement_Button", "m_button": "*/Go_TEMPLATE"}]}]})");
    auto& panel = The<UIInfoPanel_QM>();
    int clicks = 0;
    panel.SetBaseRevealDelay(0.5f);
    panel.SetSpacing(20);
    panel.AddTitle("Hello");
    panel.AddFixedSpace(30);
    // The two callbacks add 1 and 10, so the sum tells who ran: 1 is Go alone, 10 is Stay alone
    // and 11 is both.
    panel.AddNormalButton("Go", [&] { clicks += 1; });
    panel.AddNormalButton("Stay", [&] { clicks += 10; });
    EXPECT_EQ(The<UIText>("Title").Text(), "Hello");
    EXPECT_EQ(The<engine::LayoutElement>("Gap").MinHeight(), 30);
    // A time below zero is the wait still ahead: base delay 0.5, plus 0.1 each for the title and
    // the gap before it, plus the tween's own delay of 1, makes 1.7.
    EXPECT_FLOAT_EQ(The<Tweener>("Go").GetInternalTime(), -1.7f);
    The<UIButton_Base>("Go").onClick_Enabled().Raise();
    EXPECT_EQ(clicks, 1);

    panel.ClearContentAndReset();
    // Only the holder of the templates is left. They lie in it inactive and with a prefix to their
    // names, ready to be copied for the next content.
    EXPECT_EQ(m_made->ChildCount(), 1);
    EXPECT_FALSE(m_made->FindChild("_Templates/TEMPLATE_Title")->IsActive());
    // The reset also takes back SetSpacing: 5 is the value from the JSON, not the 20 set above.
    EXPECT_EQ(The<engine::VerticalLayoutGroup>().Spacing(), 5);
}

// Tips are made as children of the element in m_made, so paths such as "tip/Bubble" start there,
// and switching the element off switches them off too.
class Tooltips : public WidgetsTest {
protected:
    using Expansion = UIToolTipLayout::ExpansionTypes;
    using Trigger = UIToolTipLayout::TriggerTypes;

    Tooltips() {
        // The border of 20 marks the rounded corners that the arrow must keep clear of. The last
        // test computes with it.
        Write("bubble.svg", R"(<svg width="60" height="60" data-border="20"><rect width="60" height="60"/></svg>)");
        // The bubble's width of 300, the arrows' 20 and the padding of 8 go into the numbers of
        // the last test, so change them together.
        Write("resources/tip.json", R"({"place": {"size": [0, 0]}, "components": [
            {"class": "UIToolTipLayout_Bouncing", "m_tooltipContent": "*/Bubble", "m_text": "*/Text", "m_padding": 8,
             "m_arrow_left": "*/Left", "m_arrow_top": "*/Top", "m_bounceTweenerOrNull": "*/Bob"},
            {"class": "CanvasGroup"}, {"class": "TweenAlpha", "m_duration": 0.25}], "children": [
            {"name": "Bob", "place": "fill", "components": [{"class": "TweenPosition", "m_movement": [1, 5]}]},
            {"name": "Bubble", "place": {"at": "Center", "size": [300, 100]}, "components": [{"class": "Image", "sprite": "bubble", "type": "Sliced"}], "children": [
                {"name": "Text", "place": "fill", "components": [{"class": "UIText"}]},
                {"name": "Left", "place": {"at": "Center", "size": [20, 20]}}, {"name": "Top", "place": {"at": "Center", "size": [20, 20]}}]}]})");
        Make(R"({"place": {"size": [200, 200]}, "components": [{"class": "UIButton_Cor"}]})");
    }

    // Copies the template under the element and ties it to the element's button. It is anchored to
    // the bottom edge and moved 3 to the right. The last two flags are opposites, so a tip that
    // blocks gets false for the final one.
    UIToolTipLayout& Tip(Trigger trigger, bool blocks = false, Expansion expansion = Expansion::Up,
                         float slide = 0.5f) {
        auto& tip = engine::Instantiate(*engine::Resources::Load<UIToolTipLayout>("tip"), m_made.Get());
        tip.Initialise(trigger, expansion, UIToolTipLayout::AnchorTypes::Bottom, slide, {3, 0}, The<UIButton_Base>(),
                       -1, m_made->transform(), {}, blocks, !blocks);
        tip.SetText("Hint");
        return tip;
    }
};

TEST_F(Tooltips, OneIsOpenAtATimeAndABlockingOneKeepsTheRestShut) {
    UIToolTipLayout &first = Tip(Trigger::Manual), &second = Tip(Trigger::Manual), &lesson = Tip(Trigger::Manual, true);
    first.Show();
    second.Show();
    EXPECT_TRUE(!first.IsCurrentlyShown() && second.IsCurrentlyShown());
    lesson.Show();
    Frames(5);
    first.Show();
    // While the blocking tip is open, Show on another has no effect. The second tip was closed by
    // it and has finished leaving within the five frames.
    EXPECT_FALSE(first.IsCurrentlyShown() || second.sceneObject().IsActive());
    // The block must also end when its holder is destroyed without being hidden, or no other tip
    // could open again.
    engine::DestroyNow(&lesson.sceneObject());
    first.Show();
    EXPECT_TRUE(first.IsCurrentlyShown());
    Frames(4);
    first.SkipHide();
    Frames();
    EXPECT_FALSE(first.IsCurrentlyShown() || first.sceneObject().IsActive());
}

// Draws nothing and keeps what the tooltip passes to its spotlight, so that a test can read it.
struct NotingSpotlight : engine::Component, IUISpotlighter {
    static void Describe(engine::TypeBuilder<NotingSpotlight>& type) {
        type.Class<engine::Component>("NotingSpotlight");
    }
    void SetTargetRect(engine::Ref<engine::RectTransform> rect) override { target = rect; }
    void SetTweenDelay(float seconds) override { delay = seconds; }

    engine::Ref<engine::RectTransform> target;
    float delay = 0;
};

TEST_F(Tooltips, OneThatShowsWhenEnabledTakesItsSpotlightAlong) {
    engine::TypeRegistry::Add<NotingSpotlight>();
    auto& tip = MakeWith<UIToolTipLayout_Spotlight>(
        R"({"class": "RectTransform"}, {"class": "NotingSpotlight"}, {"class": "UIText", "text": "Here"},
        {"class": "UIToolTipLayout_Spotlight", "m_spotlighter": "./", "m_text": "./", "m_tooltipContent": "./", "m_trigger": "OnEnabled"})");
    // Nobody calls Show here, as the trigger opens the tip by itself. Target and delay are set
    // before the first frame and must still reach the spotlight.
    tip.SetTarget(The<engine::RectTransform>());
    tip.SetTweenDelay(2);
    Frames(2);
    EXPECT_TRUE(tip.IsCurrentlyShown() && m_made->IsActive());
    EXPECT_TRUE(The<NotingSpotlight>().target && The<NotingSpotlight>().delay == 2);
}

TEST_F(Tooltips, ATapOnTheElementClosesItsOpenTooltip) {
    UIToolTipLayout& tip = Tip(Trigger::OnButtonClick);
    The<UIButton_Base>().onClick_Any().Raise();
    Frames(4);
    ASSERT_TRUE(tip.IsCurrentlyShown());
    // A tap is a press and, a frame later, a click. The tip has to end up closed after the two, so
    // the click must not open it again.
    engine::InputSource::Press(engine::MouseButton::Left);
    Frames();
    The<UIButton_Base>().onClick_Any().Raise();
    Frames(4);
    EXPECT_FALSE(tip.sceneObject().IsActive());
}

TEST_F(Tooltips, OneThatWasTappedOpenEndsWithItsPageAndALessonsStays) {
    for (const Trigger trigger : {Trigger::OnButtonClick, Trigger::Manual}) {
        UIToolTipLayout& tip = Tip(trigger);
        tip.Show();
        Frames(4);
        // Switching the page off and on stands for leaving it and coming back. A tip opened by a
        // tap is gone then, while one with a manual trigger is still there.
        m_made->SetActive(false);
        m_made->SetActive(true);
        Frames();
        EXPECT_EQ(tip.sceneObject().IsActive(), trigger == Trigger::Manual);
    }
}

TEST_F(Tooltips, ASimpleOneSpeaksOnlyWhenAskedTo) {
    auto& creator = MakeWith<UIToolTip_Simple>(R"({"class": "RectTransform"},
        {"class": "UIToolTip_Simple", "m_templateOrNone": "resources/tip", "m_stringID": "STR_HINT", "m_voAudioID": "Hint"})");
    // The creator is given a frame to make its tooltip before CreatedTooltip is used.
    Frames();
    creator.CreatedTooltip()->Show();
    EXPECT_THAT(SoundsAskedFor(), testing::IsEmpty());
    creator.PlayVO();
    EXPECT_THAT(SoundsAskedFor(), testing::ElementsAre("Hint"));
}

TEST_F(Tooltips, OneThatIsOffBeforeItsFirstFrameStaysAway) {
    auto& creator = MakeWith<UIToolTip_Simple>(R"({"class": "RectTransform"},
        {"class": "UIToolTip_Simple", "m_templateOrNone": "resources/tip", "m_stringID": "STR_HINT"})");
    creator.Disable();
    // The tooltip is made even while its creator is disabled, so the pointer can be used in both
    // passes. Show then opens nothing until the creator is enabled.
    for (const bool enabled : {false, true}) {
        if (enabled) creator.Enable();
        Frames();
        creator.CreatedTooltip()->Show();
        EXPECT_EQ(creator.CreatedTooltip()->sceneObject().IsActive(), enabled);
    }
}

TEST_F(Tooltips, TheBubbleGrowsAwayFromItsElementAndTheArrowKeepsClearOfItsCorners) {
    UIToolTipLayout& tip = Tip(Trigger::Manual, false, Expansion::Down, 1);
    tip.Show();
    Frames(2);
    // The lower edge of the element is at -200 / 2 = -100, and the padding of 8 takes the tip to
    // -108. The 3 is the offset given in Tip.
    EXPECT_EQ(tip.transform().Position(), (engine::Vec3{3, -108, 0}));
    // The slide of 1 asks for the very end of the bubble. The arrow's centre must stay a border
    // plus half an arrow away from it, 20 + 10 = 30 of 300, which is 0.1.
    EXPECT_NEAR(The<engine::RectTransform>("tip/Bubble").Pivot().x, 0.1f, 1e-6);
    // The arrow is anchored where the bubble has its pivot, so it stays at the point from which
    // the bubble grows.
    EXPECT_EQ(The<engine::RectTransform>("tip/Bubble/Top").AnchorMin(),
              The<engine::RectTransform>("tip/Bubble").Pivot());
    EXPECT_FALSE(m_made->FindChild("tip/Bubble/Left")->IsActive());
    // The template bobs by +5 upwards. For a tip that opens downwards the vertical part is turned
    // round and the sideways part kept.
    EXPECT_EQ(The<TweenPosition>("tip/Bob").m_movement, (engine::Vec2{1, -5}));
}

}  // namespace
