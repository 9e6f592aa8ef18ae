#pragma once

#include <cstdint>
#include <source_location>

#include "engine/base/process_state.h"
#include "engine/types/event.h"
#include "services/backend/messages.h"
#include "services/backend/packet.h"

namespace services {

// All that passes between the game and its servers, for tools that watch the line. Passwords and tokens are in it:
// whoever keeps or shows any of this masks them first.
struct Traffic {
    enum class PacketDirection { Unknown, Outgoing, Incoming };

    static Traffic& Instance() { return engine::ProcessState<Traffic>(); }

    // A request that is sent again keeps its number. The place is that of the call.
    engine::Event<std::int64_t, const BackendRequest&, const std::source_location&> requestSent;
    engine::Event<std::int64_t, const BackendAnswer&> requestAnswered;
    engine::Event<const Json&> pushReceived;  // the whole message
    engine::Event<const Packet&, PacketDirection> packetPassed;
};

}  // namespace services
