#include "server/relay/recording.h"

namespace server {

using services::Json;

Recording::Recording(const RoomOrder& order, std::int64_t utcMilliseconds) {
    Json settings = Json::Parse(order.gameSettingsJson).value_or(Json::Object());
    settings["matchType"] = order.matchType;
    settings["sessionId"] = order.sessionId;
    for (size_t i = 0; i < m_players.size(); ++i) {
        m_players[i] = Json::Parse(order.participants[i].playerJson).value_or(Json::Object());
    }
    m_document = Json::Object({{"gameSettings", settings},
                               {"playerData", Json::Object()},
                               {"commands", Json::Array()},
                               {"syncChecks", Json::Array()},
                               {"unitDefsId", order.unitDefinitionsRevision},
                               {"sessionId", order.sessionId},
                               {"timeStampStarted", utcMilliseconds},
                               {"matchId", order.matchId}});
}

void Recording::AddCommand(const services::NetData& command) {
    Json& entry = m_document["commands"].Add(Json::Object());
    const auto number = [&](const char* name, int key) {
        if (command.GetInt(key) != 0) entry[name] = command.GetInt(key);
    };
    const auto text = [&](const char* name, int key) {
        if (!command.GetText(key).empty()) entry[name] = command.GetText(key);
    };
    number("xfr", 1);
    number("ent", 3);
    text("act", 4);
    text("uid", 5);
    text("arg", 6);
    number("tx", 7);
    number("ty", 8);
}

void Recording::AddHashes(int frame, const std::array<std::int32_t, 2>& hashes) {
    Json& checks = m_document["syncChecks"];
    const Json check = Json::Object({{"f", frame}, {"h", Json::Object({{"1", hashes[0]}, {"2", hashes[1]}})}});
    const bool isDesync = hashes[0] != hashes[1];
    if (isDesync && checks.Items().empty()) checks.Add(check);  // playback never compares the first
    checks.Add(check);
}

std::string Recording::Finish(const Ending& ending) {
    for (size_t i = 0; i < m_players.size(); ++i) m_players[i]["score"] = ending.scores[i];
    m_document["playerData"]["players"] = Json::Array({m_players[0], m_players[1]});
    m_document["winnerPeerId"] = ending.winnerPeerId;
    m_document["numSimulatedFrames"] = ending.frames;
    m_document["desynced"] = ending.desynced ? 1 : 0;
    return m_document.ToText();
}

}  // namespace server
