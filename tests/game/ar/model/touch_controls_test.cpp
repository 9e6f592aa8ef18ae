#include "game/ar/model/touch/ar_touch_controls.h"

#include <gmock/gmock.h>

#include "engine/device/device.h"
#include "engine/objects/layers.h"
#include "engine/time/loop.h"
#include "game/ar/session/ar_view.h"
#include "services/ar_kit.h"
#include "tests/game/ar/model/new_process.h"

namespace {

using engine::TouchPhase;
using engine::Vec2;

struct Fingers : services::ARKit {
    std::vector<engine::Touch> Touches() const override { return touches; }
    std::vector<engine::Touch> touches;
};

// Tells what it was asked to do.
struct Controls : ARTouchControls {
    static void Describe(engine::TypeBuilder<Controls>& type) { type.Class<ARTouchControls>("TestedTouchControls"); }
    void OnCreated() override { m_controlledObject = &sceneObject(); }
    void DragMove(Vec2) override { done.push_back("drag"); }
    void SetRotation(float turn) override { done.push_back(turn > 0 ? "turn right" : "turn left"); }
    void SetScale(float pinch) override { done.push_back(pinch > 0 ? "smaller" : "larger"); }
    std::vector<std::string> done;
};

// Tells where it was dragged to.
struct DraggedContent : ARTouchControls {
    static void Describe(engine::TypeBuilder<DraggedContent>& type) { type.Class<ARTouchControls>("DraggedContent"); }
    void OnCreated() override { m_controlledObject = &sceneObject(); }
    void SetPosition(engine::Vec3 position) override { places.push_back(position); }
    std::vector<engine::Vec3> places;
};

class TouchControls : NewProcess, public testing::Test {
protected:
    TouchControls() {
        services::ARKit::Set(&kit);
        auto& camera = engine::SceneObject::New("Camera").AddComponent<engine::Camera>();
        camera.transform().SetPosition({0, 0, -10});
        ARView::Instance().normalCamera = &camera;
        engine::SceneObject& object = engine::SceneObject::New("Content");
        object.AddComponent<engine::SphereCollider>().radius = 2;
        controls = &object.AddComponent<Controls>();
        const engine::Device& device = engine::Device::Current();
        middle = {static_cast<float>(device.screenWidth) / 2, static_cast<float>(device.screenHeight) / 2};
    }
    // One frame with fingers at these places from the middle of the screen.
    std::vector<std::string> Touch(std::vector<Vec2> places, TouchPhase phase = TouchPhase::Moved) {
        kit.touches.clear();
        for (const Vec2 place : places)
            kit.touches.push_back(
                {.fingerId = static_cast<int>(kit.touches.size()), .phase = phase, .position = middle + place});
        controls->done.clear();
        engine::Loop::RunFrame(0.02);
        return controls->done;
    }

    Fingers kit;
    Controls* controls = nullptr;
    Vec2 middle;
};

TEST_F(TouchControls, OneFingerDragsAndTwoTurnAndScale) {
    using testing::ElementsAre;
    using testing::IsEmpty;
    EXPECT_THAT(Touch({{0, 0}}, TouchPhase::Began), ElementsAre("drag"));
    EXPECT_THAT(Touch({{5, 0}}), ElementsAre("drag"));
    Touch({{5, 0}}, TouchPhase::Ended);

    Touch({{-50, 0}, {50, 0}}, TouchPhase::Began);
    EXPECT_THAT(Touch({{-50, -5}, {50, 5}}), ElementsAre("turn left")) << "against the clock, like the fingers";
    EXPECT_THAT(Touch({{-60, -6}, {60, 6}}), IsEmpty()) << "without any turn nothing happens";
    EXPECT_THAT(Touch({{-90, 0}, {90, 0}}), ElementsAre("turn right", "larger"));
}

TEST_F(TouchControls, NoGestureBeginsBesideTheContentOrAtTheEdgeOfTheScreen) {
    using testing::IsEmpty;
    EXPECT_THAT(Touch({{-0.3f * middle.x, 0}}, TouchPhase::Began), IsEmpty());
    EXPECT_THAT(Touch({{0, 0}}), testing::ElementsAre("drag")) << "it begins where the finger reaches the content";
    Touch({{0, 0}}, TouchPhase::Ended);
    Touch({{-0.95f * middle.x, 0}}, TouchPhase::Began);
    EXPECT_THAT(Touch({{0, 0}}), IsEmpty());
}

// The surface ends 10 units behind the content.
TEST_F(TouchControls, OffTheSurfaceADragGoesOnAtItsHeightForAWhile) {
    engine::SceneObject& floor = engine::SceneObject::New("Floor");
    floor.SetLayer(engine::LayerByName("ARSceneObject"));
    floor.transform().SetPosition({0, -3, 0});
    floor.AddComponent<engine::BoxCollider>().size = {100, 2, 20};
    engine::SceneObject& object = engine::SceneObject::New("Dragged");
    object.transform().SetPosition({0, -2, 0});
    auto& content = object.AddComponent<DraggedContent>();
    const engine::Camera& camera = *ARView::CurrentCamera();
    const auto dragTo = [&](float distance) {
        const engine::Vec3 pixel = camera.WorldToScreen({0, -2, distance});
        content.DragMove({pixel.x + 9, pixel.y});  // the finger never lies on its very middle
        return content.places.size();
    };
    EXPECT_EQ(dragTo(0), 1);
    EXPECT_EQ(dragTo(60), 2);
    EXPECT_NEAR(content.places.back().z, 60, 1);
    EXPECT_NEAR(content.places.back().y, -2, 0.01f);
    EXPECT_EQ(dragTo(200), 2) << "too far away";
    content.SetRotation(30);
    EXPECT_NEAR(object.transform().Rotation().EulerAngles().y, 30, 0.01f);
}

}  // namespace
