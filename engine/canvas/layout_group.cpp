#include "engine/canvas/layout_group.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/canvas_update.h"

namespace engine {

const EnumTable& EnumTableOf(Alignment) {
    static constexpr EnumMember members[] = {{"UpperLeft", 0},  {"UpperCenter", 1},  {"UpperRight", 2},
                                             {"MiddleLeft", 3}, {"MiddleCenter", 4}, {"MiddleRight", 5},
                                             {"LowerLeft", 6},  {"LowerCenter", 7},  {"LowerRight", 8}};
    static constexpr EnumTable table{"Alignment", members};
    return table;
}

const EnumTable& EnumTableOf(GridConstraint) {
    static constexpr EnumMember members[] = {{"Flexible", 0}, {"FixedColumnCount", 1}, {"FixedRowCount", 2}};
    static constexpr EnumTable table{"GridConstraint", members};
    return table;
}

const EnumTable& EnumTableOf(Fit) {
    static constexpr EnumMember members[] = {{"Unconstrained", 0}, {"MinSize", 1}, {"PreferredSize", 2}};
    static constexpr EnumTable table{"Fit", members};
    return table;
}

void Padding::Describe(TypeBuilder<Padding>& type) {
    type.Record("Padding");
    ENGINE_FIELDS(left, right, top, bottom);
}

void Padding::LoadShort(const ContentNode& node, Loading& loading) {
    std::vector<float> sides(1, node.IsNumber() ? static_cast<float>(node.Number()) : 0);
    if (!node.IsNumber()) FieldKind<std::vector<float>>::Load(node, sides, loading);
    const std::size_t count = sides.size();
    if (count != 1 && count != 2 && count != 4) return loading.Fault("expected one, two or four numbers");
    *this = {.left = sides[0], .right = sides[2 % count], .top = sides[1 % count], .bottom = sides[3 % count]};
}

// --- What all groups do

void LayoutGroup::Describe(TypeBuilder<LayoutGroup>& type) {
    type.Class<CanvasComponent>("LayoutGroup");
    type.Field("padding", &LayoutGroup::m_padding);
    type.Field("childAlignment", &LayoutGroup::m_childAlignment);
}

void LayoutGroup::MarkForRebuild() {
    CanvasUpdate::MarkLayout(sceneObject());
}

std::vector<RectTransform*> LayoutGroup::Children() const {
    std::vector<RectTransform*> children;
    for (int i = 0; i < sceneObject().ChildCount(); ++i) {
        const SceneObject& child = sceneObject().Child(i);
        RectTransform* const place = RectTransform::Of(child);
        if (place && child.IsActive() && !engine::IgnoresLayout(child)) children.push_back(place);
    }
    return children;
}

float LayoutGroup::PaddingAlong(Axis axis) const {
    return axis == Axis::Horizontal ? m_padding.left + m_padding.right : m_padding.top + m_padding.bottom;
}

float LayoutGroup::RoomAlong(Axis axis) const {
    const Rect rect = rectTransform().GetRect();
    return (axis == Axis::Horizontal ? rect.width : rect.height) - PaddingAlong(axis);
}

float LayoutGroup::AlignmentAlong(Axis axis) const {
    const int place = static_cast<int>(m_childAlignment);
    return static_cast<float>(axis == Axis::Horizontal ? place % 3 : place / 3) / 2;
}

float LayoutGroup::StartOf(Axis axis, float content) const {
    const float padding = axis == Axis::Horizontal ? m_padding.left : m_padding.top;
    return padding + std::max(0.0f, RoomAlong(axis) - content) * AlignmentAlong(axis);
}

// --- Lines

void LineLayoutGroup::Describe(TypeBuilder<LineLayoutGroup>& type) {
    type.Class<LayoutGroup>("LineLayoutGroup");
    type.Field("spacing", &LineLayoutGroup::m_spacing);
    type.Field("controlChildWidth", &LineLayoutGroup::m_controlChildWidth);
    type.Field("controlChildHeight", &LineLayoutGroup::m_controlChildHeight);
    type.Field("forceExpandWidth", &LineLayoutGroup::m_forceExpandWidth);
    type.Field("forceExpandHeight", &LineLayoutGroup::m_forceExpandHeight);
}

LayoutSize LineLayoutGroup::ChildSize(const RectTransform& child, Axis axis) const {
    LayoutSize size;
    if (Controls(axis)) {
        size = LayoutSizeOf(child.sceneObject(), axis);
    } else {
        const Rect rect = child.GetRect();
        size.min = size.preferred = axis == Axis::Horizontal ? rect.width : rect.height;
    }
    const bool expands = axis == Axis::Horizontal ? m_forceExpandWidth : m_forceExpandHeight;
    if (expands) size.flexible = std::max(size.flexible, 1.0f);
    return size;
}

void LineLayoutGroup::Calculate(Axis axis, Axis line) {
    LayoutSize sum, most;
    const std::vector<RectTransform*> children = Children();
    for (const RectTransform* child : children) {
        const LayoutSize size = ChildSize(*child, axis);
        sum = {sum.min + size.min, sum.preferred + size.preferred, sum.flexible + size.flexible};
        most = {std::max(most.min, size.min), std::max(most.preferred, size.preferred),
                std::max(most.flexible, size.flexible)};
    }
    LayoutSize wants = axis == line ? sum : most;
    float around = PaddingAlong(axis);
    if (axis == line && !children.empty()) around += m_spacing * static_cast<float>(children.size() - 1);
    wants.min += around;
    wants.preferred += around;
    SetWants(axis, wants);
}

void LineLayoutGroup::Place(Axis axis, Axis line) {
    if (axis == line) {
        PlaceInLine(axis);
    } else {
        PlaceAcross(axis);
    }
}

void LineLayoutGroup::PlaceInLine(Axis axis) {
    const std::vector<RectTransform*> children = Children();
    if (children.empty()) return;
    std::vector<LayoutSize> sizes;
    LayoutSize sum;
    for (const RectTransform* child : children) {
        const LayoutSize& size = sizes.emplace_back(ChildSize(*child, axis));
        sum = {sum.min + size.min, sum.preferred + size.preferred, sum.flexible + size.flexible};
    }

    const float spacings = m_spacing * static_cast<float>(children.size() - 1);
    const float room = RoomAlong(axis) - spacings;
    const float missing = std::max(0.0f, sum.preferred - room);
    const float squeeze = sum.preferred > sum.min ? std::min(1.0f, missing / (sum.preferred - sum.min)) : 0;
    const float perShare = sum.flexible > 0 ? std::max(0.0f, room - sum.preferred) / sum.flexible : 0;

    float next = sum.flexible > 0 ? StartOf(axis, RoomAlong(axis)) : StartOf(axis, sum.preferred + spacings);
    for (std::size_t i = 0; i < children.size(); ++i) {
        const LayoutSize& size = sizes[i];
        const float slot = Lerp(size.preferred, size.min, squeeze) + size.flexible * perShare;
        const float own = Controls(axis) ? slot : size.preferred;
        children[i]->PlaceFromTopLeft(axis, next + (slot - own) * AlignmentAlong(axis), own);
        next += slot + m_spacing;
    }
}

void LineLayoutGroup::PlaceAcross(Axis axis) {
    const float room = RoomAlong(axis);
    for (RectTransform* child : Children()) {
        const LayoutSize size = ChildSize(*child, axis);
        float own = size.preferred;
        // No wider than the room: a text in a column would never wrap.
        if (Controls(axis)) own = std::max(size.min, size.flexible > 0 ? room : std::min(size.preferred, room));
        child->PlaceFromTopLeft(axis, StartOf(axis, own), own);
    }
}

void HorizontalLayoutGroup::Describe(TypeBuilder<HorizontalLayoutGroup>& type) {
    type.Class<LineLayoutGroup>("HorizontalLayoutGroup");
}
void HorizontalLayoutGroup::CalculateHorizontalInputs() {
    Calculate(Axis::Horizontal, Axis::Horizontal);
}
void HorizontalLayoutGroup::CalculateVerticalInputs() {
    Calculate(Axis::Vertical, Axis::Horizontal);
}
void HorizontalLayoutGroup::PlaceHorizontally() {
    Place(Axis::Horizontal, Axis::Horizontal);
}
void HorizontalLayoutGroup::PlaceVertically() {
    Place(Axis::Vertical, Axis::Horizontal);
}

void VerticalLayoutGroup::Describe(TypeBuilder<VerticalLayoutGroup>& type) {
    type.Class<LineLayoutGroup>("VerticalLayoutGroup");
}
void VerticalLayoutGroup::CalculateHorizontalInputs() {
    Calculate(Axis::Horizontal, Axis::Vertical);
}
void VerticalLayoutGroup::CalculateVerticalInputs() {
    Calculate(Axis::Vertical, Axis::Vertical);
}
void VerticalLayoutGroup::PlaceHorizontally() {
    Place(Axis::Horizontal, Axis::Vertical);
}
void VerticalLayoutGroup::PlaceVertically() {
    Place(Axis::Vertical, Axis::Vertical);
}

// --- Grids

namespace {

int DividedUp(int number, int by) {
    return (number + by - 1) / by;
}

}  // namespace

void GridLayoutGroup::Describe(TypeBuilder<GridLayoutGroup>& type) {
    type.Class<LayoutGroup>("GridLayoutGroup");
    type.Field("cellSize", &GridLayoutGroup::m_cellSize);
    type.Field("spacing", &GridLayoutGroup::m_spacing);
    type.Field("constraint", &GridLayoutGroup::m_constraint);
    type.Field("constraintCount", &GridLayoutGroup::m_constraintCount);
    type.AfterLoad(&GridLayoutGroup::RefuseNoCells);
}

void GridLayoutGroup::RefuseNoCells() {
    if (m_constraintCount < 1) throw Error("a grid has at least 1 column or row: \"constraintCount\"");
}

float GridLayoutGroup::Extent(Axis axis, int cells) const {
    const float spacing = Along(axis, m_spacing);
    return cells > 0 ? static_cast<float>(cells) * (Along(axis, m_cellSize) + spacing) - spacing : 0;
}

int GridLayoutGroup::Columns(int children) const {
    if (m_constraint == GridConstraint::FixedColumnCount) return m_constraintCount;
    if (m_constraint == GridConstraint::FixedRowCount) return std::max(1, DividedUp(children, m_constraintCount));
    const float step = m_cellSize.x + m_spacing.x;
    if (step <= 0) return std::max(1, children);
    // A grid that is exactly as wide as its columns must keep the last one.
    const float fitting = (RoomAlong(Axis::Horizontal) + m_spacing.x + 0.001f) / step;
    return std::clamp(static_cast<int>(std::min(fitting, 1e6f)), 1, std::max(1, children));
}

void GridLayoutGroup::CalculateHorizontalInputs() {
    const int children = static_cast<int>(Children().size());
    int least = 1, preferred = static_cast<int>(std::ceil(std::sqrt(static_cast<float>(children))));
    if (m_constraint != GridConstraint::Flexible) least = preferred = Columns(children);
    const float padding = PaddingAlong(Axis::Horizontal);
    SetWants(Axis::Horizontal,
             {padding + Extent(Axis::Horizontal, least), padding + Extent(Axis::Horizontal, preferred), -1});
}

void GridLayoutGroup::CalculateVerticalInputs() {
    const int children = static_cast<int>(Children().size());
    const int rows =
        m_constraint == GridConstraint::FixedRowCount ? m_constraintCount : DividedUp(children, Columns(children));
    const float height = PaddingAlong(Axis::Vertical) + Extent(Axis::Vertical, rows);
    SetWants(Axis::Vertical, {height, height, -1});
}

void GridLayoutGroup::PlaceHorizontally() {
    Place(Axis::Horizontal);
}

void GridLayoutGroup::PlaceVertically() {
    Place(Axis::Vertical);
}

void GridLayoutGroup::Place(Axis axis) {
    const std::vector<RectTransform*> children = Children();
    const int count = static_cast<int>(children.size());
    const int columns = Columns(count);
    const bool isHorizontal = axis == Axis::Horizontal;
    const int used = isHorizontal ? std::min(columns, count) : DividedUp(count, columns);
    const float start = StartOf(axis, Extent(axis, used));
    const float size = Along(axis, m_cellSize), step = size + Along(axis, m_spacing);
    for (int i = 0; i < count; ++i) {
        const int cell = isHorizontal ? i % columns : i / columns;
        children[i]->PlaceFromTopLeft(axis, start + static_cast<float>(cell) * step, size);
    }
}

// --- Fitter

void ContentFitter::Describe(TypeBuilder<ContentFitter>& type) {
    type.Class<CanvasComponent>("ContentFitter");
    type.Field("horizontalFit", &ContentFitter::m_horizontalFit);
    type.Field("verticalFit", &ContentFitter::m_verticalFit);
}

void ContentFitter::SetHorizontalFit(Fit fit) {
    m_horizontalFit = fit;
    OnEnabled();
}

void ContentFitter::SetVerticalFit(Fit fit) {
    m_verticalFit = fit;
    OnEnabled();
}

void ContentFitter::PlaceHorizontally() {
    FitAlong(Axis::Horizontal, m_horizontalFit);
}

void ContentFitter::PlaceVertically() {
    FitAlong(Axis::Vertical, m_verticalFit);
}

void ContentFitter::FitAlong(Axis axis, Fit fit) {
    if (fit == Fit::Unconstrained) return;
    const LayoutSize size = LayoutSizeOf(sceneObject(), axis);
    rectTransform().SetSize(axis, fit == Fit::MinSize ? size.min : size.preferred);
}

void ContentFitter::OnEnabled() {
    CanvasUpdate::MarkLayout(sceneObject());
}

}  // namespace engine
