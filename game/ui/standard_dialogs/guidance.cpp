#include "game/ui/standard_dialogs/guidance.h"

#include "game/ui/text/ui_text.h"

void UIDialog_Guidance::Describe(engine::TypeBuilder<UIDialog_Guidance>& type) {
    type.Class<UIDialog>("UIDialog_Guidance");
    type.Field("m_title", &UIDialog_Guidance::m_title);
    type.Field("m_body", &UIDialog_Guidance::m_body);
}

void UIDialog_Guidance::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    const auto* const guidance = dynamic_cast<const DialogDefinition_Guidance*>(&definition);
    if (!guidance) return;
    PopulateOptionalText(m_title, Localize(guidance->TitleStringID));
    PopulateText(m_body, Localize(guidance->BodyStringID));
}
