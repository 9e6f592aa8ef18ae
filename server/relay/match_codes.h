#pragma once

// The game's real-time messages. Their keys are in docs/backend.md.
namespace server::MatchCode {

inline constexpr int ReadyToStart = 1000;
inline constexpr int Command = 1001;
inline constexpr int ClientState = 1002;
inline constexpr int SyncCheck = 1003;
inline constexpr int DesyncInfo = 1004;
inline constexpr int FinishGame = 1005;
inline constexpr int LoadingProgress = 1006;
inline constexpr int AllPlayersReady = 1100;
inline constexpr int ServerTick = 1101;
inline constexpr int PlayerKicked = 1102;
inline constexpr int Desync = 1103;
inline constexpr int ClientGameInit = 2000;
inline constexpr int ServerGameInit = 2100;
inline constexpr int PingRequest = 9000;
inline constexpr int PingResponse = 9001;
inline constexpr int TestUdp = 9002;
inline constexpr int SupportsUdp = 9003;
inline constexpr int AllPlayersConnected = 9100;

}  // namespace server::MatchCode
