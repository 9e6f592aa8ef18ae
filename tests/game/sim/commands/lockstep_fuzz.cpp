// lockstep_fuzz [seconds] [seed]: plays broken replays and broken messages from the network until the time is over.
// Whatever they hold, an error may at most be raised and told; anything else ends the program.

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "game/core/data/json.h"
#include "game/sim/replay/replay.h"
#include "tests/game/sim/test_match.h"
#include "tests/game/sim/test_session.h"

namespace {

using Code = LockstepNetMessageOpCodes;

constexpr const char* c_replay = R"({"gameSettings":{"rngSeed":7,"matchTier":1},"playerData":{"players":[
    {"peerId":1,"playerId":"a","deck":{"general":{"unitId":"g","unitLevel":2},"units":[{"unitId":"u","unitLevel":3}]}},
    {"peerId":2,"deck":{"general":{"unitId":"g"},"units":[]}}]},
    "commands":[{"xfr":9,"ent":1,"act":"em","arg":"x","tx":-5,"ty":4096},{"xfr":12,"ent":2,"act":"c0"}],
    "syncChecks":[{"f":15,"h":{"1":5,"2":5}},{"f":30,"h":{"1":7}}],"unitDefsId":3})";
constexpr const char* c_pieces[] = {"{",  "}",          "[",          "]",    ",",   "null",
                                    "-1", "2147483647", "4294967296", "\"\"", "1.5", "[]"};

class Fuzzer {
public:
    explicit Fuzzer(unsigned seed) : m_random(seed) {}

    void BreakReplay() {
        std::string text = c_replay;
        for (std::size_t changes = Below(4) + 1; changes > 0; --changes) {
            const std::size_t at = Below(text.size());
            text.replace(at, Below(8), c_pieces[Below(std::size(c_pieces))]);
        }
        try {
            GameReplay replay(std::make_shared<QM::QMDataObject>(std::string_view(text)));
            if (replay.IsValid()) Play(LockstepManager::Mode::Replay, &replay);
        } catch (const engine::Error&) {
        }
    }

    void BreakMessages() {
        TestSession session;
        m_session = &session;
        Play(LockstepManager::Mode::Multiplayer, nullptr);
        m_session = nullptr;
    }

private:
    void Play(LockstepManager::Mode mode, GameReplay* replay) {
        TestMatch match;
        match.replay = replay;
        match.Start(mode);
        match.SpawnWanderers(4);
        for (int frame = 0; frame < 40; ++frame) {
            if (m_session) SendSomething();
            engine::Loop::RunFrame(0.04);
        }
        match.Manager().Shutdown();
    }

    void SendSomething() {
        constexpr Code codes[] = {Code::LockstepReadyToStart,    Code::LockstepCommand,
                                  Code::LockstepClientState,     Code::LockstepSyncCheck,
                                  Code::LockstepFinishGame,      Code::LockstepLoadingProgress,
                                  Code::LockstepAllPlayersReady, Code::LockstepServerTick,
                                  Code::LockstepPlayerKicked,    Code::LockstepDesync};
        NetData data;
        for (int key = 1; key <= 8; ++key) {
            switch (Below(4)) {
                case 0:
                    break;
                case 1:
                    data.SetText(key, c_pieces[Below(std::size(c_pieces))]);
                    break;
                case 2:
                    data.SetInt(key, static_cast<std::int32_t>(Below(60)));
                    break;
                default:
                    data.SetInt(key, static_cast<std::int32_t>(m_random()));
                    break;
            }
        }
        m_session->Receive(static_cast<int>(codes[Below(std::size(codes))]), data, static_cast<int>(Below(3)));
        if (Below(4) != 0) return;
        std::vector<std::uint8_t> bytes =
            m_session->sentBinary.empty() ? std::vector<std::uint8_t>(Below(64)) : m_session->sentBinary.back();
        if (!bytes.empty()) bytes[Below(bytes.size())] = static_cast<std::uint8_t>(m_random());
        bytes.resize(Below(3) == 0 ? Below(bytes.size() + 1) : bytes.size());
        m_session->ReceiveBinary(Code::LockstepDesyncInfo, bytes);
    }

    std::size_t Below(std::size_t end) { return std::uniform_int_distribution<std::size_t>(0, end - 1)(m_random); }

    std::mt19937 m_random;
    TestSession* m_session = nullptr;
};

}  // namespace

int main(int argc, char** argv) {
    const double seconds = argc > 1 ? std::atof(argv[1]) : 60;
    Fuzzer fuzzer(argc > 2 ? static_cast<unsigned>(std::atoi(argv[2])) : 1);
    engine::SetLogSink([](engine::LogLevel, std::string_view) {});
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    int rounds = 0;
    for (; std::chrono::steady_clock::now() < end; ++rounds) {
        fuzzer.BreakReplay();
        fuzzer.BreakMessages();
        engine::ResetProcess();
        engine::SetLogSink([](engine::LogLevel, std::string_view) {});
    }
    std::printf("%d replays and %d sessions\n", rounds, rounds);
}
