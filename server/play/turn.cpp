#include "server/play/turn.h"

#include <chrono>
#include <utility>

#include "services/crypto.h"

namespace server {

World::World(Settings settings, GameData data, MatchRooms& rooms, RoomListener& roomListener)
    : settings(std::move(settings)),
      data(std::move(data)),
      database(this->settings.database),
      rooms(rooms),
      roomListener(roomListener),
      random(std::hash<std::string>{}(NewId())),
      runId(NewId()) {}

int64_t World::Now() {
    using namespace std::chrono;
    const int64_t clock =
        settings.clock ? settings.clock() : duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
    return time.At(clock + clockShift);
}

int64_t World::SteadyNow() const {
    using namespace std::chrono;
    return settings.steadyClock ? settings.steadyClock()
                                : duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

int64_t World::Random(int64_t least, int64_t most) {
    return std::uniform_int_distribution<int64_t>(least, most)(random);
}

void World::Log(std::string_view line) const {
    if (settings.log) settings.log(line);
}

bool World::HasChanged(const std::string& what, std::string now) {
    const auto [seen, isFirst] = lastSeen.try_emplace(what, now);
    return !isFirst && std::exchange(seen->second, now) != now;
}

std::string NewId() {
    return services::RandomHex(12);
}

Turn::Turn(World& world, std::string answeredUserId)
    : world(world),
      database(world.database),
      data(world.data),
      now(world.Now()),
      m_transaction(database),
      m_changesBefore(database.ChangesSoFar()),
      m_answeredUserId(std::move(answeredUserId)) {}

void Turn::Push(std::string userId, std::string extCode, Json payload) {
    AfterCommit([&callers = world.callers, userId = std::move(userId), extCode = std::move(extCode),
                 payload = std::move(payload)] { callers.Push(userId, extCode, payload); });
}

bool Turn::AddToAnswer(std::string_view userId, std::string_view payload, Json value) {
    if (userId.empty() || userId != m_answeredUserId) return false;
    m_addedToAnswer[payload] = std::move(value);
    return true;
}

void Turn::Commit() {
    // One by one, since each may ask for others.
    while (!m_beforeCommit.empty()) m_beforeCommit.extract(m_beforeCommit.begin()).mapped()();
    if (database.ChangesSoFar() != m_changesBefore) world.time.Keep(database);
    m_transaction.Commit();
    for (const auto& step : m_afterCommit) step();
}

}  // namespace server
