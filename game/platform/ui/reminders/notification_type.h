/*
 * Numbers the kinds of reminder and declares the lookup of their names. The values follow from the
 * order alone, so a new kind belongs at the end, with its line in the table of EnumTableOf; one
 * put in before Event_Starting would turn that from 3 into 4 and shift all after it.
 */
#pragma once

#include "engine/types/enum_table.h"

// What a reminder speaks of. Its number is the id of its notifications.
enum class NotificationType {
    Generic,
    Comet_ReadyToOpen,
    Comet_EmptySlot,
    Event_Starting,
    Event_AlmostEnding,
    Event_AlmostEndingEnrolled,
    GuildChest_Starting,
    GuildChest_Ending,
    FTUE_incomplete1,
    FTUE_incomplete2,
    FTUE_incomplete3,
    FTUE_incomplete4,
    LongTermRetention1,
    LongTermRetention2,
    LongTermRetention3,
    LongTermRetention4,
    DailyLoginRewardsRetention1,
    DailyQuest_Reminder,
    NewDailyQuest,
    DailyDeals_Reminder,
    NewVictoryChest,
    LongTermRetentionPayer1,
    LongTermRetentionPayer2,
    LongTermRetentionPayer3,
    LongTermRetentionPayer4,
    LongTermRetentionPayer5,
    Event_AlmostEndingNotEnrolled,
    VictoryChestProgress,
    TimedDeals_Expire,
    Debug,
    CardDonations_freeRequestAvailable,
    Seasons_EndingShortlyRewards,
    Seasons_EndingShortlyRankPoints,
    Seasons_EndingDays,
    Seasons_Starting,
};
const engine::EnumTable& EnumTableOf(NotificationType);
