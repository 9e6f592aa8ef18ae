#pragma once

#include <array>
#include <vector>

#include "engine/canvas/layout_element.h"

namespace engine {

// A component that places rectangles while the layout is rebuilt: first all widths, then all heights, parents first.
class LayoutController {
public:
    virtual void PlaceHorizontally() = 0;
    virtual void PlaceVertically() = 0;
    virtual bool PlacesChildren() const { return true; }  // else its own rectangle, before groups on the object

protected:
    ~LayoutController() = default;
};

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;
    bool operator==(const Padding&) const = default;
    static void Describe(TypeBuilder<Padding>& type);
    void LoadShort(const ContentNode& node, Loading& loading);  // 24, [sides, ends] or [left, top, right, bottom]
};

// Where content smaller than its room lies in it.
enum class Alignment {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight,
};
const EnumTable& EnumTableOf(Alignment);

// Places the children of its object, and asks for the room that they need.
class LayoutGroup : public CanvasComponent, public LayoutSource, public LayoutController {
public:
    static void Describe(TypeBuilder<LayoutGroup>& type);

    const Padding& GetPadding() const { return m_padding; }
    void SetPadding(const Padding& padding) { Set(m_padding, padding); }
    void SetChildAlignment(Alignment alignment) { Set(m_childAlignment, alignment); }

    void MarkForRebuild();

    float MinWidth() const override { return m_wants[0].min; }
    float PreferredWidth() const override { return m_wants[0].preferred; }
    float FlexibleWidth() const override { return m_wants[0].flexible; }
    float MinHeight() const override { return m_wants[1].min; }
    float PreferredHeight() const override { return m_wants[1].preferred; }
    float FlexibleHeight() const override { return m_wants[1].flexible; }

    void OnEnabled() override { MarkForRebuild(); }
    void OnDisabled() override { MarkForRebuild(); }

protected:
    template <class T>
    void Set(T& field, const T& value) {
        if (field == value) return;
        field = value;
        MarkForRebuild();
    }

    std::vector<RectTransform*> Children() const;  // active ones that take part
    void SetWants(Axis axis, const LayoutSize& wants) { m_wants[static_cast<int>(axis)] = wants; }
    float PaddingAlong(Axis axis) const;            // both sides
    float RoomAlong(Axis axis) const;               // its own size without the padding
    float AlignmentAlong(Axis axis) const;          // 0: left or top, 1: right or bottom
    float StartOf(Axis axis, float content) const;  // from its left or top, for content of that size

private:
    Padding m_padding;
    Alignment m_childAlignment = Alignment::UpperLeft;
    std::array<LayoutSize, 2> m_wants;
};

// Children in one line, each sized by its answers or left as large as it is.
class LineLayoutGroup : public LayoutGroup {
public:
    static void Describe(TypeBuilder<LineLayoutGroup>& type);

    float Spacing() const { return m_spacing; }
    void SetSpacing(float spacing) { Set(m_spacing, spacing); }
    bool ControlsChildWidth() const { return m_controlChildWidth; }
    void SetControlChildWidth(bool controls) { Set(m_controlChildWidth, controls); }
    bool ControlsChildHeight() const { return m_controlChildHeight; }
    void SetControlChildHeight(bool controls) { Set(m_controlChildHeight, controls); }
    void SetForceExpandWidth(bool forces) { Set(m_forceExpandWidth, forces); }
    void SetForceExpandHeight(bool forces) { Set(m_forceExpandHeight, forces); }

protected:
    void Calculate(Axis axis, Axis line);
    void Place(Axis axis, Axis line);

private:
    bool Controls(Axis axis) const { return axis == Axis::Horizontal ? m_controlChildWidth : m_controlChildHeight; }
    LayoutSize ChildSize(const RectTransform& child, Axis axis) const;
    void PlaceInLine(Axis axis);
    void PlaceAcross(Axis axis);

    float m_spacing = 0;
    bool m_controlChildWidth = true;
    bool m_controlChildHeight = true;
    bool m_forceExpandWidth = true;
    bool m_forceExpandHeight = true;
};

class HorizontalLayoutGroup : public LineLayoutGroup {
public:
    static void Describe(TypeBuilder<HorizontalLayoutGroup>& type);
    void CalculateHorizontalInputs() override;
    void CalculateVerticalInputs() override;
    void PlaceHorizontally() override;
    void PlaceVertically() override;
};

class VerticalLayoutGroup : public LineLayoutGroup {
public:
    static void Describe(TypeBuilder<VerticalLayoutGroup>& type);
    void CalculateHorizontalInputs() override;
    void CalculateVerticalInputs() override;
    void PlaceHorizontally() override;
    void PlaceVertically() override;
};

enum class GridConstraint { Flexible, FixedColumnCount, FixedRowCount };
const EnumTable& EnumTableOf(GridConstraint);

// Children in rows of equal cells.
class GridLayoutGroup : public LayoutGroup {
public:
    static void Describe(TypeBuilder<GridLayoutGroup>& type);

    Vec2 CellSize() const { return m_cellSize; }
    void SetCellSize(Vec2 size) { Set(m_cellSize, size); }
    Vec2 Spacing() const { return m_spacing; }
    void SetSpacing(Vec2 spacing) { Set(m_spacing, spacing); }
    GridConstraint Constraint() const { return m_constraint; }
    void SetConstraint(GridConstraint constraint) { Set(m_constraint, constraint); }
    int ConstraintCount() const { return m_constraintCount; }  // columns or rows; at least 1
    void SetConstraintCount(int count) { Set(m_constraintCount, count < 1 ? 1 : count); }

    void CalculateHorizontalInputs() override;
    void CalculateVerticalInputs() override;
    void PlaceHorizontally() override;
    void PlaceVertically() override;

private:
    void RefuseNoCells();
    int Columns(int children) const;           // at the present width
    float Extent(Axis axis, int cells) const;  // with the spacing between them
    void Place(Axis axis);

    Vec2 m_cellSize{100, 100};
    Vec2 m_spacing;
    GridConstraint m_constraint = GridConstraint::Flexible;
    int m_constraintCount = 2;
};

enum class Fit { Unconstrained, MinSize, PreferredSize };
const EnumTable& EnumTableOf(Fit);

// Makes its own rectangle as large as what is on the object asks for: bubbles around a text, contents of a list.
class ContentFitter : public CanvasComponent, public LayoutController {
public:
    static void Describe(TypeBuilder<ContentFitter>& type);

    void SetHorizontalFit(Fit fit);
    void SetVerticalFit(Fit fit);

    void PlaceHorizontally() override;
    void PlaceVertically() override;
    bool PlacesChildren() const override { return false; }

    void OnEnabled() override;

private:
    void FitAlong(Axis axis, Fit fit);

    Fit m_horizontalFit = Fit::Unconstrained;
    Fit m_verticalFit = Fit::Unconstrained;
};

}  // namespace engine
