/*
 * Tests helpers for scene objects, rectangles, cameras, loads, colours and flags. The fixture
 * builds a small tree in which the name "gem" occurs at two depths; its tests search it, print
 * paths through it, take it apart or use its root for a rectangle. The tree lives in the engine's
 * process-wide state, so the fixture's destructor resets that. The tests without the fixture need
 * no scene.
 */
#include "game/core/utilities/extension_methods.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/canvas/rect_transform.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/views/camera.h"
#include "engine/time/async_operation.h"

namespace {

using engine::SceneObject;
using Extensions = QM::ExtensionMethods;

class ExtensionMethodsTest : public testing::Test {
protected:
    ~ExtensionMethodsTest() override { engine::ResetProcess(); }

    // root > (left > (arm > gem), gem, right > gem)
    SceneObject& root = SceneObject::New("root");
    // Members are initialised in the order of their declaration, so each parent has to stand above
    // its children.
    SceneObject& left = SceneObject::New("left", &root);
    SceneObject& arm = SceneObject::New("arm", &left);
    SceneObject& gemOfArm = SceneObject::New("gem", &arm);
    SceneObject& right = SceneObject::New("right", &root);
    SceneObject& gemOfRight = SceneObject::New("gem", &right);
};

TEST_F(ExtensionMethodsTest, ChildrenAreFoundByName) {
    // The gem under arm wins although the one under right lies less deep: the search finishes the
    // branch of left before it enters right.
    EXPECT_EQ(Extensions::FindDeepChild(root, "gem"), &gemOfArm);
    // The last argument limits the depth: 0 looks at direct children only, 1 at grandchildren as
    // well, and -1 sets no limit.
    EXPECT_EQ(Extensions::FindNestedChild(root, "gem", 0), nullptr);
    EXPECT_EQ(Extensions::FindNestedChild(root, "gem", 1), &gemOfRight);
    EXPECT_EQ(Extensions::FindNestedChild(root, "gem", -1), &gemOfArm);
    // Added last, yet found first: an object's direct children are compared before the search goes
    // down into any of them.
    SceneObject& gem = SceneObject::New("gem", &root);
    EXPECT_EQ(Extensions::FindDeepChild(root, "gem"), &gem);

    EXPECT_EQ(Extensions::GetObjectPath_Dev(&gemOfArm), "root > left > arm > gem");
    // The number says how many ancestors are shown before the object; without it the path starts
    // at the root.
    EXPECT_EQ(Extensions::GetObjectPath_Dev(&gemOfArm, 1), "arm > gem");
    EXPECT_EQ(Extensions::GetObjectPath_Dev(&gemOfArm, 0), "gem");
    EXPECT_EQ(Extensions::GetObjectPath_Dev(nullptr), "(null)");
}

TEST_F(ExtensionMethodsTest, ChildrenAreDestroyedTogether) {
    SceneObject::New("hidden", &root).SetActive(false);
    // Takes inactive siblings too: right and hidden both go. The count drops at once, without a
    // frame in between.
    Extensions::DestroySiblings(&left);
    EXPECT_EQ(root.ChildCount(), 1);
    SceneObject::New("hidden", &root).SetActive(false);
    Extensions::DestroyActiveChildren(&root);
    // An ASSERT, because Child(0) below needs a child to exist.
    ASSERT_EQ(root.ChildCount(), 1);
    EXPECT_EQ(root.Child(0).Name(), "hidden");
    Extensions::DestroyChildren(&root);
    EXPECT_EQ(root.ChildCount(), 0);
}

TEST_F(ExtensionMethodsTest, ATooltipIsMovedIntoItsContainer) {
    // A box from 90 to 110 sticks out by 10 and moves by -10; one starting at -5 moves by 5. A box
    // of 300 can't fit into 100, so it is centred: moved by -100 it reaches from -100 to 200,
    // around the middle at 50.
    const struct { float x, width, offset; } cases[] = {{90, 20, -10}, {-5, 20, 5}, {40, 20, 0}, {0, 300, -100}};
    for (const auto& test : cases) {
        const engine::Vec2 offset =
            Extensions::BestOffsetToAvoidOverlap({test.x, 10, test.width, 10}, {0, 0, 100, 100});
        EXPECT_EQ(offset, (engine::Vec2{test.offset, 0})) << test.x;
    }
}

TEST_F(ExtensionMethodsTest, RectanglesInTheWorld) {
    engine::RectTransform& rect = root.AddComponent<engine::RectTransform>();
    rect.SetSizeDelta({10, 20});
    rect.SetPivot({0, 0.5f});
    rect.SetLocalScale({2, 1, 1});
    rect.SetLocalPosition({3, 4, 0});
    // The pivot lies on the left edge at half height. So x starts at 3 and the width is 10 * 2 =
    // 20, while y starts at 4 - 20 / 2 = -6.
    EXPECT_EQ(Extensions::GetWorldRect(rect), (engine::Rect{3, -6, 20, 20}));
    EXPECT_TRUE(Extensions::Contains(rect, {22, 13}, nullptr));
    EXPECT_FALSE(Extensions::Contains(rect, {2, 4}, nullptr));

    engine::Camera& camera = SceneObject::New().AddComponent<engine::Camera>();
    camera.orthographic = true;
    // This is half the visible height, so the view reaches from -5 to 5, and its width follows
    // from the screen's proportions.
    camera.orthographicSize = 5;
    const engine::Rect screen = camera.PixelRect();
    const engine::Rect world = Extensions::ScreenToWorldRect(camera, screen);
    EXPECT_NEAR(world.y, -5, 1e-3);
    EXPECT_NEAR(world.height, 10, 1e-3);
    EXPECT_NEAR(world.width, 10 * screen.width / screen.height, 1e-3);
}

TEST(ExtensionMethods, ALoadThatWaitsForItsActivationIsReady) {
    // The using declarations make the base's members public here, so the test can drive the load
    // by hand.
    struct Load : engine::AsyncOperation {
        using AsyncOperation::Finish;
        using AsyncOperation::SetProgress;
    } load;
    EXPECT_FALSE(Extensions::IsDoneOrReady(nullptr));
    load.SetProgress(0.9f);
    EXPECT_FALSE(Extensions::IsDoneOrReady(&load));
    // At 0.9 a load counts as ready only while its activation is held back; otherwise it still has
    // to finish. 0.89 isn't enough, and a finished load counts whatever the flag.
    load.SetAllowActivation(false);
    EXPECT_TRUE(Extensions::IsDoneOrReady(&load));
    load.SetProgress(0.89f);
    EXPECT_FALSE(Extensions::IsDoneOrReady(&load));
    load.Finish();
    EXPECT_TRUE(Extensions::IsDoneOrReady(&load));
}

TEST(ExtensionMethods, ColoursAndFlags) {
    // The flag decides whether alpha is written at all; without it the 0.5 is simply dropped.
    EXPECT_EQ(Extensions::ToHex({1, 0, 0, 0.5f}, false), "#FF0000");
    EXPECT_EQ(Extensions::ToHex({1, 0, 0, 0}, true), "#FF000000");

    // A scoped enum has no bit operators of its own, so SetFlag has to combine the numbers: 1 | 2
    // = 3. Clearing a flag that isn't set changes nothing.
    enum class Side { None = 0, Left = 1, Right = 2, Both = 3 };
    EXPECT_EQ(Extensions::SetFlag(Side::Left, Side::Right, true), Side::Both);
    EXPECT_EQ(Extensions::SetFlag(Side::Left, Side::Right, false), Side::Left);
}

}  // namespace
