#include <gtest/gtest.h>

#include "game/devtools/bots/thread_safe_messaging.h"
#include "game/devtools/scenery/gizmos.h"

namespace {

class GizmoShapes : public testing::Test {
protected:
    void SetUp() override {
        Gizmos::Drawn().clear();
        Gizmos::Color() = {1, 1, 1, 1};
    }
};

TEST_F(GizmoShapes, ACircleOfFourLinesIsASquare) {
    CustomGizmos::DrawCircle({0, 1, 0}, 2, {1, 0, 0, 1}, 4);
    ASSERT_EQ(Gizmos::Drawn().size(), 4);
    EXPECT_NEAR(Gizmos::Drawn()[0].from.x, 2, 1e-5);
    EXPECT_NEAR(Gizmos::Drawn()[0].to.z, 2, 1e-5);
    EXPECT_EQ(Gizmos::Drawn()[0].color, (engine::Color{1, 0, 0, 1}));
    EXPECT_EQ(Gizmos::Color(), (engine::Color{1, 1, 1, 1}));
    CustomGizmos::DrawCircle({}, 2, {}, 0);
    EXPECT_EQ(Gizmos::Drawn().size(), 4);
}

TEST_F(GizmoShapes, AnArrowRisesToAFifthOfItsLength) {
    QM::EditorUtil::DrawArcArrow({}, {10, 0, 0}, {1, 0, 0, 1});
    ASSERT_EQ(Gizmos::Drawn().size(), 12 + 2);
    EXPECT_NEAR(Gizmos::Drawn()[5].to.y, 2, 1e-5);
}

TEST(MessagesBetweenThreads, ComeInOrder) {
    using namespace QM::Automation;
    ThreadSafeMessaging::EmptyQueues();
    EXPECT_TRUE(ThreadSafeMessaging::TryAddMessage({.Destination = Thread::Main, .MessageDetails = "first"}));
    EXPECT_TRUE(ThreadSafeMessaging::TryAddMessage({.Destination = Thread::Main, .MessageDetails = "second"}));
    EXPECT_FALSE(ThreadSafeMessaging::TryAddMessage({.Destination = static_cast<Thread>(7)}));
    EXPECT_FALSE(ThreadSafeMessaging::TryGetPendingChildThreadMessage());
    EXPECT_EQ(ThreadSafeMessaging::TryGetPendingMainThreadMessage()->MessageDetails, "first");
    EXPECT_EQ(ThreadSafeMessaging::TryGetPendingMainThreadMessage()->MessageDetails, "second");
}

}  // namespace
