/*
 * Tests the clockwork that tweeners share: delay, direction, callbacks, loops and time modes, then
 * groups, sequences, cycling and sound. Scaling builds a TweenScale whose object's scale serves as
 * the readout, and counts OnTweenFinish in m_finishes. A default frame lasts 0.125 s, so 8 frames
 * make a second and the default duration of 0.5 s takes 4. Internal time starts at minus the delay
 * and passes 0 when the movement begins.
 */
#include "engine/time/clock.h"
#include "game/ui/tweens/cycler.h"
#include "game/ui/tweens/delays.h"
#include "game/ui/tweens/tweener_group.h"
#include "tests/game/ui/test_widgets.h"

namespace {

constexpr auto Forward = Tweener::Direction::Forward;

class TweenerTest : public WidgetsTest {
protected:
    // Its object's scale shows the value that was written last.
    Tweener& Scaling(const std::string& fields) {
        auto& tweener = MakeWith<Tweener>(R"({"class": "TweenScale", )" + fields + "}");
        tweener.OnTweenFinish = [this] { ++m_finishes; };
        return tweener;
    }
    float Shown() const { return m_made->transform().LocalScale().x; }

    int m_finishes = 0;
};

TEST_F(TweenerTest, WaitsMovesAndFinishesOnceBeforeTheLastValueIsWritten) {
    Tweener& tweener = Scaling(R"("m_duration": 2, "m_delay": 1)");
    EXPECT_FALSE(tweener.Enabled());
    std::vector<float> shownAtFinish;
    tweener.OnTweenFinish = [&] { shownAtFinish.push_back(Shown()); };
    tweener.Play(Forward);
    Frames(8);
    EXPECT_EQ(Shown(), 0);
    EXPECT_TRUE(tweener.IsTweening());
    Frames(8);
    EXPECT_EQ(Shown(), 0.5f);
    // Toggling a tween that is still on its way forward does not turn it round; it goes on to 1.
    tweener.Toggle();
    Frames(12);
    EXPECT_EQ(Shown(), 1);
    // A frame moves the value by 0.125 / 2 = 0.0625, so the callback still sees the previous
    // frame's 1 - 0.0625 = 0.9375.
    EXPECT_THAT(shownAtFinish, testing::ElementsAre(0.9375f));
    EXPECT_FALSE(tweener.Enabled());

    tweener.Toggle();  // back, without the delay
    Frames(8);
    EXPECT_EQ(Shown(), 0.5f);
}

TEST_F(TweenerTest, ReversedInItsDelayItEndsAtItsStartWithOneCallback) {
    Tweener& tweener = Scaling(R"("m_delay": 1, "m_autoSetActive": true)");
    m_made->SetActive(false);
    tweener.Play(Forward);
    EXPECT_TRUE(m_made->IsActive());
    Frames(2);
    // Internal time is still -0.75 here, so there is no distance to travel back. The finish and
    // the deactivation both happen inside this call, and later frames must not repeat them.
    tweener.PlayReverse();
    EXPECT_EQ(m_finishes, 1);
    EXPECT_FALSE(m_made->IsActive());
    Frames(20);
    EXPECT_EQ(m_finishes, 1);
    EXPECT_EQ(Shown(), 0);
}

TEST_F(TweenerTest, AtItsEndItRestartsOrFinishesInsidePlay) {
    Tweener& tweener = Scaling(R"("m_duration": 0.41, "m_delay": 1)");
    tweener.Skip(Forward);
    // Played again at its end, it starts over with the whole delay ahead and tells nobody.
    tweener.Play(Forward);
    EXPECT_EQ(tweener.GetInternalTime(), -1);
    EXPECT_EQ(m_finishes, 0);

    tweener.m_retriggerIfCompleted = false;
    tweener.Skip(Forward);
    // Without retriggering, nothing is left to play, so the finish is reported before Play
    // returns.
    tweener.Play(Forward);
    EXPECT_EQ(m_finishes, 1);
    EXPECT_FALSE(tweener.IsTweening());

    // Both calls leave the end but set different times: at -1 the delay is still ahead, at 0 it is
    // already behind.
    tweener.PlayOrSkip(false, true);
    EXPECT_EQ(tweener.GetInternalTime(), -1);
    tweener.SkipReverse();
    EXPECT_EQ(tweener.GetInternalTime(), 0);
}

// A zero duration writes the end value inside Play and skips the callback. The object also stays
// active after the reverse run, although m_autoSetActive is set.
TEST_F(TweenerTest, WithoutADurationItJumpsAndTellsNobody) {
    Tweener& tweener = Scaling(R"("m_duration": 0, "m_autoSetActive": true)");
    tweener.Play(Forward);
    EXPECT_EQ(Shown(), 1);
    EXPECT_FALSE(tweener.IsTweening());
    tweener.PlayReverse();
    Frames();
    EXPECT_EQ(Shown(), 0);
    EXPECT_EQ(m_finishes, 0);
    EXPECT_TRUE(m_made->IsActive());
}

TEST_F(TweenerTest, ACallbackMayReplayOrDestroyIt) {
    Tweener& tweener = Scaling(R"("m_autoSetActive": true)");
    // The callback overwrites OnTweenFinish while it is running and uses its captures afterwards,
    // so the callable being run has to outlive that assignment. The replay it starts must also
    // survive the rest of the finishing PlayReverse.
    tweener.OnTweenFinish = [&] {
        tweener.OnTweenFinish = [&] { engine::DestroyNow(m_made.Get()); };
        tweener.Play(Forward);
    };
    tweener.PlayReverse();
    EXPECT_TRUE(tweener.IsTweening());
    Frames(2);
    EXPECT_EQ(Shown(), 0.5f);
    // The first of these frames finishes the second run, and the callback destroys the object in
    // the middle of its own update.
    Frames(3);
    EXPECT_FALSE(m_made);
}

TEST_F(TweenerTest, LoopsWrapInBothDirections) {
    using enum Tweener::LoopMode;
    // Passes are counted in durations, hence the factor 2 below. A loop at -0.25 waits at 0 when
    // going forward but wraps to 0.75 when going backward. Ping-pong reflects instead: 1.25 gives
    // 2 - 1.25 = 0.75.
    const struct {
        Tweener::LoopMode mode;
        float passes, direction, value;
    } cases[] = {{Loop, 2.25f, 1, 0.25f},     {Loop, -0.25f, 1, 0},         {Loop, -0.25f, -1, 0.75f},
                 {PingPong, 1.25f, 1, 0.75f}, {PingPong, 1.25f, -1, 0.75f}, {PingPong, -2.25f, -1, 0.25f}};
    Tweener& tweener = Scaling(R"("m_duration": 2)");
    for (const auto& [mode, passes, direction, value] : cases) {
        tweener.m_loopMode = mode;
        tweener.EditorSetTweenTime(passes * 2, direction);
        EXPECT_EQ(Shown(), value) << passes << " " << direction;
    }
    EXPECT_EQ(m_finishes, 0);
    tweener.EditorReset();
    EXPECT_EQ(Shown(), 1);
    tweener.EditorSetTweenValue(-3);
    EXPECT_EQ(Shown(), 0);
    tweener.SetEditorIsPreviewing(false, true);
    EXPECT_FALSE(tweener.EditorPreviewIsDrivenExternally());
}

TEST_F(TweenerTest, RealTimeGoesOnInAPausedGameButNotWhileTheApplicationIsAway) {
    Tweener& tweener = Scaling(R"("m_delay": 4, "m_trigger": "OnFirstFrame")");
    engine::Clock::SetTimeScale(0);
    // In real time the paused clock does not matter, yet this long frame moves the tween by only
    // 0.5, from -4 to -3.5. The same frame after an application pause moves it by nothing.
    Frames(1, 10);
    EXPECT_EQ(tweener.GetInternalTime(), -3.5f);
    engine::Loop::ApplicationPaused(true);
    engine::Loop::ApplicationPaused(false);
    Frames(1, 10);
    EXPECT_EQ(tweener.GetInternalTime(), -3.5f);
    Frames();
    tweener.m_timeMode = Tweener::TimeMode::ScaledTime;
    Frames();
    EXPECT_EQ(tweener.GetInternalTime(), -3.375f);
}

TEST_F(TweenerTest, OneThatStartsWhenEnabledDoesSoEachTime) {
    Scaling(R"("m_trigger": "OnEnabled")");
    Frames(5);
    m_made->SetActive(false);
    // Reactivation puts the value back to 0 at once and begins a second run, hence two finishes.
    m_made->SetActive(true);
    EXPECT_EQ(Shown(), 0);
    Frames(5);
    EXPECT_EQ(m_finishes, 2);
}

TEST_F(TweenerTest, AGroupTellsWhenItsLastMemberRestsAndAgainAfterAReplayFromTheCallback) {
    Make(R"({"components": [
                {"class": "TweenerGroup", "Tweeners": ["./A", null, "./B"]},
                {"class": "TweenSequencer",
                 "m_data": [{"Tweener": "./A"}, {"DelayBefore": 0.125}, {"Tweener": "./B", "DelayBefore": 0.125}]}],
             "children": [{"name": "A", "components": [{"class": "TweenScale", "m_duration": 0.25}]},
                          {"name": "B", "components": [{"class": "TweenScale", "m_duration": 0.5}]}]})");
    auto& group = The<TweenerGroup>();
    group.OnAllTweensFinish = [&] {
        // The count limits the replay to the first finish; without it each finish would start
        // another run.
        if (++m_finishes == 1) group.PlayReverse();
    };
    group.Play(Forward);
    Frames(4);
    // B waits 0.125 + 0.125 = 0.25 s, because the entry without a tweener still adds its delay.
    // After 0.5 s B is half way and A is done: (1 + 0.5) / 2 = 0.75. The rate of 2 is 1 / 0.5,
    // that of B, as A already rests.
    EXPECT_EQ(group.GetTweenValue(), 0.75f);
    EXPECT_EQ(group.GetInternalTime(), 0.5f);  // of both together
    EXPECT_EQ(group.GetRate(), 2);
    EXPECT_EQ(m_finishes, 0);
    Frames(20);
    EXPECT_EQ(m_finishes, 2);

    // A second group over the same tweeners can drive them without setting off the first group's
    // callback: m_finishes is 2 here and only 3 at the end.
    UITweenGroup plain;
    plain.Tweeners = group.Tweeners;
    plain.Toggle();
    EXPECT_EQ(plain.GetRate(), 4);
    plain.Skip(Forward);
    EXPECT_FALSE(plain.IsTweening());
    EXPECT_EQ(group.GetTweenValue(), 1);
    plain.PlayReverse();
    EXPECT_EQ(plain.GetRate(), -4);
    plain.SkipReverse();
    EXPECT_EQ(group.GetTweenValue(), 0);

    plain.Reset();
    plain.SetDelay(1);
    group.Toggle();
    // Seven frames are 0.875 s, still within the delay of 1 s. After 19 frames, or 2.375 s, both
    // members are through.
    Frames(7);
    EXPECT_EQ(group.GetTweenValue(), 0);
    Frames(12);
    EXPECT_EQ(group.GetTweenValue(), 1);
    EXPECT_EQ(m_finishes, 3);
}

TEST_F(TweenerTest, SiblingsStartOneAfterAnother) {
    Make(R"({"children": [{"name": "A"}, {"name": "B"}, {"name": "C", "components": [{"class": "TweenScale"},
        {"class": "SetTweenDelayByChildIndex", "m_childTransform": "./C", "m_tweener": "./C",
         "m_baseDelay": 1, "m_delayPerIndex": 0.25}]}]})");
    // The child has index 2, so its delay is 1 + 2 * 0.25 = 1.5.
    EXPECT_EQ(The<Tweener>("C").m_delay, 1.5f);
}

TEST_F(TweenerTest, ACyclerShowsOneAtATimeAndComesRoundAgain) {
    Make(R"({"components": [{"class": "TweenCycler", "m_tweens": ["./A", "./B"], "m_cycleTime": 1}],
             "children": [{"name": "A", "components": [{"class": "TweenScale"}]},
                          {"name": "B", "components": [{"class": "TweenScale"}]}]})");
    std::string shown;
    for (int frame = 0; frame < 60; ++frame) {
        const float a = The<Tweener>("A").GetTweenValue(), b = The<Tweener>("B").GetTweenValue();
        // The product is above 0 only if both are visible at once, so this catches a single frame
        // of overlap.
        ASSERT_EQ(a * b, 0);
        // A tween rests at 1 for several frames; looking at the last letter records each showing
        // once.
        if (a == 1 && !shown.ends_with('A')) shown += 'A';
        if (b == 1 && !shown.ends_with('B')) shown += 'B';
        Frames();
    }
    EXPECT_EQ(shown, "ABAB");
    The<TweenCycler>().SetShouldCycle(false);
    Frames(30);
    EXPECT_EQ(The<Tweener>("A").GetTweenValue(), 1);
}

TEST_F(TweenerTest, ItsSoundComesWhenItsPointIsPassed) {
    auto& tweener = MakeWith<Tweener>(R"({"class": "TweenScale", "m_duration": 1},
        {"class": "TweenerAudio", "m_audioId": "Whoosh", "m_audioStartAt": 0.5})");
    tweener.Play(Forward);
    // Four frames stand exactly on 0.5 and stay silent: the point must be passed, not just
    // reached.
    Frames(4);
    EXPECT_THAT(SoundsAskedFor(), testing::IsEmpty());
    Frames();
    EXPECT_THAT(SoundsAskedFor(), testing::ElementsAre("Whoosh"));
}

}  // namespace
