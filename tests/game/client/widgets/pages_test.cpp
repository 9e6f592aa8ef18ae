#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/math.h"
#include "engine/base/reset.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "engine/objects/layers.h"
#include "engine/objects/scene.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/models/particle_system.h"
#include "engine/shown/views/camera.h"
#include "engine/time/loop.h"
#include "game/client/gallery/stage.h"
#include "game/client/gallery/widgets/demos.h"
#include "game/client/gallery/widgets/pages.h"
#include "game/core/text/languages.h"
#include "game/core/text/localisation_settings.h"
#include "game/core/utilities/extension_methods.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/skin/label_faults.h"
#include "game/ui/text/tag.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/paths/stitched_marker.h"
#include "game/ui/ui_surroundings.h"
#include "game/widgets/controls/web_view.h"
#include "game/widgets/display/bars/feedback_text.h"
#include "game/widgets/display/effects/mesh_effects.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"
#include "game/widgets/display/timelines/timeline_manager.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/display/tooltips/simplified_tooltip.h"
#include "game/widgets/display/viewer/rotatable.h"
#include "game/widgets/display/viewer/rotate_with_input.h"
#include "game/widgets/navigation/lists/list_snap_button.h"
#include "game/widgets/navigation/lists/snappable_scroll_list.h"
#include "game/widgets/navigation/tabs/pagination.h"
#include "game/widgets/navigation/tabs/stats_tabs.h"
#include "game/widgets/navigation/tabs/tab_group.h"
#include "services/address_opener.h"
#include "services/pages/web_view.h"
#include "tests/game/client/widgets/widget_gallery.h"

namespace {

using testing::IsEmpty;
using WidgetPagesTest = WidgetGalleryTest;

TEST_F(WidgetPagesTest, NoLabelOverflowsOnAnyPage) {
    for (const QM::Language language : std::vector(QM::LocalisationSettings::Instance().SupportedLanguages)) {
        Begin(language, 1440);
        for (int page = 0; page < 6; ++page) {
            Open(page);
            if (page == 3) Tap(At("TipsCenter", "Extended"));
            if (page == 4) Tap(At("Reset"));
            EXPECT_THAT(LabelFaults(), IsEmpty()) << page << " in " << QM::Languages::GetLanguageID(language);
        }
        Screens().Show<WidgetEffectsScreen>();
        Rest();
        EXPECT_THAT(LabelFaults(), IsEmpty()) << "effects in " << QM::Languages::GetLanguageID(language);
    }
}

TEST_F(WidgetPagesTest, TabsShowTheirPages) {
    Open(0);
    engine::SceneObject& panel = At("TabsPage", "Body/Open/Sheet/row/Left");
    UITabGroup& group = The<UITabGroup>("Row");
    EXPECT_TRUE(panel.FindChild("Treasure")->IsActive());
    Tap(At("EventsTab"));
    EXPECT_FALSE(panel.FindChild("Treasure")->IsActive());
    EXPECT_TRUE(panel.FindChild("Events")->IsActive());
    group.SetTabGroupEnabled(false);
    Tap(At("ShardsTab"));
    EXPECT_TRUE(The<UITabButton>("EventsTab").PageActive());
    At("TreasureTab").SetActive(false);
    group.ActivatePage("Treasure");
    EXPECT_TRUE(The<UITabButton>("ShardsTab").PageActive());

    UIStatsTabGroup& stats = The<UIStatsTabGroup>("Stats");
    std::string pressed;
    stats.OnTabPressed().Add([&](std::string id) { pressed += id; });
    Tap(At("Stats", "Damage"));
    EXPECT_EQ(pressed, "Damage");
    EXPECT_EQ(At("Stats").Child(2).Name(), "Damage");
    stats.SetTabVisible("Speed", false);
    stats.ActivateTab("Health", false);
    EXPECT_FALSE(At("Stats", "Speed").IsActive());
    EXPECT_EQ(pressed, "Damage");

    PaginationGroup& pips = The<PaginationGroup>("Pips");
    Tap(At("Next"));
    pips.SetActivePageIndex(5);
    EXPECT_EQ(pips.CurrentPageNumber(), 2);
    EXPECT_EQ(At("Pips", "Holder").GetComponentsBelow<engine::Image>().size(), 6u);  // five pips, one of them lit
    pips.Reset();
    pips.Init(1, 0);
    EXPECT_EQ(At("Pips", "Holder").ChildCount(), 0);
}

TEST_F(WidgetPagesTest, EachSectionCanBeLitAndAFingerEndsASlide) {
    Open(1);
    const auto lit = [] {
        std::string names;
        for (const char* name : {"ToTreasure", "ToShards", "ToEvents"})
            names += At(name, "Chosen").IsActive() ? name : "";
        return names;
    };
    EXPECT_EQ(lit(), "ToTreasure");
    EXPECT_EQ(The<UIText>("ToShards", "Label").GetColor().a, 1);  // not the look of one without a list
    for (const char* name : {"ToEvents", "ToShards", "ToTreasure"}) {
        Tap(At(name));
        Rest();
        EXPECT_EQ(lit(), name);
    }
    Touch(At("ToEvents"));
    Frames(2);
    ASSERT_TRUE(The<SnappableScrollList>("SectionList").IsSliding());
    Drag(OnScreen(At("SectionList")), {0, -90}, 3);
    EXPECT_FALSE(The<SnappableScrollList>("SectionList").IsSliding());

    ListSnapButton& button = The<ListSnapButton>("ToShards");
    int taps = 0;
    for (int i = 0; i < 3; ++i)
        button.RebindToList(The<engine::ScrollView>("SectionList"),
                            The<engine::RectTransform>("SectionList", "Viewport/Items/Shards"),
                            [&](engine::Vec2) { ++taps; });
    Tap(At("ToShards"));
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(At("ToShards").GetComponents<UITag>().size(), 1u);
    button.RebindToList({}, {}, [&](engine::Vec2) { ++taps; });
    Tap(At("ToShards"));
    EXPECT_EQ(taps, 1);
}

TEST_F(WidgetPagesTest, BothTooltipsStayOnTheScreenAndCloseAtTheNextTap) {
    Open(3);
    const engine::Rect screen =
        QM::ExtensionMethods::ScreenToWorldRect(*UICamera::GetMainUICamera(), CorvaneTooltip::GetScreenRect());
    for (const std::string place : {"TopRight", "Left", "Center", "Right", "BottomLeft", "Bottom", "BottomRight"}) {
        for (const std::string kind : {"Standard", "Extended", "Bubble"}) {
            SCOPED_TRACE(kind + " at " + place);
            for (int click = 0; click < 2; ++click) {  // a double one opens it, too
                Touch(At("Tips" + place, kind));
                Frames(9);
            }
            Rest();
            const engine::SceneObject& shown =
                kind == "Bubble" ? At("TextBubble", "Bubble") : At("Tooltip", "Room/Panel");
            ASSERT_TRUE(shown.IsActive());
            const engine::Rect rect = engine::RectTransform::Of(shown)->WorldRect();
            EXPECT_LT(Length(QM::ExtensionMethods::BestOffsetToAvoidOverlap(rect, screen)), 1e-3f);
            EXPECT_FALSE(rect.Contains(The<engine::RectTransform>("Tips" + place, kind).WorldRect().Center()));
            Drag(c_sky, {}, 0);
            Rest();
            EXPECT_FALSE(shown.IsActive());
        }
    }
    Tap(At("TipsCenter", "Extended"));
    Tap(At("Action"));
    EXPECT_EQ(CurrentPage(), 1);
    EXPECT_FALSE(CorvaneTooltip::Instance()->IsVisible());

    engine::SceneObject& fleeting = engine::SceneObject::New("Fleeting", &At("SectionList"));
    SimplifiedTooltip::Instance()->ShowTextTooltip("Gone", fleeting.AddComponent<engine::RectTransform>());
    engine::DestroyNow(&fleeting);
    Rest();
    EXPECT_FALSE(At("TextBubble", "Bubble").IsActive());
}

TEST_F(WidgetPagesTest, ATooltipTellsOfItsEndOnceWhateverClosesIt) {
    CorvaneTooltip& tooltip = *CorvaneTooltip::Instance();
    const std::function<void(engine::RectTransform&)> changes[] = {
        [](engine::RectTransform& target) {
            target.SetAnchoredPosition({9, 0});
        },
        [](engine::RectTransform& target) { engine::DestroyNow(&target.sceneObject()); },
        [](engine::RectTransform&) { Screens().Show(Page(3)); },
        [](engine::RectTransform&) { UIDialogManager::Instance()->EnqueueInfoDialog(false, "STR_OK", "STR_OK"); },
        [](engine::RectTransform&) { UIDialogManager::Instance()->CurrentDialog()->CloseNow(); },
    };
    for (const auto& change : changes) {
        auto& target = engine::SceneObject::New("Target", &At("HomePage")).AddComponent<engine::RectTransform>();
        int ends = 0;
        const auto showAgain = [&] {
            tooltip.ShowStandardMode(
                "Same", "", {}, nullptr, [] { ADD_FAILURE(); }, true);
        };
        tooltip.ShowStandardMode(
            "Same", "", {}, &target,
            [&] {
                ++ends;
                showAgain();
            },
            true);  // dropped while it closes
        Rest();
        showAgain();
        ASSERT_TRUE(tooltip.IsVisible());
        change(target);
        Rest();
        EXPECT_FALSE(tooltip.IsVisible());
        EXPECT_EQ(ends, 1);
    }
}

TEST_F(WidgetPagesTest, TheSmallEffectsAreAtWork) {
    Tap(At("OpenEffects"));
    EXPECT_GT(The<ImageReveal>("Hoard").RevealAmount(), 0.2f);
    EXPECT_EQ(The<UIText>("Plain").Text(), "Комета");
    EXPECT_EQ(The<engine::CanvasGroup>("Ghost").Alpha(), 1);
    Tap(At("FadeOut"));
    EXPECT_EQ(The<engine::CanvasGroup>("Ghost").Alpha(), 0);

    Drag({300, 500}, {200, 100});
    const engine::Vec2 left = OnScreen(At("Follower"));
    EXPECT_LT(Length(left - engine::Vec2{500, 600}), 1);
    EXPECT_NEAR(At("Follower").transform().LocalPosition().z, 0, 1);
    Rest();
    EXPECT_EQ(OnScreen(At("Follower")), left);
    Escape();
    EXPECT_EQ(CurrentPage(), 2);
}

TEST_F(WidgetPagesTest, ATooltipTakesTheSideThatFitsOrNeedsTheLesserPush) {
    using enum CorvaneTooltip::TooltipPlacement;
    // The screen is 19.2 by 10.8 around (0, -200); 0.768 of either side is kept free.
    const struct {
        engine::Vec2 target, size;
        CorvaneTooltip::TooltipPlacement side;
        engine::Vec2 middle;
    } cases[] = {
        {{0, 0}, {4, 2}, Right, {2.5f, 0}},     {{7, 0}, {4, 2}, Left, {4.5f, 0}},
        {{0, 5}, {4, 2}, Left, {-2.5f, 4.4f}},  // a tie
        {{-1, 0}, {10, 2}, Right, {3.832f, 0}}, {{3, 0}, {18, 2}, Left, {0, 0}},
    };
    for (const auto& [target, size, side, middle] : cases) {
        CorvaneTooltip::TooltipPlacement chosen = Top;
        const engine::Vec2 placed =
            CorvaneTooltip::CalculateBestPosition({target.x - 0.5f, target.y - 200.5f, 1, 1}, {0, 0, size.x, size.y},
                                                  *UICamera::GetMainUICamera(), chosen, Right, std::array{Left});
        EXPECT_EQ(chosen, side) << target.x;
        EXPECT_LT(Length(placed - middle - engine::Vec2{0, -200}), 1e-3f) << target.x;
    }
}

TEST_F(WidgetPagesTest, AFlickedModelTurnsOnUntilItIsTouched) {
    const InputRotatable& model = The<InputRotatable>("Turntable");
    Drag(OnScreen(At("Viewer")), {90, 0});
    const float released = model.GetRotation();
    Frames(5);
    EXPECT_GT(model.GetRotation(), released);
    engine::Loop::RunFrame(0);
    Touch(At("Viewer"));
    EXPECT_EQ(The<RotateWithInput>("Viewer").velocity(), 0);
    EXPECT_EQ(CurrentPage(), 2);
    The<InputRotatable>("Turntable").SetRotation(450);
    EXPECT_FLOAT_EQ(model.GetRotation(), -450);
}

TEST_F(WidgetPagesTest, AModelFlickedPastItsBackTurnsOnTheSameWay) {
    InputRotatable& model = The<InputRotatable>("Turntable");
    for (const float way : {1.0f, -1.0f}) {
        model.SetRotation(way * 430);
        Drag(OnScreen(At("Viewer")), {way * 90, 0});
        EXPECT_LT(way * model.GetRotation(), 0);
        EXPECT_GT(way * The<RotateWithInput>("Viewer").velocity(), 0);
    }
}

TEST_F(WidgetPagesTest, TheModelIsDrawnOnceBetweenThePagesAndTheDialogs) {
    std::vector<float> depths;
    for (const engine::Camera* camera : engine::Scenes::FindAll<engine::Camera>()) {
        if (camera->layers & engine::LayerMask(At("Figure").Layer())) depths.push_back(camera->depth);
    }
    ASSERT_EQ(depths.size(), 1u);
    EXPECT_GT(depths[0], UICamera::GetCameraForLayer(UICamera::Layer::UI2)->depth);
    EXPECT_LT(depths[0], UICamera::GetCameraForLayer(UICamera::Layer::UI3)->depth);
}

TEST_F(WidgetPagesTest, BarsFeedbackFieldAndMessageBoxFollowTheirButtons) {
    Open(4);
    const auto share = [] {
        return The<engine::RectTransform>("Bar", "Track/Fill").GetRect().width /
               The<engine::RectTransform>("Bar", "Track").GetRect().width;
    };
    EXPECT_NEAR(share(), 0.4f, 1e-3f);
    Tap(At("Advance"));
    EXPECT_NEAR(share(), 0.6f, 1e-3f);
    EXPECT_EQ(The<engine::Image>("Pip-2").GetColor().a, 1);
    EXPECT_EQ(The<engine::Image>("Pip-3").GetColor().a, 0);
    EXPECT_EQ(The<UIText>("Name", "Caption").Text(), "Please enter a name");
    EXPECT_EQ(The<UIText>("Feedback").Text(), "One step further!");
    The<UIColoredFeedbackText>("Feedback").SetFeedbackState("FULL", 1);
    EXPECT_EQ(The<UIText>("Feedback").Text(), "One step further!");  // until that has faded
    Rest();
    EXPECT_EQ(The<UIText>("Feedback").Text(), "The bar is full.");
    The<UIColoredFeedbackText>("Feedback").Clear();
    Rest();
    EXPECT_EQ(The<UIText>("Feedback").Text(), "");
    EXPECT_EQ(The<engine::CanvasGroup>("Feedback").Alpha(), 0);

    Touch(At("Rush"));
    Frames(10);
    EXPECT_EQ(The<UIText>("Difference").Text(), "-0h 15m");
    for (const char* const answer : {"Cancel", "OK"}) {
        Tap(At("Reset"));
        Tap(At(answer));
        EXPECT_EQ(The<engine::Image>("Bar", "Track/Fill").Enabled(), answer == std::string_view("Cancel"));
    }
    EXPECT_FALSE(engine::Scenes::FindObject("Question") || engine::Scenes::FindObject("Difference"));
}

TEST_F(WidgetPagesTest, AWebPageIsReadAndOpensOnlyHarmlessAddresses) {
    services::WebRequest::ServeLocally([](std::string_view target) {
        std::string page = "<body><h2>News</h2><a href='next'>Next</a>";
        for (const char* outside : {"corvane://deck", "file:///etc/passwd", "/bin/sh", "https://a.example"})
            page += std::string("<p><a href='") + outside + "'>" + outside + "</a>";
        return services::WebResponse{target == "/lost" ? 404 : 200, page, ""};
    });
    Tap(At("OpenNews"));
    CorvaneWebView& page = The<CorvaneWebView>("Web");
    page.Load(std::string(services::c_localFileAddress) + "a b");
    const services::WebView& view = *page.WebView();
    EXPECT_THAT(view.History(), testing::ElementsAre(testing::EndsWith("/a%20b")));
    EXPECT_EQ(view.GetMargins().top, 168);
    EXPECT_FALSE(view.IsVisible());
    Frames(2);
    EXPECT_TRUE(view.IsVisible());

    const auto links = [&] { return At("Web", "Page").GetComponentsBelow<WebPageBlock>(); };
    ASSERT_EQ(links().size(), 6u);
    links()[1]->OnClicked();
    Frames(2);
    EXPECT_THAT(view.History().back(), testing::EndsWith("/next"));
    Tap(At("PageBack"));
    Frames(2);
    EXPECT_FALSE(At("Web", "PageBack").IsActive());

    const engine::LogSink strict = engine::SetLogSink([](engine::LogLevel, std::string_view) {});
    for (const int outside : {2, 3, 5}) links()[static_cast<std::size_t>(outside)]->OnClicked();
    engine::SetLogSink(strict);
    EXPECT_THAT(services::AddressOpener::Opened(), testing::ElementsAre("https://a.example"));
    page.Unload();
    links()[5]->OnClicked();
    EXPECT_THAT(services::AddressOpener::Opened(), testing::SizeIs(1)) << "the page is still seen, and leads nowhere";

    page.Load(std::string(services::c_localFileAddress) + "lost");
    Frames(2);
    EXPECT_TRUE(At("Web", "Unavailable").IsActive());
}

// --- Conveys

class ConveyTest : public WidgetGalleryTest {
protected:
    using Result = MetaAnimTimelineManager::TriggerTimelineResult;

    Result Send(const std::string& currency = "softCurrency") {
        return MetaAnimTimelines::Find()->TriggerTimeline(
            "CurrencyConvey_" + currency, [this] { m_calls += "first "; }, [this] { m_calls += "all "; });
    }
    std::string m_calls;
};

TEST_F(ConveyTest, CallsBackOnceEachHoweverItEnds) {
    const std::function<void()> ends[] = {
        [] {},
        [] { Screens().Show(Page(3)); },
        [] { At("GoldCounter").SetActive(false); },
        [] {},  // its end marker is still gone
        [] { At("Purse", "GoldCounter").SetActive(true); },
    };
    for (const auto& end : ends) {
        ASSERT_EQ(Send(), Result::Success);
        EXPECT_EQ(Send(), Result::AlreadyPlaying);
        Frames(10);
        end();
        Frames(90);
        EXPECT_EQ(std::exchange(m_calls, {}), "first all ");
        EXPECT_FALSE(MetaAnimTimelines::Find()->IsActiveTimeline());
    }
    EXPECT_EQ(Send("nothing"), Result::NotFound);
}

TEST_F(ConveyTest, EachOneEndsAlsoInFramesThatTakeSeconds) {
    const auto& conveys = MetaAnimTimelines::Find()->OwnTriggers();
    ASSERT_GE(conveys.size(), 18u);
    for (const auto& convey : conveys) {
        ASSERT_EQ(MetaAnimTimelines::Find()->TriggerTimeline(
                      convey.TimelineID(), [this] { m_calls += "first "; }, [this] { m_calls += "all "; }),
                  Result::Success);
        for (int frame = 0; frame < 6; ++frame) engine::Loop::RunFrame(5);
        EXPECT_EQ(std::exchange(m_calls, {}), "first all ") << convey.TimelineID();
        EXPECT_FALSE(convey.IsPlaying());
    }
}

TEST_F(ConveyTest, OneThatIsStoppedForAnotherStillCallsBack) {
    for (const int frames : {0, 10}) {
        for (const char* next : {"CurrencyConvey_hardCurrency", "CurrencyConvey_softCurrency"}) {
            ASSERT_EQ(Send(), Result::Success);
            Frames(frames);
            int arrivals = 0;
            EXPECT_EQ(MetaAnimTimelines::Find()->TriggerTimeline(
                          next, {}, [&] { ++arrivals; }, true),
                      Result::Success);
            Frames(100);
            EXPECT_EQ(std::exchange(m_calls, {}), "first all ") << next << " after " << frames;
            EXPECT_EQ(arrivals, 1);
        }
    }
}

TEST_F(ConveyTest, CoinsFlyFromTheirSourceAndThenTheCounterCounts) {
    const engine::Vec2 source = The<engine::RectTransform>("EarnGold").WorldRect().Center();
    Touch(At("EarnGold"));
    Frames(1);
    const engine::Vec3 coin = The<engine::ParticleSystem>("Global", "softCurrency").Particles().at(0).position;
    EXPECT_LT(Length(engine::Vec2{coin.x, coin.y} - source), 0.5f);
    EXPECT_EQ(The<UIText>("GoldCounter", "Amount").Text(), "250");
    Frames(100);
    EXPECT_EQ(The<UIText>("GoldCounter", "Amount").Text(), "375");
    At("EarnGold").SetActive(false);
    EXPECT_NEAR(StitchedHintRegistry::GetKeyValue("Convey_Soft_Start")->transform().Position().x, 0, 1e-3f);
}

TEST_F(ConveyTest, ArrivesThoughAnotherSceneReplacesAllMeanwhile) {
    engine::ResetProcess();
    StartClientProcess();
    UIStage::Open(QM::Language::en_GB, 1920, 1080);
    engine::Scenes::Persist(At("Dialogs"));
    engine::Scenes::Load("Gallery");
    Rest();
    EXPECT_TRUE(CorvaneTooltip::Instance() && SimplifiedTooltip::Instance() && MetaAnimTimelines::Find("ftue"));
    ASSERT_EQ(Send("runes"), Result::Success);
    Rest();
    EXPECT_EQ(m_calls, "first all ");
}

}  // namespace
