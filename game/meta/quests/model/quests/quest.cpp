#include "game/meta/quests/model/quests/quest.h"

#include "game/online/requests/server_time.h"

void Quest::Fields(RecordFields& field) {
    field("questId", questId)("locId", locId)("nameLocId", nameLocId)("difficulty", difficulty)("slot", slot);
    field("type", type)("probabilityType", probabilityType)("trackerType", trackerType);
    field("currentScore", currentScore)("targetScore", targetScore)("claimed", claimed);
    field("expiryTimestamp", expiryTimestamp)("rewardOptions", rewardOptions)("extraParams", extraParams);
    field("infoNameLocId", infoNameLocId)("infoDescriptionLocId", infoDescriptionLocId);
    field("infoDeeplinkId", infoDeeplinkId)("infoDeeplinkTitle", infoDeeplinkTitle);
    field("infoDeeplinkDescription", infoDeeplinkDescription)("infoDeeplinkLocation", infoDeeplinkLocation);
    field("infoDeeplinkIconId", infoDeeplinkIconId);
}

float Quest::ProgressPercentage() const {
    return targetScore < 1 ? 1 : static_cast<float>(currentScore) / static_cast<float>(targetScore);
}

std::chrono::milliseconds Quest::TimeRemaining() const {
    return std::chrono::milliseconds(expiryTimestamp - ServerTime::UnixMillisecondsNow());
}

std::string Quest::GetLocalizedLabel(const std::string& /*fullLocId*/) const {
    return {};
}
