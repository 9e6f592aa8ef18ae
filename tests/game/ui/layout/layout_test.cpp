#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/objects/scene.h"
#include "game/ui/layout/configurable_layout_groups.h"
#include "game/ui/layout/device_size_canvas_scaler.h"
#include "game/ui/layout/safezone_manager.h"
#include "game/ui/scrolling/hint_arrows.h"
#include "game/ui/scrolling/infinite_auto_scroller.h"
#include "game/ui/scrolling/snap_element_to_top.h"
#include "tests/game/ui/test_widgets.h"

namespace {

using Layouts = WidgetsTest;

TEST_F(Layouts, ElementsDodgeOnlyWhileSafeZonesAreOn) {
    engine::Device::Current().screenWidth = 2000;
    engine::Device::Current().screenHeight = 1000;
    Write("phone.json", R"({"asset": "SafezoneDevicePreset"})");
    engine::SceneObject& kept = engine::SceneObject::New();
    engine::Scenes::Persist(kept);
    Make(
        R"({"children": [{"components": [{"class": "SafezoneManager", "m_preset": "phone", "m_visualizationUI": {"RightNotch": "*/Notch"}}]},
        {"name": "Notch", "place": "fill"},
        {"name": "Menu", "place": "fill", "components": [{"class": "Canvas"}], "children": [
        {"name": "Early", "place": "fill", "components": [{"class": "SafezoneAdjustment", "m_adjustmentMode": "PositionSlide"}]},
        {"name": "Late", "active": false, "place": "fill", "components": [
            {"class": "SafezoneAdjustment", "m_adjustmentMode": "PositionSlide"},
            {"class": "SafezoneAdjustment", "m_adjustmentMode": "AnchorInset", "m_insetDirection": "FromBottom"},
            {"class": "SafezoneAdjustment", "m_adjustmentMode": "PositionSlide", "m_slideDirection": "Up", "m_dodgeMode": "DodgeNotch"},
            {"class": "SafezoneAdjustment", "m_adjustmentMode": "AnchorInset", "m_insetDirection": "FromRight", "m_dodgeMode": "DodgeCorners"},
            {"class": "iPhoneXAdjustRectTransform", "m_anchoredPositionOffset": [0, 7]}]}]}]})",
        &kept);
    Frames();
    EXPECT_EQ(The<engine::RectTransform>("Notch").AnchorMin(), (engine::Vec2{0.95f, 0.3f}));
    SafezoneManager::Instance()->SetSafeZonesActive(true);
    m_made->FindChild("Menu/Late")->SetActive(true);
    Frames();
    const auto& late = The<engine::RectTransform>("Menu/Late");
    EXPECT_EQ(The<engine::RectTransform>("Menu/Early").AnchoredPosition(), engine::Vec2{});
    EXPECT_EQ(late.AnchoredPosition(), (engine::Vec2{100, 7}));
    EXPECT_FLOAT_EQ(late.AnchorMin().y, 0.1f);
    EXPECT_FLOAT_EQ(late.AnchorMax().x, 0.97f);

    The<SafezoneAdjustment>("Menu/Late").ApplyAdjustment();
    The<SafezoneAdjustment>("Menu/Late").UnApplyAdjustment();
    EXPECT_EQ(late.AnchoredPosition().x, 0);
}

TEST_F(Layouts, ASafezoneManagerOutsideTheKeptScenesGoes) {
    MakeWith<engine::Transform>(R"({"class": "Description"})").sceneObject().AddComponent<SafezoneManager>();
    Frames();
    EXPECT_FALSE(m_made);
    EXPECT_FALSE(SafezoneManager::Instance());
}

TEST_F(Layouts, TheCanvasIsAsHighAsTheScreensBandSays) {
    engine::Device::Current().screenWidth = 800;
    engine::Device::Current().screenHeight = 600;
    for (const auto& [dpi, reference] :
         {std::pair{200.0f, engine::Vec2{1600, 900}}, {125.0f, {1920, 1080}}, {50.0f, {3840, 2160}}}) {
        engine::Device::Current().dpi = dpi;
        Make(
            R"({"place": "fill", "components": [{"class": "Canvas"}, {"class": "CanvasScaler"}, {"class": "DeviceSizeCanvasScaler",
            "m_canvasScalers": ["./"], "m_canvasHeights": {"Inches_4_to_6": 900, "Inches_6_to_8": 1, "Inches_12_to_20": 2160}}]})");
        EXPECT_EQ(The<engine::CanvasScaler>().ReferenceResolution(), reference);
    }
}

TEST_F(Layouts, AFrozenGroupStaysUntilItIsMarked) {
    for (const std::string kind : {"Grid", "Horizontal", "Vertical"}) {
        SCOPED_TRACE(kind);
        Make(R"({"place": {"size": [400, 400]}, "components": [{"class": "Configurable)" + kind +
             R"(LayoutGroup", "m_disableAfterFrames": true}],
             "children": [{"name": "A", "place": {"size": [50, 50]}}, {"name": "B", "place": {"size": [50, 50]}}]})");
        Frames(5);
        const engine::Vec2 second = The<engine::RectTransform>("B").AnchoredPosition();
        m_made->FindChild("A")->SetActive(false);
        Frames(2);
        EXPECT_EQ(The<engine::RectTransform>("B").AnchoredPosition(), second);
        Messaging::Dispatch(Messages::OnDirtyConfigurableLayouts);
        Frames();
        EXPECT_NE(The<engine::RectTransform>("B").AnchoredPosition(), second);
    }
}

class ScrollHints : public WidgetsTest {
protected:
    ScrollHints() {
        Write(
            "resources/Prefabs/UIComponents/StandardScrollHintArrow.json",
            R"({"place": {"size": [9, 9]}, "components": [{"class": "ScrollPanelHintLayout", "InsetFromEdge": 20}]})");
        Make(R"({"place": {"size": [300, 400]}, "components": [
            {"class": "ScrollView", "content": "*/Items", "horizontal": false, "limits": "Clamped"}, {"class": "ScrollPanelHintArrows"},
            {"class": "SnapVerticalScrollElementToTop", "m_scrollRect": "./", "m_viewport": "./", "m_scrollContent": "*/Items"}],
            "children": [{"name": "Items", "place": {"at": "Top", "size": [300, 1400]}, "children": [
                {"name": "Quest", "place": {"at": "Top", "size": [300, 10], "offset": [0, -250]}}]}]})");
        Frames(3);
    }

    void ScrollDown(float units, int frames) {
        The<engine::ScrollView>().SetNormalizedPosition(engine::Axis::Vertical, 1 - units / 1000);
        Frames(frames, 0.05);
    }

    ScrollPanelHintArrows& Hints() const { return The<ScrollPanelHintArrows>(); }
};

TEST_F(ScrollHints, ArrowsPointToWhatIsHiddenAndTurnRoundWithoutAJump) {
    EXPECT_FALSE(Hints().LeftArrow);
    EXPECT_TRUE(Hints().BottomArrow->IsVisible());
    EXPECT_FLOAT_EQ(Hints().BottomArrow->transform().Position().y, -180);
    ScrollDown(50, 1);
    EXPECT_FALSE(Hints().TopArrow->sceneObject().IsActive());

    const auto& top = *Hints().TopArrow->GetComponent<engine::CanvasGroup>();
    ScrollDown(101, 5);
    EXPECT_NEAR(top.Alpha(), 4 / 6.0, 1e-3);
    ScrollDown(0, 2);
    EXPECT_NEAR(top.Alpha(), 4 / 6.0, 1e-3);
    ScrollDown(950, 8);
    EXPECT_EQ(top.Alpha(), 1);
    EXPECT_FALSE(Hints().BottomArrow->sceneObject().IsActive());
}

TEST_F(ScrollHints, AListThatIsHiddenAfterItsFirstFrameGetsThemWhenItIsBack) {
    engine::SceneObject& list = engine::Instantiate(*engine::Resources::Load<engine::SceneObject>("made"));
    const auto& hints = *list.GetComponent<ScrollPanelHintArrows>();
    Frames();
    list.SetActive(false);
    Frames(2);
    ASSERT_FALSE(hints.BottomArrow);
    list.SetActive(true);
    Frames(2);
    EXPECT_TRUE(hints.BottomArrow && hints.BottomArrow->IsVisible());
}

TEST_F(ScrollHints, ADragHidesThemUntilTheNextReset) {
    Hints().HideOnMove = true;
    engine::InputSource::Press(engine::MouseButton::Left);
    ScrollDown(300, 1);
    engine::InputSource::Release(engine::MouseButton::Left);
    ScrollDown(500, 8);
    EXPECT_FALSE(Hints().BottomArrow->sceneObject().IsActive());
    Hints().InitOrReset();
    EXPECT_TRUE(Hints().TopArrow->IsVisible() && Hints().BottomArrow->IsVisible());
}

TEST_F(ScrollHints, HiddenOnRequestTheyStayAwayAfterAReset) {
    Hints().Hide();
    ScrollDown(500, 8);
    Hints().InitOrReset();
    Frames(8);
    EXPECT_FALSE(Hints().TopArrow->sceneObject().IsActive() || Hints().BottomArrow->sceneObject().IsActive());
}

TEST_F(ScrollHints, AnElementComesToTheTop) {
    auto& snap = The<SnapVerticalScrollElementToTop>();
    snap.MoveElementToTop(The<engine::Transform>("Items/Quest"));
    EXPECT_NEAR(The<engine::Transform>("Items/Quest").Position().y, 200, 1e-3);
    The<engine::RectTransform>("Items").SetSizeDelta({300, 400});
    EXPECT_EQ(snap.GetNormalisedPositionForElement(The<engine::Transform>("Items/Quest")), 1);
}

TEST_F(Layouts, AnAutoScrollerMovesOneChildACycleWithoutAJump) {
    Make(
        R"({"components": [{"class": "UIInfiniteAutoScroller", "m_slidingRoot": "*/Strip", "m_holdTime": 1}], "children": [
        {"name": "Strip", "place": {"size": [400, 100]}, "components": [{"class": "HorizontalLayoutGroup"}], "children": [
            {"name": "A", "place": {"size": [100, 100]}}, {"name": "B", "place": {"size": [100, 100]}},
            {"name": "C", "place": {"size": [100, 100]}}, {"name": "D", "place": {"size": [100, 100]}}]}]})");
    Frames(4, 0.05);
    const engine::Transform& watched = The<engine::Transform>("Strip/D");
    const float start = watched.Position().x;
    for (int frame = 0; frame < 80; ++frame) {
        const float before = watched.Position().x;
        Frames(1, 0.05);
        ASSERT_NEAR(watched.Position().x, before - 4, 4.1);
    }
    EXPECT_NEAR(watched.Position().x, start - 200, 0.1);
    EXPECT_EQ(m_made->FindChild("Strip")->Child(0).Name(), "C");
}

}  // namespace
