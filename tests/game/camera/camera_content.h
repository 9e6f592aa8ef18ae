#pragma once

#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/device/device.h"
#include "engine/objects/scene_object.h"
#include "game/camera/camera_types.h"

// Content that the test writes itself, and a screen of 1600 x 900.
class CameraContentTest : public testing::Test {
protected:
    CameraContentTest() {
        RegisterCameraTypes();
        SetScreen(1600, 900);
    }
    ~CameraContentTest() override { engine::ResetProcess(); }

    static void SetScreen(int width, int height) {
        engine::Device::Current().screenWidth = width;
        engine::Device::Current().screenHeight = height;
    }
    static void Write(const std::string& name, const std::string& text) {
        std::ofstream(engine::DataFolder::Path() / (name + ".json")) << text;
    }
    // A live copy of that template; answers its first component of the class.
    template <class T>
    static T& Make(const std::string& text) {
        Write("made", text);
        engine::Content::Open(engine::DataFolder::Path());
        EXPECT_EQ(engine::Content::Check(), std::vector<std::string>());
        auto& original = dynamic_cast<engine::SceneObject&>(*engine::Content::Load("made"));
        return *engine::Instantiate(original).GetComponentBelow<T>(engine::Inactive::Include);
    }
};
