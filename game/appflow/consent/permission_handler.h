#pragma once

#include <functional>
#include <string>

#include "game/core/pools/object_groups.h"
#include "game/core/services/singleton.h"
#include "game/platform/privacy/qm_android.h"
#include "game/ui/text/ui_text.h"

// Explains why the game wants a permission, before and after the system's own prompt. One check runs at a time.
class PermissionHandler : public QM::SceneSingleton<PermissionHandler> {
public:
    static void Describe(engine::TypeBuilder<PermissionHandler>& type);

    using PermissionState = QMAndroid::PermissionState;
    static constexpr const char* c_writeStorage = "android.permission.WRITE_EXTERNAL_STORAGE";
    static constexpr const char* c_readStorage = "android.permission.READ_EXTERNAL_STORAGE";

    static bool HavePermission(const std::string& permission);
    static std::string FriendlyStringIDToPermission(const std::string& friendly);  // "" for one that isn't known

    // The callback runs when the check is over, however it went. True when the permission is there already.
    bool CheckForPermission(const std::string& permission, std::function<void()> callback,
                            bool shouldClearCallBack = true, bool shouldRefreshUI = false);
    void SetTitleAndBodyText(bool preLocalized, const std::string& title, const std::string& body);
    void RequestPermissions(const std::string& permission);
    PermissionState State() const { return m_permissionState; }

    // --- The dialog's buttons
    void OnOkayButtonClicked(std::string friendly);
    void OnCancelClicked() { m_shouldFinishCheck = true; }
    void OpenSettings();

    void OnCreated() override { OnAwake(this); }
    void OnUpdate() override;

private:
    bool CheckPermission(const std::string& permission);
    void ShowDialogForState();
    void FinishWith(PermissionState state);
    void FinishCheck();

    engine::Ref<engine::SceneObject> m_permissionRequestDialog;
    engine::Ref<UIText> m_title, m_body;
    engine::Ref<QM::ObjectGroups> m_bodyTextState, m_buttonState;  // first time, denied, blocked
    bool m_shouldShowFirstTime = true;

    PermissionState m_permissionState = PermissionState::Unknown;
    std::string m_permissionToCheck;
    bool m_permissionFirstTime = false;
    bool m_checkForPermission = false;  // in every frame
    bool m_shouldFinishCheck = false;
    std::function<void()> m_finishedCheckCallBack;
    bool m_shouldClearCallBack = true;
    bool m_shouldRefreshUI = false;  // the dialog comes again while the permission is missing
};
