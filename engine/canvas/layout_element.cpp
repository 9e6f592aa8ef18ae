#include "engine/canvas/layout_element.h"

#include <algorithm>

#include "engine/canvas/canvas_update.h"
#include "engine/canvas/interface_of.h"

namespace engine {
namespace {

using Answer = float (LayoutSource::*)() const;

// In the order of LayoutSize, for each axis.
constexpr Answer c_answers[2][3]{
    {&LayoutSource::MinWidth, &LayoutSource::PreferredWidth, &LayoutSource::FlexibleWidth},
    {&LayoutSource::MinHeight, &LayoutSource::PreferredHeight, &LayoutSource::FlexibleHeight},
};

template <class Visit>
void ForEachSource(const SceneObject& object, const Visit& visit) {
    for (const Component* component : object.Components()) {
        if (!component->Enabled()) continue;
        if (const auto* const source = InterfaceOf<LayoutSource>(*component)) visit(*source);
    }
}

}  // namespace

LayoutSize LayoutSizeOf(const SceneObject& object, Axis axis) {
    float best[3]{};
    int priority[3]{};
    bool answered[3]{};
    ForEachSource(object, [&](const LayoutSource& source) {
        const int own = source.LayoutPriority();
        for (int i = 0; i < 3; ++i) {
            const float value = (source.*c_answers[static_cast<int>(axis)][i])();
            if (value < 0 || (answered[i] && own < priority[i])) continue;
            const bool equal = answered[i] && own == priority[i];
            best[i] = equal ? std::max(best[i], value) : value;
            priority[i] = own;
            answered[i] = true;
        }
    });
    return {best[0], std::max(best[0], best[1]), best[2]};
}

bool IgnoresLayout(const SceneObject& object) {
    bool ignores = false;
    ForEachSource(object, [&](const LayoutSource& source) { ignores |= source.IgnoresLayout(); });
    return ignores;
}

void LayoutElement::Describe(TypeBuilder<LayoutElement>& type) {
    type.Class<CanvasComponent>("LayoutElement");
    type.Field("minWidth", &LayoutElement::m_minWidth);
    type.Field("preferredWidth", &LayoutElement::m_preferredWidth);
    type.Field("flexibleWidth", &LayoutElement::m_flexibleWidth);
    type.Field("minHeight", &LayoutElement::m_minHeight);
    type.Field("preferredHeight", &LayoutElement::m_preferredHeight);
    type.Field("flexibleHeight", &LayoutElement::m_flexibleHeight);
    type.Field("layoutPriority", &LayoutElement::m_layoutPriority);
    type.Field("ignoreLayout", &LayoutElement::m_ignoreLayout);
    type.Member("minWidth", &LayoutElement::MinWidth, &LayoutElement::SetMinWidth);
    type.Member("preferredWidth", &LayoutElement::PreferredWidth, &LayoutElement::SetPreferredWidth);
    type.Member("flexibleWidth", &LayoutElement::FlexibleWidth, &LayoutElement::SetFlexibleWidth);
    type.Member("minHeight", &LayoutElement::MinHeight, &LayoutElement::SetMinHeight);
    type.Member("preferredHeight", &LayoutElement::PreferredHeight, &LayoutElement::SetPreferredHeight);
    type.Member("flexibleHeight", &LayoutElement::FlexibleHeight, &LayoutElement::SetFlexibleHeight);
    type.Member("ignoreLayout", &LayoutElement::IgnoresLayout, &LayoutElement::SetIgnoreLayout);
}

void LayoutElement::MarkForRebuild() {
    CanvasUpdate::MarkLayout(sceneObject());
}

}  // namespace engine
