#include "game/ui/skin/label_faults.h"

#include "engine/canvas/canvas_update.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/scene.h"
#include "game/core/text/text.h"

namespace {

constexpr float c_labelTolerance = 1;  // canvas units

std::string PathOfLabel(const engine::SceneObject& object) {
    return object.Parent() ? PathOfLabel(*object.Parent()) + "/" + object.Name() : object.Name();
}

bool LiesOffScreen(const engine::TextLabel& label) {
    if (!label.GetCanvas() || label.ClipRect()) return false;
    const engine::RectTransform& canvas = label.GetCanvas()->RootCanvas().rectTransform();
    const engine::Rect screen = canvas.GetRect();
    const engine::Matrix4 toCanvas = canvas.LocalToWorld().Inverse();
    return std::ranges::any_of(label.rectTransform().WorldCorners(), [&](engine::Vec3 corner) {
        const engine::Vec3 at = toCanvas.Point(corner);
        return at.x < screen.x - c_labelTolerance || at.x > screen.XMax() + c_labelTolerance ||
               at.y < screen.y - c_labelTolerance || at.y > screen.YMax() + c_labelTolerance;
    });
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
        const char* const fault =
            label->IsActiveAndEnabled() && !label->Text().empty() ? FaultOfLabel(*label) : nullptr;
        if (fault) faults.push_back(PathOfLabel(label->sceneObject()) + " " + fault + ": \"" + label->Text() + "\"");
    }
    return faults;
}
