/*
 * Fills a box with texts, shows it and reports which button was pressed. Show stores the callback
 * and both button handlers end in Complete, which hides the box and then calls it.
 */
#include "game/widgets/dialogs/message_box.h"

#include <utility>

#include "engine/objects/scene_object.h"
#include "game/core/text/text.h"
#include "game/widgets/parts.h"

void UIMessageBox::Describe(engine::TypeBuilder<UIMessageBox>& type) {
    type.Class<engine::Component>("UIMessageBox");
    ENGINE_FIELDS(m_title, m_bodyText, m_okButton, m_cancelButton);
    type.Operation("OnOKButtonPressed", &UIMessageBox::OnOKButtonPressed);
    type.Operation("OnCancelButtonPressed", &UIMessageBox::OnCancelButtonPressed);
}

void UIMessageBox::Show(const std::string& titleTextId, const std::string& bodyTextId,
                        const std::string& okButtonTextId, const std::string& cancelButtonTextId,
                        ResultCallback callback, bool preLocalized) {
    const auto text = [preLocalized](const std::string& id) {
        return preLocalized ? id : QM::Text::GetIfNotNullOrEmpty(id);
    };
    m_callback = std::move(callback);
    m_title->SetText(text(titleTextId));
    m_bodyText->SetText(text(bodyTextId));
    m_okButton->SetTextManual(text(okButtonTextId));
    m_cancelButton->SetTextManual(text(cancelButtonTextId));
    // The id decides, not the text found for it.
    ShowPart(m_okButton, !okButtonTextId.empty());
    ShowPart(m_cancelButton, !cancelButtonTextId.empty());
    sceneObject().SetActive(true);
}

void UIMessageBox::Complete(Result result) {
    sceneObject().SetActive(false);
    // The callback may call Show again. The box is hidden before, so it stays open then, and the
    // copy keeps the running function alive while m_callback is replaced.
    if (const ResultCallback callback = m_callback) callback(result);
}
