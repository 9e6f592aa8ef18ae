/*
 * Tests small services through the engine's simulated device, input and loop instead of real
 * hardware. A test typically changes raw state on Device or InputSource, lets ReadFrame or
 * RunFrame carry it on, and only then asks the service; an answer taken before that step would
 * still describe the old frame. This state is shared by the whole process, which is why the
 * fixture resets it after each test.
 */
#include <gmock/gmock.h>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/engine.h"
#include "engine/time/loop.h"
#include "game/core/components/drag_detector.h"
#include "game/core/components/input_qm.h"
#include "game/core/core_types.h"
#include "game/core/data/identifier.h"
#include "game/core/services/asset_resource.h"
#include "game/core/services/internet.h"
#include "game/core/services/memory_monitor.h"
#include "game/core/services/module_log.h"

namespace {

using engine::Device;
using engine::InputSource;
using engine::Loop;
using engine::NetworkReachability;
using engine::TouchPhase;

class SmallServicesTest : public testing::Test {
protected:
    ~SmallServicesTest() override { engine::ResetProcess(); }
};

// The assertion sits in a method of a named struct so that the reported place has a class and a
// method to show, here Hand.Draw. Inside a test body it would be the class that googletest
// generates.
struct Hand {
    static void Draw(int cards) { QM::Debug::Assert(cards > 0, "no cards"); }
};

TEST_F(SmallServicesTest, AFailedAssertionNamesItsCallerInShort) {
    std::string heard;
    QM::Debug::assertMessageReceived().Add([&](const std::string& info, const std::string& location,
                                               const std::string&) { heard = info + "\n" + location; });
    Hand::Draw(1);
    EXPECT_EQ(heard, "");
    Hand::Draw(0);
    // Matched only up to the bracket after the file name, so moving the assertion within the file
    // doesn't break the test.
    EXPECT_THAT(heard, testing::StartsWith("no cards\nHand.Draw\nsmall_services_test.cpp("));
}

TEST_F(SmallServicesTest, TheFirstFingerCountsUntilItLeaves) {
    // Sends one finger event, reads a frame and returns the x of the primary touch. After an end
    // it reads a second frame, so the answer is taken once the finger is gone and not in the frame
    // that reports its lifting.
    const auto touch = [](int finger, TouchPhase phase, float x) {
        InputSource::Finger({.fingerId = finger, .phase = phase, .position = {x, 0}});
        InputSource::ReadFrame();
        if (phase == TouchPhase::Ended) InputSource::ReadFrame();
        return QM::Input_QM::PrimaryTouchPosition().x;
    };
    InputSource::SetTouchSupported(true);
    EXPECT_FALSE(QM::Input_QM::IsTouching());
    // Finger 3 leads with 30 and keeps the lead when 4 lands at 40. When 3 leaves, 4 takes over,
    // and 3 coming back at 35 doesn't win the lead again.
    EXPECT_EQ(touch(3, TouchPhase::Began, 30), 30);
    EXPECT_EQ(touch(4, TouchPhase::Began, 40), 30);
    EXPECT_EQ(touch(3, TouchPhase::Ended, 30), 40);
    EXPECT_EQ(touch(3, TouchPhase::Began, 35), 40);
    EXPECT_TRUE(QM::Input_QM::IsTouching());
}

TEST_F(SmallServicesTest, BesideATouchScreenTheMouseCountsWhileNoFingerIsDown) {
    InputSource::SetTouchSupported(true);
    InputSource::MoveMouse({200, 100});
    InputSource::Press(engine::MouseButton::Left);
    InputSource::ReadFrame();
    EXPECT_TRUE(QM::Input_QM::IsTouching());
    EXPECT_EQ(QM::Input_QM::PrimaryTouchPosition().x, 200);

    // The mouse button is still held here, so this shows that a finger takes precedence: x changes
    // from 200 to 30.
    InputSource::Finger({.fingerId = 1, .phase = TouchPhase::Began, .position = {30, 0}});
    InputSource::ReadFrame();
    EXPECT_EQ(QM::Input_QM::PrimaryTouchPosition().x, 30);
}

TEST_F(SmallServicesTest, TheConnectionIsAskedForOnceASecond) {
    // A reference to the device's own field, so each assignment below changes what the service
    // would find if it asked.
    std::optional<NetworkReachability>& reachability = Device::Current().reachability;
    reachability = NetworkReachability::ReachableViaLocalAreaNetwork;
    EXPECT_TRUE(QM::Internet::IsConnected());
    reachability = NetworkReachability::NotReachable;
    // The device is already offline, but the answer from the line above is less than a second old
    // and is given again. Passing true skips that stored answer.
    EXPECT_TRUE(QM::Internet::IsConnected());
    EXPECT_FALSE(QM::Internet::IsConnected(true));

    reachability = NetworkReachability::ReachableViaCarrierDataNetwork;
    // The forced question began a new second. After 0.9 the stored "not connected" still holds;
    // after 0.9 + 0.2 = 1.1 the device is asked again.
    Loop::RunFrame(0.9);
    EXPECT_FALSE(QM::Internet::IsConnected());
    Loop::RunFrame(0.2);
    EXPECT_TRUE(QM::Internet::IsConnected());
    EXPECT_EQ(QM::Internet::Reachability(), NetworkReachability::ReachableViaCarrierDataNetwork);

    Loop::Quit();
    Loop::RunFrame(0.02);
    EXPECT_TRUE(QM::Internet::IsConnected(true));  // the last answer
}

TEST_F(SmallServicesTest, DragsAreToldWhileThePointerIsHeldOnTheObject) {
    QM::DragDetector& detector = engine::SceneObject::New().AddComponent<QM::DragDetector>();
    std::vector<float> drags;
    detector.m_onDragDetected.Add([&](engine::Vec2 movement) { drags.push_back(movement.x); });
    const auto moveTo = [](float x) {
        InputSource::MoveMouse({x, 0});
        Loop::RunFrame(0.02);
    };
    // Puts the pointer at a known place first, so that later movements are counted from 0.
    moveTo(0);
    InputSource::Press(engine::MouseButton::Left);
    moveTo(0);
    moveTo(5);
    // The button has been down since before the step from 0 to 5, yet that step isn't told: the
    // detector waits for its own PointerDown. Then 5 to 7 gives 2, and after PointerUp the step to
    // 20 gives nothing.
    detector.PointerDown();
    moveTo(7);
    detector.PointerUp();
    moveTo(20);
    EXPECT_THAT(drags, testing::ElementsAre(2));
}

class Monitor : public QM::MemoryMonitor_QM<Monitor> {
public:
    static void Describe(engine::TypeBuilder<Monitor>& type) { type.Class<MemoryMonitor_QM<Monitor>>("Monitor"); }
};

TEST_F(SmallServicesTest, TheMemoryLimitIsNotedEveryFiveSeconds) {
    const engine::Ref<Monitor> monitor = Monitor::Instance();
    // The frames end at 1, 2, 3, 7 and 8 seconds. 200 megabytes are within the limit, 300 are over
    // it and are noted at 3. At 7 only 4 seconds have passed since then, so the note stays; at 8
    // the five are full and it moves to 8. The start value of -5 lets the very first excess be
    // noted without a wait.
    const struct {
        double frame;
        std::uint64_t megabytes;
        float total, peak, noted;
    } frames[] = {
        {1, 200, 200, 200, -5}, {1, 150, 150, 200, -5}, {1, 300, 300, 300, 3},
        {4, 290, 290, 300, 3},  {1, 300, 300, 300, 8},
    };
    for (const auto& frame : frames) {
        // The device counts in bytes and the monitor in megabytes: 200 << 20 is 209715200, which
        // must be reported as 200.
        Device::Current().reservedMemory = frame.megabytes << 20;
        Loop::RunFrame(frame.frame);
        EXPECT_EQ(monitor->Memory().TotalReserved(), frame.total);
        EXPECT_EQ(monitor->Memory().Peak(), frame.peak);
        EXPECT_EQ(monitor->Memory().LastCleanupTime(), frame.noted);
    }
    EXPECT_TRUE(monitor->Memory().HasShownWarning());

    // The routine is started with no callback, and it needs a later frame to finish.
    const engine::RoutineHandle report = monitor->StartRoutine(monitor->SendAnalytics(nullptr));
    EXPECT_FALSE(report.IsDone());
    Loop::RunFrame(0.1);
    EXPECT_TRUE(report.IsDone());
}

TEST_F(SmallServicesTest, AResourceIsCopiedOnlyWhenItIsATemplate) {
    // The files below name their classes as text, so the types have to be registered before the
    // content is read.
    engine::RegisterEngineTypes();
    QM::RegisterCoreTypes();
    const std::filesystem::path& folder = engine::DataFolder::Path();
    engine::WriteFileSafely(folder / "fire.json", R"({"asset": "QM.Identifier"})");
    engine::WriteFileSafely(folder / "torch.json",
                            R"({"components": [{"class": "QM.IdentifierHolder", "m_identifier": "fire"}]})");
    engine::Content::Open(folder);
    // Gives null for a missing file, the shared loaded asset itself for a plain asset such as
    // fire, and a new object at each call for a scene object such as torch.
    const auto copyOf = [](const char* path) { return QM::AssetResource::OfFile(path).Instantiate(); };
    EXPECT_EQ(copyOf("nothing"), nullptr);
    EXPECT_EQ(copyOf("fire"), engine::Content::Load("fire"));

    const auto* const torch = dynamic_cast<engine::SceneObject*>(copyOf("torch"));
    ASSERT_TRUE(torch);
    EXPECT_NE(torch, engine::Content::Load("torch"));
    EXPECT_NE(torch, copyOf("torch"));
    // The copy goes only as deep as the object: its holder still points at the one shared fire
    // asset.
    EXPECT_EQ(torch->GetComponent<QM::IIdentifierProvider>()->Identifier().Get(), engine::Content::Load("fire"));
}

}  // namespace
