/*
 * Fills in and answers three small dialogs. The tier dialog takes its two tiers from the
 * definition given to Setup and picks which set of parts to show. The other two pass the player's
 * answer to the notification service and then close, whatever the answer was.
 */
#include "game/frontend/notices/small_dialogs.h"

#include "game/platform/model/notifications/notification.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/dialogs/match_dialogs.h"

void UIDialog_ChangeTier::Describe(engine::TypeBuilder<UIDialog_ChangeTier>& type) {
    type.Class<UIDialog>("UIDialog_ChangeTier");
    ENGINE_FIELDS(m_movingUpContent, m_movingDownContent, m_previousTier, m_currentTier);
    type.Operation("OnCloseClicked", &UIDialog_ChangeTier::Close);
}

void UIDialog_ChangeTier::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    const auto* const change = dynamic_cast<const DialogDefinition_ChangeTier*>(&definition);
    // A definition of another type leaves the tiers and both sets of parts as they were.
    if (!change) return;
    m_previousTier = change->PreviousTier;
    m_currentTier = change->NewTier;
    for (const engine::Ref<engine::SceneObject>& part : m_movingUpContent) ShowIf(part, m_previousTier < m_currentTier);
    // Equal tiers count as moving down: 3 to 4 shows the first set, while 4 to 3 and 3 to 3 show
    // this one.
    for (const engine::Ref<engine::SceneObject>& part : m_movingDownContent)
        ShowIf(part, m_previousTier >= m_currentTier);
    // Comes after both tiers are stored, so that bindings read the new pair.
    DataBinding::MarkChanged(*this);
}

void UIDialog_CometNotifications::Describe(engine::TypeBuilder<UIDialog_CometNotifications>& type) {
    type.Class<UIDialog>("UIDialog_CometNotifications");
    type.Operation("Answer", &UIDialog_CometNotifications::Answer);
}

void UIDialog_CometNotifications::Answer(bool accepted) {
    QM::Notification::Instance()->PermissionResponse(accepted);
    OnCloseClicked(CloseType::CloseNow);
}

void UIDialog_CometNotifications_SettingsOS::Describe(
    engine::TypeBuilder<UIDialog_CometNotifications_SettingsOS>& type) {
    type.Class<UIDialog>("UIDialog_CometNotifications_SettingsOS");
    type.Operation("Answer", &UIDialog_CometNotifications_SettingsOS::Answer);
}

void UIDialog_CometNotifications_SettingsOS::Answer(bool opensSettings) {
    // Declining only closes the dialog; the notification service isn't told.
    if (opensSettings) QM::Notification::Instance()->OpenSettingsPage();
    OnCloseClicked(CloseType::CloseNow);
}
