// What the layout of a screen costs when 1% of its elements change in a frame, and how little the rest of the screen
// matters. Build with the release preset.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <vector>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/layout_group.h"

using namespace engine;

namespace {

RectTransform& NewRect(SceneObject& parent) {
    return SceneObject::New("element", &parent).AddComponent<RectTransform>();
}

// Rows of ten elements, each row a layout of its own.
std::vector<LayoutElement*> FillScreen(SceneObject& canvas, int count) {
    std::vector<LayoutElement*> elements;
    while (static_cast<int>(elements.size()) < count) {
        RectTransform& row = NewRect(canvas);
        row.sceneObject().AddComponent<HorizontalLayoutGroup>();
        for (int i = 0; i < 10; ++i) {
            elements.push_back(&NewRect(row.sceneObject()).sceneObject().AddComponent<LayoutElement>());
        }
    }
    return elements;
}

// The best of many, so that a busy machine disturbs little.
double Microseconds(const std::vector<LayoutElement*>& elements, int changes) {
    double best = 1e9;
    for (int frame = 0; frame < 300; ++frame) {
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < changes; ++i) {
            elements[i * elements.size() / changes]->SetPreferredWidth(static_cast<float>(50 + frame % 2));
        }
        CanvasUpdate::UpdateNow();
        const std::chrono::duration<double, std::micro> took = std::chrono::steady_clock::now() - start;
        best = std::min(best, took.count());
    }
    return best;
}

}  // namespace

int main() {
    for (const int count : {2'000, 20'000}) {
        SceneObject& canvas = SceneObject::New("canvas");
        canvas.AddComponent<RectTransform>();
        canvas.AddComponent<Canvas>();
        const std::vector<LayoutElement*> elements = FillScreen(canvas, count);
        CanvasUpdate::UpdateNow();
        for (const int changes : {0, 20, 200}) {
            std::printf("%6d elements, %3d changed: %8.1f us\n", count, changes, Microseconds(elements, changes));
        }
        DestroyNow(&canvas);
    }
}
