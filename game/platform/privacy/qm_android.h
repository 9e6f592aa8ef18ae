#pragma once

#include <string>
#include <vector>

// The device's permissions, and which of them the game has ever asked for.
class QMAndroid {
public:
    enum class PermissionState { Unknown = -2, Blocked = -1, Denied = 0, Granted = 1, FirstTime = 2 };

    static PermissionState GetPermissionState(const std::string& permission);  // Blocked only if it was ever asked for
    static void RequestPermission(const std::vector<std::string>& permissions, int requestId);
    static bool IsFirstTimePermissionState(const std::string& permission);
    static void ClearFirstTimePermissionState(const std::string& permission);  // stored at once
    static bool OpenSettings(const std::string& packageName);
};
