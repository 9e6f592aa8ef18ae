/*
 * Puts content into the lines of an info panel and turns placed lines into hidden templates. A
 * template is renamed, moved below a holder and deactivated; copies of it get their content
 * through Populate, which writes straight to the component that Describe registers as a field.
 * That reference must be set before Populate runs.
 */
#include "game/ui/panels/info_elements.h"

#include "game/core/text/unicode.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"

void UIInfoElement_Base::Describe(engine::TypeBuilder<UIInfoElement_Base>& type) {
    type.Class<RevealableUIElement>("UIInfoElement_Base");
}

void UIInfoElement_Base::HideAsTemplate(engine::SceneObject* newParent) {
    // The search ignores case, so "Title_Template" keeps its name, while "Title" becomes
    // "TEMPLATE_Title".
    if (QM::FoldCase(Name()).find("template") == std::string::npos) SetName("TEMPLATE_" + Name());
    if (newParent) sceneObject().SetParent(newParent);
    Hide();
}

void UIInfoElement_Text::Describe(engine::TypeBuilder<UIInfoElement_Text>& type) {
    type.Class<UIInfoElement_Base>("UIInfoElement_Text");
    ENGINE_FIELDS(m_text);
}

void UIInfoElement_Text::Populate(const std::string& text) {
    m_text->SetText(text);
}

void UIInfoElement_Image::Describe(engine::TypeBuilder<UIInfoElement_Image>& type) {
    type.Class<UIInfoElement_Base>("UIInfoElement_Image");
    ENGINE_FIELDS(m_image);
}

void UIInfoElement_DesiredHeight::Describe(engine::TypeBuilder<UIInfoElement_DesiredHeight>& type) {
    type.Class<UIInfoElement_Base>("UIInfoElement_DesiredHeight");
    ENGINE_FIELDS(m_layout);
}

void UIInfoElement_DesiredHeight::Populate(float space) {
    // Minimum and preferred height get the same value, which leaves the layout no range between
    // them to shrink the line in.
    m_layout->SetMinHeight(space);
    m_layout->SetPreferredHeight(space);
}

void UIInfoElement_Button::Describe(engine::TypeBuilder<UIInfoElement_Button>& type) {
    type.Class<UIInfoElement_Base>("UIInfoElement_Button");
    ENGINE_FIELDS(m_button);
}

void UIInfoElement_Button::Populate(const std::string& text, std::function<void()> clickHandler) {
    m_button->SetTextManual(text);
    // Old handlers go first, or a second Populate would leave the earlier action on the button
    // beside the new one. An empty clickHandler leaves the button without any.
    m_button->onClick_Enabled().RemoveAll();
    if (clickHandler) m_button->onClick_Enabled().Add(std::move(clickHandler));
}

void UIInfoElement_Static::Describe(engine::TypeBuilder<UIInfoElement_Static>& type) {
    type.Class<UIInfoElement_Base>("UIInfoElement_Static");
}
