#include "game/platform/model/notifications/notification.h"

#include <utility>

namespace QM {

void Notification::Describe(engine::TypeBuilder<Notification>& type) {
    type.Class<Singleton>("QM.Notification");
}

void Notification::Init(std::unique_ptr<NotificationProvider> provider) {
    m_notificationProvider = std::move(provider);
    m_notificationProvider->Init({});
}

bool Notification::CanRequestNotifications(bool /*local*/, NotificationsRequestSource /*source*/) const {
    return false;
}
bool Notification::RequestNotificationPermission(bool /*requestLocalNotifications*/,
                                                 bool /*requestRemoteNotifications*/,
                                                 NotificationsRequestSource /*source*/,
                                                 const std::function<void(int)>& /*customAction*/) {
    return false;
}
void Notification::PermissionResponse(bool accepted) {
    if (!accepted) return;
    EnableLocalNotifications();
    EnableRemoteNotifications();
}

}  // namespace QM
