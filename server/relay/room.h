#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "server/allowance.h"
#include "server/match_rooms.h"
#include "server/relay/recording.h"
#include "services/backend/packet.h"

namespace server {

// One match on the relay: its clock, the order of its commands, and who won. It simulates nothing. Players are named by
// their place in the order's participants; times are milliseconds of a clock that never goes back.
class Room {
public:
    // None of these may call back into the room.
    struct Outlets {
        std::function<void(int place, const services::Packet&)> send;
        std::function<void(int place)> disconnect;
        std::function<void(const RoomOutcome&)> settle;  // exactly once
    };

    Room(RoomOrder order, Outlets outlets, std::int64_t now, std::int64_t utcMilliseconds);

    bool Enter(int place, std::int64_t now);  // false when that player was here before
    void Receive(int place, const services::Packet& packet, std::int64_t now);
    void Leave(int place, std::int64_t now);  // or is dropped, or won't come
    bool HasWaitedInVain(int place, std::int64_t now) const;
    void Tick(std::int64_t now);

    bool IsClosed() const { return m_phase == Phase::Closed; }
    const RoomOrder& Order() const { return m_order; }

private:
    enum class Phase { Gathering, Introducing, Loading, Playing, Afterwards, Closed };
    struct Report {
        int winnerPeerId;
        int ownScore;
        int otherScore;
        int frame;
    };
    struct Player {
        enum class Presence { Expected, Here, Gone };
        bool IsHere() const { return presence == Presence::Here; }

        Presence presence = Presence::Expected;
        bool sendsUnreliably = false;
        bool introduced = false;
        std::optional<std::string> readyWith;  // its versions
        int frame = 0;
        std::int64_t stalledFor = 0;  // what he has kept up since makes it less
        int leftInFrame = 0;
        bool keptFromStarting = false;  // the match
        Allowance commands{5, 20};
        bool sentDesyncInfo = false;
        std::optional<Report> report;
    };

    void Handle(int place, const services::Packet& packet);
    void PassOn(int place, const services::Packet& packet);
    void OnGameInit(Player& player);
    void OnReady(Player& player, const services::NetData& data);
    int VersionError(const std::string& versions) const;
    bool HasWaitedLongEnough(int place) const;  // before the start
    void OnCommand(int place, const services::NetData& data);
    void OnSyncCheck(int place, const services::NetData& data);
    void OnFinish(Player& player, const services::NetData& data);

    void RunClock();
    std::optional<int> AdvanceClock();  // who stalls it
    void AnnounceFrame(int stallingPeerId);
    void Drop(int place);
    void SettleIfReported();
    void WinIfAlone(int place);
    void Settle(RoomOutcome::Kind kind, Recording::Ending ending);
    bool HasLeftEarly(int place) const;
    void Close();

    int PeerId(int place) const { return m_order.participants[place].peerId; }
    void Send(int place, const services::Packet& packet);
    void SendToBoth(const services::Packet& packet);

    RoomOrder m_order;
    Outlets m_outlets;
    Recording m_recording;
    std::array<Player, 2> m_players;
    Phase m_phase = Phase::Gathering;
    std::int64_t m_now;
    std::int64_t m_openedAt;
    std::int64_t m_settledAt = 0;

    double m_framesPerTick;
    std::int64_t m_nextTickAt = 0;
    int m_ticksRun = 0;  // without those at which the clock stood
    int m_frame = 0;     // the last one announced
    int m_lastCommandIndex = 0;

    std::map<int, std::array<std::optional<std::int32_t>, 2>> m_hashes;  // by frame
    int m_lastMatchingFrame = 0;
    bool m_desynced = false;
};

}  // namespace server
