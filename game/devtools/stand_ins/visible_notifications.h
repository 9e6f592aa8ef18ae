#pragma once

#include <vector>

#include "game/core/messages/messaging.h"
#include "services/notifications.h"

// Lists in the log what was planned when the game was left. On return the next one shows as if it were due: a tap
// follows it.
class VisibleNotifications : public services::Notifications, public QM::MessageTarget {
public:
    VisibleNotifications();  // from here on it hears when the game is left

    bool IsSupported() const override { return true; }
    void Initialise(const Settings& settings, Listener listener) override;
    void SetRunning(bool running) override { m_isRunning = running; }

    bool AllowedByDevice() const override { return true; }
    bool IsEnabled() const override { return m_isEnabled; }
    void SetEnabled(bool enabled) override { m_isEnabled = enabled; }
    bool IsPushEnabled() const override { return m_isPushEnabled; }
    void SetPushEnabled(bool enabled) override { m_isPushEnabled = enabled; }

    void Schedule(const Notification& notification) override;
    void Cancel(int id) override;
    void CancelAll() override { m_planned.clear(); }

private:
    void OnFocusChanged(bool hasFocus);
    void ListPlan() const;
    void ShowNext();

    Listener m_listener;
    std::vector<Notification> m_planned;  // the next one first
    bool m_isRunning = false, m_isEnabled = false, m_isPushEnabled = false;
};
