/*
 * Drives the screen manager through whole transitions and checks the order of hooks, the stack,
 * the loaded scenes and the blocking of input. Screens of one letter write each hook they get into
 * a shared log, and can be told to throw at a chosen one. The fixture writes their scenes and a
 * manifest, builds the manager and its overlays, and goes to H before a test begins. Most tests
 * then start a transition, step frames until it ends and compare the log and the stack. The rest
 * covers the fade, the toast, faders, tween groups, the keyboard blocker and the check for broken
 * names.
 */
#include "engine/canvas/paged_view.h"
#include "engine/objects/scene.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/overlays/overlay_manager.h"
#include "game/ui/overlays/screen_blocker.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/ui/overlays/simple_canvas_fader.h"
#include "game/ui/screens/auto_screen_transition.h"
#include "game/ui/screens/screen_checks.h"
#include "game/ui/screens/screen_loader.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/screens/screen_navigator.h"
#include "game/ui/scrolling/page_index.h"
#include "game/ui/tooltips/notification_toast.h"
#include "game/ui/tweens/tweener.h"
#include "game/ui/ui_surroundings.h"
#include "tests/game/ui/test_widgets.h"

namespace {

using enum StackInteraction;
using testing::ElementsAre;
using testing::HasSubstr;

// Shared by the screens of all letters, since the manager creates them and a test has no hold on
// them beforehand. Entries look like "P hides".
std::vector<std::string> hooksCalled;
// The log entry at which a hook throws, letter included, such as "P load".
std::string failingHook;

// One class per letter, so that the manager sees different types while the hooks stay the same.
// The registered name is S and the letter, which is what the manifest and the scenes refer to.
template <char Letter>
class Lettered : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<Lettered>& type) {
        type.template Class<BaseScreen>(std::string{'S', Letter});
    }

    engine::Routine LoadExtras() override { return Extras("load"); }
    engine::Routine ActivateExtras() override { return Extras("activate"); }
    engine::Routine UnLoadExtras() override { return Extras("unload"); }
    void OnShowStarted(const ScreenPayload& payload, StackInteraction how) override {
        // A payload is added to the entry, as in "Q shows gift", so the log also proves that it
        // has arrived.
        Note("shows" + (payload.IsEmpty() ? "" : " " + payload.Required<std::string>()));
        BaseScreen::OnShowStarted(payload, how);
    }
    void OnShowCompleted(const ScreenPayload&, StackInteraction) override { Note("shown"); }
    void OnHideStarted(const ScreenPayload&, StackInteraction) override { Note("hides"); }
    void OnHideCompleted(const ScreenPayload&, StackInteraction) override { Note("hidden"); }
    void HandleStackReset() override {
        // Only R does this: it puts H below itself after a reset, so a way back exists although
        // the stack was emptied.
        if (Letter == 'R') m_screenManager->TryInsertIntoStackBeforeCurrent<Lettered<'H'>>();
    }

private:
    static void Note(const std::string& hook) {
        // The entry is written before the throw, so a failing hook still appears in the log.
        hooksCalled.push_back(std::string{Letter, ' '} + hook);
        if (hooksCalled.back() == failingHook) throw engine::Error("a faulty hook");
    }
    // The text is taken by value because the routine goes on a frame later, when the caller's
    // temporary is long gone.
    static engine::Routine Extras(std::string hook) {
        // Waiting a frame makes a manager that does not wait for the routine show up as a wrong
        // order in the log.
        co_await engine::NextFrame{};
        Note(hook);
    }
};

// H lies below the manager. P, Q (kept, never twice) and R have scenes; M's scene is empty; U is nowhere.
using H = Lettered<'H'>;
using P = Lettered<'P'>;
using Q = Lettered<'Q'>;
using R = Lettered<'R'>;
using M = Lettered<'M'>;
using U = Lettered<'U'>;

class CarouselOverlay : public BaseOverlay {
public:
    static void Describe(engine::TypeBuilder<CarouselOverlay>& type) { type.Class<BaseOverlay>("CarouselOverlay"); }
};

// Belongs to screen Q and always has something to say, so whether it appears depends on the
// loading screens, suppression and the current screen.
class QToast : public AbstractNotificationToast<Q> {
public:
    static void Describe(engine::TypeBuilder<QToast>& type) { type.Class<AbstractNotificationToast<>>("QToast"); }
    std::string ToastId() const override { return "news"; }
    std::optional<std::string> DetermineMessageToShow() override { return "News"; }
};

class Screens : public WidgetsTest {
protected:
    Screens() {
        // The types have to be known before the first JSON that names them is built.
        Add<H, P, Q, R, M, U, CarouselOverlay, QToast>();
        // The name outlives a single test. One left over from an earlier test could make the Go
        // below fail.
        failingHook.clear();
        // A template for the screens: the class and the overlays are filled in by whoever extends
        // it. It starts inactive, so a screen is seen only once the manager shows it.
        Write("page.json",
              R"({"active": false, "parameters": {"class": null, "overlays": []}, "place": "fill", "components": [
            {"class": "$class", "m_tweenerGroups": [{"Tweeners": ["./"]}], "m_requiredOverlays": "$overlays"},
            {"class": "CanvasGroup"}, {"class": "TweenAlpha"}]})");
        for (const std::string name : {"P", "Q", "R"}) {
            // The raw string ends right after the S, so for "P" the pieces join to the class "SP".
            Write("scenes/" + name + ".json",
                  R"({"objects": [{"extends": "page", "with": {"class": "S)" + name + "\"}}]}");
        }
        Write("scenes/M.json", R"({"objects": []})");
        // P is given by its full path and the others by bare name, and both forms must lead to a
        // scene. Only Q stays loaded and is cut when it would be on the stack twice.
        Write("manifest.json", R"({"asset": "ScreenManifest", "m_mappings": [
            {"m_sceneAsset": {"m_scenePath": "scenes/P.json", "m_screenType": "SP"}},
            {"m_sceneAsset": {"m_scenePath": "Q", "m_screenType": "SQ"}, "m_screensMetaData": {"KeepLoaded": true, "PreventDuplicates": true}},
            {"m_sceneAsset": {"m_scenePath": "R", "m_screenType": "SR"}},
            {"m_sceneAsset": {"m_scenePath": "M", "m_screenType": "SM"}}],
            "m_transitions": [{"m_source": "SH", "m_destination": "SR", "m_tweenerGroupId": "FadeToBlack", "m_bidirectional": true}]})");
        Write("resources/ScreenFade/[QM.ScreenFade].json",
              R"({"components": [{"class": "ScreenFade", "m_fadeQuad": "*/Quad", "m_signOfLife": "*/Waiting"}],
            "children": [{"name": "Quad", "place": "fill", "components": [{"class": "Image"}], "children": [
                {"name": "Waiting", "active": false, "components": [{"class": "CanvasGroup"}]}]}]})");
        // H is the one screen that lives below the manager and needs no scene. It is also the one
        // that requires the carousel overlay.
        Make(
            R"({"components": [{"class": "ScreenManager", "m_screenManifest": "manifest"}, {"class": "OverlayManager"},
                {"class": "ScreenGround", "m_ground": "*/Ground"}], "children": [{"name": "Ground"},
            {"extends": "page", "with": {"class": "SH", "overlays": ["CarouselOverlay"]}},
            {"name": "Carousel", "active": false, "components": [{"class": "CarouselOverlay"}]},
            {"name": "Tabs", "components": [{"class": "UIScrollPageIndex", "m_scrollSnapComponent": "*/Pages", "m_usableChildren": ["*/A", "*/B"]}]},
            {"name": "Pages", "place": {"size": [100, 100]}, "components": [{"class": "PagedView", "content": "*/Row"}], "children": [
                {"name": "Row", "place": "fill", "children": [{"name": "A", "place": "fill"}, {"name": "B", "place": {"at": "Center", "size": [100, 100], "offset": [100, 0]}}]}]},
            {"name": "Toast", "active": false, "place": "fill", "components": [
                {"class": "QToast", "m_rootTween": "*/Toast", "m_messageText": "*/Message"}, {"class": "CanvasGroup"}, {"class": "TweenAlpha", "m_duration": 0.25}],
             "children": [{"name": "Message", "place": "fill", "components": [{"class": "UIText"}]}]}]})");
        // Tests begin with H alone on the stack. Its own hooks are wiped afterwards, so the log
        // holds just what a test causes.
        Go<H>();
        hooksCalled.clear();
    }

    template <class... Classes>
    static void Add() {
        (engine::TypeRegistry::Add<Classes>(), ...);
    }

    static ScreenManager& Manager() { return *ScreenManager::Instance(); }

    // Steps until the transition is over. The limit of 200 frames turns one that hangs into a
    // failed check instead of an endless loop. Input must be free again each time.
    static void Settle() {
        for (int frame = 0; frame < 200 && Manager().IsActiveTransition(); ++frame) Frames();
        EXPECT_FALSE(Manager().IsActiveTransition());
        EXPECT_FALSE(PointerInputModule_QM::IsBlockingAllInput());
    }

    template <class Screen>
    static void Go(StackInteraction how = PushOnto) {
        Manager().Show<Screen>({}, how);
        Settle();
    }

    static void Back() {
        Manager().GoBackFromCurrentScreen();
        Settle();
    }

    // The stack, then the screens that are active: "HP/P".
    static std::string State() {
        std::string state;
        // An entry whose screen no longer exists is printed as a question mark.
        for (const engine::Ref<BaseScreen>& screen : Manager().Stack())
            state += screen ? screen->Type().FullName()[1] : '?';
        state += '/';
        for (const BaseScreen* screen : engine::Scenes::FindAll<BaseScreen>()) state += screen->Type().FullName()[1];
        return state;
    }
};

TEST_F(Screens, HooksComeInOneOrderForEveryInteraction) {
    const struct {
        StackInteraction how;
        const char* state;
        // Each case starts from the stack HP. Pushing gives HPQ, replacing puts Q in the place of
        // P, and a reset leaves Q alone. PopOff goes back to H although Q is asked for. P's scene
        // goes with Replace and PopOff and stays with the other two.
        bool keepsScene;
    } cases[] = {{PushOnto, "HPQ/Q", true}, {Replace, "HQ/Q", false}, {Reset, "Q/Q", true}, {PopOff, "H/H", false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.state);
        // Brings the stack back to H from whatever the case before has left.
        Go<H>(Reset);
        Go<P>();
        hooksCalled.clear();
        // The type is found although its name is written in lower case.
        Manager().Show("sq", "gift", c.how);
        EXPECT_TRUE(PointerInputModule_QM::IsBlockingAllInput());
        Settle();
        const std::string next = c.how == PopOff ? "H " : "Q ";
        // The old screen is hidden and unloaded completely before the new one loads its extras.
        // The payload goes to the screen that is really shown, so after PopOff H gets it.
        EXPECT_THAT(hooksCalled, ElementsAre("P hides", "P unload", "P hidden", next + "load", next + "shows gift",
                                             next + "activate", next + "shown"));
        EXPECT_EQ(State(), c.state);
        EXPECT_EQ(engine::Scenes::Find("P") != nullptr, c.keepsScene);
        // The overlay follows the screen: H requires it and Q does not.
        EXPECT_EQ(m_made->FindChild("Carousel")->IsActive(), c.how == PopOff);
    }
}

TEST_F(Screens, ASceneStaysWhileALowerEntryLiesInIt) {
    Go<P>();
    Go<Q>();
    Go<P>();
    // The stack is HPQP here. Leaving the upper P must not unload its scene, because the lower
    // entry still needs it.
    Back();
    Back();
    EXPECT_EQ(State(), "HP/P");
    EXPECT_TRUE(engine::Scenes::Find("Q"));
    Back();
    // With the last P gone from the stack nothing needs its scene. Q's was still there above
    // because it is marked to stay loaded.
    EXPECT_FALSE(engine::Scenes::Find("P"));
    hooksCalled.clear();
    // H is the last entry, so there is nowhere to go and no hook may run.
    Back();
    EXPECT_THAT(hooksCalled, testing::IsEmpty());
}

TEST_F(Screens, DuplicatesAreCutAndAResetCanRebuildTheStack) {
    Go<Q>();
    Go<P>();
    Go<Q>();
    // Q was on the stack already, so it is cut back to that entry and P goes as well: HQP becomes
    // HQ, not HQPQ.
    EXPECT_EQ(State(), "HQ/Q");
    Go<R>(Reset);
    // The reset leaves R alone, and R then puts H below itself while it is the current screen.
    EXPECT_EQ(State(), "HR/R");
    EXPECT_TRUE(Manager().IsScreenNextBackTarget<H>());
}

TEST_F(Screens, RequestsWaitTheirTurnAndStartWhereTheOneBeforeEnds) {
    Manager().Show<P>();
    // This request comes during the change to P and is kept until that has ended, so Q lands on
    // top of P.
    Manager().Show<Q>();
    Manager().GoBack();  // refused
    Settle();
    EXPECT_EQ(State(), "HPQ/Q");

    Manager().GoBack();
    // The way back from Q runs first and the request for R waits for it. R therefore goes on top
    // of P: HPQ, then HP, then HPR.
    Manager().Show<R>();
    Settle();
    EXPECT_EQ(State(), "HPR/R");
}

TEST_F(Screens, AScreenShownWhileItUnloadsIsLoadedAfresh) {
    Go<P>();
    const engine::Ref<BaseScreen> first = Manager().CurrentScreen();
    // Starts the unloading by hand and forgets the current screen, so that P is asked for again
    // while its old scene is still going away.
    Manager().PopScreenOffStack(true);
    Manager().SetCurrentScreen(nullptr);
    EXPECT_TRUE(ScreenLoader::AnyScenesUnloading());
    Go<P>();
    // The old screen has been destroyed with its scene, so the reference is empty and the P on the
    // stack is a new one.
    EXPECT_FALSE(first);
    EXPECT_EQ(State(), "HP/P");
}

TEST_F(Screens, WithoutATargetThePlayerStaysOnTheScreen) {
    Go<P>(Reset);
    hooksCalled.clear();
    // U has no scene, and P has nothing below it to pop to. Both requests must fail before P is
    // even told to hide.
    Go<U>();
    Go<H>(PopOff);
    EXPECT_THAT(hooksCalled, testing::IsEmpty());
    for (const StackInteraction how : {PushOnto, Replace, Reset}) {
        Go<M>(how);
        EXPECT_EQ(State(), "P/P");
        // The scene of M does load, but no screen is in it. By then P may be on its way out, so it
        // has to be shown again.
        EXPECT_EQ(hooksCalled.back(), "P shown");
    }
    // One for U, one for the pop and one for each of the three tries with M. The second, at index
    // 1, names the source by its object, which is called page after the template.
    ASSERT_EQ(m_errors.size(), 5u);
    EXPECT_THAT(std::exchange(m_errors, {})[1], HasSubstr("the stack is currently empty! Source screen: page"));
}

TEST_F(Screens, HoweverATransitionEndsInputIsFreeAgain) {
    // The faults cover leaving, unloading, loading, showing and the very end. Each must cost one
    // error and nothing more: P is still reached.
    for (const char* hook : {"H hides", "H unload", "P load", "P shows", "P shown"}) {
        failingHook = hook;
        Go<P>();
        EXPECT_EQ(State(), "HP/P") << hook;
        EXPECT_EQ(std::exchange(m_errors, {}).size(), 1u);
        Back();
    }

    // Visiting Q once leaves its scene loaded, so the transition made below has no load to wait
    // for before it hides H.
    Go<Q>();
    Back();
    const auto aborted = std::make_shared<AutoScreenTransitionAsync>(nullptr, &engine::TypeInfo::Of<H>(),
                                                                     &engine::TypeInfo::Of<Q>(), PushOnto);
    Manager().SetActiveTransition(aborted);
    aborted->Abort(Manager());
    // Time enough for an aborted transition to go on by mistake. The log must still end where the
    // abort found it.
    Frames(20);
    Settle();
    EXPECT_EQ(hooksCalled.back(), "H hides");

    Manager().Show<Q>();
    // The manager goes away in the middle of a transition, and the block on input must go with it
    // or nothing would react any more.
    engine::Destroy(m_made.Get());
    Frames();
    EXPECT_FALSE(PointerInputModule_QM::IsBlockingAllInput());
}

TEST_F(Screens, ThePresentOneIsSeenUntilTheNextIsLoadedAndAGroundBetweenThem) {
    const engine::SceneObject& ground = *Manager().sceneObject().FindChild("Ground");
    Frames();
    EXPECT_FALSE(ground.IsActive());
    Manager().Show<P>();
    // Until P is loaded no hook may run, so H stays untouched on display during the wait.
    for (int frame = 0; frame < 50 && !Manager().GetLoadedScreenByType<P>(); ++frame) {
        EXPECT_THAT(hooksCalled, testing::IsEmpty());
        Frames();
    }
    Frames();
    EXPECT_THAT(hooksCalled, ElementsAre("H hides"));
    // The ground covers the gap while neither screen fills the view, and is off again once P
    // stands.
    EXPECT_TRUE(ground.IsActive());
    Settle();
    Frames();
    EXPECT_EQ(State(), "HP/P");
    EXPECT_FALSE(ground.IsActive());
}

TEST_F(Screens, AChangeThroughBlackSwapsThemUnseen) {
    Manager().Show<R>();
    // R must become active only when the screen is fully black, so the swap itself cannot be seen.
    // The manifest asks for this way between H and R.
    for (int frame = 0; frame < 50 && !Manager().IsScreenActive<R>(); ++frame) Frames();
    EXPECT_EQ(ScreenFade::FadeAmount(), 1);
    Settle();
    EXPECT_FALSE(ScreenFade::FadeQuad()->sceneObject().IsActive());
    // R's own alpha must be full once the black clears, although the fade took the place of its
    // tween.
    EXPECT_EQ(Manager().CurrentScreen()->GetComponent<engine::CanvasGroup>()->Alpha(), 1);
}

TEST_F(Screens, AScreenWaitsForItsBindingsButNotForEver) {
    // A binding that does not refresh by itself would keep P waiting for ever. The file replaces
    // the one from the fixture before P is first loaded.
    Write("scenes/P.json", R"({"objects": [{"extends": "page", "with": {"class": "SP"}, "components": [
        {"class": "DataBinding", "m_source": "./page.alpha", "m_target": "./page.alpha", "m_autoRefreshOnEnable": false}]}]})");
    Manager().Show<P>();
    // The check for an empty log comes first, because back() on an empty vector is undefined.
    for (int frame = 0; frame < 50 && (hooksCalled.empty() || hooksCalled.back() != "P activate"); ++frame) Frames();
    const Tweener& comingIn = *Manager().CurrentScreen()->GetComponent<Tweener>();
    // P holds its tween back for at least 21 frames after its activation, and by the 24th it has
    // given up on the binding and comes in.
    Frames(21);
    EXPECT_FALSE(comingIn.IsTweening());
    Frames(3);
    EXPECT_TRUE(comingIn.IsTweening());
}

TEST_F(Screens, AnOmittedOverlayComesBackOnce) {
    BaseScreen& home = *Manager().CurrentScreen();
    home.RemoveRequiredOverlay("CarouselOverlay");
    // Taking the overlay out a second time must change nothing, or the restore would list it
    // twice.
    home.RemoveRequiredOverlay("CarouselOverlay");
    OverlayManager::Instance()->ShowOverlays(home.RequiredOverlays(), true);
    EXPECT_FALSE(OverlayManager::Instance()->IsOverlayActiveAndEnabled<CarouselOverlay>());
    home.RestoreRequiredOverlayList();
    EXPECT_THAT(home.RequiredOverlays(), ElementsAre("CarouselOverlay"));
}

// Takes requests that carry a number, and leaves the rest to the one who asked.
class SwipeNavigator : public ScreenNavigator {
public:
    // Kept here so that a test can move the transition along by hand, as a finger would.
    static inline std::shared_ptr<DrivenScreenTransition> swipe;

    PriorityValue Priority() const override { return PriorityValue::Normal; }
    bool HandleTransition(ScreenManager& manager, ScreenType from, ScreenType to, StackInteraction how,
                          const ScreenPayload& payload) override {
        // Requests without a number are refused here and go on to the next navigator, so Go and
        // Back work as usual.
        if (!payload.As<int>()) return false;
        manager.SetActiveTransition(swipe = std::make_shared<DrivenScreenTransition>(nullptr, from, to, how));
        return true;
    }
};

TEST_F(Screens, ASwipeEndsOnThePageWhereItSettles) {
    ScreenNavigator::Register<SwipeNavigator>();
    Go<Q>();
    Back();
    hooksCalled.clear();
    // The number in the payload sends this request to the navigator above.
    Manager().Show<P>(1, Replace);
    SwipeNavigator::swipe->FireStartedEvents(Manager());
    // The swipe set out for P but comes to rest on Q, so Q must be the one that enters the stack.
    SwipeNavigator::swipe->SetFinalScreen(&engine::TypeInfo::Of<Q>());
    Frames();
    // During the swipe H is still on the stack while both pages are active, and input stays free
    // because the finger needs it.
    EXPECT_EQ(State(), "H/HQ");
    EXPECT_FALSE(PointerInputModule_QM::IsBlockingAllInput());
    SwipeNavigator::swipe->FireCompletedEvents(Manager());
    Settle();
    // Only the stack has changed. H stays active as a neighbouring page, and P leaves no trace in
    // the log.
    EXPECT_EQ(State(), "Q/HQ");
    EXPECT_THAT(hooksCalled, ElementsAre("H hides", "H hidden", "Q shows", "Q shown"));
}

TEST_F(Screens, PageTabsWorkOnlyOnTheCarouselAtRest) {
    The<UIScrollPageIndex>("Tabs").Init();
    const auto pageAfterClick = [&] {
        // The pages have no button in the JSON, so it is Init that makes them clickable.
        The<engine::Button>("Pages/Row/B").OnClick().Raise();
        return The<engine::PagedView>("Pages").CurrentPage();
    };
    Manager().Show<P>();
    // First during the change, then at rest on P, which does not require the carousel: the click
    // must leave the page at 0 both times.
    EXPECT_EQ(pageAfterClick(), 0);
    Settle();
    EXPECT_EQ(pageAfterClick(), 0);
    Back();
    EXPECT_EQ(pageAfterClick(), 1);
}

TEST_F(Screens, TheFadeClearsLateAndTellsOnceWhenItIsBlack) {
    ScreenFade& fade = *ScreenFade::Instance();
    int finished = 0;
    fade.OnFadeFinish().Add([&] { ++finished; });
    fade.FadeOutAndWait();
    Frames(1, 0.5);
    // Half a second gives half the amount, so the frame length decides and not the count of
    // frames.
    EXPECT_FLOAT_EQ(ScreenFade::FadeAmount(), 0.5f);
    Frames(3);
    EXPECT_EQ(finished, 1);

    fade.FadeInIfNeeded();
    Frames(2);
    // Two frames after the request the screen is still black: clearing starts late.
    EXPECT_TRUE(fade.IsFadedOut() && fade.IsFadeActive());
    Frames();
    // Going black again overrides the clearing that was asked for. It must hold, and must not be
    // reported as a second finish.
    fade.FadeOutImmediate();
    Frames(5);
    EXPECT_TRUE(fade.IsFadedOut() && !fade.IsFadeActive());
    EXPECT_EQ(finished, 1);
    // With no duration the fade is at its end within the call, before a frame passes.
    fade.StartScreenFadeWithDuration(ScreenFade::Direction::In, ScreenFade::Style::FadeToBlack, 0);
    EXPECT_EQ(ScreenFade::FadeAmount(), 0);

    fade.FadeOutImmediate();
    ScreenFade::SetFadeAmount(0.25f);  // it keeps its target, and a falling amount never moves on
    Frames(3);
    EXPECT_EQ(ScreenFade::FadeQuad()->GetColor().a, 0.25f);
}

TEST_F(Screens, OnlyBlackThatLastsShowsASignOfLife) {
    ScreenFade& fade = *ScreenFade::Instance();
    const auto& sign = *fade.sceneObject().FindChild("Quad/Waiting")->GetComponent<engine::CanvasGroup>();
    Frames();
    fade.FadeOutImmediate();
    Frames(1, 0.1);
    // Black for 0.1 seconds is too short for the sign, while 0.5 in all is enough.
    EXPECT_FALSE(sign.IsActiveAndEnabled());
    Frames(4, 0.1);
    EXPECT_TRUE(sign.IsActiveAndEnabled());
    EXPECT_EQ(sign.Alpha(), 1);
    fade.FadeIn();
    Frames(3, 0.1);  // the first two keep still
    // From the third frame the black thins out and the sign fades along with it, so it is not left
    // standing on a clear screen.
    EXPECT_FLOAT_EQ(sign.Alpha(), ScreenFade::FadeAmount());
    Frames(2, 0.1);
    EXPECT_FALSE(sign.IsActiveAndEnabled());
}

TEST_F(Screens, AToastWaitsForLoadingAndHasOneTimer) {
    // Loading screens that never finish, for as long as they are set. The object is local, so it
    // has to be taken out again before the test ends.
    struct Loading : UILoadingScreens {
        bool AreFinished() const override { return false; }
    } loading;
    auto& toast = The<QToast>("Toast");
    const auto& shown = The<engine::CanvasGroup>("Toast");
    UILoadingScreens::Set(&loading);
    toast.sceneObject().SetActive(true);
    Frames(8);
    EXPECT_FALSE(toast.ToastSeen());
    UILoadingScreens::Set(nullptr);
    Frames(24);
    EXPECT_TRUE(toast.ToastSeen() && m_made->FindChild("Toast/Message")->IsActive());

    // Asks again while the toast is up. If the first timer went on beside the new one, the toast
    // would be gone by the check after 24 frames.
    toast.RequestRefreshUI();
    Frames(24);
    EXPECT_EQ(shown.Alpha(), 1);
    Frames(12);
    EXPECT_EQ(shown.Alpha(), 0);

    toast.SetToastSuppressed(true);
    // The request is made while the toast is suppressed. When that is lifted the player is on Q
    // already, where the toast has nothing to announce.
    toast.RequestRefreshUI();
    Go<Q>();
    toast.SetToastSuppressed(false);  // the player is there already
    Frames(4);
    EXPECT_EQ(shown.Alpha(), 0);
}

using Overlays = WidgetsTest;

TEST_F(Overlays, AFaderFadesFromNothingAndDeactivatesWhenHidden) {
    auto& fader = MakeWith<SimpleCanvasFader>(
        R"({"class": "CanvasGroup"}, {"class": "SimpleCanvasFader", "m_disableWhenHidden": true, "m_fadeOutDuration": 0, "m_maxAlpha": 0.5})");
    Frames(2);
    // Two frames are half of the way in, and the way ends at the maximum of 0.5, not at 1.
    EXPECT_FLOAT_EQ(The<engine::CanvasGroup>().Alpha(), 0.25f);
    fader.OverrideInteractable(false);
    fader.RestoreInteractable();
    EXPECT_TRUE(The<engine::CanvasGroup>().BlocksRaycasts());
    fader.Hide();
    // A frame of no length is enough, since the fade out has no duration.
    Frames(1, 0);
    EXPECT_EQ(fader.Alpha(), 0);
    EXPECT_FALSE(m_made->IsActive());
    fader.ShowImmediately();  // although being enabled starts it from nothing
    EXPECT_TRUE(fader.DesiredVisible());
    EXPECT_EQ(The<engine::CanvasGroup>().Alpha(), 0.5f);
    fader.HideImmediately();
    fader.Show();
    // Show states the wish at once, but the fader counts as visible only when a frame has raised
    // its alpha.
    EXPECT_TRUE(fader.DesiredVisible() && !fader.Visible());
    Frames();
    EXPECT_TRUE(fader.Visible());
}

TEST_F(Overlays, EachWayInHasItsTweensAndTakesBackThoseOfTheOthers) {
    Make(R"({"components": [{"class": "BaseScreen", "m_tweenerGroups": [
                {"ID": "Rise", "Tweeners": ["./A", "./Both"]}, {"ID": "Drop", "Tweeners": ["./B", "./Both"]}]}],
             "children": [{"name": "A", "components": [{"class": "TweenScale"}]},
                          {"name": "B", "components": [{"class": "TweenScale"}]},
                          {"name": "Both", "components": [{"class": "TweenScale"}]}]})");
    // The first pair is spelled out so that the type of the list is known. The number is the
    // expected value of A, and B must have the other one.
    for (const auto& [way, a] : {std::pair{"Rise", 1}, {"Drop", 0}, {"", 1}, {"Unknown", 0}}) {
        The<BaseScreen>().TweenIn(way, true);
        EXPECT_EQ(The<Tweener>("A").GetTweenValue(), a) << way;
        EXPECT_EQ(The<Tweener>("B").GetTweenValue(), 1 - a) << way;
        // This tween is in both groups. Taking back the other group must not undo it, so it has to
        // end at 1 whichever way is chosen.
        EXPECT_EQ(The<Tweener>("Both").GetTweenValue(), 1) << way;
    }
}

TEST_F(Overlays, TheKeyboardBlockerGoesWithTheKeyboard) {
    Make(R"({"components": [{"class": "UITouchKeyboardBlocker", "m_blocker": "*/Cover"}],
             "children": [{"name": "Cover", "place": "fill", "components": [{"class": "Canvas"}]}]})");
    engine::OnScreenKeyboard::SetSupported(true);
    const auto keyboard = engine::OnScreenKeyboard::Open("");
    UITouchKeyboardBlocker::Instance()->ShowWithAutoHide();
    Frames();
    EXPECT_TRUE(m_made->Child(0).IsActive());
    // Nobody tells the blocker to hide. It has to notice the closed keyboard by itself within a
    // frame.
    keyboard->Close(engine::OnScreenKeyboard::Status::Done);
    Frames();
    EXPECT_FALSE(m_made->Child(0).IsActive());
}

TEST_F(Overlays, TheCheckFindsNamesThatLeadNowhereAndEndlessWaits) {
    Write(
        "manifest.json",
        R"({"asset": "ScreenManifest", "m_transitions": [{"m_source": "None", "m_destination": "Shop"}], "m_mappings": [
        {"m_sceneAsset": {"m_scenePath": "Gone", "m_screenType": "BaseScreen"}},
        {"m_sceneAsset": {"m_scenePath": "Dialogs", "m_screenType": "BaseScreen"}}]})");
    Write("scenes/Dialogs.json",
          R"({"objects": [{"components": [{"class": "DialogObjectTracker", "m_dialogDefinitions": ["made"]}]}]})");
    Write("resources/Dialogs/DLG_Hint.json", R"({"components": [{"class": "UIDialog_Guidance"}]})");
    Write("resources/Dialogs/DLG_Nothing.json", "{}");
    // A screen that waits for a looping tween would never finish coming in, which is why the check
    // has to report it.
    MakeWith<BaseScreen>(
        R"({"class": "BaseScreen", "m_requiredOverlays": ["Hud"], "m_tweenerGroups": [{"Tweeners": ["./"]}]},
        {"class": "TweenScale", "m_loopMode": "Loop"})");
    const std::vector<std::string> faults = CheckScreensAndDialogs();
    // Each text is looked for inside the faults, so further ones may be listed without failing the
    // test. A dialog's file name follows from its class: UIDialog_Guidance is looked for as
    // DLG_Guidance, and DLG_Hint would not be found.
    for (const char* fault :
         {"manifest.json: no screen \"Shop\"", "no scene \"Gone\"", "holds no screen", "no overlay \"Hud\"",
          "looping tween", "no dialog template \"made\"", "no template for the dialog UIDialog_Info",
          "DLG_Hint.json: a UIDialog_Guidance is looked for as DLG_Guidance", "DLG_Nothing.json: no dialog"}) {
        EXPECT_THAT(faults, testing::Contains(HasSubstr(fault)));
    }
}

}  // namespace
