/*
 * Defines developer requests and, for some of them, the record that their answer is read into. A
 * request's constructor passes its command name to BaseRequest and then sets its attributes. A
 * record names its members in Fields, and ResponseOf turns it into the response type. The strings
 * are agreed with the backend, so renaming a class or member is free while changing a string
 * isn't.
 */
#pragma once

#include <string>

#include "game/meta/quests/model/quests/quest_requests.h"
#include "game/player/model/player_requests.h"

// What developers change of their own account. The backend knows these keys in development builds only; those about
// chests, XP, rank points and achievements lie beside their senders. None is sent again after a time-out.

struct Dev_ContributeToVictoryRewardsRequest : BaseRequest {
    explicit Dev_ContributeToVictoryRewardsRequest(int points) : BaseRequest("DEV_ContributeToVictoryRewards") {
        SetEventAttribute("points", points);
    }
};
struct DevContributedVictoryPoints {
    void Fields(RecordFields& field) { field("slots", slots); }
    std::vector<VictoryRewardsSlot> slots;
};
using Dev_ContributeToVictoryRewardsResponse = ResponseOf<DevContributedVictoryPoints>;

// As a match that was won.
struct Dev_ContributeToGuildChestRequest : BaseRequest {
    explicit Dev_ContributeToGuildChestRequest(const std::string& player) : BaseRequest("DEV_ContributeToGuildChest") {
        SetEventAttribute("player", player);
        // The points are fixed for each request, so ContributeToGuildChest(4) sends four requests
        // with 3 points each, 12 in all.
        SetEventAttribute("points", 3);
    }
};
void ContributeToGuildChest(int numWins);  // ten at the most

struct Dev_GetUsingDevMatchmakingRequest : BaseRequest {
    Dev_GetUsingDevMatchmakingRequest() : BaseRequest("DEV_GetUsingDevMatchmaking") {}
};
struct DevMatchmakingUse {
    // This key has a capital M in "Making", while the attribute of the setting request is
    // "usingDevMatchmaking"; one can't stand in for the other.
    void Fields(RecordFields& field) { field("usingDevMatchMaking", usingDevMatchMaking); }
    int usingDevMatchMaking = 0;  // 1: on
};
using Dev_GetUsingDevMatchmakingResponse = ResponseOf<DevMatchmakingUse>;

struct Dev_SetUsingDevMatchmakingRequest : BaseRequest {
    explicit Dev_SetUsingDevMatchmakingRequest(bool usingDevMatchmaking) : BaseRequest("DEV_SetUsingDevMatchmaking") {
        // Goes out as 1 or 0, the same form in which DevMatchmakingUse holds the state.
        SetEventAttribute("usingDevMatchmaking", usingDevMatchmaking ? 1 : 0);
    }
};

struct DEV_Player_UpgradeUnitsRequest : BaseRequest {
    // An empty filter takes every card; with a level, none is added.
    DEV_Player_UpgradeUnitsRequest(UpgradeMethod upgradeType, int upgradeAmount, const QM::DataMap& unitFilter,
                                   int setupLevel)
        : BaseRequest("DEV_UpgradeUnits") {
        // Sent by name, not by number: reordering the methods leaves the request as it is, but
        // another name in their table changes it.
        SetEventAttribute("upgradeType", engine::EnumName(upgradeType));
        SetEventAttribute("upgradeAmount", upgradeAmount);
        SetEventAttribute("unitFilter", unitFilter);
        SetEventAttribute("setupLevel", setupLevel);
    }
};
struct DevUpgradedUnits {
    void Fields(RecordFields& field) { field("inventory", inventory); }
    // Optional, so that an absent inventory can be told from one with nothing in it.
    std::optional<PlayerInventory> inventory;
};
using DEV_Player_UpgradeUnitsResponse = ResponseOf<DevUpgradedUnits>;

struct DEV_SeasonsGrantVipAccessRequest : BaseRequest {
    DEV_SeasonsGrantVipAccessRequest() : BaseRequest("DEV_SeasonsGrantVipAccess") {}
};

// --- Quests

struct DEV_LogRandomQuestsRequest : BaseRequest {
    DEV_LogRandomQuestsRequest() : BaseRequest("DEV_LogRandomQuests") {}
};
struct DevDrawnQuests {
    void Fields(RecordFields& field) { field("quests", quests); }
    std::vector<Quest> quests;
};
using DEV_LogRandomQuestsResponse = ResponseOf<DevDrawnQuests>;

struct DEV_RerollDailyQuests : BaseRequest {
    // Its class name lacks the ending "Request" that the others carry, so a search for that ending
    // misses it.
    DEV_RerollDailyQuests() : BaseRequest("DEV_RerollDailyQuests") {}
};

struct Dev_QuestsAdvanceRerollTimerRequest : BaseRequest {
    // This command and the one for gaining a reroll point begin with "Dev_", the others with
    // "DEV_". The string can't be derived from the class name.
    Dev_QuestsAdvanceRerollTimerRequest() : BaseRequest("Dev_QuestsAdvanceRerollTimer") {}
};
struct DevRerollTimer {
    void Fields(RecordFields& field) { field("rerollTime", rerollTime); }
    // Needs 64 bits: present times are beyond 1.7 trillion milliseconds, while a signed 32-bit
    // number ends near 2.1 billion.
    std::int64_t rerollTime = 0;  // in Unix milliseconds
};
using Dev_QuestsAdvanceRerollTimerResponse = ResponseOf<DevRerollTimer>;

struct Dev_QuestsRequestGainRerollPointRequest : BaseRequest {
    Dev_QuestsRequestGainRerollPointRequest() : BaseRequest("Dev_QuestsRequestGainRerollPoint") {}
};
struct DevRerolls {
    void Fields(RecordFields& field) { field("rerolls", rerolls); }
    int rerolls = 0;
};
using Dev_QuestsRequestGainRerollPointResponse = ResponseOf<DevRerolls>;

// --- The training

struct Dev_SetPlayerIsBeginnerRequest : BaseRequest {
    explicit Dev_SetPlayerIsBeginnerRequest(bool isBeginner) : BaseRequest("DEV_SetPlayerIsBeginner") {
        SetEventAttribute("isBeginner", isBeginner ? 1 : 0);
    }
};
struct Dev_SkipIntroBattlesRequest : BaseRequest {
    Dev_SkipIntroBattlesRequest() : BaseRequest("DEV_SkipIntroBattles") {}
};
