/*
 * Compares the served quests, achievements and store with the client's texts and tracker settings,
 * and gathers a line for each mismatch. Each Checker stands for one content file and puts its path
 * before the faults that the helpers add to it. CheckQuestContent runs the checks and joins the
 * lists, trackers first, then quests, then achievements; an empty result means that no mismatch
 * was found.
 */
#include "game/meta/quests/model/quests_check.h"

#include <algorithm>

#include "game/core/text/text.h"
#include "game/meta/quests/model/battle/quest_tracker_config.h"
#include "game/online/requests/served_data.h"

namespace {

using services::Json;

class Checker {
public:
    // "server/quests" makes each fault start with "content/server/quests.json: ".
    explicit Checker(const std::string& file) : m_file("content/" + file + ".json: ") {}

    void RequireText(const Json& described, std::string_view suffix = {}) {
        // A text "A" with the suffix "_DESC" needs a text with the id "A_DESC".
        const std::string id = described["text"].AsString() + std::string(suffix);
        if (!QM::Text::ExistsAndHasValue(id)) Add("no text " + id);
    }
    void Add(const std::string& fault) { faults.push_back(m_file + fault); }

    std::vector<std::string> faults;

private:
    std::string m_file;
};

void CheckTrackers(const Json& reports, Checker& checker) {
    const QuestTrackerConfig* const config = QuestTrackerConfig::Instance();
    if (!config) return checker.Add("there is no resources/Data/QuestTrackerConfig");
    for (const auto& [key, limits] : reports.Members()) {
        // Finds a missing tracker (0) as well as a doubled one (2).
        if (std::ranges::count(config->Trackers(), key, &QuestTrackerConfig::QuestTrackerData::m_trackerType) != 1) {
            checker.Add("QuestTrackerConfig doesn't count \"" + key + "\" once");
        }
    }
    // The other direction: a tracker whose report the server doesn't list.
    for (const auto& tracker : config->Trackers()) {
        if (!reports.Has(tracker.m_trackerType)) checker.Add("no report \"" + tracker.m_trackerType + "\"");
    }
}

void CheckCountedMessages(Checker& checker) {
    const QuestTrackerConfig* const config = QuestTrackerConfig::Instance();
    // CheckTrackers already reports the missing settings, so this stays silent.
    if (!config) return;
    for (const auto& tracker : config->Trackers()) {
        // The kind of tracker decides which events are searched; all kinds but UnitCount use those
        // of the player.
        const bool isCounted = tracker.m_questTrackerType == QuestTrackerType::UnitCount
                                   ? UnitCountQuestTracker::FindEvent(tracker.m_messageName) != nullptr
                                   : PlayerEventCounterQuestTracker::FindEvent(tracker.m_messageName) != nullptr;
        if (!isCounted) {
            checker.Add("\"" + tracker.m_trackerType + "\" can't count \"" + tracker.m_messageName + "\"");
        }
    }
}

// Without a price they would look free.
void CheckComets(const Json& comets, Checker& checker) {
    const Json store = ServedData("store");
    for (const Json& comet : comets.Items()) {
        const auto isSold = [&](const Json& good) {
            // A good priced at 0 doesn't count as sold; one match with a price above 0 is enough.
            return good["shortCode"] == comet && good["currencyCosts"]["questPoints"].AsInt() > 0;
        };
        if (!std::ranges::any_of(store["goods"].Items(), isSold)) {
            checker.Add("the store doesn't sell " + comet.ToText() + " for quest points");
        }
    }
}

}  // namespace

std::vector<std::string> CheckQuestContent() {
    const Json quests = ServedData("quests");
    Checker ofTrackers("resources/Data/QuestTrackerConfig");
    CheckCountedMessages(ofTrackers);
    Checker ofQuests("server/quests");
    CheckTrackers(quests["reports"], ofQuests);
    CheckComets(quests["comets"], ofQuests);
    for (const char* list : {"daily", "first", "journey"}) {
        for (const Json& quest : quests[list].Items()) {
            for (const char* suffix : {"", "_DESC"}) ofQuests.RequireText(quest, suffix);
            // The extra text is needed only by quests that have a link.
            if (quest.Has("link")) ofQuests.RequireText(quest, "_INFO");
        }
    }
    ofQuests.RequireText(quests["overall"]);

    Checker ofAchievements("server/achievements");
    const Json achievements = ServedData("achievements");
    for (const Json& chapter : achievements["chapters"].Items()) {
        for (const char* suffix : {"", "_DESC"}) {
            ofAchievements.RequireText(chapter, suffix);
            for (const Json& achievement : chapter["achievements"].Items()) {
                ofAchievements.RequireText(achievement, suffix);
            }
        }
    }

    std::vector<std::string> faults;
    // The order here is that of the result. The texts are moved out, so the Checkers hold nothing
    // useful afterwards.
    for (Checker* const checked : {&ofTrackers, &ofQuests, &ofAchievements}) {
        std::ranges::move(checked->faults, std::back_inserter(faults));
    }
    return faults;
}
