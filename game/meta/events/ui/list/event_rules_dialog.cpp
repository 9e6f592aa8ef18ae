#include "game/meta/events/ui/list/event_rules_dialog.h"

#include "game/meta/events/ui/themes/dress_in_theme.h"

void UIDialog_EventRules::Describe(engine::TypeBuilder<UIDialog_EventRules>& type) {
    type.Class<UIDialog>("UIDialog_EventRules");
    ENGINE_FIELDS(m_timedEventUIView);
}

void UIDialog_EventRules::Fill(const DialogDefinition_EventRules& rules) {
    if (!m_timedEventUIView) m_timedEventUIView = GetComponent<GenericEventUIView>();
    if (m_timedEventUIView) m_timedEventUIView->SetEventUI(rules.EventUI);
    DressInTheme(sceneObject(), rules.EventUI);
}
