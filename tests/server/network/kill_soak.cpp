// kill_soak [seconds] [seed]: kills corvane-server at random moments while its clients fight, claim, open chests, buy
// and upgrade. Each keeps books of all that it was answered, and finds out what became of what was not. Ends with 1
// when the server's records differ from those books.

#include <atomic>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <mutex>
#include <random>
#include <thread>

#include "engine/content/content.h"
#include "server/data/day.h"
#include "server/data/game_data.h"
#include "services/crypto.h"
#include "services/network/socket_transport.h"
#include "tests/server/network/server_process.h"

namespace {

using namespace std::chrono_literals;
using services::Json;
namespace fs = std::filesystem;

constexpr int64_t c_startingGold = 5000;
constexpr int64_t c_startingGems = 1'000'000;
constexpr int c_startingCopies = 10'000;

void Require(bool holds, const std::string& what) {
    if (!holds) throw std::runtime_error(what);
}

void WriteData(const fs::path& folder, const char* name, const Json& data) {
    std::ofstream(folder / server::DataFilePath(name)) << Json::Object({{"data", data}}).ToText();
}

// The server's data, with new players who can upgrade for as long as they earn.
void WriteContent(const fs::path& folder) {
    const fs::path content = engine::Content::DefaultFolder();
    fs::create_directories(folder / "resources/units");
    fs::copy(content / "server", folder / "server");
    fs::copy(content / server::DataFilePath("definitions"), folder / "resources/units");
    Json start = server::ReadDataFile(content, "new_player");
    start["currencies"] = Json::Object({{"softCurrency", c_startingGold}, {"hardCurrency", c_startingGems}});
    start["copiesOfGenerals"] = c_startingCopies;
    start["copiesByRarity"] = Json::Array({c_startingCopies, c_startingCopies, c_startingCopies, c_startingCopies});
    WriteData(folder, "new_player", start);

    // The server follows the machine's clock: the first event began yesterday, so that no midnight ends it meanwhile.
    Json events = server::ReadDataFile(content, "events");
    events["firstDay"] = server::DayOf((std::time(nullptr) - 24 * 3600) * 1000);
    WriteData(folder, "events", events);
}

int LadderBegins(const server::GameData& data) {
    return static_cast<int>(data.Tier(1)["rankPointsMin"].AsInt());
}

struct Shared {
    std::string Address() {
        const std::lock_guard lock(mutex);
        return address;
    }

    std::mutex mutex;
    std::string address;
    std::atomic<bool> stop = false;
    std::atomic<int> matches = 0, claims = 0, chests = 0, purchases = 0, upgrades = 0, faults = 0;
    std::atomic<int> unanswered = 0, doneThoughUnanswered = 0;
};

class Client {
public:
    Client(Shared& shared, const server::GameData& data, unsigned seed)
        : m_shared(shared), m_data(data), m_random(seed) {}

    void Live() {
        while (m_token.empty()) {
            Ask(".registration",
                Json::Object({{"displayName", "Soak"}, {"userName", services::RandomHex(8)}, {"password", "soak"}}));
        }
        const Json inventory = Read("Player_GetInventory")["playerInventory"];
        for (const Json& card : inventory["unitList"].Items()) m_cards[card["unitId"].AsString()] = card;
        for (int round = 0; round < 200 && !m_shared.stop; ++round) {
            Fight();
            if (m_random() % 2) Claim();
            if (m_random() % 2) OpenChest();
            if (m_random() % 2) Buy();
            if (m_random() % 2) FightInEvent();
            if (m_random() % 2) Upgrade();
            if (m_random() % 4 == 0) Audit();
        }
        Claim();
        Audit();
    }

private:
    // --- The line

    std::optional<Json> WaitFor(std::string_view type) {
        for (; !m_channel->IsLost(); std::this_thread::sleep_for(100us)) {
            while (const std::optional<std::string> text = m_channel->Receive()) {
                const Json message = Json::Parse(*text).value();
                if (message["type"].AsString() == type) return message;
            }
        }
        m_channel.reset();
        return std::nullopt;
    }

    void Connect() {
        while (!m_channel) {
            std::this_thread::sleep_for(5ms);
            const std::string address = m_shared.Address();
            if (address.empty()) {
                Require(!m_shared.stop || m_shared.faults == 0, "no server");
                continue;
            }
            m_transport = services::MakeSocketTransport(address);
            m_channel = m_transport->OpenSession();
            m_channel->Send(Json::Object({{"type", "connect"}, {"token", m_token}}).ToText(), {});
            const std::optional<Json> greeting = WaitFor("connected");
            Require(!greeting || !greeting->Get("tokenRefused").AsBool(), "a token was forgotten");
        }
    }

    // The script data, or the whole of an account's answer. Nothing when the server died first.
    std::optional<Json> Ask(std::string_view key, const Json& attributes = {}) {
        for (;; std::this_thread::sleep_for(50ms)) {
            Connect();
            m_channel->Send(
                Json::Object({{"type", "request"}, {"id", 1}, {"key", key}, {"attributes", attributes}}).ToText(), {});
            const std::optional<Json> answer = WaitFor("answer");
            if (!answer) return std::nullopt;
            const Json& body = answer->Get("body");
            if (body["error"]["error"].AsString() == "TOO_MANY_REQUESTS") continue;
            Require(!body.Has("error"), std::string(key) + " answered " + body.ToText());
            if (answer->Has("token")) m_token = answer->Get("token").AsString();
            return key.starts_with('.') ? body : body["scriptData"];
        }
    }

    // For what does no harm when it is repeated.
    Json Read(std::string_view key, const Json& attributes = {}) {
        for (;;) {
            if (std::optional<Json> answer = Ask(key, attributes)) return *answer;
        }
    }

    void NoteUnanswered(bool wasDone) {
        ++m_shared.unanswered;
        m_shared.doneThoughUnanswered += wasDone;
    }

    // --- The game

    // Whether it was won. The result counts once, also when its answer is lost.
    bool FightComputer(const Json& kind) {
        const Json start = Read("Matchmaking_StartBotMatch", kind);
        Read("Matchmaking_OnMatchLoaded", Json::Object({{"matchId", start["botData"]["botMatchSessionId"]}}));
        const bool wins = m_random() % 3 != 0;
        const Json report = Json::Object({{"winnerIdx", wins ? 0 : 1}, {"playerScore", 1}, {"opponentScore", 1}});
        if (const std::optional<Json> end = Ask("Matchmaking_EndBotMatch", report)) {
            Require(end->Get("success").AsBool(), "an open match was forgotten");
        } else {
            NoteUnanswered(!Read("Matchmaking_EndBotMatch", report).Get("success").AsBool());
        }
        m_owed += m_data.Tier(m_tier)["softCurrencyMatchPlayed"].AsInt();
        ++m_shared.matches;
        return wins;
    }

    void Fight() {
        const bool wins = FightComputer(Json::Object({{"type", 1}}));
        ++(wins ? m_won : m_lost);
        const int change = static_cast<int>(m_data.File("matches")["rankPoints"][wins ? "Win" : "Loss"].AsInt());
        m_rankPoints = std::clamp(m_rankPoints + change, LadderBegins(m_data), m_data.MaxRankPoints());
        m_tier = m_data.TierFor(m_rankPoints, m_tier);
        if (wins) PutWonChest();
    }

    // Enters when it has to, fights, claims, and gives up an entry that is over.
    void FightInEvent() {
        const Json running = Read("Events_GetEventsData")["eventInstances"];
        const auto& events = running.Items();
        const auto event =
            std::ranges::find_if(events, [](const Json& one) { return one["config"].Has("progression"); });
        Json entry = Json::Object(
            {{"eventInstanceId", event->Get("eventInstanceId")}, {"currencyCode", "hardCurrency"}, {"entryNumber", 1}});
        // Sent again after a lost answer, it tells the same entry, and nothing of the price.
        const int64_t number = Read("Events_EnrollPlayer", entry)["newEnrollment"]["entryNumber"].AsInt();
        if (std::exchange(m_eventEntry, number) != number) {
            constexpr int64_t c_prices[] = {0, 20, 40, 60};
            m_gems -= c_prices[std::min<int64_t>(number, 4) - 1];
            m_eventWins = m_eventLosses = 0;
        }
        entry["entryNumber"] = number;
        ++(FightComputer(Json::Object({{"type", 2}, {"eventInstanceId", entry.Get("eventInstanceId")}}))
               ? m_eventWins
               : m_eventLosses);
        const Json& ladder = event->Get("config")["progression"]["battleLadder"];
        Json state = StateOfEntry(number);
        Require(state["wins"] == Json(m_eventWins) && state["losses"] == Json(m_eventLosses),
                "an event's entry reads " + state.ToText());
        if (state["claimedRewards"].Size() < static_cast<size_t>(m_eventWins)) {
            entry["claimData"]["battleLadder"]["ladderIdx"] = m_eventWins - 1;
            Book(Read("Events_ClaimReward", entry)["result"]["awarded"]);
        }
        if (m_eventWins < ladder["maxWins"].AsInt() && m_eventLosses < ladder["lives"].AsInt()) return;
        entry["markFinalized"] = 1;
        Read("Events_UpdateEntryState", entry);
    }

    Json StateOfEntry(int64_t number) {
        const Json entries = Read("Events_GetEventsData")["playerEntries"];
        return entries.At(static_cast<size_t>(number) - 1)["state"]["progression"]["battleLadder"];
    }

    // A lost answer is looked for among the tracked ones; the claim is sent again only when it is not there.
    Json AskTracked(std::string_view key, const Json& attributes) {
        std::optional<Json> claim;
        while (!(claim = Ask(key, attributes))) {
            const Json pending = Read("TrackedResponses_GetPending")["trackedResponses"];
            Require(pending.Size() <= 1, "a resolved answer came back");
            NoteUnanswered(pending.Size() == 1);
            if (pending.Size() == 0) continue;
            claim = pending.Members()[0].second;
            if (claim->Has("scriptData")) claim = Json(claim->Get("scriptData"));  // of a purchase
            break;
        }
        Read("TrackedResponses_MarkResolved", Json::Object({{"trackedResponseId", claim->Get("trackedResponseId")}}));
        return *claim;
    }

    void Claim() {
        if (m_owed == 0) return;
        const Json claim = AskTracked("ConsumePendingRewards",
                                      Json::Object({{"rewardEntryType", "MatchPlayed"}, {"useTrackedResponses", 1}}));
        const Json& paid = claim["results"].At(0)["rewardItems"].At(0)["amountToGive"];
        Require(paid.AsInt() == m_owed, "owed " + std::to_string(m_owed) + ", paid " + paid.ToText());
        m_gold += std::exchange(m_owed, 0);
        ++m_shared.claims;
    }

    void PutWonChest() {
        const Json& cycle = m_data.File("chests")["winCycle"];
        const auto free = std::ranges::find(m_chests, "");
        if (free != m_chests.end()) *free = cycle.At(static_cast<size_t>(m_won - 1) % cycle.Size()).AsString();
    }

    // One of the slots, whose time is bought, or the free one that each player begins with.
    void OpenChest() {
        const size_t slot = m_random() % m_chests.size();
        const bool isFree = std::exchange(m_hasFreeChest, false);
        if (!isFree && m_chests[slot].empty()) return;
        if (!isFree) Rush(slot);
        const Json claim = AskTracked(
            "Gacha_ClaimBoxContents",
            Json::Object(
                {{"claimType", isFree ? "Periodic" : "MatchWin"}, {"useResponseTracking", 1}, {"slotIndex", slot}}));
        const std::string kind = isFree ? "PeriodicFree" : std::exchange(m_chests[slot], "");
        Require(claim["gachaDefId"].AsString() == kind, "not a " + kind + ": " + claim.ToText());
        m_gold += claim["awarded"]["currencies"]["softCurrency"].AsInt();
        m_gems += claim["awarded"]["currencies"]["hardCurrency"].AsInt();
        for (const Json& unit : claim["awarded"]["units"].Items()) AddCards(unit);
        ++m_shared.chests;
    }

    void Rush(size_t slot) {
        constexpr int64_t c_most = 1000;
        const Json request = Json::Object({{"slotIndex", slot}, {"hardCurrencyProvided", c_most}, {"isAdvert", 0}});
        if (const std::optional<Json> rushed = Ask("Gacha_RushMatchWinBox", request)) {
            m_gems -= rushed->Get("currencyConsumed").AsInt();
            return;
        }
        const Json inventory = Read("Player_GetInventory")["playerInventory"];
        const bool wasDone = inventory["matchWinGachaBoxList"].At(slot)["isUnlocking"].AsBool();
        NoteUnanswered(wasDone);
        if (!wasDone) return Rush(slot);
        for (const Json& kind : m_data.File("chests")["kinds"].Items()) {
            const int64_t step = m_data.Property("GachaSettings")["rushTimeBucket"].AsInt();
            if (kind["gachaBoxType"].AsString() == m_chests[slot]) m_gems -= kind["unlockDuration"].AsInt() / step;
        }
    }

    // Gold, or a comet, which is opened at once.
    void Buy() {
        const bool isComet = m_random() % 2 == 0;
        const int64_t price = isComet ? 60 : 50;
        const Json bought =
            AskTracked("Store_PurchaseItemRequest", Json::Object({{"shortCode", isComet ? "shopComet1" : "goldPack1"},
                                                                  {"quantity", 1},
                                                                  {"currencyShortCode", "hardCurrency"},
                                                                  {"currencyToSpend", price}}));
        m_gems -= price;
        Book(bought["result"]["rewardItems"]);
        ++m_shared.purchases;
    }

    void Book(const Json& rewardItems) {
        for (const Json& reward : rewardItems.Items()) {
            const int64_t amount = reward["amountToGive"].AsInt();
            if (reward["currencyType"] == Json("softCurrency")) m_gold += amount;
            if (reward.Has("unitId")) AddCards(Json::Object({{"unitId", reward["unitId"]}, {"count", amount}}));
            m_gold += reward["gachaAwarded"]["currencies"]["softCurrency"].AsInt();
            m_gems += reward["gachaAwarded"]["currencies"]["hardCurrency"].AsInt();
            for (const Json& unit : reward["gachaAwarded"]["units"].Items()) AddCards(unit);
        }
    }

    void AddCards(const Json& unit) {
        const std::string& unitId = unit["unitId"].AsString();
        Json& card = m_cards[unitId];
        if (card.IsNull()) {
            const Json& level = m_data.UpgradeTable(*m_data.FindCard(unitId))["minimumCardLevel"];
            card = Json::Object({{"unitId", unitId}, {"level", level}, {"levelProgress", 0}, {"isNewCard", true}});
        }
        card["levelProgress"] = card.Get("levelProgress").AsInt() + unit["count"].AsInt();
    }

    void Upgrade() {
        auto& [unitId, card] = *std::next(m_cards.begin(), static_cast<long>(m_random() % m_cards.size()));
        const int64_t level = card.Get("level").AsInt();
        const Json& price = m_data.UpgradeTable(*m_data.FindCard(unitId))["cardLevel"].At(level - 1);
        if (price.IsNull() || price["softCurrency"].AsInt() > m_gold) return;
        if (price["cardsNeeded"].AsInt() > card.Get("levelProgress").AsInt()) return;  // one found in a chest
        if (!Ask("Player_UpgradeUnit", Json::Object({{"upgradeType", "Level"}, {"targetUnitId", unitId}}))) {
            const bool wasDone = CardsOnServer().at(unitId).Get("level").AsInt() != level;
            NoteUnanswered(wasDone);
            if (!wasDone) return;
        }
        card["level"] = level + 1;
        card["levelProgress"] = card.Get("levelProgress").AsInt() - price["cardsNeeded"].AsInt();
        m_gold -= price["softCurrency"].AsInt();
        m_xp += price["xpGain"].AsInt();
        ++m_shared.upgrades;
    }

    std::map<std::string, Json> CardsOnServer() {
        std::map<std::string, Json> cards;
        const Json inventory = Read("Player_GetInventory")["playerInventory"];
        for (const Json& card : inventory["unitList"].Items()) cards[card["unitId"].AsString()] = card;
        return cards;
    }

    int64_t PaidByLevels(std::string_view currency) const {
        int64_t paid = 0;
        for (const Json& level : m_data.Property("PlayerLevels")["levels"].Items()) {
            if (level["cumulativeXpRequired"].AsInt() > m_xp) break;
            for (const Json& reward : level["currencyReward"].Items()) {
                if (reward["currency"].AsString() == currency) paid += reward["quantity"].AsInt();
            }
        }
        return paid;
    }

    void Audit() {
        const Json has = Read(".accountDetails");
        const Json found = Json::Array({has["won"], has["lost"], has["rankPoints"], has["xp"],
                                        has["currencies"]["softCurrency"], has["currencies"]["hardCurrency"]});
        const Json booked = Json::Array({m_won, m_lost, m_rankPoints, m_xp, m_gold + PaidByLevels("softCurrency"),
                                         m_gems + PaidByLevels("hardCurrency")});
        Require(found == booked,
                "won, lost, rank, XP, gold and gems are " + found.ToText() + ", not " + booked.ToText());
        Require(CardsOnServer() == m_cards, "the cards differ");
        const Json inventory = Read("Player_GetInventory")["playerInventory"];
        for (size_t slot = 0; slot < m_chests.size(); ++slot) {
            const Json& chest = inventory["matchWinGachaBoxList"].At(slot);
            Require(chest["gachaBoxType"].AsString() == m_chests[slot], "slot " + std::to_string(slot) + " differs");
        }
    }

    Shared& m_shared;
    const server::GameData& m_data;
    std::mt19937 m_random;
    std::shared_ptr<services::Transport> m_transport;
    std::unique_ptr<services::Channel> m_channel;
    std::string m_token;

    int m_won = 0, m_lost = 0, m_rankPoints = LadderBegins(m_data), m_tier = 1;
    int64_t m_gold = c_startingGold, m_gems = c_startingGems;  // without what level-ups paid
    int64_t m_owed = 0, m_xp = 0;
    int64_t m_eventEntry = 0, m_eventWins = 0, m_eventLosses = 0;
    std::map<std::string, Json> m_cards;
    std::array<std::string, 4> m_chests;  // their kinds
    bool m_hasFreeChest = true;
};

void PlayUntilStopped(Shared& shared, const server::GameData& data, unsigned seed) {
    try {
        std::mt19937 seeds(seed);
        do Client(shared, data, static_cast<unsigned>(seeds())).Live();
        while (!shared.stop);
    } catch (const std::exception& error) {
        std::printf("fault: %s\n", error.what());
        ++shared.faults;
    }
}

int Soak(const fs::path& folder, double seconds, unsigned seed) {
    WriteContent(folder);
    server::DataFiles files;
    for (const char* name : {"definitions", "properties", "matches", "chests"}) {
        files[name] = server::ReadDataFile(folder, name);
    }
    const server::GameData data(std::move(files));

    Shared shared;
    const auto announce = [&](std::string address) {
        const std::lock_guard lock(shared.mutex);
        shared.address = std::move(address);
    };
    std::mt19937 random(seed);
    const std::vector<std::string> options{"--database", folder / "soak.db", "--content",
                                           folder,       "--development",    "--skip-training"};
    std::optional<ServerProcess> server;
    std::vector<std::jthread> clients;
    for (int count = 0; count < 6; ++count) {
        clients.emplace_back(PlayUntilStopped, std::ref(shared), std::cref(data), static_cast<unsigned>(random()));
    }
    int kills = 0;
    try {
        const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
        for (; std::chrono::steady_clock::now() < end && shared.faults == 0; ++kills) {
            server.emplace(options);
            if (kills % 8 == 0) {  // also while it opens its database
                std::this_thread::sleep_for(random() % 30'000 * 1us);
            } else {
                announce(server->WaitForAddress());
                std::this_thread::sleep_for(random() % 200'000 * 1us);
            }
            Require(!server->HasEnded(), "the server ended by itself");
            announce("");
        }
        announce(server.emplace(options).WaitForAddress());
    } catch (const std::exception& error) {
        std::printf("fault: %s\n", error.what());
        ++shared.faults;
        announce("");
    }
    shared.stop = true;
    clients.clear();
    std::printf(
        "%d kills; %d matches, %d claims, %d chests, %d purchases, %d upgrades; %d of these unanswered, of which %d "
        "were "
        "done; %d faults\n",
        kills, shared.matches.load(), shared.claims.load(), shared.chests.load(), shared.purchases.load(),
        shared.upgrades.load(), shared.unanswered.load(), shared.doneThoughUnanswered.load(), shared.faults.load());
    return shared.faults == 0 ? 0 : 1;
}

}  // namespace

int main(int argc, char** argv) {
    const fs::path folder = fs::temp_directory_path() / ("corvane-soak-" + services::RandomHex(8));
    const int result = Soak(folder, argc > 1 ? std::atof(argv[1]) : 60, argc > 2 ? std::atoi(argv[2]) : 1);
    fs::remove_all(folder);
    return result;
}
