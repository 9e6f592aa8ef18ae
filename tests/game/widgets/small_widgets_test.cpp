#include <any>
#include <cmath>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/sprite.h"
#include "engine/canvas/vertex_stream.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/objects/scene.h"
#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "engine/shown/models/renderer.h"
#include "engine/shown/pictures/texture.h"
#include "engine/time/clock.h"
#include "engine/types/gradient.h"
#include "engine/types/type_info.h"
#include "game/ar/session/ar_view.h"
#include "game/core/messages/message_table.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/settings/settings.h"
#include "game/online/requests/record.h"
#include "game/ui/input/button_handler.h"
#include "game/ui/standard_dialogs/ftue.h"
#include "game/ui/standard_dialogs/server.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/controls/button_handler_state.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/currency/timers/timed_objects.h"
#include "game/widgets/display/bars/gradients.h"
#include "game/widgets/display/bars/notification_counter.h"
#include "game/widgets/display/bars/smooth_fill_bar.h"
#include "game/widgets/display/effects/colors.h"
#include "game/widgets/display/effects/event_ui_config.h"
#include "game/widgets/display/effects/fades.h"
#include "game/widgets/display/effects/scenery.h"
#include "game/widgets/display/fitters/conditional.h"
#include "game/widgets/display/fitters/size_fitters.h"
#include "game/widgets/display/rarity/rarity_recolor.h"
#include "game/widgets/display/rarity/recursive_saturation.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"
#include "game/widgets/display/timelines/timeline_manager.h"
#include "game/widgets/display/timelines/timeline_sequence.h"
#include "game/widgets/display/timelines/triggers.h"
#include "game/widgets/display/viewer/placers.h"
#include "game/widgets/display/viewer/rotatable.h"
#include "game/widgets/display/viewer/rotate_with_input.h"
#include "game/widgets/navigation/lists/jagged_list_tile.h"
#include "game/widgets/navigation/lists/list_parts.h"
#include "game/widgets/navigation/lists/list_snap_button.h"
#include "game/widgets/navigation/lists/section_data.h"
#include "game/widgets/navigation/lists/snappable_scroll_list.h"
#include "game/widgets/navigation/tabs/tab_group.h"
#include "game/widgets/widget_checks.h"
#include "game/widgets/widget_surroundings.h"
#include "game/widgets/widget_types.h"
#include "tests/game/ui/test_widgets.h"

namespace {

using engine::Vec2;
using engine::Vec3;

class SmallWidgetsTest : public WidgetsTest, public QM::MessageTarget {
protected:
    SmallWidgetsTest() { RegisterWidgetTypes(); }

    // On a canvas of 1920 by 1080.
    void Show(const std::string& children) {
        Make(R"({"place": "fill", "components": [{"class": "Canvas"}], "children": [)" + children + "]}");
        Frames(2);
    }
    bool IsActive(std::string_view path) const { return m_made->FindChild(path)->IsActive(); }

    int m_count = 0;
    std::string m_noted;

public:
    void Note(const std::string& text) { m_noted += text; }
    void Count(AbstractJaggedListTile*) { ++m_count; }
};

TEST_F(SmallWidgetsTest, ABadgeShowsItsCountOrAPictureAlsoWhenToldBeforeItWasActive) {
    Make(
        R"({"active": false, "components": [{"class": "UINotificationCounter", "m_notificationParent": "./B"}], "children": [
        {"name": "B", "place": "fill", "components": [{"class": "Image"}], "children": [
            {"name": "N", "place": "fill", "components": [{"class": "UIText"}]},
            {"name": "P", "place": "fill", "components": [{"class": "Image"}]}]}]})");
    auto& badge = The<UINotificationCounter>();
    for (const auto& [count, text] : {std::pair{250, "9+"}, {9, "9+"}, {8, "8"}, {1, "1"}}) {
        badge.SetNotificationCounterDisplay(count);
        m_made->SetActive(true);
        EXPECT_TRUE(IsActive("B"));
        EXPECT_EQ(The<UIText>("B/N").Text(), text);
    }
    badge.SetNotificationCounterDisplay(0);
    EXPECT_FALSE(IsActive("B"));
    badge.SetNotificationCounterDisplay({{.optionalSprite = engine::Sprite::New(engine::Texture::New(1, 1), {})}});
    EXPECT_TRUE(IsActive("B") && IsActive("B/P") && !IsActive("B/N"));
    badge.SetCounterVisible(false);
    EXPECT_FALSE(IsActive("B"));
}

TEST_F(SmallWidgetsTest, AFillCallsBackOnceAfterItsTimeHoweverItsStepsRound) {
    Show(
        R"({"name": "F", "place": "fill", "components": [{"class": "SmoothFillBar", "m_fillExtents": {"rangeEnd": 1}}]})");
    auto& bar = The<SmoothFillBar>("F");
    for (int steps = 3; steps < 60; ++steps) {
        int calls = 0;
        const float target = steps % 2 ? 0.9f : 0.1f;
        bar.FillToTargetValue(0.5f, false, [] { ADD_FAILURE() << "a new fill drops the old callback"; });
        bar.FillToTargetValue(target, false, [&] { ++calls; });
        Frames(steps - 1, 1.0 / steps);
        EXPECT_EQ(calls, 0);
        Frames(3, 1.0 / steps);
        EXPECT_EQ(calls, 1);
        EXPECT_EQ(bar.transform().LocalScale().x, target);
    }
}

TEST_F(SmallWidgetsTest, RecolouringKeepsBrightnessAndAlpha) {
    const engine::Color orange{1, 0.5f, 0, 1}, violet{0.25f, 0, 0.5f, 1};
    EXPECT_EQ(ToColor32(RarityRecolor::Blend({1, 1, 1, 0.2f}, orange)), ToColor32(engine::Color{1, 0.5f, 0, 0.2f}));
    EXPECT_EQ(RarityRecolor::Blend({0, 0, 0, 1}, orange), (engine::Color{0, 0, 0, 1}));
    engine::Gradient gradient{{{0, {0.8f, 0.8f, 0.8f, 0.4f}}}};
    RarityRecolor::Recolor(gradient, orange);
    RarityRecolor::Recolor(gradient, violet);
    EXPECT_EQ(ToColor32(gradient.keys[0].color), ToColor32(engine::Color{0.4f, 0, 0.8f, 0.4f}));
}

TEST_F(SmallWidgetsTest, ContentRecoloursForARarityOrForAGeneral) {
    Write("colors.json", R"({"asset": "RarityColors", "m_generalRarityVisuals": {"rarityColor": [1, 0, 0]},
        "m_rarityVisuals": [{"rarityColor": [0, 1, 0]}, {"rarityColor": [0, 0, 1]}]})");
    const auto recolouredBy = [&](const std::string& order) {
        Make(R"({"place": "fill", "components": [{"class": "Image", "color": [1, 1, 1, 0.5]},
            {"class": "RarityRecolor", "m_rarityColors": "colors", "m_graphicsToRecolor": ["./"]},
            {"class": "OnEnableEventTrigger", "m_onEnable": [{"target": "./:RarityRecolor", )" +
             order + "}]}]}");
        return ToColor32(The<engine::Image>().GetColor());
    };
    EXPECT_EQ(recolouredBy(R"("operation": "SetRarity", "argument": 1)"), ToColor32(engine::Color{0, 0, 1, 0.5f}));
    EXPECT_EQ(recolouredBy(R"("operation": "SetGeneralColor")"), ToColor32(engine::Color{1, 0, 0, 0.5f}));
}

TEST_F(SmallWidgetsTest, MeshEffectsMoveCornersAndSecondCoordinates) {
    Show(
        R"({"name": "S", "place": {"size": [100, 100]}, "components": [{"class": "Image"}, {"class": "Skew", "m_skewAngle": [45, 0]},
                {"class": "ImageMaskUsingUV1", "m_uOffset": 0.25}]},
            {"name": "Flat", "place": {"size": [0, 0]}, "components": [{"class": "Image"}, {"class": "Skew", "m_skewAngle": [45, 9]}]})");
    const engine::CanvasVertex& topRight = The<engine::Image>("S").Mesh().Vertex(2);
    EXPECT_NEAR(topRight.position.x, 100, 1e-3f);
    EXPECT_EQ(topRight.uv1, (Vec2{1.25f, 1}));
    for (const engine::CanvasVertex& vertex : The<engine::Image>("Flat").Mesh().Vertices())
        EXPECT_EQ(vertex.position, Vec3{});
}

TEST_F(SmallWidgetsTest, FittersFit) {
    engine::Device::Current().screenWidth = 1620;
    const std::string cell = R"({"place": {"size": [200, 50]}})";
    Show(
        R"({"name": "Aspect", "place": "fill", "components": [{"class": "AdjustRectWithAspectRatio", "m_wideAspectOffsets": {"left": 80}}]},
        {"name": "Box", "place": {"at": "Left", "size": [1000, 500], "pivot": [0.5, 0.5]}, "children": [{"name": "Panel", "place": "fill",
            "components": [{"class": "ContentPanelScaler", "m_scaleMode": "RectPreservingScale", "m_scale": 0.8}]}]},
        {"name": "Over", "place": "fill", "components": [{"class": "FitOtherRectTransform", "m_target": "./Box"}]},
        {"name": "Wide", "place": {"size": [4000, 9]}, "components": [{"class": "ScaleFitter", "m_fitWithinTransform": "./Box"}]},
        {"name": "None", "place": {"size": [0, 0]}, "components": [{"class": "ScaleFitter", "m_fitWithinTransform": "./None"}]},
        {"name": "Row", "place": {"size": [500, 50]}, "components": [{"class": "HorizontalOrVerticalLayoutGroupFitter"},
            {"class": "HorizontalLayoutGroup", "spacing": 10, "padding": 20, "controlChildWidth": false}], "children": [)" +
        cell + "," + cell + "," + cell + "]}");
    EXPECT_NEAR(The<engine::RectTransform>("Aspect").OffsetMin().x, 80 * 0.375f, 1e-3f);
    EXPECT_EQ(The<engine::RectTransform>("Box/Panel").SizeDelta(), (Vec2{1250, 625}));
    EXPECT_EQ(The<engine::RectTransform>("Over").WorldRect(), The<engine::RectTransform>("Box").WorldRect());
    EXPECT_EQ(The<engine::Transform>("Wide").LocalScale().x, 0.25f);
    EXPECT_EQ(The<engine::Transform>("None").LocalScale().x, 1);
    EXPECT_FLOAT_EQ(The<engine::Transform>("Row").LocalScale().x, 500 / 660.0f);

    engine::SceneObject& wide = The<engine::Transform>("Wide").sceneObject();
    wide.SetActive(false);
    wide.transform().SetLocalScale({1, 1, 1});
    wide.SetActive(true);
    EXPECT_EQ(wide.transform().LocalScale().x, 0.25f) << "in its first frame, too";

    The<FitOtherRectTransform>("Over").SetTarget(The<engine::RectTransform>("Aspect"));
    Frames();
    const engine::Rect over = The<engine::RectTransform>("Over").WorldRect(),
                       aspect = The<engine::RectTransform>("Aspect").WorldRect();
    EXPECT_NEAR(over.width, aspect.width, 0.01f);
    EXPECT_NEAR(over.Center().x, aspect.Center().x, 0.01f);
}

TEST_F(SmallWidgetsTest, ObjectsFollowTheTutorialTheDeviceAndTheClock) {
    struct Around : TutorialProgress {
        bool IsLastSetComplete() const override { return false; }
    } around;
    Show(
        R"({"name": "A"}, {"name": "B"}, {"name": "C"}, {"name": "D"}, {"name": "H", "place": "fill"}, {"name": "V", "place": "fill"},
        {"name": "Rules", "components": [{"class": "ConditionalObjectDisable", "m_objectsToDisable": ["./A", null]},
            {"class": "ConditionalEnableOrientation", "m_horizontalRoot": "./H", "m_verticalRoot": "./V"},
            {"class": "TimedObjectCycle", "m_objects": ["./B", "./C"], "m_timeDelay": 0.5}, {"class": "TimedObjectCycle", "m_timeDelay": 0},
            {"class": "AssetContainer", "m_assetList": ["./D"]},
            {"class": "OnEnableEventTrigger", "m_onEnable": [{"target": "./Rules:AssetContainer", "operation": "DisableAssets"}]}]})");
    EXPECT_TRUE(IsActive("A") && IsActive("B") && IsActive("H") && !IsActive("V") && !IsActive("D"));
    TutorialProgress::Set(&around);
    auto& upright = engine::SceneObject::New("Camera").AddComponent<engine::Camera>();
    upright.transform().SetRotation(engine::Quat::Euler({0, 0, 90}));
    ARView::Instance().arCamera = upright;
    ARView::Instance().isOn = true;
    Frames(2);
    EXPECT_TRUE(!IsActive("A") && !IsActive("B") && IsActive("C") && !IsActive("H") && IsActive("V"));
    EXPECT_NEAR(The<engine::Transform>("V").Up().y, -1, 1e-5f);
    The<ConditionalEnableOrientation>("Rules").SetEnabled(false);
    EXPECT_TRUE(IsActive("H") && !IsActive("V"));
}

TEST_F(SmallWidgetsTest, FadesAndLabelsFollowWhatTheyWatch) {
    Show(R"({"name": "Idle", "place": "fill", "components": [{"class": "CanvasGroup"},
            {"class": "UIAutoHide", "m_canvasGroup": "./Idle", "m_timeUntilFade": 0.5, "m_fadeOutDuration": 0, "m_fadeInDuration": 0}]},
        {"name": "Slow", "place": "fill", "components": [{"class": "CanvasGroup"}, {"class": "CanvasGroupAlphaController", "m_animationBlendSpeed": 1},
            {"class": "MeshRenderer", "materials": [{"asset": "Material", "shader": "Unlit"}]}, {"class": "FadeMeshWithCanvasGroup"}]},
        {"name": "Source", "place": "fill", "components": [{"class": "UIText", "color": [1, 1, 1, 0.5]}, {"class": "GraphicColorKeepAlpha"},
            {"class": "VersionInfo", "m_text": "./Source"}, {"class": "FallbackText", "m_fallbackText": "./Copy"}]},
        {"name": "Copy", "place": "fill", "components": [{"class": "UIText"}, {"class": "UICopyTextColor", "m_srcText": "./Source", "m_destText": "./Copy"}]})");
    EXPECT_EQ(The<engine::CanvasGroup>("Idle").Alpha(), 1);
    The<CanvasGroupAlphaController>("Slow").Show(false);
    The<GraphicColorKeepAlpha>("Source").SetColor({1, 0, 0, 1});
    Frames(4);
    EXPECT_EQ(The<engine::CanvasGroup>("Idle").Alpha(), 0);
    EXPECT_EQ(The<engine::Renderer>("Slow").OwnMaterial()->GetFloat("_Alpha"), 0.5f);
    EXPECT_EQ(The<GraphicColorKeepAlpha>("Source").Color(), (engine::Color{1, 0, 0, 0.5f}));
    EXPECT_EQ(The<UIText>("Copy").GetColor(), (engine::Color{1, 0, 0, 0.5f}));
    EXPECT_EQ(The<UIText>("Copy").Text(),
              "Version: " + QM::Settings::Instance().ReleaseVersion);  // a label without a style has no font
    engine::InputSource::Press(engine::MouseButton::Left);
    engine::InputSource::Release(engine::MouseButton::Left);
    Frames(2);
    EXPECT_EQ(The<engine::CanvasGroup>("Idle").Alpha(), 1);
}

TEST_F(SmallWidgetsTest, ClipsPlayByIdAndADropdownLastsAsLongAsItsOwn) {
    Write("clip.json", R"({"asset": "AnimationClip", "length": 1})");
    Write("states.json", R"({"asset": "AnimatorStates", "layers": [{"states": [{"name": "Open", "clip": "clip"}]}]})");
    Make(R"({"components": [{"class": "AbstractDropdown", "m_panelObject": "./Panel", "m_animator": "./Panel"},
            {"class": "ClipPlayer", "clips": ["clip"], "clip": "clip", "playsWhenEnabled": false},
            {"class": "FrontEndAnimationTrigger", "m_animationData": [{"ID": "wave", "TargetAnimation": "./"}]}],
        "children": [{"name": "Panel", "components": [{"class": "Animator", "controller": "states"}]}]})");
    Frames();
    EXPECT_FALSE(IsActive("Panel"));
    m_made->FindChild("Panel")->SetActive(true);
    The<engine::Animator>("Panel").Advance(0.1f);
    The<FrontEndAnimationTrigger>().TriggerAnimation("wave");
    The<FrontEndAnimationTrigger>().StopAnimation("unknown");
    Frames(4);
    EXPECT_TRUE(IsActive("Panel") && The<engine::ClipPlayer>().IsPlaying());
    The<FrontEndAnimationTrigger>().StopAnimation("wave");
    EXPECT_FALSE(The<engine::ClipPlayer>().IsPlaying());
    Frames(5);
    EXPECT_FALSE(IsActive("Panel"));
}

TEST_F(SmallWidgetsTest, ListPartsAndModelsTakeWhatTheyAreGiven) {
    Show(
        R"({"name": "Model", "active": false, "components": [{"class": "MeshFilter"}, {"class": "MeshRenderer"}, {"class": "FakeCloth"},
            {"class": "SelectionHighlight", "m_highlightRenderer": "./Model", "m_targetHighlightMtl": {"asset": "Material", "shader": "Additive"}}]},
        {"name": "Grid", "place": {"size": [150, 100]}, "components": [{"class": "GridLayoutGroup", "constraint": "FixedColumnCount", "constraintCount": 5}]},
        {"name": "List", "place": "fill", "components": [{"class": "ScrollView", "content": "./Grid"}, {"class": "SnappableScrollList", "m_listScrollView": "./List"}]})");
    The<SelectionHighlight>("Model").Init(EntitySelect::Target);
    EXPECT_TRUE(IsActive("Model"));
    EXPECT_EQ(The<engine::Renderer>("Model").SharedMaterial()->Shader(), "Additive");
    engine::Mesh& baked = engine::Mesh::New();
    The<FakeCloth>("Model").SetBakedMesh(baked);
    EXPECT_EQ(The<engine::MeshFilter>("Model").SharedMesh(), &baked);

    m_made->FindChild("Grid")->AddComponent<GridWrap>();
    Frames();
    EXPECT_EQ(The<engine::GridLayoutGroup>("Grid").ConstraintCount(), 3);
    The<engine::RectTransform>("Grid").SetSizeDelta({90, 100});
    EXPECT_EQ(The<engine::GridLayoutGroup>("Grid").ConstraintCount(), 2);
    The<engine::RectTransform>("Grid").SetSizeDelta({150, 100});
    const engine::RectTransform& top = The<SnappableScrollList>("List").GetDummyTopOfListEntry();
    EXPECT_EQ(&top, &The<SnappableScrollList>("List").GetDummyTopOfListEntry());
    EXPECT_EQ(top.LocalPosition(), (Vec3{-75, 50, 0}));
}

TEST_F(SmallWidgetsTest, TimersRefuseWithoutAClockAndAnObjectShowsForTheLastHours) {
    Make(
        R"({"components": [{"class": "HideByTimeRemaining", "m_hideRoot": "./Hurry", "m_hoursFromEnd": 3}, {"class": "FrontEndTimer"}],
        "children": [{"name": "Hurry"}]})");
    const QM::DateTime start = QM::DateTimeHelper::FromUnixTime_Seconds(1e9), end = start + std::chrono::hours(4);
    EXPECT_FALSE(The<HideByTimeRemaining>().SetEndTime(end) || The<FrontEndTimer>().Start(end));
    ServerTime::SetServerTime(1'000'000'000'000);
    ServerTime::SetClientOffset(0);
    ASSERT_TRUE(The<HideByTimeRemaining>().SetEndTime(end));
    EXPECT_FALSE(IsActive("Hurry"));
    ASSERT_TRUE(The<FrontEndTimer>().Start(end));
    The<FrontEndTimer>().Stop();
    The<FrontEndTimer>().OnTimerFinished.Add([] { ADD_FAILURE() << "it was stopped"; });
    for (const int hours : {2, 9}) {
        engine::Clock::SetUtcNow(engine::Clock::UtcNow() + std::chrono::hours(hours));
        Frames();
        EXPECT_TRUE(IsActive("Hurry"));
    }
}

TEST_F(SmallWidgetsTest, RotatorsTurnAndPlacersHold) {
    Make(R"({"components": [{"class": "RotatorScaler", "spinScale": 2}], "children": [
        {"name": "Swing", "components": [{"class": "RotatorPingPong", "m_speed": 0.5}]},
        {"name": "X", "components": [{"class": "RotateAroundX", "m_rate": 90}]},
        {"name": "Z", "components": [{"class": "RotateAroundZ", "m_rate": 90}], "children": [
            {"name": "Held", "position": [1, 0, 0], "components": [{"class": "ResetOrientation"}, {"class": "ResetHeight", "m_height": 3}]}]},
        {"name": "Arc", "components": [{"class": "MeshRenderer"}, {"class": "FrontEndArcScaler", "m_targetTransform": "./Z/Held"}]}]})");
    The<FrontEndArcScaler>("Arc").Toggle(true);
    Frames(8);
    EXPECT_NEAR(The<engine::Transform>("Swing").LocalRotation().EulerAngles().x, 20, 0.01f);
    EXPECT_NEAR(The<engine::Transform>("X").Up().z, 1, 1e-4f);
    EXPECT_NEAR(The<engine::Transform>("Z").Right().y, 1, 1e-4f);
    EXPECT_NEAR(The<engine::Transform>("Z/Held").Up().y, 1, 1e-4f);
    EXPECT_NEAR(The<engine::Transform>("Z/Held").Position().y, 3, 1e-4f);
    EXPECT_GT(The<engine::Transform>("Arc").LocalScale().z, 2.5f);

    The<FrontEndArcScaler>("Arc").Toggle(false);
    EXPECT_FALSE(The<engine::Renderer>("Arc").Enabled());
    The<ResetHeight>("Z/Held").SetEnabled(false);
    The<engine::Transform>("Z/Held").SetPosition({0, 90, 0});
    Frames();
    EXPECT_LT(The<engine::Transform>("Arc").LocalScale().z, 50);
}

TEST_F(SmallWidgetsTest, WithoutInertiaAFlickedModelStandsAtOnce) {
    Show(
        R"({"name": "View", "place": "fill"}, {"name": "Model", "components": [{"class": "InputRotatable"}]},
        {"name": "Area", "place": "fill", "components": [{"class": "RotateWithInput", "m_Target": "./Model"}]})");
    auto& area = The<RotateWithInput>("Area");
    area.SetViewport(The<engine::RectTransform>("View"));
    EXPECT_EQ(&area.viewRect(), &The<engine::RectTransform>("View"));
    for (const bool inertia : {false, true}) {
        area.SetInertia(inertia);
        area.SetVelocity(500);
        Frames();
        EXPECT_EQ(area.velocity() > 0, inertia);
        EXPECT_EQ(The<InputRotatable>("Model").GetRotation() > 0, inertia);
    }
}

TEST_F(SmallWidgetsTest, TimelinesEndByTheirTriggersOrAreGivenUp) {
    static constexpr QM::Message<> ending[] = {{"Done"}};
    MetaAnimTimelineManager::SetCompletionMessages(ending);
    const std::string player =
        R"("active": false, "components": [{"class": "TimelinePlayer", "playsWhenEnabled": false, "timeline": {"asset": "Timeline", "duration": 1}}])";
    std::string children, triggers;
    for (const std::string id : {"AnyUserInput", "Message", "TimelineFinished", "TutorialMessage"}) {
        children += "{\"name\": \"" + id + "\", " + player + "},";
        triggers += R"({"m_completionMessage": "Done", "m_timelineID": ")" + id + R"(", "m_completionTrigger": ")" +
                    id + R"(", "m_timeline": "./)" + id + "\"},";
    }
    Make(
        R"({"components": [{"class": "MetaAnimTimelineManager"}, {"class": "MetaAnimDynamicTimelineManager", "m_manager": "./", "m_timelineTriggers": [)" +
        triggers + "]}], \"children\": [" + children + "]}");
    auto& manager = The<MetaAnimTimelineManager>();
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"Message", [] { Messaging::Dispatch("Done"); }},
        {"TutorialMessage", [] { Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "Done"); }},
        {"TimelineFinished", [] { Frames(8); }},
        {"AnyUserInput", [] { engine::InputSource::Press(engine::MouseButton::Left); }},
    };
    for (const auto& [id, end] : ends) {
        manager.TriggerTimeline(id, [] { ADD_FAILURE() << "it has no animatable"; });
        Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "Other");
        Frames(2);
        EXPECT_TRUE(IsActive(id));
        end();
        Frames();
        EXPECT_FALSE(IsActive(id) || manager.IsActiveTimeline()) << id;
    }
    manager.TriggerTimeline("Message");
    Frames(41);
    EXPECT_TRUE(IsActive("Message") && !manager.IsActiveTimeline());
    EXPECT_FALSE(manager.FindTimelineTrigger("Message")->CheckCompletionTrigger());
    Messaging::Dispatch("Done");
    EXPECT_TRUE(manager.FindTimelineTrigger("Message")->CheckCompletionTrigger()) << "though nobody watches it";
    EXPECT_FALSE(IsActive("Message"));
    manager.TriggerTimeline("TutorialMessage");
    engine::DestroyNow(&The<MetaAnimDynamicTimelineManager>());
    EXPECT_FALSE(manager.IsActiveTimeline() || manager.FindTimelineTrigger("Message"));
}

TEST_F(SmallWidgetsTest, ASequencePlaysItsTimelinesInTurn) {
    const std::string player =
        R"("components": [{"class": "TimelinePlayer", "timeline": {"asset": "Timeline", "duration": 0.5}}])";
    Make(R"({"components": [{"class": "UITimelineSequence", "m_loop": true, "m_timelineToShow": [
        {"director": "./A", "directorRootObject": "./A"}, {"director": "./B", "directorRootObject": "./B"}]}],
        "children": [{"name": "A", )" +
         player + R"(}, {"name": "B", )" + player + "}]}");
    std::string seen;
    for (int frame = 0; frame < 40; ++frame) {
        if (seen == "ABA") The<UITimelineSequence>().SetEnabled(false);
        Frames();
        for (const char* name : {"A", "B"}) seen += IsActive(name) && !seen.ends_with(name) ? name : "";
    }
    EXPECT_EQ(seen, "ABAB");
}

TEST_F(SmallWidgetsTest, GradientsAreKeptAndAPlaceOnThemIsDrawnAnew) {
    Make(
        R"({"components": [{"class": "TimelineUtilities"}, {"class": "GradientProgressPicker", "m_gradientProgressValue": 2},
        {"class": "GradientCreator", "m_gradient": {"keys": [{"time": 0, "color": [0, 0, 0]}, {"time": 1, "color": [1, 0, 0]}]},
         "m_textureProp": {"asset": "NoiseTexture"}}]})");
    auto& picker = The<GradientProgressPicker>();
    EXPECT_EQ(picker.GetProgressValue(), 2);
    EXPECT_TRUE(The<GradientCreator>().m_textureProp);
    EXPECT_EQ(The<GradientCreator>().m_gradient.Evaluate(0.25f).r, 0.25f);
    std::set<int> quarters;
    for (int i = 0; i < 200; ++i) {
        picker.RandomiseProgressValue();
        quarters.insert(static_cast<int>(std::floor(picker.GetProgressValue() * 3.999f)));
    }
    EXPECT_THAT(quarters, testing::ElementsAre(0, 1, 2, 3));
}

TEST_F(SmallWidgetsTest, DialogsAreDefinedByAssets) {
    Write("resources/Waiting.json",
          R"({"asset": "DialogDefinitionAsset_Server", "Definition": {"BodyStringID": "STR_CLAIMING"}})");
    Write("resources/Lesson.json",
          R"({"asset": "DialogDefinitionAsset_FTUE", "Definition": {"BackgroundMaxAlpha": 0.5}})");
    Make("{}");
    ASSERT_TRUE(engine::Resources::Load<DialogDefinitionAsset_Server>("Waiting"));
    EXPECT_EQ(DialogInstance_Server({}, std::string("Waiting")).Definition()->BodyStringID, "STR_CLAIMING");
    EXPECT_FALSE(DialogInstance_Server({}, std::string("Unknown")).Definition());
    const DialogDefinition_FTUE& lesson = *engine::Resources::Load<DialogDefinitionAsset_FTUE>("Lesson");
    EXPECT_EQ(lesson.BackgroundMaxAlpha, 0.5f);
}

class MemberRow : public AbstractSocialRow {
public:
    static void Describe(engine::TypeBuilder<MemberRow>& type) {
        type.Class<AbstractSocialRow>("MemberRow");
        ENGINE_FIELDS(columns);
    }
    void Refresh(int rowIdx, const std::any& dataObject, engine::ScrollView*) override {
        SetName(std::to_string(rowIdx) + std::any_cast<std::string>(dataObject));
    }

    std::vector<SortingColumn> columns;
};

TEST_F(SmallWidgetsTest, EachCopyOfAGuildRowHasItsOwnColumnsAndArrows) {
    engine::TypeRegistry::Add<MemberRow>();
    Make(R"({"children": [{"name": "Arrow"}], "components": [{"class": "MemberRow", "columns": [
        {"m_sortArrow": "./Arrow", "m_sortOrder": "CardDonations", "m_defaultIsAscending": true}, {}]}]})");
    MemberRow& copy = engine::Instantiate(The<MemberRow>());
    copy.GetComponent<AbstractSocialRow>()->Refresh(3, std::string("Ada"), nullptr);
    EXPECT_EQ(copy.Name(), "3Ada");
    SortingColumn& column = copy.columns.at(0);
    column.SetReversed(true);
    EXPECT_EQ(column.SortArrow(), copy.sceneObject().FindChild("Arrow"));
    EXPECT_EQ(static_cast<int>(column.SortOrder()), 6);
    EXPECT_TRUE(column.DefaultIsAscending() && column.Reversed() && !The<MemberRow>().columns[0].Reversed());
    EXPECT_EQ(copy.columns.at(1).SortOrder(), GuildSortOrder::RankPoints);
}

TEST_F(SmallWidgetsTest, SaturationSparesWhatIsMarkedAndChangesNoAsset) {
    Write("grey.json", R"({"asset": "Material", "shader": "Additive"})");
    const std::string image = R"("place": "fill", "components": [{"class": "Image"}])";
    Show(
        R"({"name": "A", "place": "fill", "components": [{"class": "Image"}, {"class": "RecursiveSaturation", "m_material": "grey", "m_saturation": 0}],
            "children": [{"name": "Spared", "tag": "DoNotDesaturate", )" +
        image + R"(}, {"name": "Late", "active": false, )" + image + R"(}]},
        {"name": "B", "place": "fill", "components": [{"class": "Image"}, {"class": "RecursiveSaturation", "m_shader": "Unlit", "m_saturation": 0.5}]})");
    const auto material = [&](const char* path) -> const engine::Material& {
        return *The<engine::Image>(path).GetMaterial();
    };
    EXPECT_EQ(material("A").Shader(), "Additive");
    EXPECT_TRUE(material("A").Has("_Saturation"));
    EXPECT_EQ(material("B").Shader(), "Unlit");
    EXPECT_EQ(material("B").GetFloat("_Saturation"), 0.5f);
    EXPECT_EQ(&material("A/Spared"), &engine::Graphic::DefaultMaterial());

    m_made->FindChild("A/Late")->SetActive(true);
    The<RecursiveSaturation>("A").Recache();
    Frames();
    EXPECT_FALSE(material("A/Late").Has("_Saturation"));
    The<RecursiveSaturation>("A").ForceApply();
    Frames();
    EXPECT_TRUE(material("A/Late").Has("_Saturation"));
    EXPECT_FALSE(dynamic_cast<engine::Material*>(engine::Content::Load("grey"))->Has("_Saturation"));
}

TEST_F(SmallWidgetsTest, TabsThatShareAPageKeepItShown) {
    Make(R"({"components": [{"class": "UITabGroup", "m_initialPage": "b", "m_pages": [
            {"m_pageId": "a", "m_pageRoot": "./Page", "m_tabButton": "./A"}, {"m_pageId": "b", "m_pageRoot": "./Page", "m_tabButton": "./B"}]}],
        "children": [{"name": "Page", "active": false}, {"name": "A", "components": [{"class": "UITabButton"}]}, {"name": "B", "components": [{"class": "UITabButton"}]}]})");
    Frames();
    int chosen = 0;
    The<UITabButton>("A").ClickedEvent().Add([&] { ++chosen; });
    for (const char* id : {"a", "a", "unknown"}) The<UITabGroup>().ActivatePage(id);
    EXPECT_EQ(chosen, 1);
    EXPECT_TRUE(IsActive("Page") && !The<UITabButton>("B").PageActive());
    EXPECT_EQ(The<UITabGroup>().GetPageID(The<UITabButton>("B")), "b");
}

TEST_F(SmallWidgetsTest, SectionsOfAListAcrossAreLitAndThoseOfTheStoreTellTheTutorial) {
    struct Store : StoreNotifications {
        void ClearStoreNotifications() override { ++cleared; }
        int cleared = 0;
    } store;
    std::string sections, buttons;
    for (const int i : {0, 1, 2}) {
        const std::string n = std::to_string(i);
        sections += R"({"place": {"at": "Left", "size": [500, 100], "offset": [)" + std::to_string(i * 500) + ", 0]}},";
        buttons += R"({"name": "To)" + n +
                   R"(", "place": "fill", "children": [{"name": "Lit"}], "components": [{"class": "UIText"},
            {"class": "ListSnapButton", "m_label": "./Canvas/To)" +
                   n + R"(", "m_enableWhenSelected": "./Canvas/To)" + n + R"(/Lit"}]},)";
    }
    Write("scenes/StoreScreen.json",
          R"({"objects": [{"name": "Canvas", "place": "fill", "components": [{"class": "Canvas"}], "children": [)" +
              buttons + R"(
        {"name": "List", "place": {"size": [400, 100]}, "components": [{"class": "ScrollView", "content": "*/Items", "vertical": false},
            {"class": "SnappableScrollList", "m_listScrollView": "*/List"}],
         "children": [{"name": "Items", "place": {"at": "Left", "size": [1500, 100]}, "children": [)" +
              sections + "]}]}]}]}");
    Make("{}");
    engine::Scenes::Load("StoreScreen");
    Frames(2);
    m_made = engine::Scenes::FindObject("Canvas");
    StoreNotifications::Set(&store);
    Messaging::AddListener(Messages::OnRequestTriggerTutorial, this, &SmallWidgetsTest::Note);
    for (const int i : {0, 1, 2}) {
        const std::string name = "To" + std::to_string(i);
        The<ListSnapButton>(name).Init(name, "id", {}, The<engine::ScrollView>("List"),
                                       engine::RectTransform::Of(m_made->FindChild("List/Items")->Child(i)),
                                       [&](Vec2 target) { The<SnappableScrollList>("List").SetSlideTarget(target); });
    }
    for (const std::string name : {"To2", "To1", "To0"}) {
        The<engine::Button>(name).OnClick().Raise();
        Frames(80, 1.0 / 60);
        for (const std::string other : {"To0", "To1", "To2"})
            EXPECT_EQ(IsActive(other + "/Lit"), other == name) << name;
    }
    EXPECT_EQ(m_noted, "OnStoreTo2ClickedOnStoreTo1ClickedOnStoreTo0Clicked");
    EXPECT_EQ(store.cleared, 3);
    StoreNotifications::Set(nullptr);
}

class ClickTaker : public ButtonHandlerState {
public:
    static void Describe(engine::TypeBuilder<ClickTaker>& type) { type.Class<ButtonHandlerState>("ClickTaker"); }
    std::string taken;

private:
    bool OnButtonClicked(const std::string& buttonID, ButtonHandler*) override {
        taken += buttonID;
        return true;
    }
};

TEST_F(SmallWidgetsTest, AStateTakesTheClicksOfItsOwnButtonsUntilItFinishes) {
    engine::TypeRegistry::Add<ClickTaker>();
    Make(
        R"({"children": [{"name": "Own", "components": [{"class": "ClickTaker", "m_handleChildButtonsOnly": true}, {"class": "ButtonHandler", "m_buttonID": "a"}]},
        {"name": "All", "components": [{"class": "ClickTaker"}, {"class": "ButtonHandler", "m_buttonID": "b"}]}]})");
    Frames();
    The<ButtonHandler>("Own").Clicked();
    The<ButtonHandler>("All").Clicked();
    The<ClickTaker>("Own").Finish();
    The<ButtonHandler>("Own").Clicked();
    EXPECT_EQ(The<ClickTaker>("Own").taken, "a");
    EXPECT_EQ(The<ClickTaker>("All").taken, "ba");
}

TEST_F(SmallWidgetsTest, TheServersLayoutsAreReadWithWhatTheyLack) {
    const auto section = ReadRecord<SectionData>(
        ParseJson(R"({"sectionId": "deals", "embelishments": {"timer": {"mode": "sectionItemsExpiry"}},
        "tileRows": [{"tiles": [{"tileWidth": 2, "tileDataId": "x"}, {"tileWidth": 3}]}, {"tileHeight": 1}]})"));
    EXPECT_EQ(section.tileRows.at(0).GetRemainingHorizontalSpace(), 0);
    EXPECT_EQ(section.tileRows.at(1).GetRemainingHorizontalSpace(), 4);
    EXPECT_EQ(section.embelishments->timer->mode, SectionData::Embelishments::Timer::c_sectionItemsExpiry);

    auto& tile = MakeWith<AbstractJaggedListTile>(R"({"class": "AbstractJaggedListTile"})");
    Messaging::AddListener(Messages::OnJaggedListTileHideStateChanged, this, &SmallWidgetsTest::Count);
    tile.InitTile(section.tileRows[0].tiles[0]);
    tile.SetHiddenState(true);
    tile.SetHiddenState(true);
    EXPECT_EQ(tile.TileId(), "x");
    EXPECT_EQ(m_count, 1);
}

TEST_F(SmallWidgetsTest, AThemeGivesColoursTextsAndEffects) {
    using engine::Color32;
    const Color32 white, orange{255, 128, 0, 255};
    const std::pair<const char*, Color32> colors[] = {{"#FF8000", orange},
                                                      {"FF800080", {255, 128, 0, 128}},
                                                      {"#F80", {255, 136, 0, 255}},
                                                      {"F808", {255, 136, 0, 136}},
                                                      {"F80ABCD", {255, 136, 0, 255}},
                                                      {"#GG0000", white},
                                                      {"12345", white},
                                                      {"-12", white},
                                                      {"", white}};
    for (const auto& [text, color] : colors) EXPECT_EQ(GenericEventUIConfig::HexToColor(text), color) << text;

    const auto theme = ReadRecord<GenericEventUIConfig>(ParseJson(R"({"colors": {"title": "#000"},
        "specialEffects": {"snow": true, "rain": false}, "strings": {"title": "STR_OK"},
        "gradientColors": {"sky": [{"time": 0, "color": "#000000"}, {"time": 7, "color": "#FFFFFF80"}]}})"));
    EXPECT_EQ(theme.GetColor("title"), (engine::Color{0, 0, 0, 1}));
    EXPECT_EQ(theme.GetColor("border"), engine::Color());
    EXPECT_TRUE(theme.IsSpecialEffectEnabled("snow"));
    EXPECT_FALSE(theme.IsSpecialEffectEnabled("rain") || theme.IsSpecialEffectEnabled("hail"));
    EXPECT_EQ(theme.GetString(""), "");
    EXPECT_EQ(theme.GetString("description"), "[MISSING!]");
    EXPECT_FLOAT_EQ(theme.GetGradientData("sky").Evaluate(1).a, 128 / 255.0f);
    EXPECT_EQ(theme.GetGradientData("sea").Evaluate(0.5f), engine::Color());
}

TEST_F(SmallWidgetsTest, TheContentCheckFindsWhatWouldFailWithoutAWord) {
    Write("rarities.json", R"({"asset": "RarityColors"})");
    Write("resources/Data/CurrencyAssets.json",
          R"({"asset": "CurrencyAssets", "m_data": [{"CurrencyType": "runes"}]})");
    WriteTexts("");
    MakeWith<MetaAnimTimelineManager>(
        R"({"class": "MetaAnimTimelineManager", "m_timelineTriggers": [{"m_timelineID": "CurrencyConvey_x"}, {"m_timelineID": "CurrencyConvey_x"},
            {"m_timelineID": "Hand", "m_completionTrigger": "Message", "m_completionMessage": "OnDon"}]})");
    const std::vector<std::string> faults = CheckWidgetContent();
    for (const char* fault :
         {"softCurrency has no row", "runes has no icon", "runes has no picture", "runes has no text \"STR_RUNES\"",
          "runes has no text \"STR_TOOLTIP_RUNES\"", "runes has no convey", "no animatable with particles",
          "two timelines", "\"Hand\" ends by \"OnDon\"", "m_largeRarityVisuals lacks"}) {
        EXPECT_THAT(faults, testing::Contains(testing::HasSubstr(fault)));
    }
}

}  // namespace
