/*
 * Builds a panel's content line by line from templates. OnCreated puts the templates away below a
 * holder of their own; each line added later is a copy that passes through Reveal, which cues its
 * appearance and records it in m_shownInfo. The length of that list sets the delay of the next
 * line, and ClearContentAndReset destroys what it holds.
 */
#include "game/ui/panels/info_panel.h"

void UIInfoPanel_QM::Describe(engine::TypeBuilder<UIInfoPanel_QM>& type) {
    type.Class<QM::CachedComponent>("UIInfoPanel_QM");
    ENGINE_FIELDS(m_baseTweenDelay, m_itemRevealStaggerTime, m_titleTemplate, m_subtitleTemplate, m_bodyTextTemplate,
                  m_imageTemplate, m_expandingSpace, m_fixedSpace, m_prominentButton, m_normalButton, m_allTemplates);
}

void UIInfoPanel_QM::OnCreated() {
    m_layoutGroup = GetComponent<engine::LineLayoutGroup>();
    // Remembered before anyone can call SetSpacing, since ClearContentAndReset goes back to this
    // value.
    if (m_layoutGroup) m_initialLayoutSpacing = m_layoutGroup->Spacing();
    engine::SceneObject& holder = engine::SceneObject::New("_Templates", &sceneObject());
    for (const engine::Ref<UIInfoElement_Base>& element : m_allTemplates) {
        if (element) element->HideAsTemplate(&holder);
    }
}

void UIInfoPanel_QM::AddProminentButton(const std::string& text, std::function<void()> clickHandler) {
    CreateTemplateInstance(*m_prominentButton).Populate(text, std::move(clickHandler));
}

void UIInfoPanel_QM::AddNormalButton(const std::string& text, std::function<void()> clickHandler) {
    CreateTemplateInstance(*m_normalButton).Populate(text, std::move(clickHandler));
}

void UIInfoPanel_QM::Reveal(UIInfoElement_Base& element) {
    std::string name = element.Name();
    for (const std::string_view mark : {"TEMPLATE_", "_TEMPLATE"}) {
        // Searches again after each removal until the mark is gone: "TEMPLATE_Title" becomes
        // "Title". Case counts here, unlike in HideAsTemplate.
        for (std::size_t at; (at = name.find(mark)) != std::string::npos;) name.erase(at, mark.size());
    }
    element.SetName(name);
    // The element is not in the list yet, so the first line counts zero before it. With a base
    // delay of 0.5 and a stagger of 0.1, the first line gets 0.5 and the third 0.7.
    element.InitAndCueReveal(m_baseTweenDelay + m_itemRevealStaggerTime * static_cast<float>(m_shownInfo.size()));
    m_shownInfo.emplace_back(element);
}

void UIInfoPanel_QM::SetSpacing(float spacing) {
    if (m_layoutGroup) m_layoutGroup->SetSpacing(spacing);
}

void UIInfoPanel_QM::ClearContentAndReset() {
    // The list is emptied before anything is destroyed, so the stagger starts from zero again for
    // the next content. The base delay stays as it was set.
    for (const engine::Ref<UIInfoElement_Base>& element : std::exchange(m_shownInfo, {})) {
        if (element) engine::Destroy(&element->sceneObject());
    }
    SetSpacing(m_initialLayoutSpacing);
}
