#pragma once

#include <optional>
#include <string>

#include "game/core/services/singleton.h"
#include "game/online/matchmaking/matchmaking_surroundings.h"
#include "game/online/realtime/real_time_session.h"

// The game's real-time session. While the server's switch for it is on, a search also tells which content the player
// has.
class GameServerRealTime : public QM::Singleton<GameServerRealTime>, public GameServerRealTime_QM {
public:
    static void Describe(engine::TypeBuilder<GameServerRealTime>& type);
    static constexpr int c_approxDownloadSize = 25;  // megabytes

    void BeginMatchmaking(const std::string& matchShortCode, const std::string& matchGroup) override;
    void BeginMatchmaking(const BaseRequest& matchmakingRequest, const std::string& matchShortCode,
                          const std::string& matchGroup, int type, const std::string& eventInstanceID,
                          ResponseConsumer customResponseCallback, const std::optional<BundleBits>& customDeckInfo);

    // Starts the download of what the equipped deck lacks. False, with a dialog, when there is no room for it.
    bool CheckBundlesForOwnDeck();

    ~GameServerRealTime() override;
    void OnCreated() override;
    void OnUpdate() override { Update(); }

private:
    engine::Object& Life() override { return *this; }
    void OnBeginMatchmakingResponse(const services::BackendAnswer& response) override;
    services::BackendRequest CancelRequest(const Search& search) const override;
    void OnCancelMatchmakingResponse(const services::BackendAnswer& response) override;
};
