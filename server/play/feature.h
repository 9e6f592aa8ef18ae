#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "server/accounts/passwords.h"
#include "server/play/attribute.h"
#include "server/play/battle.h"
#include "server/play/player.h"
#include "server/play/turn.h"

namespace server {

// JSON that is sent on as the text that it is: it takes the place of this string in the answer.
struct Verbatim {
    std::string placeholder;
    std::string json;
};

// One request, as its rule sees it.
class Call : public Turn {
public:
    Call(World& world, Caller& caller, const Json& attributes)
        : Turn(world, caller.userId), caller(caller), player(*this, caller.userId), attributes(attributes) {}

    int64_t Int(std::string_view attribute) const { return attributes[attribute].AsInt(); }
    const std::string& Text(std::string_view attribute) const { return attributes[attribute].AsString(); }

    Caller& caller;
    Player player;           // the session's; without an id for a sign-in that has no session
    const Json& attributes;  // checked
    std::string hashedPassword;
    std::string signInAs;            // set by a sign-in: the connection gets a session of this player
    bool endsOtherSessions = false;  // of this player
    Verbatim verbatim;
    std::function<void()> afterAnswer;  // for what the client must hear of later than of the answer
};

struct Rule {
    enum class Access { Session, SignIn, Development };

    std::string_view key;
    std::vector<Attribute> attributes;
    // Answers the script data, or for a key that begins with "." the whole answer. Says no by raising a Refusal.
    Json (*run)(Call&);
    Access access = Access::Session;
    size_t mostBytes = kMaxRequestBytes;
    // A slow hash that must be there before the rule runs, as `hashedPassword`; null when this request needs none.
    // Others wait for it, so this also refuses what would be refused anyway.
    std::shared_ptr<PasswordJob> (*password)(World&, const Caller&, const Json& attributes) = nullptr;
    bool checksPassword = false;  // whoever guesses is slowed down
};

// One file of server/rules/. See docs/backend.md.
struct Feature {
    std::string_view name;
    std::vector<Rule> rules = {};
    std::vector<Sql> tables = {};    // steps that only ever get more: their number is the tables' version
    std::string_view dataFile = {};  // in content/server/, without extension
    void (*checkData)(const DataCheck& file, const GameData& data) = nullptr;

    // In the transaction of what has happened: what they write and push belongs to it, and what they raise undoes it.
    void (*addToInventory)(Turn&, const Player&, Json& inventory) = nullptr;
    void (*onNewPlayer)(Turn&, Player&) = nullptr;
    void (*onRankChanged)(Turn&, Player&) = nullptr;
    void (*onNewCard)(Turn&, Player&, const CardDefinition&) = nullptr;  // the first copy of it
    // For each person who fought: counters and rank points are the new ones already. What it adds to the result goes
    // with the push "matchResult", which who left early doesn't get.
    void (*onBattleSettled)(Turn&, Player&, const SettledBattle&, Json& matchResult) = nullptr;

    // In no transaction: make a Turn to write. What they raise is logged, and all else goes on.
    void (*onStart)(World&) = nullptr;  // all tables are there, and nobody is connected. What it raises ends the start
    void (*onPlayerGone)(World&, const std::string& playerId) = nullptr;  // his last connection has ended or signed out
    void (*onTick)(World&) = nullptr;                                     // often, also when nothing happens
};

std::vector<Feature>& Features();  // the list is in server/rules/features.cpp; a test may add one of its own
const Rule* FindRule(std::string_view key);

// The data of all features. Each raises std::runtime_error with a line for every fault.
GameData LoadGameData(const std::filesystem::path& contentFolder);
GameData CheckedGameData(DataFiles files);

}  // namespace server
