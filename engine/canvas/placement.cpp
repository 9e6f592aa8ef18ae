/*
 * Turns the "place" entry of an object in content into a rectangle and layout components. The
 * entry is loaded into a Placement, and anchors, pivot, size and position are then worked out axis
 * by axis. Whether the object names its own place, and whether its parent has a layout group,
 * decides if it asks the group for room, stays out of the group's layout or is fitted to its
 * content. Components that the object already has are reused.
 */
#include "engine/canvas/placement.h"

#include "engine/canvas/layout_group.h"
#include "engine/objects/object_life.h"

namespace engine {
namespace {

// Rows from the bottom up, as the canvas counts.
enum class NamedAnchor { BottomLeft, Bottom, BottomRight, Left, Center, Right, TopLeft, Top, TopRight };

// SetRectangle takes these numbers apart as row times 3 plus column, so their order must stay.
const EnumTable& EnumTableOf(NamedAnchor) {
    static constexpr EnumMember members[] = {{"BottomLeft", 0}, {"Bottom", 1}, {"BottomRight", 2},
                                             {"Left", 3},       {"Center", 4}, {"Right", 5},
                                             {"TopLeft", 6},    {"Top", 7},    {"TopRight", 8}};
    static constexpr EnumTable table{"an anchor", members};
    return table;
}

// Along one axis: a number, "fill", or "auto" for what the object's content asks for.
struct PlacedLength {
    static void Describe(TypeBuilder<PlacedLength>& type) { type.Record("Length"); }

    void LoadShort(const ContentNode& node, Loading& loading) {
        if (node.IsNumber()) {
            units = static_cast<float>(node.Number());
        } else if (node.IsText() && node.Text() == "fill") {
            fills = true;
        } else if (!node.IsText() || node.Text() != "auto") {
            loading.Fault("expected a number, \"fill\" or \"auto\"");
        }
    }

    // Empty while fills is false means "auto", which is also the state before loading.
    std::optional<float> units;
    bool fills = false;
};

struct Placement {
    static void Describe(TypeBuilder<Placement>& type) {
        type.Record("\"place\"");
        ENGINE_FIELDS(fill, at, size, margin, offset, pivot);
    }

    void LoadShort(const ContentNode& node, Loading& loading) {
        if (!node.IsText() || node.Text() != "fill") return loading.Fault("expected \"fill\" or { ... }");
        fill.emplace();
    }

    std::optional<Padding> fill;
    std::optional<NamedAnchor> at;
    std::vector<PlacedLength> size{2};
    Padding margin;
    Vec2 offset;
    std::optional<Vec2> pivot;
};

template <class T>
T& TemplateComponent(SceneObject& object) {
    T* const present = object.GetComponent<T>();
    return present ? *present : static_cast<T&>(ObjectLife::AddTemplateComponent(object, TypeInfo::Of<T>()));
}

void SetRectangle(RectTransform& rect, const Placement& place) {
    const int at = static_cast<int>(place.at.value_or(NamedAnchor::Center));
    // Column and row become 0, 0.5 or 1: TopLeft is 6, so 6 % 3 = 0 and 6 / 3 = 2 give (0, 1).
    const Vec2 anchor{static_cast<float>(at % 3) / 2, static_cast<float>(at / 3) / 2};
    const Vec2 before{place.margin.left, place.margin.bottom}, after{place.margin.right, place.margin.top};
    const Vec2 pivot = place.pivot.value_or(anchor);
    Vec2 low = anchor, high = anchor, size, position = place.offset;
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        const PlacedLength& length = place.size[static_cast<int>(axis)];
        const float share = Along(axis, length.fills ? pivot : anchor);
        // Margins push inward from the anchored side; in the center only half their difference is
        // left. A filling axis goes by the pivot instead, as its anchors span the parent. With
        // TopLeft, size [320, "fill"], margin 48 and offset [0, -8], x is 48 and the width 320,
        // while y is -8 - 48 = -56 and the height delta -96.
        Along(axis, position) += Lerp(Along(axis, before), -Along(axis, after), share);
        Along(axis, size) = length.fills ? -Along(axis, before + after) : length.units.value_or(0);
        if (!length.fills) continue;
        Along(axis, low) = 0;
        Along(axis, high) = 1;
    }
    rect.SetAnchorMin(low);
    rect.SetAnchorMax(high);
    rect.SetPivot(pivot);
    rect.SetSizeDelta(size);
    rect.SetAnchoredPosition(position);
}

// What fills takes a share of the room that is left, whatever its content asks for.
void AskForRoom(LayoutElement& element, const PlacedLength& width, const PlacedLength& height) {
    // "auto" leaves the minimum and preferred sizes of the element as they are. "fill" sets both
    // to 0 and asks through the flexible size alone.
    if (width.units || width.fills) {
        element.SetMinWidth(width.units.value_or(0));
        element.SetPreferredWidth(width.units.value_or(0));
    }
    if (height.units || height.fills) {
        element.SetMinHeight(height.units.value_or(0));
        element.SetPreferredHeight(height.units.value_or(0));
    }
    element.SetFlexibleWidth(width.fills ? 1 : 0);
    element.SetFlexibleHeight(height.fills ? 1 : 0);
}

void FitToContent(SceneObject& object, const PlacedLength& width, const PlacedLength& height) {
    // With "auto" on both axes, the second call finds the fitter that the first one added.
    if (!width.units && !width.fills) TemplateComponent<ContentFitter>(object).SetHorizontalFit(Fit::PreferredSize);
    if (!height.units && !height.fills) TemplateComponent<ContentFitter>(object).SetVerticalFit(Fit::PreferredSize);
}

}  // namespace

void PlaceOnCanvas(SceneObject& object, const ContentNode& node, Loading& loading) {
    RectTransform& rect = TemplateComponent<RectTransform>(object);
    Placement place;
    FieldKind<Placement>::Load(node, place, loading);
    // What follows indexes both axes, so any other count ends here, before the rectangle is set.
    if (place.size.size() != 2) return loading.Fault("a size has a width and a height");
    // This fill replaces a margin and size given beside it. The offset and pivot still count, and
    // the named anchor still supplies a missing pivot.
    if (place.fill) {
        place.margin = *place.fill;
        place.size.assign(2, {.units = {}, .fills = true});
    }
    SetRectangle(rect, place);

    const bool placesItself = place.fill || place.at;
    const SceneObject* const parent = object.Parent();
    const bool liesInGroup = parent && parent->GetComponent<LayoutGroup>();
    // The group must pass over an object that names its own place, or it would overwrite the
    // rectangle just set.
    if (placesItself && liesInGroup) TemplateComponent<LayoutElement>(object).SetIgnoreLayout(true);
    // A root may be put into a group later.
    if (!placesItself && (liesInGroup || !parent)) {
        AskForRoom(TemplateComponent<LayoutElement>(object), place.size[0], place.size[1]);
    }
    // Inside a group, an object without its own place gets its size from the group, and a fitter
    // would compete with that. A root without a place gets no fitter either, only the request for
    // room.
    if (placesItself || (parent && !liesInGroup)) FitToContent(object, place.size[0], place.size[1]);
}

}  // namespace engine
