/*
 * Fills a hint's labels; only the title is optional, and Fill needs no cast because it receives
 * the definition in its own type.
 */
#include "game/ui/standard_dialogs/guidance.h"

#include "game/ui/text/ui_text.h"

void UIDialog_Guidance::Describe(engine::TypeBuilder<UIDialog_Guidance>& type) {
    type.Class<UIDialog>("UIDialog_Guidance");
    ENGINE_FIELDS(m_title, m_body);
}

void UIDialog_Guidance::Fill(const DialogDefinition_Guidance& guidance) {
    PopulateOptionalText(m_title, Localize(guidance.TitleStringID));
    PopulateText(m_body, Localize(guidance.BodyStringID));
}
