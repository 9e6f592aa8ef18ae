/*
 * Passes permission questions to the device's service, and keeps a stored mark for each permission
 * to tell one never asked for from one that is blocked.
 */
#include "game/platform/privacy/qm_android.h"

#include "engine/device/stored_settings.h"
#include "services/permissions.h"

namespace {

// One key for each permission: "android.permission.CAMERA" gives
// "HasRequestedPermission.android.permission.CAMERA".
std::string RequestedKey(const std::string& permission) {
    return "HasRequestedPermission." + permission;
}

}  // namespace

QMAndroid::PermissionState QMAndroid::GetPermissionState(const std::string& permission) {
    const auto state = static_cast<PermissionState>(services::Permissions::StateOf(permission));
    // Only Blocked is looked at again; Granted and Denied pass through whatever the mark says.
    const bool neverAsked = state == PermissionState::Blocked && IsFirstTimePermissionState(permission);
    return neverAsked ? PermissionState::FirstTime : state;
}

void QMAndroid::RequestPermission(const std::vector<std::string>& permissions, int /*requestId*/) {
    // Asking does not write the mark. That takes a separate call to ClearFirstTimePermissionState.
    for (const std::string& permission : permissions) services::Permissions::Request(permission, {});
}

bool QMAndroid::IsFirstTimePermissionState(const std::string& permission) {
    return engine::StoredSettings::GetInt(RequestedKey(permission)) == 0;
}

void QMAndroid::ClearFirstTimePermissionState(const std::string& permission) {
    engine::StoredSettings::SetInt(RequestedKey(permission), 1);
    engine::StoredSettings::Save();
}

bool QMAndroid::OpenSettings(const std::string& packageName) {
    return services::Permissions::OpenSettings(packageName);
}
