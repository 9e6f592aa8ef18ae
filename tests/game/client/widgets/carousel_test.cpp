#include <random>
#include <set>
#include <string>

#include "engine/base/math.h"
#include "engine/canvas/paged_view.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/objects/scene.h"
#include "engine/objects/scene_object.h"
#include "engine/time/loop.h"
#include "game/client/gallery/widgets/demos.h"
#include "game/client/gallery/widgets/pages.h"
#include "game/core/services/tutorial_progress.h"
#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_displayer.h"
#include "game/ui/dialogs/dialog_instance.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/standard_dialogs/auth_conflict.h"
#include "game/ui/standard_dialogs/server.h"
#include "game/ui/standard_dialogs/server_maintenance.h"
#include "game/ui/standard_dialogs/update_required.h"
#include "game/widgets/dialogs/account_dialogs.h"
#include "game/widgets/dialogs/match_dialogs.h"
#include "game/widgets/dialogs/page_dialogs.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/navigation/carousel_parts.h"
#include "tests/game/client/widgets/widget_gallery.h"

namespace {

class CarouselTest : public WidgetGalleryTest {
protected:
    static float Position() { return The<engine::PagedView>("ScreenScroller").PagePosition(); }

    static void ExpectAtRest() {
        ASSERT_FALSE(Screens().IsActiveTransition());
        ASSERT_EQ(PointerInputModule_QM::BlockedBy(), "");
        ASSERT_EQ(Screens().PeekTopScreenOnStack(), Screens().CurrentScreen());
        if (CurrentPage() < 0) return;
        ASSERT_EQ(Position(), CurrentPage());
        ASSERT_NEAR(OnScreen(*Screens().CurrentScreen()->sceneObject().FindChild("Body")).x,
                    engine::Device::Current().screenWidth / 2.0f, 1);
        ASSERT_TRUE(Screens().CurrentScreen()->IsActiveAndEnabled());
    }
};

TEST_F(CarouselTest, ASwipeOrATabTellsOfThePageLeftAndThePageReached) {
    Drag(c_sky, {-400, 0});
    Frames(1);
    EXPECT_EQ(Heard(), "h2 ");
    EXPECT_TRUE(PointerInputModule_QM::IsBlockingAllInputExceptDrag());
    Rest();
    EXPECT_EQ(Heard(), "H2 s3 S3 ");
    Tap(At("ToSectionsPage"));
    EXPECT_EQ(Heard(), "h3 H3 s1 S1 ");
    Drag(c_sky, {-300, 0}, 40);
    Rest();
    EXPECT_EQ(Heard(), "h1 ");  // it snapped back
    EXPECT_EQ(Screens().Stack().size(), 1u);
    EXPECT_EQ(ScrollTransitionController::ActiveController()->Get2DFadeRaw(), 1);
    ExpectAtRest();
}

TEST_F(CarouselTest, APageThatWasCaughtAndGoesBackIsLeftAgain) {
    Drag(c_sky, {-200, 0});
    Frames(1);
    Finger(engine::TouchPhase::Began, c_sky);
    ASSERT_EQ(CurrentPage(), 3);
    for (int step = 1; step < 40; ++step) Finger(engine::TouchPhase::Moved, c_sky - engine::Vec2{2.0f * step, 0});
    Finger(engine::TouchPhase::Ended, c_sky - engine::Vec2{80, 0});
    Rest();
    EXPECT_EQ(Heard(), "h2 H2 s3 S3 h3 H3 s2 S2 ");
    ExpectAtRest();
}

TEST_F(CarouselTest, AJumpInMidSwipeHoldsUpNoLaterShow) {
    Screens().Show(Page(5));
    Frames(3);
    Carousel().SkipToIndex(2);
    Rest();
    EXPECT_EQ(Heard(), "h2 ");
    ExpectAtRest();
    Tap(At("OpenNews"));
    EXPECT_TRUE(Screens().IsScreenActive<WidgetWebScreen>());
}

TEST_F(CarouselTest, APayloadReachesOnlyThePageThatItWasFor) {
    Screens().Show(Page(2), "stale");
    Drag(c_sky, {-400, 0});
    Rest();
    EXPECT_TRUE(The<WidgetPage>("TooltipsPage").LastPayload().IsEmpty());
    Screens().Show(Page(0), "fresh");
    Rest();
    EXPECT_EQ(The<WidgetPage>("TabsPage").LastPayload().Required<std::string>(), "fresh");
    Screens().Show(Page(0), "elsewhere on it");
    EXPECT_EQ(The<WidgetPage>("TabsPage").LastPayload().Required<std::string>(), "elsewhere on it");
}

TEST_F(CarouselTest, AResizeChangesNoPage) {
    Open(4);
    for (const int width : {1440, 2400, 1920}) {
        engine::Device::Current().screenWidth = width;
        Rest();
        ExpectAtRest();
    }
    EXPECT_EQ(Heard(), "");
}

TEST_F(CarouselTest, ALockStopsThePlayerButNoRequest) {
    engine::SceneObject& holder = engine::SceneObject::New();
    Carousel().SetMainCarouselLock(holder);
    Drag(c_sky, {-400, 0});
    Tap(At("ToTabsPage"));
    EXPECT_EQ(Heard(), "");
    engine::DestroyNow(&holder);
    Carousel().ClearMainCarouselLock(Screens());
    EXPECT_TRUE(Carousel().ScreenChangeEnabled());

    Carousel().SetMainCarouselLock(Screens());
    Open(5);
    EXPECT_EQ(CurrentPage(), 5);
    EXPECT_TRUE(At("ToLockedPage", "Icons/Lock").IsActive());
    EXPECT_FALSE(At("ToHomePage", "Icons/Lock").IsActive());
}

TEST_F(CarouselTest, ThousandsOfRandomGesturesLeaveItAtRestOnTheCurrentScreen) {
    std::mt19937 random(19);
    const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
    const char* const tabs[] = {"ToTabsPage",     "ToSectionsPage", "ToHomePage",
                                "ToTooltipsPage", "ToProgressPage", "ToLockedPage"};
    std::set<int> restedOn;
    std::string story;
    for (int gesture = 0; gesture < 2500; ++gesture) {
        const int kind = below(16);
        story += std::to_string(kind) + " ";
        if (kind < 5) {
            const auto distance = static_cast<float>(below(1800) - 900);
            Drag(c_sky, {distance, 0}, kind == 0 ? 22 : 2);
        } else if (kind < 8) {
            Drag(c_sky, {}, below(3));
        } else if (kind < 10) {
            if (const engine::SceneObject* const tab = engine::Scenes::FindObject(tabs[below(6)])) Touch(*tab);
        } else if (kind < 13) {
            Screens().Show(Page(below(6)));
        } else if (kind == 13) {
            Screens().Show<WidgetWebScreen>();
        } else if (kind == 14) {
            UIDialogManager::Instance()->EnqueueInfoDialog(false, "STR_OK", "STR_OK");
        } else {
            Screens().GoBack();
        }
        Frames(below(4));
        if (below(6) > 0) continue;

        for (int frame = 0, calm = 0; calm < 20 && frame < 1000; ++frame) {
            UIDialogManager& dialogs = *UIDialogManager::Instance();
            if (dialogs.IsDialogActive()) dialogs.CurrentDialog()->CloseNow();
            engine::Loop::RunFrame(0.05);
            calm = Screens().IsActiveTransition() || dialogs.IsDialogActiveOrQueued() ? 0 : calm + 2;
        }
        ASSERT_NO_FATAL_FAILURE(ExpectAtRest()) << "gesture " << gesture << ": " << story << Heard();
        ASSERT_EQ(engine::Scenes::FindFirst<WidgetWebScreen>() != nullptr, CurrentPage() < 0) << story << Heard();
        restedOn.insert(CurrentPage());
        story.clear();
        Heard();
    }
    EXPECT_EQ(restedOn.size(), 7u);
}

// --- The back key

TEST_F(CarouselTest, EscapeDoesOneThingAPress) {
    Open(3);
    UIDialogManager& dialogs = *UIDialogManager::Instance();
    DialogChoice answer;
    dialogs.EnqueueInfoDialog(false, "STR_OK", "STR_OK", "STR_OK",
                              [&](const DialogChoice& choice) { answer = choice; });
    Rest();
    The<TooltipDemo>("TipsCenter", "Standard").ShowStandard();
    Escape();
    EXPECT_FALSE(CorvaneTooltip::Instance()->IsVisible());
    EXPECT_TRUE(dialogs.IsDialogActive());
    Escape();
    EXPECT_EQ(answer, "");
    EXPECT_EQ(CurrentPage(), 3);
    Escape();
    EXPECT_EQ(CurrentPage(), 2);
}

TEST_F(CarouselTest, EscapeLeavesTheDialogsThatMustBeAnswered) {
    struct Lessons : TutorialProgress {
        bool IsRunning() const override { return true; }
        bool IsLastSetComplete() const override { return complete; }
        bool complete = true;
    } lessons;
    TutorialProgress::Set(&lessons);
    DialogDisplayer::Instance()->SetStopOperations(true);  // some have no panel yet
    const auto closes = [](const DialogDefinition_Base<>& definition) {
        const DialogInstancePtr dialog = UIDialogManager::Instance()->EnqueueDialog_FromDef(definition);
        UIDialogManager::Instance()->NextDialog();
        Escape();
        const bool closed = dialog->IsCompleted();
        dialog->CloseNow();
        return closed;
    };
    EXPECT_FALSE(closes(DialogDefinition_Server()));
    EXPECT_FALSE(closes(DialogDefinition_ServerMaintenance(true, "", "", "")));
    EXPECT_FALSE(closes(DialogDefinition_UpdateRequired(true, "", "")));
    EXPECT_FALSE(closes(DialogDefinition_AuthConflict(true, 0, nullptr)));
    EXPECT_FALSE(closes(DialogDefinition_GDPRConfirmation()));
    EXPECT_FALSE(closes(DialogDefinition_GDPRWebView(true, "", "", "", "", GDPRDownloadMethod::S3)));
    EXPECT_FALSE(closes(DialogDefinition_WhatsNew(true)));
    EXPECT_TRUE(closes(DialogDefinition_EmbeddedWebView(true, "", "", "", "")));
    EXPECT_TRUE(closes(DialogDefinition_ChangeTier(2, 1)));
    EXPECT_TRUE(closes(DialogDefinition_CometNotifications()));
    EXPECT_TRUE(closes(DialogDefinition_CometNotifications_SettingsOS()));
    EXPECT_TRUE(closes(DialogDefinition_PrivateMatchmaker("p", DialogDefinition_PrivateMatchmaker::Context::Sender)));
    EXPECT_TRUE(closes(DialogDefinition_RenamePlayer()));
    lessons.complete = false;
    EXPECT_FALSE(closes(DialogDefinition_RenamePlayer()));
    Open(1);
    Escape();
    EXPECT_EQ(CurrentPage(), 1);
    TutorialProgress::Set(nullptr);
}

}  // namespace
