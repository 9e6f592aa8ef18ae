/*
 * Tries the developers' marks and small helpers one by one, without an editor or a window. What is
 * drawn isn't painted but collected in Gizmos::Drawn(), so a test calls a helper and then reads
 * the shapes back by index. That list and Gizmos::Color() belong to the whole process, so the
 * fixture resets both before each of its tests, and the scene test clears the list by itself. The
 * scene test goes the long way: it registers types, writes a scene as JSON, loads it, runs a frame
 * and looks at what the components have done.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/engine.h"
#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "engine/time/loop.h"
#include "game/devtools/bots/thread_safe_messaging.h"
#include "game/devtools/scenery/editor_marks.h"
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
    // Four lines lie a quarter turn apart: the first runs from x = 2 on the circle to z = 2.
    EXPECT_NEAR(Gizmos::Drawn()[0].from.x, 2, 1e-5);
    EXPECT_NEAR(Gizmos::Drawn()[0].to.z, 2, 1e-5);
    // The colour goes with each shape, and the common colour is afterwards what it was.
    EXPECT_EQ(Gizmos::Drawn()[0].color, (engine::Color{1, 0, 0, 1}));
    EXPECT_EQ(Gizmos::Color(), (engine::Color{1, 1, 1, 1}));
    // A circle of no lines adds nothing: the count is still 4.
    CustomGizmos::DrawCircle({}, 2, {}, 0);
    EXPECT_EQ(Gizmos::Drawn().size(), 4);
}

TEST_F(GizmoShapes, ADiskIsAFlatSphere) {
    CustomGizmos::DrawSolidDisk({1, 2, 3}, 4, {0, 1, 0, 1});
    ASSERT_EQ(Gizmos::Drawn().size(), 1);
    EXPECT_EQ(Gizmos::Drawn()[0], (Gizmos::Shape{Gizmos::Shape::Kind::Sphere, {1, 2, 3}, {4, 0.04f, 4}, {0, 1, 0, 1}}));
    // The disk is flattened by its size of 0.04 in height, and the common placement must not keep
    // any of that: the origin still maps to itself.
    EXPECT_EQ(Gizmos::Place().Point({}), engine::Vec3{});
}

TEST_F(GizmoShapes, AnArrowRisesToAFifthOfItsLength) {
    QM::EditorUtil::DrawArcArrow({}, {10, 0, 0}, {1, 0, 0, 1});
    ASSERT_EQ(Gizmos::Drawn().size(), 12 + 2);
    EXPECT_NEAR(Gizmos::Drawn()[5].to.y, 2, 1e-5);
}

TEST(MarksOfAScene, AMountAimsAtItsTargetAndIsDrawn) {
    engine::RegisterEngineTypes();
    // The scene below names its components by class, so the types have to be known before it is
    // loaded.
    engine::TypeRegistry::Add<TestOrientationScript, GizmoDrawer, SceneObjectActiveValidator, QM::EditorOnly>();
    // The stream is a temporary and closes at the end of this statement, so the text is complete
    // before the content is opened.
    std::ofstream(engine::DataFolder::Path() / "mount.json") << R"({
        "components": [
            { "class": "TestOrientationScript", "m_targetEnemy": "./Target", "m_localEntityTransform": "./", "m_verticalAxisTransform": "./Axis" },
            { "class": "GizmoDrawer", "m_gizmoType": "Quad", "m_radius": 2 },
            { "class": "SceneObjectActiveValidator", "m_expectedActiveState": false }, { "class": "QM.EditorOnly" }
        ],
        "children": [{ "name": "Target", "position": [10, 5, 10], "components": [{ "class": "GizmoDrawer", "m_gizmoType": "Sphere" }] },
                     { "name": "Axis", "components": [{ "class": "GizmoDrawer", "m_offset": [0, 1, 0] }] }] })";
    engine::Content::Open(engine::DataFolder::Path());
    engine::SceneObject& mount =
        engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("mount")));
    // The axis is turned by the running script, not by loading, so it takes a frame.
    engine::Loop::RunFrame(0.1);
    const engine::Vec3 aim = mount.FindChild("Axis")->transform().Forward();
    EXPECT_LT(Length(aim - engine::Normalized({10, 5, 10})), 1e-3);

    Gizmos::Drawn().clear();
    for (const GizmoDrawer* const mark : mount.GetComponentsBelow<GizmoDrawer>()) mark->OnDrawGizmos();
    // The mount's quad comes first as four lines, 0 to 3, then one shape for each child in their
    // order: Target is 4, Axis is 5. Axis has been turned by now, yet its offset still points
    // straight up.
    ASSERT_EQ(Gizmos::Drawn().size(), 4 + 2);
    EXPECT_EQ(Gizmos::Drawn()[4].from, (engine::Vec3{10, 5, 10}));
    EXPECT_EQ(Gizmos::Drawn()[5].from, (engine::Vec3{0, 1, 0}));
    mount.GetComponent<SceneObjectActiveValidator>()->OnValidate();
    EXPECT_FALSE(mount.IsActive());
    // The second update must not put the prefix there twice.
    for (int frame = 0; frame < 2; ++frame) mount.GetComponent<QM::EditorOnly>()->OnEditorUpdate();
    EXPECT_EQ(mount.Name(), "[EDITORONLY] mount");
    engine::ResetProcess();
}

TEST(CustomBuild, HearsOfEachStepAndChangesNothing) {
    QM::BuildConfig_QM config;
    config.CustomBuildActions.emplace_back(CustomBuildEvents::CustomBuildEventHandler);
    QM::BuildContext build;
    build.m_targetServer = "Preview";
    config.CustomBuildActions.front()(QM::BuildEvent::PreBuild, build);
    EXPECT_EQ(build.m_targetServer, "Preview");
}

TEST(MessagesBetweenThreads, ComeInOrder) {
    using namespace QM::Automation;
    // The queues are static and may hold messages from before.
    ThreadSafeMessaging::EmptyQueues();
    EXPECT_TRUE(ThreadSafeMessaging::TryAddMessage({.Destination = Thread::Main, .MessageDetails = "first"}));
    EXPECT_TRUE(ThreadSafeMessaging::TryAddMessage({.Destination = Thread::Main, .MessageDetails = "second"}));
    // There is no thread 7, so the message is refused. The two accepted ones went to the main
    // thread, which leaves the child's queue empty.
    EXPECT_FALSE(ThreadSafeMessaging::TryAddMessage({.Destination = static_cast<Thread>(7)}));
    EXPECT_FALSE(ThreadSafeMessaging::TryGetPendingChildThreadMessage());
    EXPECT_EQ(ThreadSafeMessaging::TryGetPendingMainThreadMessage()->MessageDetails, "first");
    EXPECT_EQ(ThreadSafeMessaging::TryGetPendingMainThreadMessage()->MessageDetails, "second");
}

}  // namespace
