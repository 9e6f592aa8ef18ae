// What a frame of the canvas costs when a part of its elements changes, and how little the rest of the screen matters.
// Build with the release preset.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>
#include <vector>

#include "engine/canvas/canvas_update.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/text_label.h"
#include "engine/engine.h"
#include "engine/window/frame_views.h"
#include "engine/window/gl.h"
#include "engine/window/window.h"

using namespace engine;

// In place of the driver's: without a graphics card it would fill the pixels right here, and that alone would be seen.
static int s_drawCalls = 0;
extern "C" void glMultiDrawElementsBaseVertex(GLenum, const GLsizei*, GLenum, const void* const*, GLsizei,
                                              const GLint*) {
    ++s_drawCalls;
}

namespace {

constexpr int c_perRow = 10;

struct Element {
    LayoutElement* size;
    Image* panel;
};

// Rows of panels with a text each, side by side as on a real screen.
std::vector<Element> FillScreen(SceneObject& canvas, int elements) {
    std::vector<Element> filled;
    Sprite& sprite = Sprite::New(Texture::New(64, 64), {}, {8, 8, 8, 8});
    SceneObject* row = nullptr;
    while (static_cast<int>(filled.size()) * 2 < elements) {
        const int index = static_cast<int>(filled.size());
        if (index % c_perRow == 0) {
            row = &SceneObject::New("row", &canvas);
            auto& place = row->AddComponent<RectTransform>();
            place.SetAnchoredPosition({0, static_cast<float>(index / c_perRow * 100)});
            place.SetSizeDelta({c_perRow * 100, 100});
            row->AddComponent<HorizontalLayoutGroup>();
        }
        SceneObject& panel = SceneObject::New("panel", row);
        panel.AddComponent<RectTransform>();
        auto& image = panel.AddComponent<Image>();
        image.SetSprite(sprite);
        image.SetType(ImageType::Sliced);
        filled.push_back({&panel.AddComponent<LayoutElement>(), &image});
        SceneObject& text = SceneObject::New("text", &panel);
        text.AddComponent<RectTransform>();
        auto& label = text.AddComponent<TextLabel>();
        label.SetFontSize(14);
        label.SetTextAlignment(Alignment::MiddleCenter);
        label.SetText("Level 12");
    }
    return filled;
}

// The best of many, so that a busy machine disturbs little.
double Microseconds(const std::function<void(int frame)>& prepare, const std::function<void()>& run) {
    double best = 1e9;
    for (int frame = 0; frame < 200; ++frame) {
        prepare(frame);
        const auto start = std::chrono::steady_clock::now();
        run();
        const std::chrono::duration<double, std::micro> took = std::chrono::steady_clock::now() - start;
        best = std::min(best, took.count());
    }
    return best;
}

}  // namespace

int main() {
    RegisterEngineTypes();
    Window::Open({.offscreen = true});
    std::printf("elements  changed   layout   meshes  drawing (us)  of all  draw calls\n");
    for (const int elements : {2'000, 20'000}) {
        SceneObject& canvas = SceneObject::New("canvas");
        canvas.AddComponent<RectTransform>();
        canvas.AddComponent<Canvas>();
        const std::vector<Element> screen = FillScreen(canvas, elements);
        CanvasUpdate::UpdateNow();
        double all = 0;  // what a frame costs in which everything changes
        for (const int changes : {elements / 2, elements / 100, 0}) {
            const auto each = [&](auto change) {
                for (int i = 0; i < changes; ++i) change(screen[i * screen.size() / changes]);
            };
            const auto resize = [&](int frame) {
                each([&](const Element& e) { e.size->SetPreferredWidth(static_cast<float>(50 + frame % 2)); });
            };
            const auto recolor = [&](int frame) {
                each([&](const Element& e) { e.panel->SetColor({1, 1, 1, frame % 2 == 0 ? 0.5f : 1}); });
            };
            const double layout = Microseconds(resize, CanvasUpdate::UpdateNow);
            const double meshes = Microseconds(recolor, CanvasUpdate::UpdateNow);
            const auto build = [&](int frame) {
                recolor(frame);
                CanvasUpdate::UpdateNow();
                s_drawCalls = 0;
            };
            const double drawing = Microseconds(build, DrawFrame);
            const double frame = layout + drawing;  // a new layout has its meshes built, too
            if (all == 0) all = frame;
            std::printf("%8d %8d %8.1f %8.1f %13.1f %6.0f%% %11d\n", elements, changes, layout, meshes, drawing,
                        100 * frame / all, s_drawCalls);
        }
        DestroyNow(&canvas);
    }
}
