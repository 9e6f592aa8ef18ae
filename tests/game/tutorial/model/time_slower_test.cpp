/*
 * Checks how slowers change the game's time scale: ramp down, hold, stand still and ramp back. The
 * fixture makes slowers with New and moves them on with Run in small frames, while Scale reads the
 * one time scale they share. Later tests stack several slowers, where the newest rules and the
 * older ones are held until it goes.
 */
#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/objects/scene_object.h"
#include "engine/time/loop.h"
#include "game/core/services/time_manager.h"
#include "game/tutorial/model/time_slower.h"
#include "game/tutorial/model/tutorial_model_types.h"
#include "game/ui/ui_types.h"

namespace {

using States = TutorialTimeSlower::States;

class TimeSlower : public testing::Test {
protected:
    TimeSlower() {
        RegisterUITypes();
        RegisterTutorialModelTypes();
        engine::Content::Open();
        QM::TimeManager::CreateInstance();
        // A frame of no length, so setup uses up none of the time that the tests measure.
        engine::Loop::RunFrame(0);
    }
    ~TimeSlower() override { engine::ResetProcess(); }

    // Setup has to come before Begin. Without data the slower runs on its defaults, which the
    // first test measures.
    static TutorialTimeSlower& New(const TutorialTimeSlower::Data& data = {}) {
        TutorialTimeSlower& slower = engine::SceneObject::New().AddComponent<TutorialTimeSlower>();
        slower.Setup(data);
        slower.Begin();
        return slower;
    }
    static void Run(double seconds) {
        // The margin of 0.01 keeps rounding from adding a frame: 0.2 s gives four frames, at 0,
        // 0.05, 0.1 and 0.15.
        for (double passed = 0; passed < seconds - 0.01; passed += 0.05) engine::Loop::RunFrame(0.05);
    }
    static float Scale() { return QM::TimeManager::timeScale(); }
};

TEST_F(TimeSlower, SlowsStopsAndGivesTimeBack) {
    TutorialTimeSlower& slower = New();
    Run(0.5);
    // Halfway from 1 to 0.5. The tolerance allows for being a frame early or late.
    EXPECT_NEAR(Scale(), 0.75f, 0.06f);
    slower.Begin();  // it runs already
    Run(1);
    EXPECT_FLOAT_EQ(Scale(), 0.5f);
    Run(2.4);
    EXPECT_EQ(slower.State(), States::Hold);
    Run(3.3);
    EXPECT_EQ(slower.State(), States::ZeroTimescale);
    EXPECT_EQ(Scale(), 0);
    Run(10);
    EXPECT_EQ(Scale(), 0);
    // The scale is 0 here and yet the ramp must move, so it can't be measured in scaled time.
    slower.Abort(false);
    Run(0.5);
    EXPECT_NEAR(Scale(), 0.5f, 0.06f);
    Run(0.6);
    EXPECT_EQ(slower.State(), States::Finished);
    EXPECT_EQ(Scale(), 1);
    slower.Abort(true);
    EXPECT_EQ(slower.State(), States::Finished);
}

TEST_F(TimeSlower, WithoutAStandstillItEndsByItself) {
    TutorialTimeSlower& slower =
        New({.RampDownTime = 0.2f, .HoldTime = 0.5f, .GotoZeroScale = false, .RampToNormalTime = 0.2f});
    // The phases add up to 0.2 + 0.5 + 0.2 = 0.9 s, which leaves 0.2 s to spare.
    Run(1.1);
    EXPECT_EQ(slower.State(), States::Finished);
    EXPECT_EQ(Scale(), 1);
}

TEST_F(TimeSlower, TheSecondHoldsTheFirstAndHandsBack) {
    // A hold of 100 s can't run out during the test, so changes come from the calls alone.
    TutorialTimeSlower& first = New({.RampDownTime = 0.1f, .HoldTime = 100});
    Run(0.3);
    TutorialTimeSlower& second =
        New({.RampDownTime = 0.1f, .TimeScale = 0.2f, .HoldTime = 100, .RampToNormalTime = 0.2f});
    Run(0.3);
    EXPECT_FLOAT_EQ(Scale(), 0.2f);
    first.Abort(true);  // taken up once it runs again
    Run(0.2);
    EXPECT_FLOAT_EQ(Scale(), 0.2f);
    second.Abort(true);
    // No frame has run: the second gives back the scale of the first at once, not 1, and skips its
    // own ramp of 0.2 s. The first acts on its earlier abort only in the frames that follow.
    EXPECT_FLOAT_EQ(Scale(), 0.5f);
    Run(0.1);
    EXPECT_EQ(first.State(), States::Finished);
    EXPECT_EQ(Scale(), 1);
}

TEST_F(TimeSlower, OneThatGoesWhileHeldLeavesTimeAlone) {
    TutorialTimeSlower& first = New({.RampDownTime = 0.1f, .TimeScale = 0.8f, .HoldTime = 100});
    Run(0.2);
    TutorialTimeSlower& second = New({.RampDownTime = 0.1f, .TimeScale = 0.5f, .HoldTime = 100});
    Run(0.2);
    TutorialTimeSlower& third = New({.RampDownTime = 0.1f, .TimeScale = 0.2f, .HoldTime = 100});
    Run(0.2);
    // The one in the middle goes while the third holds it. The third must keep its scale and later
    // wake the first, though the slower between them is gone.
    engine::DestroyNow(&second.sceneObject());
    EXPECT_FLOAT_EQ(Scale(), 0.2f);
    engine::DestroyNow(&third.sceneObject());
    Run(0.1);
    EXPECT_TRUE(first.Enabled());
    first.Abort(true);
    EXPECT_EQ(Scale(), 1);
}

}  // namespace
