/*
 * Runs one permission check from the question to the caller's callback. CheckForPermission stores
 * the callback and options, CheckPermission works out the state, and ShowDialogForState shows the
 * matching explanation or ends the check at once. The buttons and the system's answer merely raise
 * m_shouldFinishCheck, and OnUpdate then calls FinishCheck. The steps share one state, one
 * permission and one callback, so a new check replaces the one before.
 */
#include "game/appflow/consent/permission_handler.h"

#include "game/core/components/input_qm.h"
#include "game/core/settings/settings.h"
#include "game/core/text/text.h"
#include "services/permissions.h"

void PermissionHandler::Describe(engine::TypeBuilder<PermissionHandler>& type) {
    type.Class<SceneSingleton>("PermissionHandler");
    ENGINE_FIELDS(m_permissionRequestDialog, m_title, m_body, m_bodyTextState, m_buttonState, m_shouldShowFirstTime);
    type.Operation("OnOkayButtonClicked", &PermissionHandler::OnOkayButtonClicked);
    type.Operation("OnCancelClicked", &PermissionHandler::OnCancelClicked);
    type.Operation("OpenSettings", &PermissionHandler::OpenSettings);
}

bool PermissionHandler::HavePermission(const std::string& permission) {
    return services::Permissions::StateOf(permission) == services::Permissions::State::Granted;
}

std::string PermissionHandler::FriendlyStringIDToPermission(const std::string& friendly) {
    if (friendly == "READ_EXTERNAL_STORAGE") return c_readStorage;
    return friendly == "WRITE_EXTERNAL_STORAGE" ? c_writeStorage : "";
}

bool PermissionHandler::CheckForPermission(const std::string& permission, std::function<void()> callback,
                                           bool shouldClearCallBack, bool shouldRefreshUI) {
    // Stored before CheckPermission, which may end the check and run the callback before this
    // method returns.
    m_finishedCheckCallBack = std::move(callback);
    m_shouldClearCallBack = shouldClearCallBack;
    m_shouldRefreshUI = shouldRefreshUI;
    m_permissionToCheck = permission;
    return CheckPermission(permission);
}

void PermissionHandler::SetTitleAndBodyText(bool preLocalized, const std::string& title, const std::string& body) {
    if (!m_title || !m_body) return;
    m_title->SetText(preLocalized ? title : QM::Text::Get(title));
    m_body->SetText(preLocalized ? body : QM::Text::Get(body));
}

void PermissionHandler::RequestPermissions(const std::string& permission) {
    services::Permissions::Request(permission, [self = engine::Ref(this)](services::Permissions::State answer) {
        // The cast carries the number over unchanged, so the two enums must agree in their values.
        // CheckPermission relies on the same.
        if (self) self->FinishWith(static_cast<PermissionState>(answer));
    });
    m_permissionToCheck = permission;
    // From now on OnUpdate reads the state anew in each frame, until FinishCheck stops it.
    m_checkForPermission = true;
}

void PermissionHandler::OnOkayButtonClicked(std::string friendly) {
    const std::string permission = FriendlyStringIDToPermission(friendly);
    HavePermission(permission) ? FinishWith(PermissionState::Granted) : RequestPermissions(permission);
}

void PermissionHandler::OpenSettings() {
    QMAndroid::OpenSettings(QM::Settings::Instance().GameName);
    // The check ends at the next update with the state it had; it doesn't wait for what the player
    // changes in the settings.
    m_shouldFinishCheck = true;
}

void PermissionHandler::OnUpdate() {
    // The back button counts as a refusal, but just while the dialog is up.
    if (m_permissionRequestDialog->IsActive() && QM::Input_QM::IsBackButtonPressed()) {
        FinishWith(PermissionState::Denied);
    }
    // Finishing comes before polling: FinishCheck clears m_checkForPermission, whereas a poll
    // first would overwrite the answer that FinishWith stored.
    if (m_shouldFinishCheck) FinishCheck();
    if (m_checkForPermission) CheckPermission(m_permissionToCheck);
}

bool PermissionHandler::CheckPermission(const std::string& permission) {
    const auto state = static_cast<PermissionState>(services::Permissions::StateOf(permission));
    m_permissionFirstTime = QMAndroid::IsFirstTimePermissionState(permission);
    // Android wants no rationale after a final refusal, but also none before the first request.
    // The first-time mark tells them apart and so wins below: denied without rationale is
    // FirstTime with the mark and Blocked without it.
    const bool deniedForGood = state == PermissionState::Denied && !services::Permissions::WantsRationale(permission);
    m_permissionState = m_permissionFirstTime ? PermissionState::FirstTime
                        : deniedForGood       ? PermissionState::Blocked
                                              : state;
    ShowDialogForState();
    // Taken from the system's state, since m_permissionState says FirstTime even for a granted
    // permission while the mark is set.
    return state == PermissionState::Granted;
}

void PermissionHandler::ShowDialogForState() {
    const auto show = [&](int variant, bool shown) {
        m_permissionRequestDialog->SetActive(shown);
        m_bodyTextState->SetSelectedIndex(variant);
        m_buttonState->SetSelectedIndex(variant);
    };
    switch (m_permissionState) {
        case PermissionState::FirstTime:
            // With the first-time dialog switched off, nothing is shown and the check stays open.
            return show(0, m_shouldShowFirstTime);
        case PermissionState::Denied:
            return show(1, true);
        case PermissionState::Blocked:
            return show(2, true);
        default:
            // Granted and Unknown have nothing to explain.
            return FinishCheck();
    }
}

void PermissionHandler::FinishWith(PermissionState state) {
    m_permissionState = state;
    m_shouldFinishCheck = true;
}

void PermissionHandler::FinishCheck() {
    m_shouldFinishCheck = false;
    // Before the callback, which may put another permission into m_permissionToCheck.
    if (std::exchange(m_permissionFirstTime, false)) QMAndroid::ClearFirstTimePermissionState(m_permissionToCheck);
    m_permissionRequestDialog->SetActive(false);

    // A copy: it may begin the next check.
    const std::function<void()> callback = m_finishedCheckCallBack;
    // Cleared before the call, so that a callback stored by a new check from within survives.
    if (m_shouldClearCallBack) m_finishedCheckCallBack = nullptr;
    if (callback) callback();
    m_checkForPermission = false;

    const bool isMissing =
        m_permissionState != PermissionState::Granted && m_permissionState != PermissionState::Unknown;
    // The exchange comes first in the condition, so the option is used up even when nothing is
    // missing.
    if (std::exchange(m_shouldRefreshUI, false) && isMissing) ShowDialogForState();
}
