// quests_soak [DAYS [BATTLES [SEED]]]: somebody who fights ten real battles on most of sixty days, claims, opens comets
// and upgrades. Tells how many battles each quest takes, how many of them run out, and what a day brings. Fails on an
// error in the log, on a quest that nobody can do, on a card, alliance or general that returns within three days, and
// on a day without anything to claim. What there is to tune: content/server/quests.
#include <cstdio>
#include <cstdlib>
#include <map>
#include <set>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "game/appflow/offline/offline_match.h"
#include "game/client/game_types.h"
#include "game/meta/quests/model/battle/quest_tracker_config.h"
#include "game/online/matchmaking/matchmaking_requests.h"
#include "server/play/feature.h"
#include "tests/game/client/match/naive_player.h"
#include "tests/server/rules/test_server.h"

namespace {

using server_test::J;
using server_test::kDay;
using server_test::kSecond;
using services::Json;

int s_faults = 0;
void Fault(const std::string& what) {
    ++s_faults;
    std::printf("  %s\n", what.c_str());
}

std::string KindOf(const Json& quest) {
    const std::string& id = quest["questId"].AsString();
    return id.substr(0, id.find('.')) + " " + quest["difficulty"].AsString();
}

std::vector<std::string> SubjectsOf(const Json& quest) {
    const Json& about = quest["extraParams"];
    std::vector<std::string> subjects;
    for (const char* one : {"unitId", "alliance"}) {
        if (about.Has(one)) subjects.push_back(about[one].AsString());
    }
    for (const Json& unitId : about["unitIdCombo"].Items()) subjects.push_back(unitId.AsString());
    return subjects;
}

class Career {
public:
    Career(int seed, int battlesADay) : m_battlesADay(battlesADay) {
        m_host.Levers().Seed(static_cast<uint64_t>(seed));
    }

    void LiveThrough(int day, bool isLast) {
        m_claimed = 0;
        for (int battle = 0; battle < m_battlesADay; ++battle) {
            m_host.now = (m_firstDay + day) * kDay + (8 + battle) * 3600 * kSecond;
            if (battle == 0) m_ann.ErrorOf("DailyLoginRewards_ClaimReward");
            Note(day);
            ChooseDeck();
            Fight();
            OpenComets();
            Upgrade();
            Note(day);
            Claim();
        }
        ++m_days;
        if (m_claimed == 0 && !isLast) Fault("nothing to claim on day " + std::to_string(day));
    }

    void Tell() const {
        std::printf("%-26s %6s %8s %8s\n", "quest", "given", "done", "battles");
        for (const auto& [kind, record] : m_records) {
            std::printf("%-26s %6d %8d %8.1f\n", kind.c_str(), record.given, record.done,
                        record.done ? static_cast<double>(record.battles) / record.done : 0.0);
            if (record.given >= c_enoughToJudge && record.done == 0) Fault("nobody can do " + kind);
        }
        std::printf("a day:");
        for (const auto& [what, amount] : m_earned)
            std::printf(" %.1f %s", static_cast<double>(amount) / m_days, what.c_str());
        std::printf("; won %d of %d battles\n", m_won, m_battles);
    }

private:
    static constexpr int c_enoughToJudge = 4;
    struct Record {
        int given = 0;
        int done = 0;
        int battles = 0;
    };

    Json Quests() { return m_ann.Do("Quests_GetDailyQuests")["quests"]; }

    void Note(int day) {
        const Json quests = Quests();
        for (const Json& quest : quests.Items()) {
            if (quest["type"].AsString() != "daily") continue;
            const bool isNew = m_givenAt.try_emplace(quest["questId"].AsString(), m_battles).second;
            m_records[KindOf(quest)].given += isNew;
            for (const std::string& subject : SubjectsOf(quest)) {
                const auto seen = m_lastSeen.find(subject);
                if (isNew && seen != m_lastSeen.end() && day - seen->second < 3) Fault(subject + " is back too soon");
                m_lastSeen[subject] = day;
            }
        }
    }

    // The cards that quests ask for, then the best ones.
    void ChooseDeck() {
        const Json cards = m_ann.Do("Player_GetInventory")["playerInventory"]["unitList"];
        const Json quests = Quests();
        std::vector<std::pair<int, std::string>> troops, generals;
        for (const Json& card : cards.Items()) {
            const std::string& unitId = card["unitId"].AsString();
            int worth = static_cast<int>(card["level"].AsInt()) + (unitId.starts_with('h') ? 1 : 0);
            for (const Json& quest : quests.Items()) {
                const std::vector<std::string> subjects = SubjectsOf(quest);
                const bool isOpen =
                    !quest["claimed"].AsBool() && quest["currentScore"].AsInt() < quest["targetScore"].AsInt();
                if (isOpen && std::ranges::count(subjects, unitId) > 0) worth += 100;
                if (isOpen && std::ranges::count(subjects, m_data.FindCard(unitId)->alliance) > 0) worth += 50;
            }
            (unitId.starts_with("general") ? generals : troops).emplace_back(-worth, unitId);
        }
        std::ranges::sort(troops);
        std::ranges::sort(generals);
        Json units = Json::Array();
        for (size_t place = 0; place < 7; ++place) units.Add(troops[place].second);
        const Json deck = Json::Object(
            {{"deckIdx", 0}, {"activeDeckIdx", 0}, {"generalId", generals.front().second}, {"unitIds", units}});
        m_deck = m_ann.Do("Player_SetDeck", deck)["decks"].At(0);
    }

    void Fight() {
        const Json start = m_ann.Do("Matchmaking_StartBotMatch", J("{'type': 1}"));
        m_ann.Do("Matchmaking_OnMatchLoaded", Json::Object({{"matchId", start["botData"]["botMatchSessionId"]}}));
        const BotMatch opponent = ReadRecord<BotMatch>(start);
        engine::Content::Open();
        OfflineMatch match({.seed = ++m_battles,
                            .decks = {DeckData(*ToDataObject(m_deck))},
                            .byHand = true,
                            .opponent = opponent.botData,
                            .gameSettings = opponent.gameSettings});
        const QuestTrackers trackers = QuestTrackerConfig::Instance()->BuildQuestTrackerList();
        NaivePlayer player(m_battles);
        while (match.RunFrame(OfflineMatch::c_frameSeconds)) player.Step(OfflineMatch::c_frameSeconds);
        const OfflineMatch::Result& result = match.GetResult();
        m_won += result.winnerIdx == 0;
        m_host.foughtFor += result.frames * kSecond / 30;

        Json progress = Json::Object();
        for (const auto& [key, tracker] : trackers) {
            progress[key] = Json::Object();
            for (const auto& [unitId, count] : tracker->TrackerData()) progress[key][unitId] = count;
        }
        const std::string& general = m_deck["general"]["unitId"].AsString();
        progress["emoteSent"][general] = 1;
        if (result.winnerIdx == 0 && result.frames < 85 * 30) progress["quickWin"][general] = 1;
        m_ann.Do("Matchmaking_EndBotMatch", Json::Object({{"winnerIdx", result.winnerIdx},
                                                          {"playerScore", result.victoryPoints[0]},
                                                          {"opponentScore", result.victoryPoints[1]}}));
        m_ann.Do("Quests_SignalProgress", Json::Object({{"progress", progress}}));
    }

    void OpenComets() {
        Json claim = J("{'claimType': 'Periodic', 'useResponseTracking': 0}");
        while (Opens("Gacha_ClaimBoxContents", claim)) continue;
        claim["claimType"] = "MatchWin";
        for (const bool opens : {true, false}) {
            for (int slot = 0; slot < 4; ++slot) {
                claim["slotIndex"] = slot;
                if (opens) Opens("Gacha_ClaimBoxContents", claim);
                if (!opens) m_ann.ErrorOf("Gacha_StartMatchWinBoxUnlock", Json::Object({{"slotIndex", slot}}));
            }
        }
        const std::string comet = m_ann.Do("Quests_AdvanceCometCycle")["cycledCometDetail"]["cometType"].AsString();
        const std::map<std::string, int> prices{{"shopComet1", 100}, {"shopComet3", 250}, {"shopComet5", 600}};
        if (Opens("Store_PurchaseItemRequest", Json::Object({{"shortCode", comet},
                                                             {"quantity", 1},
                                                             {"currencyShortCode", "questPoints"},
                                                             {"currencyToSpend", prices.at(comet)}}))) {
            ++m_earned["comets for points"];
        }
    }
    bool Opens(std::string_view key, const Json& attributes) {
        const bool opens = m_ann.ErrorOf(key, attributes).empty();
        m_earned["comets"] += opens;
        return opens;
    }

    void Upgrade() {
        const Json cards = m_ann.Do("Player_GetInventory")["playerInventory"]["unitList"];
        for (const Json& card : cards.Items()) {
            m_ann.ErrorOf("Player_UpgradeUnit",
                          Json::Object({{"upgradeType", "Level"}, {"targetUnitId", card["unitId"]}}));
        }
        m_ann.inbox.clear();
    }

    void Claim() {
        const Json quests = Quests();
        for (const Json& quest : quests.Items()) {
            Json claim = Json::Object({{"questId", quest["questId"]}, {"slot", quest["slot"]}});
            claim["rewardId"] = -1;
            claim["claimAllRewards"] = 1;
            const Json answer = m_ann.Ask("Quests_ClaimCompletedQuest", claim);
            if (answer.Has("error")) continue;
            ++m_claimed;
            for (const Json& reward : answer["scriptData"]["claimedRewards"].Items()) {
                const std::string& currency = reward["currencyType"].AsString();
                m_earned[currency.empty() ? "cards" : currency] += reward["amountToGive"].AsInt();
            }
            if (quest["type"].AsString() != "daily") continue;
            Record& record = m_records[KindOf(quest)];
            ++record.done;
            record.battles += m_battles - m_givenAt[quest["questId"].AsString()];
        }
    }

    server_test::TestServer m_host;
    server_test::NewPlayer m_ann{m_host, "Ann"};
    const int64_t m_firstDay = m_host.now / kDay;
    const int m_battlesADay;
    const server::GameData m_data = server::LoadGameData(engine::Content::DefaultFolder());
    Json m_deck;
    std::map<std::string, Record> m_records;
    std::map<std::string, int> m_givenAt;   // by quest: after how many battles
    std::map<std::string, int> m_lastSeen;  // by subject: on which day
    std::map<std::string, int64_t> m_earned;
    int m_battles = 0;
    int m_won = 0;
    int m_days = 0;
    int m_claimed = 0;  // today
};

}  // namespace

int main(int argc, char** argv) {
    const auto argument = [&](int place, int otherwise) { return argc > place ? std::atoi(argv[place]) : otherwise; };
    const int days = argument(1, 60);
    engine::SetLogSink([](engine::LogLevel level, std::string_view line) {
        if (level == engine::LogLevel::Error) Fault(std::string(line));
    });
    RegisterGameTypes();
    engine::Content::Open();
    Career career(argument(3, 1), argument(2, 10));
    for (int day = 0; day < days; ++day) {
        if (day % 9 == 5 || day % 20 == 11) continue;  // away
        career.LiveThrough(day, day == days - 1);
    }
    career.Tell();
    return s_faults == 0 ? 0 : 1;
}
