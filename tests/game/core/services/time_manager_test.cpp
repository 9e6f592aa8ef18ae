/*
 * Checks how the time manager turns pauses, scales, blends and slow motion into the one time scale
 * that the engine's Clock runs by. A test gives orders to the manager, runs frames of a chosen
 * length and compares what manager and Clock then report. The manager is a singleton fetched anew
 * for each test, and the reset in the fixture's destructor ends its state.
 */
#include "game/core/services/time_manager.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/device/input.h"
#include "engine/shown/materials/shader_values.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"

namespace {

using engine::Clock;
using engine::Loop;

class TimeManagerTest : public testing::Test {
protected:
    // The frame of length 0 lets the new manager take part in the loop once without any time
    // passing.
    TimeManagerTest() : time(*QM::TimeManager::Instance()) { Loop::RunFrame(0); }
    ~TimeManagerTest() override { engine::ResetProcess(); }

    QM::TimeManager& time;
};

// p: pause, r: release, t: toggle, and the digits set the scale in quarters.
TEST_F(TimeManagerTest, PausesAreCounted) {
    // Pauses add up, so "pp" needs two releases, while a scale of 0 freezes time without counting
    // as a pause. A scale set during a pause is kept for later: "p2r" stays at 0, remembers 2 / 4
    // = 0.5 and shows it after the release. In "2p0r" the 0 isn't remembered, so the release
    // brings back the 0.5 from before.
    const struct {
        const char* calls;
        float scale;
        bool isSetPaused;
    } cases[] = {
        {"pp", 0, true},
        {"ppr", 0, true},
        {"pprr", 1, false},
        {"r", 1, false},
        {"rp", 0, true},
        {"p2", 0, true},
        {"p2r", 0.5f, false},
        {"t", 0, true},
        {"tt", 1, false},
        {"0", 0, false},
        {"2p0r", 0.5f, false},  // a freeze that begins during a pause is
                                // forgotten
        {"0p4rpr", 1, false},   // a pause that began during a freeze can be given back after it
        {"0rrpr", 1, false},    // releases that nobody asked for don't add up
    };
    for (const auto& test : cases) {
        // The cases share one manager. Each starts from scale 1, and the loop at the end gives
        // back the pauses that a case such as "pp" leaves open.
        time.SetTimeScale(1);
        for (const char* call = test.calls; *call; ++call) {
            if (*call == 'p' || *call == 'r') {
                time.Pause(*call == 'p');
            } else if (*call == 't') {
                time.TogglePause();
            } else {
                time.SetTimeScale(static_cast<float>(*call - '0') / 4);
            }
        }
        EXPECT_EQ(time.GetTimeScale(), test.scale) << test.calls;
        EXPECT_EQ(time.IsSetPaused(), test.isSetPaused) << test.calls;
        EXPECT_EQ(Clock::TimeScale(), test.scale) << test.calls;
        // The fixed step shrinks along with the scale, so at 0.5 it is 0.01 and the number of
        // steps per frame stays the same.
        EXPECT_FLOAT_EQ(Clock::FixedStep(), test.scale * 0.02f) << test.calls;
        while (time.IsSetPaused()) time.Pause(false);
    }
}

TEST_F(TimeManagerTest, PlayTakesRealTimeExceptInAPause) {
    time.SetTimeScale(0.5f);
    Loop::RunFrame(0.1);
    // The full 0.1 and not 0.05: the scale is left out of this value, and only a pause brings it
    // to 0.
    EXPECT_FLOAT_EQ(time.unscaledGameplayDeltaTime(), 0.1f);
    time.Pause(true);
    Loop::RunFrame(0.1);
    EXPECT_EQ(time.unscaledGameplayDeltaTime(), 0);
}

TEST_F(TimeManagerTest, ARefusedScaleChangesNothing) {
    EXPECT_THROW(time.SetTimeScale(-1), engine::Error);
    // The refusal has to come before anything is stored, so the old scale is still in force after
    // the throw.
    EXPECT_EQ(time.GetTimeScale(), 1);
    EXPECT_FALSE(time.IsPaused());
}

TEST_F(TimeManagerTest, ABlendTakesRealTimeAndWaitsForAPause) {
    // Goes from 1 to 0.2 in half a second. After 0.25 half of the 0.8 is done, which gives 0.6.
    // The 10 seconds of pause don't count, and the remaining 0.25 ends at exactly 0.2, hence the
    // comparison without tolerance.
    time.BlendTimeScale(0.2f, 0.5f);
    Loop::RunFrame(0.25);
    EXPECT_FLOAT_EQ(time.GetTimeScale(), 0.6f);
    time.Pause(true);
    Loop::RunFrame(10);
    time.Pause(false);
    EXPECT_FLOAT_EQ(time.GetTimeScale(), 0.6f);
    Loop::RunFrame(0.25);
    EXPECT_EQ(time.GetTimeScale(), 0.2f);

    // Even a blend of no duration waits for a frame in which time passes before it takes hold.
    time.BlendTimeScale(1, 0);
    Loop::RunFrame(0);  // a frame without time neither moves nor ends it
    EXPECT_EQ(time.GetTimeScale(), 0.2f);
    Loop::RunFrame(0.02);
    EXPECT_EQ(time.GetTimeScale(), 1);

    time.BlendTimeScale(0, 1);
    time.SetTimeScale(0.5f);
    Loop::RunFrame(0.5);
    EXPECT_EQ(time.GetTimeScale(), 0.5f);
}

TEST_F(TimeManagerTest, SlowMotionIsAnnounced) {
    struct Hud : QM::MessageTarget {
        void OnEnter(const QM::SlowMoParams& setup) { factor = setup.SlowMoFactor; }
        void OnExit(const QM::SlowMoParams& setup) { exitTime = setup.SlowMoExitTime; }
        // Both start at -1, because 0 is a factor that can really be announced and would not show
        // whether the message came.
        float factor = -1;
        float exitTime = -1;
    } hud;
    Messaging::AddListener(Messages::OnBeginEnterSlowMo, &hud, &Hud::OnEnter);
    Messaging::AddListener(Messages::OnBeginExitSlowMo, &hud, &Hud::OnExit);
    time.EnterSlowMotion(QM::SlowMoParams::PauseGameplay());
    EXPECT_EQ(hud.factor, 0);
    time.ExitSlowMotionInstant();
    // Even the instant exit announces a short time of 0.01 and not 0.
    EXPECT_EQ(hud.exitTime, 0.01f);
}

TEST_F(TimeManagerTest, TheShaderClockRunsOnDuringAPause) {
    time.Pause(true);
    for (int i = 0; i < 3; ++i) Loop::RunFrame(0.5);
    const engine::Vec4 clock = engine::GlobalShaderValues().GetVector("_QMTime");
    // Three frames of 0.5 make 1.5 seconds in spite of the pause, and z holds a tenth of that,
    // 0.15.
    EXPECT_FLOAT_EQ(clock.z, 0.15f);
    EXPECT_FLOAT_EQ(clock.w, 0.5f);
}

TEST_F(TimeManagerTest, HeldKeysChangeTheSpeedForDevelopers) {
    // Holds the keys for one input frame and lets the manager look at them. They are released
    // afterwards, which the next call's ReadFrame takes in, so keys don't carry over from one call
    // to the next.
    const auto speedWith = [&](std::initializer_list<engine::Key> keys) {
        for (const engine::Key key : keys) engine::InputSource::Press(key);
        engine::InputSource::ReadFrame();
        time.DEBUG_ValidateTimeScale();
        for (const engine::Key key : keys) engine::InputSource::Release(key);
        return time.DebugSpeedMultiplier();
    };
    EXPECT_EQ(speedWith({engine::Key::Space}), 4);
    EXPECT_EQ(speedWith({engine::Key::LeftShift, engine::Key::S}), 0.1f);
    Clock::SetTimeScale(3);  // behind the manager's back
    // With no key held the multiplier falls back to 1, and the same check overwrites the foreign 3
    // with the manager's own scale of 1.
    EXPECT_EQ(speedWith({}), 1);
    EXPECT_EQ(Clock::TimeScale(), 1);
}

TEST_F(TimeManagerTest, TheScaleIsKnownWhileTheApplicationQuits) {
    time.SetTimeScale(0.5f);
    Loop::Quit();
    Loop::RunFrame(0.02);
    // While the application quits the static setter does nothing and the getter gives the last
    // known scale, so late callers need no check of their own.
    QM::TimeManager::timeScale(1);
    EXPECT_EQ(QM::TimeManager::timeScale(), 0.5f);
}

}  // namespace
