/*
 * Lists the record fields of a quest and works out what the front end shows of it: progress,
 * rewards, time left and texts. The title and description getters in the header all go through
 * GetLocalizedLabel, which looks up a text by its id and fills in the target with card names or an
 * alliance. Nothing is cached, so the time left follows the server's clock and the texts follow
 * the current culture at each call.
 */
#include "game/meta/quests/model/quests/quest.h"

#include <algorithm>

#include "engine/base/letter_case.h"
#include "game/core/text/text.h"
#include "game/core/utilities/saturated.h"
#include "game/online/requests/server_time.h"
#include "game/player/catalogue/unit_catalogue.h"

namespace {

// A unit that the catalogue lacks is shown by its raw id, so the text never has a gap there.
std::string NameOfCard(const std::string& unitId) {
    const UnitDefinition* const unit = UnitCatalogue::Current().Find(unitId);
    return unit ? unit->UnitName() : unitId;
}

}  // namespace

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
    // A target below 1 counts as reached, which also avoids a division by zero. A score of 3 out
    // of 4 gives 0.75, and 6 out of 4 gives 1.5.
    return targetScore < 1 ? 1 : static_cast<float>(currentScore) / static_cast<float>(targetScore);
}

std::vector<RewardItem> Quest::AllRewards() const {
    std::vector<RewardItem> rewards;
    for (const auto& option : rewardOptions) rewards.insert(rewards.end(), option.begin(), option.end());
    return rewards;
}

std::chrono::milliseconds Quest::TimeRemaining() const {
    // Negative once the quest has expired.
    return std::chrono::milliseconds(QM::SaturatedDifference(expiryTimestamp, ServerTime::UnixMillisecondsNow()));
}

std::string Quest::GetLocalizedLabel(const std::string& fullLocId) const {
    if (fullLocId.empty()) return {};
    // The order is a contract with the texts: the target is argument 0, and names follow from 1.
    // Only one source of names is used: a single unit wins over an alliance, and an alliance over
    // a combo.
    std::vector<QM::DataValue> arguments{targetScore};
    if (!extraParams.unitId.empty()) {
        arguments.emplace_back(NameOfCard(extraParams.unitId));
    } else if (!extraParams.alliance.empty()) {
        arguments.emplace_back(QM::Text::Get("STR_ALLIANCE_" + engine::UpperCase(extraParams.alliance)));
    } else if (extraParams.unitIdCombo.size() > 1) {
        for (const std::string& unitId : extraParams.unitIdCombo) arguments.emplace_back(NameOfCard(unitId));
    }
    // A quest from outside may lack what its text names: that stays empty.
    constexpr std::size_t c_mostArguments = 10;
    // A target and two cards grow from 3 arguments to 10. The max keeps a combo of ten or more
    // cards whole, where a plain resize to 10 would cut it.
    arguments.resize(std::max(arguments.size(), c_mostArguments), std::string());
    return QM::FormatText(QM::Culture::Current(), QM::Text::Get(fullLocId), arguments);
}
