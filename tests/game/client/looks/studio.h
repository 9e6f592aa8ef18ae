#pragma once

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/shown/models/renderer.h"
#include "engine/shown/views/camera.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"
#include "game/client/game_types.h"

// The project's content before a camera that sees 8 by 8 units in 128 by 128 pixels. Whatever is logged is a fault.
class Studio : public testing::Test {
protected:
    static constexpr int c_pixels = 128;

    Studio() {
        RegisterGameTypes();
        engine::Content::Open();
        m_log = engine::SetLogSink([](engine::LogLevel level, std::string_view line) {
            if (level != engine::LogLevel::Info) ADD_FAILURE() << line;
        });
        engine::Window::Open({.width = c_pixels, .height = c_pixels, .offscreen = true});
        camera = &engine::SceneObject::New("camera").AddComponent<engine::Camera>();
        camera->orthographic = true;
        camera->orthographicSize = 4;
        camera->clearMode = engine::ClearMode::Color;
        camera->background = {0.2f, 0.3f, 0.4f, 1};
    }
    ~Studio() override {
        engine::Window::Close();
        engine::ResetProcess();
        engine::SetLogSink(m_log);
    }

    template <class T>
    static T& Load(std::string_view path) {
        return *engine::Ref<T>(dynamic_cast<T*>(engine::Content::Load(path)));
    }

    // Faces the camera, 4 by 4 units.
    static engine::MeshRenderer& Square(engine::Material& material, engine::Vec3 middle) {
        engine::Mesh& mesh = engine::Mesh::New();
        mesh.vertices = {{-2, -2, 0}, {-2, 2, 0}, {2, 2, 0}, {2, -2, 0}};
        mesh.uv = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
        mesh.SetTriangles({0, 1, 2, 0, 2, 3});
        mesh.RecalculateNormals();
        engine::SceneObject& object = engine::SceneObject::New("square");
        object.transform().SetPosition(middle);
        object.AddComponent<engine::MeshFilter>().SetSharedMesh(mesh);
        auto& renderer = object.AddComponent<engine::MeshRenderer>();
        renderer.SetSharedMaterial(material);
        return renderer;
    }

    // The share of the pixels in that part which differ clearly.
    static float Changed(const engine::Picture& a, const engine::Picture& b, engine::Rect part, bool inside = true) {
        int changed = 0, all = 0;
        for (int i = 0; i < a.width * a.height; ++i) {
            const int x = i % a.width, y = i / a.width;
            if (part.Contains({x + 0.5f, y + 0.5f}) != inside) continue;
            const engine::Color32 p = a.At(x, y), q = b.At(x, y);
            changed += std::abs(p.r - q.r) + std::abs(p.g - q.g) + std::abs(p.b - q.b) > 3;
            ++all;
        }
        return all > 0 ? static_cast<float>(changed) / static_cast<float>(all) : 0;
    }

    engine::Camera* camera = nullptr;

private:
    engine::LogSink m_log;
};
