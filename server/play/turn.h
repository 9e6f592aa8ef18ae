#pragma once

#include <exception>
#include <functional>
#include <map>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "server/data/game_data.h"
#include "server/play/callers.h"
#include "server/play/guild_list.h"
#include "server/play/lobby.h"
#include "server/play/server_time.h"
#include "server/store/database.h"

namespace server {

// All that the rules work on.
struct World {
    World(Settings settings, GameData data, MatchRooms& rooms, RoomListener& roomListener);

    int64_t Now();
    int64_t SteadyNow() const;                    // for how long something took: the date may be set meanwhile
    int64_t Random(int64_t least, int64_t most);  // for the game's choices; ids and secrets come from NewId
    template <class List>
    const auto& AnyOf(const List& list) {  // which has any
        return list[static_cast<size_t>(Random(0, std::ssize(list) - 1))];
    }
    void Log(std::string_view line) const;
    // Whether it reads otherwise than when it was last asked: for what connected clients must hear of. The first time
    // never counts.
    bool HasChanged(const std::string& what, std::string now);

    const Settings settings;
    GameData data;
    Database database;
    Callers callers;
    Lobby lobby;
    std::vector<ListedGuild> guilds;  // all, the best first: server/rules/guilds/list.h keeps them so
    MatchRooms& rooms;
    RoomListener& roomListener;
    std::mt19937_64 random;
    int64_t clockShift = 0;
    ServerTime time;
    std::map<std::string, std::string> lastSeen;  // by HasChanged
    std::set<std::string> changedFiles;           // data that a lever has changed; who tells clients takes it out
    const std::string runId;                      // tells this run's connections from those of earlier ones
};

std::string NewId();

// Why a rule says no. Raising it undoes all that the rule did.
struct Refusal : std::exception {
    explicit Refusal(std::string_view code) : error(Json::Object({{"error", code}})) {}
    const char* what() const noexcept override { return error["error"].AsString().c_str(); }  // where nobody has asked

    Json error;
    Json scriptData;
};

// One transaction, and what may happen only once it is on disk.
class Turn {
public:
    explicit Turn(World& world, std::string answeredUserId = {});

    void Push(std::string userId, std::string extCode, Json payload);
    // Adds to the answer of this player's request what concerns another part of the client than the one that asked.
    // False: the turn answers no request of his.
    bool AddToAnswer(std::string_view userId, std::string_view payload, Json value);
    // Runs last in the transaction, one step for each name and in their order: what several rules may have changed is
    // told together.
    void BeforeCommit(std::string name, std::function<void()> step) {
        m_beforeCommit[std::move(name)] = std::move(step);
    }
    void CancelBeforeCommit(const std::string& name) { m_beforeCommit.erase(name); }
    // What lives in memory is changed here, so that a rule that fails changes nothing.
    void AfterCommit(std::function<void()> step) { m_afterCommit.push_back(std::move(step)); }
    void Commit();
    const Json& AddedToAnswer() const { return m_addedToAnswer; }  // by payload

    World& world;
    Database& database;
    const GameData& data;
    const int64_t now;

private:
    Database::Transaction m_transaction;
    const int m_changesBefore;
    const std::string m_answeredUserId;
    Json m_addedToAnswer;
    std::map<std::string, std::function<void()>> m_beforeCommit;
    std::vector<std::function<void()>> m_afterCommit;
};

}  // namespace server
