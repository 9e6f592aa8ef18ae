#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/match/flow/match_configuration.h"
#include "game/sim/sync/net_message.h"

enum class GameManagerNetMessageOpCodes {
    ClientGameInit = 2000,
    ClientEmote = 2099,  // kept free: emotes travel as commands
    ServerGameInit = 2100,
};

// Tells the relay server which match this client expects.
class NetMessageClientGameInit : public NetMessage {
public:
    static constexpr int UniqueMessageOpCode = static_cast<int>(GameManagerNetMessageOpCodes::ClientGameInit);
    NetMessageClientGameInit() : NetMessage(UniqueMessageOpCode) {}
    void Pack(NetData& data) const override;

    std::string m_arenaOverride;  // an environment; "": none
    MatchConfiguration::MatchType m_matchType = MatchConfiguration::MatchType::Invalid;
    std::string m_eventInstanceId;
};

// The server's answer, alike for both clients: who plays with which deck, and the settings of the match.
class NetMessageServerGameInit : public NetMessage {
public:
    static constexpr int UniqueMessageOpCode = static_cast<int>(GameManagerNetMessageOpCodes::ServerGameInit);
    NetMessageServerGameInit() : NetMessage(UniqueMessageOpCode) {}
    NetMessageServerGameInit(std::string gameJson, std::string playersJson)
        : NetMessage(UniqueMessageOpCode), m_gameJSON(std::move(gameJson)), m_playersJSON(std::move(playersJson)) {}
    static std::shared_ptr<NetMessage> Unpack(const NetData& data);

    std::string m_gameJSON;
    std::string m_playersJSON;
};
