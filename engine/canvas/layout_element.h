#pragma once

#include "engine/canvas/canvas_component.h"

namespace engine {

// A component that says how much room its object wants. Below 0 it has no opinion: then others on the object decide.
// The highest priority wins, among equals the largest value.
class LayoutSource {
public:
    // Before the answers of that axis are asked, those of the children first. Widths are final when heights are asked.
    virtual void CalculateHorizontalInputs() {}
    virtual void CalculateVerticalInputs() {}

    virtual float MinWidth() const { return -1; }
    virtual float PreferredWidth() const { return -1; }
    virtual float FlexibleWidth() const { return -1; }  // a share of what is left over
    virtual float MinHeight() const { return -1; }
    virtual float PreferredHeight() const { return -1; }
    virtual float FlexibleHeight() const { return -1; }
    virtual int LayoutPriority() const { return 0; }
    virtual bool IgnoresLayout() const { return false; }  // a group above leaves the object where it is

protected:
    ~LayoutSource() = default;
};

// What the sources of an object come to along one axis; 0 where none has an opinion.
struct LayoutSize {
    float min = 0;
    float preferred = 0;  // at least the minimum
    float flexible = 0;
};
LayoutSize LayoutSizeOf(const SceneObject& object, Axis axis);
bool IgnoresLayout(const SceneObject& object);

// Answers set by hand. They win over those of images, labels and groups on the same object.
class LayoutElement : public CanvasComponent, public LayoutSource {
public:
    static void Describe(TypeBuilder<LayoutElement>& type);

    float MinWidth() const override { return m_minWidth; }
    float PreferredWidth() const override { return m_preferredWidth; }
    float FlexibleWidth() const override { return m_flexibleWidth; }
    float MinHeight() const override { return m_minHeight; }
    float PreferredHeight() const override { return m_preferredHeight; }
    float FlexibleHeight() const override { return m_flexibleHeight; }
    int LayoutPriority() const override { return m_layoutPriority; }
    bool IgnoresLayout() const override { return m_ignoreLayout; }

    void SetMinWidth(float width) { Set(m_minWidth, width); }
    void SetPreferredWidth(float width) { Set(m_preferredWidth, width); }
    void SetFlexibleWidth(float share) { Set(m_flexibleWidth, share); }
    void SetMinHeight(float height) { Set(m_minHeight, height); }
    void SetPreferredHeight(float height) { Set(m_preferredHeight, height); }
    void SetFlexibleHeight(float share) { Set(m_flexibleHeight, share); }
    void SetIgnoreLayout(bool ignores) { Set(m_ignoreLayout, ignores); }

    void OnEnabled() override { MarkForRebuild(); }
    void OnDisabled() override { MarkForRebuild(); }

private:
    void MarkForRebuild();
    template <class T>
    void Set(T& field, T value) {
        if (value == field) return;
        field = value;
        MarkForRebuild();
    }

    float m_minWidth = -1;
    float m_preferredWidth = -1;
    float m_flexibleWidth = -1;
    float m_minHeight = -1;
    float m_preferredHeight = -1;
    float m_flexibleHeight = -1;
    int m_layoutPriority = 1;
    bool m_ignoreLayout = false;
};

}  // namespace engine
