#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/core/services/singleton.h"
#include "game/core/text/date_time_helper.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/platform/ui/reminders/notification_type.h"

// Plans what the device reminds the player of while the game isn't in use. Each time the game is left, it calls off the
// whole plan and makes another from how the player stands then: a few hours of the day are slots for one reminder each,
// and the most important one that is true at that hour gets it. All times are those of the device's own clock.
class LocalNotificationScheduler : public QM::SceneSingleton<LocalNotificationScheduler> {
public:
    static void Describe(engine::TypeBuilder<LocalNotificationScheduler>& type);
    using UserData = std::map<std::string, std::string>;

    struct NotificationTypeData {
        static void Describe(engine::TypeBuilder<NotificationTypeData>& type);

        std::string Key;
        ::NotificationType NotificationType{};
        std::string TitleLocId, BodyLocId;
        int Property = 0;                    // the lower, the more important
        bool BypassScheduler = false;        // comes at its own time, outside the slots
        bool AllowOutsideTimetable = false;  // also after the days of the timetable
    };
    struct NotificationData {
        std::string TitleDisplayText, BodyDisplayText;
        NotificationType Id{};
        LocalNotificationScheduler::UserData UserData;
        QM::DateTime EarliestTime, ExpiryTime;
        int Priority = 0;
        bool AllowOutsideTimetable = false;
    };

    void RebuildSchedule();
    // Without an entry for its type, nothing is requested.
    void RequestNotification(const std::string& localisedTitle, const std::string& localisedBody, NotificationType id,
                             QM::DateTime earliestTime, QM::DateTime expiryTime, const UserData& userData,
                             int priorityOffset = 0);
    void CancelRequestedNotificationOfType(NotificationType type);
    void PerformNotificationScheduling();
    const NotificationTypeData* GetDataFromNotificationType(NotificationType type) const;
    const std::vector<NotificationTypeData>& Entries() const { return m_notifications; }

    static UserData GetUserData(const std::string& payload, NotificationType type,
                                const std::string& additionalInfo = {});
    static QM::DateTime NotificationTimeFromServerTime(QM::DateTime serverUTCTimeForNotification);

    // --- The slots
    QM::DateTime GetNextTimeSlot(QM::DateTime previousTimeSlot) const;
    QM::DateTime GetNextTimeSlotFromTimetable(QM::DateTime previousTimeSlot, int& day,
                                              std::optional<QM::DateTime> nextEarliestNotificationTime = {}) const;
    static bool IsNotificationValidForTimeSlot(const NotificationData& notification, QM::DateTime slot) {
        return slot >= notification.EarliestTime;
    }

    // --- One for each kind of reminder. False when there is nothing to remind of.
    bool RequestCometEmptySlotNotificationScheduling();
    bool RequestGuildChestEndingNotificationScheduling();
    bool RequestGuildChestStartingNotificationScheduling();
    bool RequestEnrolledEventEndingNotificationScheduling();
    bool RequestNotEnrolledEventEndingNotificationScheduling();  // entered, but hardly begun
    bool RequestEventEndingNotificationScheduling();
    bool RequestEventStartingNotificationScheduling();
    bool RequestLongTermRetentionNotificationsScheduling();
    bool RequestDailyLoginRewardsReadyNotificationScheduling();
    bool RequestDailyQuestReminderNotificationScheduling();
    bool RequestDailyDealsReminderNotificationScheduling();
    bool RequestTimedDealNotificationScheduling();
    bool RequestNewVictoryChestNotificationScheduling();
    bool RequestCardDonationFreeRequestAvailableNotificationScheduling();
    bool RequestVictoryChestProgressNotificationScheduling();
    bool RequestCometReadyToOpenNotificationScheduling();
    bool RequestNewDailyQuestsNotificationScheduling();
    bool RequestSeasonsStartingNotificationScheduling();
    bool RequestSeasonsEndingSoonNotificationScheduling();
    bool RequestSeasonsEndingUnclaimedRewardsNotificationScheduling();
    bool RequestSeasonsEndingRankPointsNotificationScheduling();
    bool RequestFTUENotificationsScheduling();

    bool TryToScheduleEventEndingNotification(const TimedEventInstance& eventEnding, NotificationType notificationType,
                                              int minHoursBeforeEnd, int maxHoursBeforeEnd,
                                              const std::string& localisedTitle, const std::string& localisedBody,
                                              const UserData& userData);
    bool TryToScheduleEventStartingNotification(const FutureTimedEvent& eventStarting,
                                                NotificationType notificationType, int minHoursRemainingAfterStart,
                                                const std::string& localisedTitle, const std::string& localisedBody,
                                                const UserData& userData);

    void OnCreated() override;

private:
    void OnFocusChanged(bool hasFocus);
    void OnMatchWinGachaBoxesChanged(bool showNewBoxes);
    void OnPeriodicGachaBoxesChanged();
    void RequestAll();
    void Schedule(const NotificationData& notification, QM::DateTime time) const;

    // The texts of its entry, with an argument or without; then a request with the link to that screen.
    struct Texts;
    bool Remind(NotificationType type, const Texts& texts, const char* link, QM::DateTime earliest,
                QM::DateTime expiry);

    std::string m_notificationProfile = "cinder_fall";
    std::vector<int> m_timeSlotsInHours = {8, 13, 20};
    int m_minimumMinutesBeforeNotification = 15;
    std::vector<NotificationTypeData> m_notifications;

    std::vector<NotificationData> m_unscheduledNotifications;
    QM::Listening m_listening;
};
