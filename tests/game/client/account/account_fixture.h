#pragma once

#include <gmock/gmock.h>

#include "engine/canvas/rect_transform.h"
#include "engine/device/input.h"
#include "engine/objects/scene.h"
#include "engine/shown/views/camera.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/ui/text/ui_text.h"
#include "tests/game/client/online/test_client.h"

// A signed-in player before single pieces of the front end, with a mouse and keys.
class AccountTest : public testing::Test, public TestClient {
protected:
    void SetUp() override { SignIn(); }
    void TearDown() override { EXPECT_THAT(errors, testing::IsEmpty()); }

    static engine::SceneObject& Make(const std::string& path, engine::SceneObject* parent = nullptr) {
        return engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load(path)), parent);
    }
    engine::SceneObject& MakeOnCanvas(const std::string& path) {
        engine::SceneObject& made = Make(path, &Make("ui/canvas"));
        RunFor(0.5);
        return made;
    }

    // The first active object of that name, and a path from there.
    static bool IsShown(const std::string& name) { return engine::Scenes::FindObject(name) != nullptr; }
    static engine::SceneObject& At(const std::string& name, const std::string& path = "") {
        engine::SceneObject* const object = engine::Scenes::FindObject(name);
        engine::SceneObject* const found = object && !path.empty() ? object->FindChild(path) : object;
        if (!found) throw engine::Error("nothing at " + name + "/" + path);
        return *found;
    }
    static std::string TextAt(const std::string& name, const std::string& path = "") {
        return At(name, path).GetComponent<UIText>()->Text();
    }

    void MoveMouseTo(const engine::SceneObject& object, engine::Vec2 offset = {}) {
        const auto corners = engine::RectTransform::Of(object)->WorldCorners();
        const engine::Vec3 middle = UICamera::GetMainUICamera()->WorldToScreen((corners[0] + corners[2]) / 2);
        engine::InputSource::MoveMouse(engine::Vec2{middle.x, middle.y} + offset);
        Frame();
    }
    void Click(const std::string& name, const std::string& path = "") {
        RunFor(0.8);  // for what is coming in
        engine::InputSource::SetMousePresent(true);
        MoveMouseTo(At(name, path));
        Hit(engine::MouseButton::Left);
        RunFor(0.8);
    }
    template <class KeyOrButton>
    void Hit(KeyOrButton key) {
        engine::InputSource::Press(key);
        Frame();
        engine::InputSource::Release(key);
        Frame();
    }
    void Type(const std::string& text) {
        engine::InputSource::Type(text);
        RunFor(0.1);
    }
    void Confirm() {
        Hit(engine::Key::Enter);
        RunFor(1.5);
    }
};
