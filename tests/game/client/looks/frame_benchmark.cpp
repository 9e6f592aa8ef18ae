/*
 * Builds one crowded battle for each level and then only draws it, so that the frames compared
 * show the same scene. Every round draws the full picture, the picture at the Low level, and one
 * picture for each entry of c_shares with that part switched off. BattleFrame keeps the smallest
 * figure under each name and turns these into counters once the rounds are over. The settings are
 * global, so Draw sets them up anew each time before it switches something off.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <map>

#include "engine/device/render_settings.h"
#include "engine/objects/layers.h"
#include "engine/window/frame_views.h"
#include "engine/window/window.h"
#include "game/camera/post/post_fx_manager.h"
#include "game/match/surroundings/match_units.h"
#include "game/platform/performance/performance_manager.h"
#include "tests/game/client/camera/watched_battle.h"

// What it costs to draw a battle of 60 units at each graphics level, and how much of that each effect takes. The frames
// to be compared take turns, and the fastest of each counts. Shares are of the work of all processors together: that
// holds where they do the drawing, and on a busy machine too.

namespace {

using engine::RenderSettings;

// Something that can be switched off for one frame.
struct Share {
    // Also the key under which the fastest time is kept, so it must be unique and differ from
    // "waited", "whole" and "at Low".
    const char* name;
    std::function<void()> switchOff;
};

struct Cost {
    double waited;  // milliseconds
    double worked;  // by all threads
};

class CrowdedBattle : public WatchedBattle {
public:
    CrowdedBattle() : WatchedBattle({}) {
        RunPastIntro();
        for (int i = 0; i < 60; ++i) {
            // Thirty units a side, in six rows of five. Unit 0 stands at x = 6, z = -3 and unit 59
            // at x = 14, z = 13, and no two share a place.
            const int side = i % 2, z = (3 + i / 10 * 2) * (side == 0 ? -1 : 1);
            const Player& owner = *(side == 0 ? Match().GetLocalPlayer() : Match().GetRemotePlayer());
            const FixedVec3 place{Fixed::CreateFromInt(6 + i / 2 % 5 * 2), Fixed(), Fixed::CreateFromInt(z)};
            Match().GetUnitLoader()->SpawnUnit("uFootman", owner.Deck(), place, EntitySpawnType::Default, -1, nullptr,
                                               nullptr);
        }
        Run(4);
        engine::Window::Open({.offscreen = true});
        // The battle's own profile, remembered before Draw puts copies in its place.
        m_profile = Post().Profile();
    }
    ~CrowdedBattle() override { engine::Window::Close(); }

    Cost Draw(PerformanceConfigType level, const std::function<void()>& switchOff = nullptr) {
        PerformanceManager::StartForDrawing(level);
        // A copy, because some of the switches write to the current profile and would otherwise
        // spoil all later frames.
        PostFXProfile& profile = engine::Instantiate(*m_profile);
        Post().SwitchProfile(&profile, 0);
        Post().SetEnable(true);
        // Brings back what the "units" switch may have taken away in an earlier frame. The two
        // keywords below are set for the same reason.
        Eye().layers |= engine::LayerMask(engine::LayerByName("Units"));
        engine::SetGlobalKeyword("QM_VERTEXFOG", true);
        engine::SetGlobalKeyword("QM_VERTEXLIT", true);
        // Has to come after the set-up above, which would undo it.
        if (switchOff) switchOff();
        engine::DrawFrame();  // makes what these settings need
        // std::clock counts the processor time of the whole process, the steady clock the time
        // that passes. With several threads at work the first can be the greater.
        const std::clock_t worked = std::clock();
        const auto begin = std::chrono::steady_clock::now();
        engine::DrawFrame();
        return {std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count(),
                1000.0 * static_cast<double>(std::clock() - worked) / CLOCKS_PER_SEC};
    }

    static PostFXManager& Post() { return *Eye().GetComponent<PostFXManager>(); }

private:
    PostFXProfile* m_profile;
};

// None of these puts back what it changes; that is left to the next Draw. They overlap, since "all
// post" includes bloom and grading, so the shares don't add up to 100.
const Share c_shares[] = {
    {"samples", [] { RenderSettings::Current().samples = 1; }},
    {"shadows", [] { RenderSettings::Current().shadowMapSize = 0; }},
    {"by pixel", [] { RenderSettings::Current().shaderDetail = RenderSettings::c_lightByVertex; }},
    {"fog", [] { engine::SetGlobalKeyword("QM_VERTEXFOG", false); }},
    {"lights", [] { engine::SetGlobalKeyword("QM_VERTEXLIT", false); }},
    {"units", [] { CrowdedBattle::Eye().layers &= ~engine::LayerMask(engine::LayerByName("Units")); }},
    {"bloom", [] { CrowdedBattle::Post().Profile()->m_bloomEnabled = false; }},
    {"grading", [] { CrowdedBattle::Post().Profile()->m_lutTexture = nullptr; }},
    {"all post", [] { CrowdedBattle::Post().SetEnable(false); }},
};

void BattleFrame(benchmark::State& state) {
    const auto level = static_cast<PerformanceConfigType>(state.range(0));
    CrowdedBattle battle;
    std::map<std::string, double> fastest;
    const auto note = [&](const char* name, double milliseconds) {
        // The first figure under a name is stored as it is, and later ones can only lower it.
        double& least = fastest.try_emplace(name, milliseconds).first->second;
        least = std::min(least, milliseconds);
    };
    for (auto _ : state) {
        const Cost whole = battle.Draw(level);
        // Only the full picture counts as the time of the round. The benchmark wants seconds, and
        // UseManualTime below makes it use this figure.
        state.SetIterationTime(whole.waited / 1000);
        note("waited", whole.waited);
        note("whole", whole.worked);
        note("at Low", battle.Draw(PerformanceConfigType::Low).worked);
        for (const Share& share : c_shares) note(share.name, battle.Draw(level, share.switchOff).worked);
    }
    const double whole = fastest["whole"];
    state.SetLabel(std::string(engine::EnumName(level)));
    state.counters["fastest ms"] = fastest["waited"];
    state.counters["work ms"] = whole;
    state.counters["times Low"] = whole / fastest["at Low"];
    for (const Share& share : c_shares) {
        // If the whole takes 20 ms and the frame without bloom 15, bloom's share is 100 * (1 -
        // 0.75) = 25. Noise can push a small share below zero.
        state.counters[std::string(share.name) + " %"] = std::round(100 * (1 - fastest[share.name] / whole));
    }
}
BENCHMARK(BattleFrame)->DenseRange(0, 4)->Iterations(6)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
