#include "game/ui/skin/label_faults.h"

#include <algorithm>
#include <limits>

#include "engine/canvas/canvas_update.h"
#include "engine/canvas/sprite.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/scene.h"
#include "game/core/text/text.h"

namespace {

constexpr float c_labelTolerance = 1;  // canvas units

std::string PathOfLabel(const engine::SceneObject& object) {
    return object.Parent() ? PathOfLabel(*object.Parent()) + "/" + object.Name() : object.Name();
}

// How far a rectangle reaches on its root canvas.
engine::Edges ExtentOn(const engine::RectTransform& canvas, const engine::RectTransform& rect) {
    const engine::Matrix4 toCanvas = canvas.LocalToWorld().Inverse();
    constexpr float c_far = std::numeric_limits<float>::max();
    engine::Edges extent{c_far, c_far, -c_far, -c_far};
    for (const engine::Vec3 corner : rect.WorldCorners()) {
        const engine::Vec3 at = toCanvas.Point(corner);
        extent = {std::min(extent.left, at.x), std::min(extent.bottom, at.y), std::max(extent.right, at.x),
                  std::max(extent.top, at.y)};
    }
    return extent;
}

// A page is what takes more than half of the screen's width. Those that wait for a swipe lie wholly beside the screen.
bool LiesOnAPageOutOfSight(const engine::TextLabel& label) {
    if (!label.GetCanvas()) return false;
    const engine::RectTransform& canvas = label.GetCanvas()->RootCanvas().rectTransform();
    const engine::Rect screen = canvas.GetRect();
    for (const auto* holder = label.rectTransform().ParentRect(); holder; holder = holder->ParentRect()) {
        const engine::Edges at = ExtentOn(canvas, *holder);
        const bool isBeside = at.right < screen.x + c_labelTolerance || at.left > screen.XMax() - c_labelTolerance;
        if (isBeside && at.right - at.left > screen.width / 2) return true;
    }
    return false;
}

bool LiesOffScreen(const engine::TextLabel& label) {
    if (!label.GetCanvas() || label.ClipRect()) return false;
    const engine::RectTransform& canvas = label.GetCanvas()->RootCanvas().rectTransform();
    const engine::Rect screen = canvas.GetRect();
    const engine::Edges at = ExtentOn(canvas, label.rectTransform());
    return at.left < screen.x - c_labelTolerance || at.right > screen.XMax() + c_labelTolerance ||
           at.bottom < screen.y - c_labelTolerance || at.top > screen.YMax() + c_labelTolerance;
}

const char* FaultOfLabel(engine::TextLabel& label) {
    for (const char* mark : {QM::Text::c_missing, QM::Text::c_missingBlock, QM::Text::c_noString}) {
        if (label.Text().find(mark) != std::string::npos) return "has no text";
    }
    if (label.Font() && !label.Font()->HasCharacters(label.Text())) return "has characters that its font lacks";
    label.LayOutNow();
    const engine::TextLayout& layout = label.Layout();
    const engine::Rect room = label.rectTransform().GetRect();
    if (layout.splitsWords) return "breaks a word";
    // A single line is as high as its font's tallest accents and deepest tails: it may exceed its room by those.
    const float height = layout.lines.size() == 1 ? label.FontSize() : layout.size.y;
    if (layout.size.x > room.width + c_labelTolerance || height > room.height + c_labelTolerance) return "overflows";
    return LiesOffScreen(label) ? "lies off the screen" : nullptr;
}

}  // namespace

std::vector<std::string> LabelFaults() {
    engine::CanvasUpdate::UpdateNow();
    std::vector<std::string> faults;
    for (engine::TextLabel* label : engine::Scenes::FindAll<engine::TextLabel>()) {
        if (!label->IsActiveAndEnabled() || label->Text().empty() || LiesOnAPageOutOfSight(*label)) continue;
        const char* const fault = FaultOfLabel(*label);
        if (fault) faults.push_back(PathOfLabel(label->sceneObject()) + " " + fault + ": \"" + label->Text() + "\"");
    }
    return faults;
}
