#include "game/social/ui/dialogs/report_dialog.h"

#include <utility>

#include "game/online/requests/request_tracker.h"
#include "game/ui/standard_dialogs/ask.h"
#include "game/ui/text/ui_text.h"

void UIDialog_ReportToCS::Describe(engine::TypeBuilder<UIDialog_ReportToCS>& type) {
    type.Class<UIDialog>("UIDialog_ReportToCS");
    ENGINE_FIELDS(m_title, m_body, m_firstPage, m_secondPage, m_inputField);
    type.Operation("OnSetReasonClicked", &UIDialog_ReportToCS::OnSetReasonClicked);
    type.Operation("OnSendReportClicked", &UIDialog_ReportToCS::OnSendReportClicked);
}

void UIDialog_ReportToCS::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    const auto* const report = dynamic_cast<const DialogDefinition_ReportToCS*>(&definition);
    m_definition = report ? std::optional(*report) : std::nullopt;
    m_reportReason.clear();
    m_inputField->SetText({});
    if (!report) return;
    PopulateText(m_body, report->Body);
    PopulateOptionalText(m_title, report->Title);
    m_firstPage->PlayOrSkip(true, true);
    m_secondPage->sceneObject().SetActive(false);
}

void UIDialog_ReportToCS::OnSetReasonClicked(const std::string& reportReason) {
    m_reportReason = reportReason;
    m_firstPage->PlayReverse();
    m_secondPage->Reset();
    m_secondPage->Play(Tweener::Direction::Forward);
}

void UIDialog_ReportToCS::OnSendReportClicked() {
    const auto report = std::exchange(m_definition, std::nullopt);  // a second tap sends no second report
    if (!report) return;
    GSRequestTracker::Send(
        ReportToCSRequest(report->TargetId, report->ReportEntityType, m_reportReason, m_inputField->Text()));
    CloseNow();
    Ask({.title = "STR_CS_REPORTSENT_TITLE", .body = "STR_CS_REPORTSENT_BODY", .buttons = {Yes("STR_OK")}});
}
