#include "game/online/matchmaking/matchmaking_types.h"

#include "game/audio/reactions/reaction_types.h"
#include "game/match/flow/game_manager.h"
#include "game/online/matchmaking/game_server_real_time.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/online/matchmaking/online_match_link.h"
#include "game/online/providers/provider_types.h"
#include "game/online/realtime/disconnect_logger_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/model_types.h"
#include "game/player/model/player_manager.h"

void RegisterMatchmakingTypes() {
    using engine::TypeRegistry;
    RegisterAudioReactionTypes();
    RegisterOnlineProviderTypes();
    RegisterPlayerModelTypes();
    TypeRegistry::Add<DisconnectLoggerProvider>();
    TypeRegistry::Add<GameServerRealTime>();
    TypeRegistry::Add<MatchmakingManager>();
    TypeRegistry::Add<OnlineMatchLink>();
}

void StartOnlineServices() {
    GameServerBackend::CreateInstance();
    PlayerManager::CreateInstance();
    GameServerRealTime::CreateInstance();
    GameManager::CreateInstance();
    OnlineMatchLink::CreateInstance();
    MatchmakingManager::CreateInstance();
}
