#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "game/core/text/date_time_helper.h"
#include "game/player/model/rewards/reward_item.h"

// One quest or achievement, as the backend scores it.
struct Quest {
    // Kinds of quests. All others are daily ones.
    static constexpr const char* c_overallQuestType = "fixed_overall";  // in no list and no count
    static constexpr const char* c_fixedJourneyQuestType = "fixed_journey";
    static constexpr const char* c_fixedFtueQuestType = "fixed_ftue";

    // What the texts speak of.
    struct ExtraParams {
        void Fields(RecordFields& field) { field("unitId", unitId)("alliance", alliance)("unitIdCombo", unitIdCombo); }

        std::string unitId;
        std::string alliance;
        std::vector<std::string> unitIdCombo;
    };
    void Fields(RecordFields& field);

    bool IsOverall() const { return type == c_overallQuestType; }
    bool IsJourney() const { return type == c_fixedJourneyQuestType; }
    bool IsDaily() const { return !IsOverall() && !IsJourney(); }  // or a first-time quest
    bool IsComplete() const { return currentScore >= targetScore; }
    bool IsClaimed() const { return claimed; }
    bool IsReadyToClaim() const { return IsComplete() && !claimed; }
    bool IsOngoing() const { return !IsComplete() && !claimed; }
    float ProgressPercentage() const;  // 1 at the target, and more beyond it
    bool IsLegacyQuest() const { return slot.empty(); }
    bool HasName() const { return !locId.empty(); }
    std::vector<RewardItem> AllRewards() const;  // of every option
    QM::DateTime ExpiryTime() const { return QM::DateTimeHelper::FromUnixTime_Milliseconds(expiryTimestamp); }
    std::chrono::milliseconds TimeRemaining() const;  // raises an error while the server's time is not known

    // For the player, with target, cards and alliance filled in.
    std::string LocalizedTitle() const { return GetLocalizedLabel(nameLocId); }
    std::string LocalizedDescription() const { return GetLocalizedLabel(locId); }
    std::string LocalizedInfoTitle() const { return GetLocalizedLabel(infoNameLocId); }
    std::string LocalizedInfoDescription() const { return GetLocalizedLabel(infoDescriptionLocId); }
    std::string GetLocalizedLabel(const std::string& fullLocId) const;

    // The same quest in the same place, whatever its score.
    bool operator==(const Quest& other) const { return questId == other.questId && slot == other.slot; }

    std::string questId;
    std::string locId;  // of the description
    std::string nameLocId;
    std::string difficulty;
    std::string slot;
    std::string type;
    std::string probabilityType;
    std::string trackerType;
    int currentScore = 0;
    int targetScore = 0;
    bool claimed = false;
    std::int64_t expiryTimestamp = 0;  // Unix milliseconds
    std::vector<std::vector<RewardItem>> rewardOptions;
    ExtraParams extraParams;
    std::string infoNameLocId;
    std::string infoDescriptionLocId;
    std::string infoDeeplinkId;
    std::string infoDeeplinkTitle;
    std::string infoDeeplinkDescription;
    std::string infoDeeplinkLocation;
    std::string infoDeeplinkIconId;
};

template <>
struct std::hash<Quest> {
    std::size_t operator()(const Quest& quest) const {
        return std::hash<std::string>()(quest.questId) ^ std::hash<std::string>()(quest.slot);
    }
};

// The comet that quest points buy now.
struct CycledCometDetail {
    void Fields(RecordFields& field) { field("cometType", cometType); }

    std::string cometType;  // its id in the store
};

// A new score for whichever quest has the slot.
struct UpdateQuestData {
    void Fields(RecordFields& field) { field("questId", questId)("score", score)("slot", slot); }

    std::string questId;
    int score = 0;
    std::string slot;
};
