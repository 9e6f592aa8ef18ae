/*
 * Gives the engine the written names of the reminder types, each paired with its number. One
 * static table is built and handed out by reference, so the reference stays valid after the call
 * and repeated calls yield the same table.
 */
#include "game/platform/ui/reminders/notification_type.h"

const engine::EnumTable& EnumTableOf(NotificationType) {
    // The numbers are written by hand and have to agree with the order in the enum, which sets
    // none itself: Event_AlmostEndingNotEnrolled is the 27th there, so it stands here with 26. A
    // new type needs a line here too.
    static constexpr engine::EnumMember members[] = {
        {"Generic", 0},
        {"Comet_ReadyToOpen", 1},
        {"Comet_EmptySlot", 2},
        {"Event_Starting", 3},
        {"Event_AlmostEnding", 4},
        {"Event_AlmostEndingEnrolled", 5},
        {"GuildChest_Starting", 6},
        {"GuildChest_Ending", 7},
        {"FTUE_incomplete1", 8},
        {"FTUE_incomplete2", 9},
        {"FTUE_incomplete3", 10},
        {"FTUE_incomplete4", 11},
        {"LongTermRetention1", 12},
        {"LongTermRetention2", 13},
        {"LongTermRetention3", 14},
        {"LongTermRetention4", 15},
        {"DailyLoginRewardsRetention1", 16},
        {"DailyQuest_Reminder", 17},
        {"NewDailyQuest", 18},
        {"DailyDeals_Reminder", 19},
        {"NewVictoryChest", 20},
        {"LongTermRetentionPayer1", 21},
        {"LongTermRetentionPayer2", 22},
        {"LongTermRetentionPayer3", 23},
        {"LongTermRetentionPayer4", 24},
        {"LongTermRetentionPayer5", 25},
        {"Event_AlmostEndingNotEnrolled", 26},
        {"VictoryChestProgress", 27},
        {"TimedDeals_Expire", 28},
        {"Debug", 29},
        {"CardDonations_freeRequestAvailable", 30},
        {"Seasons_EndingShortlyRewards", 31},
        {"Seasons_EndingShortlyRankPoints", 32},
        {"Seasons_EndingDays", 33},
        {"Seasons_Starting", 34},
    };
    static constexpr engine::EnumTable table{"NotificationType", members};
    return table;
}
