// request_fuzz [seconds] [seed]: three clients send requests of every key, filled with words that the server itself has
// said and with nonsense, until the time is over. A rule may refuse; one that fails, or a crash, ends the program.

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "server/play/feature.h"
#include "tests/server/rules/test_server.h"

namespace {

using namespace server_test;
using server::Attribute;

class Fuzzer {
public:
    explicit Fuzzer(std::mt19937& random) : m_random(random) {
        for (const server::Feature& feature : server::Features()) {
            for (const server::Rule& rule : feature.rules) m_rules.push_back(&rule);
        }
        for (const char* name : {"Ann", "Bob", "Eve"}) {
            m_clients.push_back(std::make_unique<NewPlayer>(m_host, name));
            m_words["invitedPlayerId"].push_back(m_clients.back()->userId);
        }
    }

    void Step() {
        TestClient& client = *m_clients[Below(m_clients.size())];
        if (!client.isOpen || Below(200) == 0) client.Connect();
        const server::Rule& rule = *m_rules[Below(m_rules.size())];
        if (rule.access == server::Rule::Access::SignIn && Below(20) != 0) return;  // they change who plays
        Json attributes = Json::Object();
        for (const Attribute& attribute : rule.attributes) attributes[attribute.name] = ValueFor(attribute);
        std::string text =
            Json::Object({{"type", "request"}, {"id", 1}, {"key", rule.key}, {"attributes", attributes}}).ToText();
        if (Below(20) == 0) text.replace(Below(text.size()), Below(4), Below(3), static_cast<char>(m_random()));
        client.SendText(text);

        m_host.Pass(Below(500) == 0 ? 20 * kDay : static_cast<int64_t>(Below(200)));
        if (!m_host.rooms.empty() && Below(20) == 0) {
            m_host.EndLastRoom({static_cast<server::RoomOutcome::Kind>(Below(3)),
                                static_cast<int>(Below(4)) - 1,
                                {Below(2) == 0, Below(2) == 0},
                                Nonsense(2).ToText()});
        }
        for (const auto& listener : m_clients) {
            for (const Json& message : std::exchange(listener->inbox, {})) {
                if (message.Has("token")) listener->token = message["token"].AsString();
                if (message["body"]["scriptData"].IsObject()) ++succeeded;
                Learn("", message);
            }
        }
    }

    bool HasFailed() const {
        for (const char* sign : {" failed: ", " failed after", "could not be settled"}) {
            if (m_host.log.find(sign) != std::string::npos) return true;
        }
        return false;
    }
    const std::string& Log() const { return m_host.log; }
    size_t Rooms() const { return m_host.rooms.size(); }

    int succeeded = 0;

private:
    // Remembers ids under the attribute that takes them.
    void Learn(const std::string& name, const Json& value) {
        static const std::multimap<std::string, std::string> takenBy = {{"unitId", "targetUnitId"},
                                                                        {"unitId", "generalId"},
                                                                        {"unitId", "unitIds"},
                                                                        {"unitId", "rewardId"},
                                                                        {"gachaBoxType", "gachaBoxType"},
                                                                        {"feedEventId", "eventId"},
                                                                        {"botMatchSessionId", "matchId"},
                                                                        {"sessionId", "sessionId"},
                                                                        {"userId", "id"},
                                                                        {"matchGroup", "matchGroup"},
                                                                        {"trackedResponseId", "trackedResponseId"}};
        for (auto [next, end] = takenBy.equal_range(name); next != end; ++next) {
            std::vector<std::string>& words = m_words[next->second];
            words.push_back(value.AsString());
            if (words.size() > (name == "unitId" ? 60u : 3u)) words.erase(words.begin());
        }
        for (const Json& item : value.Items()) Learn("", item);
        for (const auto& [member, inner] : value.Members()) Learn(member, inner);
    }

    Json Word(std::string_view name) {
        const std::vector<std::string>& words = m_words[std::string(name)];
        return words.empty() ? std::string(Below(5), static_cast<char>('a' + Below(2))) : words[Below(words.size())];
    }

    Json ValueFor(const Attribute& attribute) {
        if (Below(12) == 0) return Nonsense(3);
        if (attribute.kind == Attribute::Kind::Text) return Word(attribute.name);
        if (attribute.kind == Attribute::Kind::Object) {
            return Json::Object({{"data", Nonsense(2)}, {"gameSettings", Nonsense(2)}});
        }
        if (attribute.kind == Attribute::Kind::Int) {
            const int64_t choices[] = {attribute.least, attribute.most, 0, 0, 1, 1, 2, 3};
            return choices[Below(std::size(choices))];
        }
        Json list = Json::Array();
        for (size_t count = Below(9); count > 0; --count) list.Add(Word(attribute.name));
        return list;
    }

    Json Nonsense(int depth) {
        const Json leaves[] = {{}, true, -1, INT64_MIN, INT64_MAX, 1e300, "", "'\"\\\n", std::string(300, '\xff')};
        if (depth == 0 || Below(2) == 0) return leaves[Below(std::size(leaves))];
        return Below(2) ? Json::Array({Nonsense(depth - 1)}) : Json::Object({{"data", Nonsense(depth - 1)}});
    }

    size_t Below(size_t end) { return std::uniform_int_distribution<size_t>(0, end - 1)(m_random); }

    std::mt19937& m_random;
    TestServer m_host{false, [](server::Settings& settings) {
                          settings.development = true;
                          settings.verifySocial = [](std::string_view, std::string_view id) { return std::string(id); };
                      }};
    std::vector<std::unique_ptr<NewPlayer>> m_clients;
    std::vector<const server::Rule*> m_rules;
    std::map<std::string, std::vector<std::string>> m_words = {
        {"matchShortCode", {"MULTI_1VS1", "MULTI_1VS1_U"}},
        {"shortCode", {"Client", "MULTI_1VS1_MANUAL", "_MANUAL"}},
        {"upgradeType", {"Level"}},
        {"rewardEntryType", {"MatchPlayed", "MatchWon0"}},
        {"platform", {"FB", "GY"}},
        {"claimType", {"MatchWin", "Periodic", "Promo"}},
        {"promoCode", {"FIRSTCOMET"}},
        {"rewardType", {"units", "currencies"}},
        {"action", {"", "cancel"}},
        {"clientVersion", {"1.", "1.0.0", "99999999999.1", "1.2.3.4.5"}}};
};

}  // namespace

int main(int argc, char** argv) {
    const double seconds = argc > 1 ? std::atof(argv[1]) : 60;
    std::mt19937 random(argc > 2 ? static_cast<unsigned>(std::atoi(argv[2])) : 1);
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    size_t steps = 0, succeeded = 0, rooms = 0;
    while (std::chrono::steady_clock::now() < end) {
        Fuzzer fuzzer(random);
        for (int step = 0; step < 3000; ++step, ++steps) fuzzer.Step();
        if (fuzzer.HasFailed()) {
            std::printf("a rule failed:\n%s", fuzzer.Log().c_str());
            return 1;
        }
        succeeded += fuzzer.succeeded;
        rooms += fuzzer.Rooms();
    }
    std::printf("%zu steps, %zu good answers, %zu rooms\n", steps, succeeded, rooms);
}
