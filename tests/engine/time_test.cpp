#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "engine/time/routine.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Diary = std::vector<std::string>;

class Waiter : public Component {
public:
    static void Describe(TypeBuilder<Waiter>& type) { type.Class<Component>("Waiter"); }
};

class TimeTest : public testing::Test {
protected:
    TimeTest() {
        ResetProcess();
        SetLogSink([this](LogLevel, std::string_view line) { m_errors.emplace_back(line); });
    }
    ~TimeTest() override {
        SetLogSink({});
        ResetProcess();
    }

    static void RunFrames(int count) {
        for (int i = 0; i < count; ++i) Loop::RunFrame(0.1);
    }

    Diary m_diary;
    Diary m_errors;
};
using RoutineTest = TimeTest;
using ClockTest = TimeTest;
using LoopTest = TimeTest;

// Notes when a routine's locals are gone.
struct Leaving {
    Diary& diary;
    std::string name;
    ~Leaving() { diary.push_back(name + " left"); }
};

template <class Wait>
Routine WaitOnce(Wait wait) {
    co_await std::move(wait);
}

Routine Nothing() {
    co_return;
}

TEST_F(RoutineTest, GoesOnWhenItsWaitIsOver) {
    constexpr int c_never = 20;
    struct Case {
        const char* wait;
        float timeScale;
        std::function<Routine()> routine;
        int frames;  // of 0.1 s
    };
    const Case cases[]{
        {"next frame", 1, [] { return WaitOnce(NextFrame{}); }, 1},
        {"end of frame", 1, [] { return WaitOnce(EndOfFrame{}); }, 1},
        {"no seconds", 1, [] { return WaitOnce(Seconds{0}); }, 1},
        {"seconds", 1, [] { return WaitOnce(Seconds{0.8f}); }, 8},
        {"seconds at half speed", 0.5f, [] { return WaitOnce(Seconds{0.8f}); }, 16},
        {"seconds in a pause", 0, [] { return WaitOnce(Seconds{0.1f}); }, c_never},
        {"real seconds in a pause", 0, [] { return WaitOnce(RealSeconds{0.8f}); }, 8},
        {"a condition that holds", 1, [] { return WaitOnce(Until{[] { return true; }}); }, 0},
        {"a condition", 1, [] { return WaitOnce(Until{[] { return Clock::SinceStart() > 0.25f; }}); }, 3},
        {"a routine that ends at once", 1, [] { return WaitOnce(Nothing()); }, 0},
        {"a routine that never started", 1, [] { return WaitOnce(RoutineHandle()); }, 0},
        {"nested routines", 1, [] { return WaitOnce(WaitOnce(WaitOnce(Seconds{0.3f}))); }, 3},
    };
    for (const Case& each : cases) {
        ResetProcess();
        Clock::SetTimeScale(each.timeScale);
        const RoutineHandle routine = Routines::Start(each.routine());
        int frames = 0;
        for (; !routine.IsDone() && frames < c_never; ++frames) RunFrames(1);
        EXPECT_EQ(frames, each.frames) << each.wait;
    }
}

Routine StopsItself(Diary& diary, const RoutineHandle& self) {
    const Leaving leaving{diary, "routine"};
    co_await NextFrame{};
    Routines::Stop(self);
    diary.push_back("still running");
    co_await Until{[] { return true; }};
    diary.push_back("never");
}

TEST_F(RoutineTest, StoppedByItselfEndsAtItsNextWait) {
    RoutineHandle routine;
    routine = Routines::Start(StopsItself(m_diary, routine));
    RunFrames(3);
    EXPECT_THAT(m_diary, ElementsAre("still running", "routine left"));
}

Routine StopsItsCaller(Diary& diary, const RoutineHandle& caller) {
    Routines::Stop(caller);
    co_await NextFrame{};
    diary.push_back("inner went on");
}

Routine CallsItsStopper(Diary& diary, const RoutineHandle& self) {
    const Leaving leaving{diary, "outer"};
    co_await NextFrame{};
    co_await StopsItsCaller(diary, self);
    diary.push_back("never");
}

TEST_F(RoutineTest, StoppedByTheRoutineItStartedLeavesThatOneRunning) {
    RoutineHandle outer;
    outer = Routines::Start(CallsItsStopper(m_diary, outer));
    RunFrames(3);
    EXPECT_THAT(m_diary, ElementsAre("outer left", "inner went on"));
}

TEST_F(RoutineTest, StoppedByItsOwnCondition) {
    RoutineHandle routine;
    const std::array<int, 100> captured{};
    const auto stop = [&routine, captured] {
        Routines::Stop(routine);   // from the second time on: at first the handle is not there yet
        return captured[50] != 0;  // reads freed memory if the condition went with the routine
    };
    routine = Routines::Start(WaitOnce(Until{stop}));
    EXPECT_FALSE(routine.IsDone());
    RunFrames(1);
    EXPECT_TRUE(routine.IsDone());
}

Routine Fails() {
    co_await NextFrame{};
    throw Error("no such chest");
}

Routine Notes(Diary& diary, RoutineHandle other) {
    co_await other;
    diary.push_back("went on in frame " + std::to_string(Clock::FrameCount()));
}

TEST_F(RoutineTest, WhoWaitsGoesOnHoweverTheOtherEnds) {
    const RoutineHandle stopped = Routines::Start(WaitOnce(Seconds{100}));
    Routines::Start(Notes(m_diary, Routines::Start(WaitOnce(NextFrame{}))));
    Routines::Start(Notes(m_diary, Routines::Start(Fails())));
    Routines::Start(Notes(m_diary, stopped));
    RunFrames(1);
    Routines::Stop(stopped);
    EXPECT_EQ(m_diary.size(), 2u) << "a stop runs no other routine";
    RunFrames(1);
    EXPECT_THAT(m_diary, ElementsAre("went on in frame 1", "went on in frame 1", "went on in frame 2"));
    EXPECT_THAT(m_errors, ElementsAre(HasSubstr("no such chest")));
}

Routine HandsOver(std::string reward) {
    co_yield 1;
    co_await NextFrame{};
    co_yield reward;
}

TEST_F(RoutineTest, HandsOverValues) {
    const RoutineHandle routine = Routines::Start(HandsOver("gold"));
    EXPECT_EQ(routine.Result(), Value(1));
    RunFrames(1);
    EXPECT_EQ(routine.Result(), Value("gold"));
    EXPECT_EQ(RoutineHandle().Result(), Value());
}

TEST_F(RoutineTest, OfAComponentLivesWhileItsObjectIsActive) {
    SceneObject& object = SceneObject::New("chest");
    Waiter& waiter = object.AddComponent<Waiter>();
    const auto start = [&] { return waiter.StartRoutine(WaitOnce(Seconds{0.2f})); };

    RoutineHandle routine = start();
    waiter.SetEnabled(false);
    RunFrames(1);
    EXPECT_FALSE(routine.IsDone()) << "disabling the component stops nothing";

    object.SetActive(false);
    EXPECT_TRUE(routine.IsDone());
    EXPECT_TRUE(start().IsDone()) << "nothing starts on an inactive object";

    object.SetActive(true);
    routine = start();
    DestroyNow(&object);
    EXPECT_TRUE(routine.IsDone());
}

Routine DestroysItsObject(Diary& diary, Ref<SceneObject> object) {
    const Leaving leaving{diary, "routine"};
    co_await NextFrame{};
    DestroyNow(object.Get());
    diary.push_back("still running");
    co_await NextFrame{};
    diary.push_back("never");
}

TEST_F(RoutineTest, MayDestroyItsOwnObject) {
    SceneObject& object = SceneObject::New("chest");
    object.AddComponent<Waiter>().StartRoutine(DestroysItsObject(m_diary, object));
    RunFrames(3);
    EXPECT_THAT(m_diary, ElementsAre("still running", "routine left"));
}

TEST_F(RoutineTest, StoppingAllLeavesDelayedCalls) {
    SceneObject& object = SceneObject::New("chest");
    Waiter& waiter = object.AddComponent<Waiter>();
    const RoutineHandle routine = waiter.StartRoutine(WaitOnce(Seconds{0.2f}));
    waiter.CallLater(0.3f, [&] { m_diary.push_back("late"); });
    waiter.CallLater(0.2f, [&] {
        m_diary.push_back("early");
        waiter.CallLater(0, [&] { m_diary.push_back("next frame"); });
    });
    waiter.StopAllRoutines();
    EXPECT_TRUE(routine.IsDone());
    RunFrames(2);
    EXPECT_THAT(m_diary, ElementsAre("early"));
    RunFrames(1);
    EXPECT_THAT(m_diary, ElementsAre("early", "next frame", "late"));

    waiter.CallLater(0.1f, [&] { m_diary.push_back("never"); });
    waiter.CancelCalls();
    waiter.CallLater(0.1f, [&] { m_diary.push_back("never"); });
    Destroy(&object);
    RunFrames(2);
    EXPECT_EQ(m_diary.size(), 3u);
}

TEST_F(ClockTest, ScaleHoldsForWholeFrames) {
    Loop::RunFrame(0.5);
    Clock::SetTimeScale(0.5f);
    EXPECT_FLOAT_EQ(Clock::DeltaTime(), 0.5f);
    Loop::RunFrame(0.5);
    EXPECT_FLOAT_EQ(Clock::DeltaTime(), 0.25f);
    EXPECT_FLOAT_EQ(Clock::SmoothDeltaTime(), 0.25f);
    EXPECT_FLOAT_EQ(Clock::UnscaledDeltaTime(), 0.5f);
    EXPECT_FLOAT_EQ(Clock::SinceStart(), 0.75f);
    EXPECT_DOUBLE_EQ(Clock::SinceStartUnscaled(), 1);
    EXPECT_THROW(Clock::SetTimeScale(-1), Error);
    EXPECT_FLOAT_EQ(Clock::TimeScale(), 0.5f);
}

TEST_F(ClockTest, DateMovesWithTheFrames) {
    const std::chrono::system_clock::time_point evening{std::chrono::hours(20)};
    Clock::SetUtcNow(evening);
    Loop::RunFrame(1.5);
    EXPECT_EQ(Clock::UtcNow() - evening, std::chrono::milliseconds(1500));
}

TEST_F(LoopTest, RunsItsStepsInOrderAndSurvivesErrors) {
    Loop::Join(FrameStep::Draw, [&] { m_diary.push_back("draw"); });
    Loop::Join(FrameStep::Update, [&] {
        m_diary.push_back("update");
        throw Error("no such arena");
    });
    Loop::Join(FrameStep::Update, [&] { m_diary.push_back("second update"); });
    std::thread([&] { Loop::Deliver([&] { m_diary.push_back("callback"); }); }).join();
    EXPECT_THAT(m_diary, ElementsAre());
    RunFrames(1);
    EXPECT_THAT(m_diary, ElementsAre("callback", "update", "second update", "draw"));
    EXPECT_THAT(m_errors, ElementsAre(HasSubstr("no such arena")));
}

TEST_F(LoopTest, RunsAtTheTargetFrameRateUntilQuit) {
    Clock::SetTargetFrameRate(100);
    Loop::Join(FrameStep::Update, [] {
        if (Clock::FrameCount() == 5) Loop::Quit();
    });
    Loop::Run();
    EXPECT_EQ(Clock::FrameCount(), 5);
    EXPECT_GE(Clock::SinceStartUnscaled(), 0.05);
}

TEST_F(LoopTest, GoesOnInFewerFramesWhileNobodySeesThem) {
    Clock::SetTargetFrameRate(1000);
    Loop::ApplicationPaused(true);
    Loop::Join(FrameStep::Update, [] {
        if (Clock::FrameCount() == 5) Loop::Quit();
    });
    Loop::Run();
    Loop::ApplicationPaused(false);
    EXPECT_GE(Clock::SinceStartUnscaled(), 0.16);
}

}  // namespace
}  // namespace engine
