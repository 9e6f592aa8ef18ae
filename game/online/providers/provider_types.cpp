/*
 * Adds the classes of the session and then those of the online providers to the engine's type
 * registry, one explicit call for each class. Nothing here discovers classes by itself, so a new
 * provider of this layer needs its own include and its own line.
 */
#include "game/online/providers/provider_types.h"

#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/providers/server_connection_provider.h"
#include "game/online/providers/server_maintenance_provider.h"
#include "game/online/providers/server_time_provider.h"
#include "game/online/session/login/login_provider.h"
#include "game/online/session/server_message_provider.h"
#include "game/online/session/servers.h"
#include "game/ui/ui_types.h"

void RegisterOnlineProviderTypes() {
    using engine::TypeRegistry;
    // The layer below goes first, so whoever calls this function needn't register the UI types
    // separately.
    RegisterUITypes();

    TypeRegistry::Add<BackEndInstantiate>();
    TypeRegistry::Add<GameServerBackend>();
    TypeRegistry::Add<GameServerManager>();
    TypeRegistry::Add<LoginProvider>();
    TypeRegistry::Add<S3FileRetriever>();
    TypeRegistry::Add<S3Settings>();
    TypeRegistry::Add<ServerMessageProvider>();
    TypeRegistry::Add<Servers>();

    TypeRegistry::Add<ClientCompatibilityProvider>();
    TypeRegistry::Add<GameConfigurationProvider>();
    TypeRegistry::Add<PropertyProvider>();
    TypeRegistry::Add<ServerConnectionProvider>();
    // Its Describe is defined in the source file of ServerConnectionProvider.
    TypeRegistry::Add<ServerDestinationProvider>();
    TypeRegistry::Add<ServerMaintenanceProvider>();
    TypeRegistry::Add<ServerTimeProvider>();
    TypeRegistry::Add<TrackedResponsesProvider>();
}
