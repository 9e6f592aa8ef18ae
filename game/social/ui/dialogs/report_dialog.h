#pragma once

#include <optional>
#include <string>

#include "engine/canvas/text_input.h"
#include "game/social/model/players/player_dialogs.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/panels/panel_tweener.h"

// Tells customer service about a player or guild: first the reason, then what happened.
class UIDialog_ReportToCS : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_ReportToCS>& type);

    void Setup(const DialogDefinition_Base<>& definition) override;
    void OnSetReasonClicked(const std::string& reportReason);
    void OnSendReportClicked();

private:
    engine::Ref<UIText> m_title, m_body;
    engine::Ref<UIPanelTweener> m_firstPage, m_secondPage;
    engine::Ref<engine::TextInput> m_inputField;

    std::optional<DialogDefinition_ReportToCS> m_definition;  // none: there is nothing to send
    std::string m_reportReason;
};
