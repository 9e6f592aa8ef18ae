// What it costs to build the meshes of a screen and to draw them when some of its 2,000 elements change in a frame.
// Half of them are texts. Build with the release preset.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <vector>

#include "engine/canvas/canvas_update.h"
#include "engine/canvas/frame_renderer.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text_label.h"
#include "engine/engine.h"
#include "engine/window/window.h"

using namespace engine;

namespace {

constexpr int c_elements = 2'000;

std::vector<Graphic*> FillScreen(SceneObject& canvas) {
    std::vector<Graphic*> graphics;
    Sprite& sprite = Sprite::New(Texture::New(64, 64), {}, {8, 8, 8, 8});
    while (graphics.size() < c_elements) {
        SceneObject& panel = SceneObject::New("panel", &canvas);
        panel.AddComponent<RectTransform>();
        auto& image = panel.AddComponent<Image>();
        image.SetSprite(sprite);
        image.SetType(ImageType::Sliced);
        SceneObject& text = SceneObject::New("text", &panel);
        text.AddComponent<RectTransform>();
        auto& label = text.AddComponent<TextLabel>();
        label.SetFontSize(14);
        label.SetText("Level 12");
        graphics.push_back(&image);
        graphics.push_back(&label);
    }
    return graphics;
}

// The best of many, so that a busy machine disturbs little.
template <class Run>
double Microseconds(const Run& run) {
    double best = 1e9;
    for (int frame = 0; frame < 300; ++frame) {
        const auto start = std::chrono::steady_clock::now();
        run(frame);
        const std::chrono::duration<double, std::micro> took = std::chrono::steady_clock::now() - start;
        best = std::min(best, took.count());
    }
    return best;
}

}  // namespace

int main() {
    RegisterEngineTypes();
    // Tiny, as this is not about how fast the machine fills pixels.
    Window::Open({.width = 32, .height = 32, .offscreen = true});
    SceneObject& canvas = SceneObject::New("canvas");
    canvas.AddComponent<RectTransform>();
    canvas.AddComponent<Canvas>();
    const std::vector<Graphic*> graphics = FillScreen(canvas);
    CanvasUpdate::UpdateNow();

    for (const int changes : {0, c_elements / 100, c_elements}) {
        const auto build = [&](int frame) {
            for (int i = 0; i < changes; ++i) {
                graphics[i * graphics.size() / changes]->SetColor({1, 1, 1, frame % 2 == 0 ? 0.5f : 1.0f});
            }
            CanvasUpdate::UpdateNow();
        };
        const double building = Microseconds(build);
        const double both = Microseconds([&](int frame) {
            build(frame);
            Window::TakePicture();
        });
        std::printf("%4d of %d changed: built in %8.1f us, built and drawn in %8.1f us\n", changes, c_elements,
                    building, both);
    }
    std::vector<DrawnMesh> meshes;
    const double handingOver = Microseconds([&](int) {
        meshes.clear();
        AddCanvases(nullptr, meshes);
    });
    std::printf("%zu meshes handed to the renderer in %8.1f us\n", meshes.size(), handingOver);
}
