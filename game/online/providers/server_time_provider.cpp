#include "game/online/providers/server_time_provider.h"

#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/requests/server_time.h"

namespace {

struct GetServerTimeRequest : BaseRequest {
    GetServerTimeRequest() : BaseRequest("GetServerTime") {}
};

struct ServerClockReading {
    void Fields(RecordFields& field) { field("serverTime", serverTime)("clientOffset", clientOffset); }
    std::int64_t serverTime = 0;  // Unix milliseconds
    float clientOffset = 0;       // hours
};

void OnServerClockRead(const services::BackendAnswer& answer) {
    const auto reading = ScriptDataOf<ServerClockReading>(answer);
    if (!reading) return;
    ServerTime::SetServerTime(reading->serverTime);
    ServerTime::SetClientOffset(reading->clientOffset);
}

}  // namespace

void ServerTimeProvider::Describe(engine::TypeBuilder<ServerTimeProvider>& type) {
    type.Class<Provider>("ServerTimeProvider");
}

bool ServerTimeProvider::ShouldRun() const {
    return ServerTime::IsServerRefreshRequired() && ClientCompatibilityProvider::IsAuthenticatedAndCompatible();
}

void ServerTimeProvider::BeginPerformOperation() {
    GSRequestTracker::Send(GetServerTimeRequest(), OnServerClockRead, true, 100);
}
