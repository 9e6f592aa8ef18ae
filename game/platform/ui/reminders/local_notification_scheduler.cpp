/*
 * Plans the local notifications that call a player back. When the game loses focus, the earlier
 * plan is cancelled, requests collect in m_unscheduledNotifications, and that list is spread over
 * the time slots, at most one to a slot, by priority. Types marked to bypass the plan go straight
 * to QM::Notification. Slots are reckoned in device time, so a moment given in server time has to
 * be converted before it is requested.
 */
#include "game/platform/ui/reminders/local_notification_scheduler.h"

#include <algorithm>
#include <cstdlib>

#include "game/appflow/states/corvane_fsm.h"
#include "game/core/messages/application_messages.h"
#include "game/core/text/device_time.h"
#include "game/online/requests/server_time.h"
#include "game/platform/model/notifications/notification.h"
#include "game/platform/model/notifications/notifications_payload.h"
#include "game/player/model/player_messages.h"
#include "game/tutorial/model/tutorials_manager.h"

namespace {

using std::chrono::days;
using std::chrono::hours;

// The slots of each day, today first.
constexpr std::array<std::array<bool, 3>, 5> c_timetable = {
    {{true, true, true}, {false, true, true}, {false, true, true}, {false, false, true}, {false, false, true}}};
// Also the value that day takes once the table is used up: rows 0 to 4 are days of the timetable,
// and 5 means past it. The columns match the entries of m_timeSlotsInHours by position, so there
// may be at most three slot hours.
constexpr int c_timetableDays = static_cast<int>(c_timetable.size());

QM::DateTime DayOf(QM::DateTime time) {
    return std::chrono::floor<days>(time);
}

}  // namespace

void LocalNotificationScheduler::Describe(engine::TypeBuilder<LocalNotificationScheduler>& type) {
    type.Class<SceneSingleton>("LocalNotificationScheduler");
    ENGINE_FIELDS(m_notificationProfile, m_timeSlotsInHours, m_minimumMinutesBeforeNotification, m_notifications);
}

void LocalNotificationScheduler::NotificationTypeData::Describe(engine::TypeBuilder<NotificationTypeData>& type) {
    type.Record("LocalNotificationScheduler.NotificationTypeData");
    ENGINE_FIELDS(Key, NotificationType, TitleLocId, BodyLocId, Property, BypassScheduler, AllowOutsideTimetable);
}

void LocalNotificationScheduler::OnCreated() {
    OnAwake(this);
    using Self = LocalNotificationScheduler;
    m_listening.To(Messages::OnMatchWinGachaBoxesChanged, this, &Self::OnMatchWinGachaBoxesChanged);
    m_listening.To(Messages::OnPeriodicGachaBoxesChanged, this, &Self::OnPeriodicGachaBoxesChanged);
    m_listening.To(Messages::OnApplicationFocusChanged, this, &Self::OnFocusChanged);
}

// --- When it plans

void LocalNotificationScheduler::OnFocusChanged(bool hasFocus) {
    if (!hasFocus) RebuildSchedule();
}

// The flag makes no difference here; a change to either kind of box is handled the same way.
void LocalNotificationScheduler::OnMatchWinGachaBoxesChanged(bool /*showNewBoxes*/) {
    OnPeriodicGachaBoxesChanged();
}
void LocalNotificationScheduler::OnPeriodicGachaBoxesChanged() {
    if (ServerTime::IsServerTimeValid()) RequestCometReadyToOpenNotificationScheduling();
}

// Cancelling comes before the boot check, so losing focus during boot leaves the old plan
// cancelled and makes no new one. The requests must come before PerformNotificationScheduling,
// which only places what is already waiting.
void LocalNotificationScheduler::RebuildSchedule() {
    if (QM::Notification::IsInstanceValid()) QM::Notification::Instance()->CancelAllNotifications();
    if (!CorvaneFSM::IsInstanceCreated() || CorvaneFSM::Instance()->IsInBootFlow()) return;
    // Without valid tutorial data the player counts as having learnt the game and gets the full
    // set of requests. The progress is read only when that data is valid.
    const bool hasLearnt = !TutorialsManager_QM::HasValidData() || TutorialProgress::Get().IsLastSetComplete();
    hasLearnt ? RequestAll() : void(RequestFTUENotificationsScheduling());
    PerformNotificationScheduling();
}

// --- Requests

const LocalNotificationScheduler::NotificationTypeData* LocalNotificationScheduler::GetDataFromNotificationType(
    NotificationType type) const {
    const auto found = std::ranges::find(m_notifications, type, &NotificationTypeData::NotificationType);
    return found == m_notifications.end() ? nullptr : &*found;
}

LocalNotificationScheduler::UserData LocalNotificationScheduler::GetUserData(const std::string& payload,
                                                                             NotificationType type,
                                                                             const std::string& additionalInfo) {
    using namespace QM::NotificationsPayload;
    // The type travels as its enum name, not its number. Payload and additional info get a key
    // only when they aren't empty, so a reader must allow for either key being absent.
    UserData data = {{notificationType, std::string(engine::EnumName(type))}, {source, source_local}};
    if (!payload.empty()) data[urlSchemeKey] = payload;
    if (!additionalInfo.empty()) data[QM::NotificationsPayload::additionalInfo] = additionalInfo;
    return data;
}

// Carries over the time left, not the clock reading. If the server says 12:00, the device 12:10
// and the moment is 14:00 server time, two hours remain and the result is 14:10 on the device.
QM::DateTime LocalNotificationScheduler::NotificationTimeFromServerTime(QM::DateTime serverUTCTimeForNotification) {
    return QM::DeviceTime::Now() + (serverUTCTimeForNotification - ServerTime::UTCTimeNowOrOfDevice());
}

void LocalNotificationScheduler::RequestNotification(const std::string& localisedTitle,
                                                     const std::string& localisedBody, NotificationType id,
                                                     QM::DateTime earliestTime, QM::DateTime expiryTime,
                                                     const UserData& userData, int priorityOffset) {
    const NotificationTypeData* const entry = GetDataFromNotificationType(id);
    // A type without an entry is dropped without a word.
    if (!entry) return;
    const NotificationData notification{.TitleDisplayText = localisedTitle,
                                        .BodyDisplayText = localisedBody,
                                        .Id = id,
                                        .UserData = userData,
                                        .EarliestTime = earliestTime,
                                        .ExpiryTime = expiryTime,
                                        .Priority = entry->Property + priorityOffset,
                                        .AllowOutsideTimetable = entry->AllowOutsideTimetable};
    // A bypassing request is scheduled at once for its earliest time; its expiry, its priority and
    // the timetable play no part.
    if (entry->BypassScheduler) return Schedule(notification, earliestTime);
    m_unscheduledNotifications.push_back(notification);
}

// Reaches only requests still waiting for a slot. One already handed to QM::Notification stays
// planned.
void LocalNotificationScheduler::CancelRequestedNotificationOfType(NotificationType type) {
    std::erase_if(m_unscheduledNotifications, [type](const NotificationData& one) { return one.Id == type; });
}

void LocalNotificationScheduler::Schedule(const NotificationData& notification, QM::DateTime time) const {
    QM::Notification::Instance()->ScheduleLocalNotification(notification.TitleDisplayText, notification.BodyDisplayText,
                                                            static_cast<int>(notification.Id), time,
                                                            m_notificationProfile, notification.UserData);
}

// --- The slots

QM::DateTime LocalNotificationScheduler::GetNextTimeSlot(QM::DateTime previousTimeSlot) const {
    const QM::DateTime day = DayOf(previousTimeSlot);
    // Minutes are cut off and the slot hour must be greater, so the result is always later than
    // the time given. With slots at 9, 13 and 19, both 13:00 and 13:59 lead to 19:00, and 19:30
    // leads to 9:00 the next day. The hours must be in ascending order and there must be at least
    // one.
    const int hour = static_cast<int>(std::chrono::floor<hours>(previousTimeSlot - day).count());
    for (const int slotHour : m_timeSlotsInHours) {
        if (hour < slotHour) return day + hours(slotHour);
    }
    return day + days(1) + hours(m_timeSlotsInHours.front());
}

QM::DateTime LocalNotificationScheduler::GetNextTimeSlotFromTimetable(
    QM::DateTime previousTimeSlot, int& day, std::optional<QM::DateTime> nextEarliestNotificationTime) const {
    const QM::DateTime today = DayOf(QM::DeviceTime::Now());
    // The search resumes at the row last used and writes the row it finds back to day. With slots
    // at 9, 13 and 19, after today's 19:00 row 0 has nothing later and row 1 bars its first
    // column, so tomorrow at 13:00 comes back and day becomes 1.
    for (int row = day; row < c_timetableDays; ++row) {
        for (std::size_t column = 0; column < m_timeSlotsInHours.size(); ++column) {
            const QM::DateTime slot = today + days(row) + hours(m_timeSlotsInHours[column]);
            if (!c_timetable[static_cast<std::size_t>(row)].at(column) || slot <= previousTimeSlot) continue;
            day = row;
            return slot;
        }
    }
    // Past the table every slot hour counts, and days on which nothing can be due are skipped. If
    // the earliest request is for day 10 at 10:00, the next slot is day 10 at 13:00, without a
    // turn for each slot between.
    day = c_timetableDays;
    return GetNextTimeSlot(std::max(previousTimeSlot, nextEarliestNotificationTime.value_or(previousTimeSlot)));
}

// Each turn fills a slot or goes on to a later one, in which every request is placed or has expired some day.
void LocalNotificationScheduler::PerformNotificationScheduling() {
    const QM::DateTime now = QM::DeviceTime::Now();
    const std::chrono::minutes leastLead(m_minimumMinutesBeforeNotification);
    std::vector<NotificationData>& waiting = m_unscheduledNotifications;
    QM::DateTime slot = GetNextTimeSlot(now);
    for (int day = 0; !waiting.empty();) {
        const auto isTooLate = [&](const NotificationData& one) {
            // A request that expires exactly at the slot may still take it. Those not allowed
            // outside the timetable are dropped as soon as day reaches 5.
            return one.ExpiryTime < slot || (!one.AllowOutsideTimetable && day >= c_timetableDays);
        };
        // This must come before the removal, which may empty the list, and the minimum of an empty
        // list is undefined. Taken from the fuller list, it is also no later than the earliest
        // time of any request left.
        const QM::DateTime earliest = std::ranges::min(waiting, {}, &NotificationData::EarliestTime).EarliestTime;
        std::erase_if(waiting, isTooLate);

        auto best = waiting.end();
        for (auto one = waiting.begin(); one != waiting.end(); ++one) {
            // The lowest number wins, so a positive priorityOffset puts a request further back. On
            // a tie the one requested first stays ahead.
            if (IsNotificationValidForTimeSlot(*one, slot) && (best == waiting.end() || one->Priority < best->Priority))
                best = one;
        }
        if (best != waiting.end()) {
            // A slot too close to now is put off, not lost. With a least lead of 30 minutes at
            // 12:45, the 13:00 slot is filled at 13:15.
            const bool isTooSoon = day == 0 && std::chrono::abs(slot - now) < leastLead;
            Schedule(*best, isTooSoon ? now + leastLead : slot);
            waiting.erase(best);
        }
        // Moving on even when nothing fitted is what ends the loop: the slot keeps getting later
        // until each request left is placed or too late.
        slot = GetNextTimeSlotFromTimetable(slot, day, earliest);
    }
}
