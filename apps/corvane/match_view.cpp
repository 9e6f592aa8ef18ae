#include "apps/corvane/match_view.h"

#include <chrono>
#include <cstdio>
#include <thread>
#include <utility>

#include "engine/content/content.h"
#include "engine/shown/renderer.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"
#include "game/match/offline/offline_match.h"
#include "game/platform/performance/performance_manager.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/match_player.h"

namespace {

// Whatever is drawn in materials/side shows whose it is. Entities are used again by the other side, so every frame.
class SideColours {
public:
    SideColours() : m_ally(Load("materials/side_ally")), m_enemy(Load("materials/side_enemy")) {}

    void Show() const {
        const LockstepManager& simulation = *LockstepManager::Instance();
        if (!simulation.EntityManager()) return;
        for (const LockstepEntity* entity : simulation.EntityManager()->GetEntities()) {
            if (!entity->Player()) continue;
            engine::Material* const colour = entity->Player()->IsLocalPlayer() ? m_ally : m_enemy;
            for (engine::MeshRenderer* part : entity->sceneObject().GetComponentsBelow<engine::MeshRenderer>()) {
                Paint(*part, colour);
            }
        }
    }

private:
    static engine::Material* Load(std::string_view path) {
        return dynamic_cast<engine::Material*>(engine::Content::Load(path));
    }
    static void Paint(engine::MeshRenderer& part, engine::Material* colour) {
        constexpr std::size_t c_sideMaterial = 1;
        std::vector<engine::Ref<engine::Material>> materials = part.SharedMaterials();
        if (materials.size() <= c_sideMaterial || materials[c_sideMaterial].Get() == colour) return;
        materials[c_sideMaterial] = colour;
        part.SetSharedMaterials(std::move(materials));
    }

    engine::Material* m_ally;
    engine::Material* m_enemy;
};

void ShowArena(OfflineMatch& match) {
    engine::Loop::Join(engine::FrameStep::LateUpdate, [colours = SideColours()] { colours.Show(); });
    match.ShowArena();
}

// The window first: the level depends on what draws it.
void StartDrawing(const engine::WindowOptions& window, const std::string& quality) {
    engine::Window::Open(window);
    PerformanceManager::StartForDrawing(engine::EnumFromName<PerformanceConfigType>(quality));
}

}  // namespace

bool WatchMatch(OfflineMatch& match, const std::string& quality) {
    if (!engine::Window::HasDisplay()) {
        std::printf("No display: the match runs without a window.\n");
        return true;
    }
    StartDrawing({}, quality);
    ShowArena(match);
    using Clock = std::chrono::steady_clock;
    Clock::time_point last = Clock::now();
    for (bool goesOn = true; goesOn;) {
        if (const int rate = engine::Clock::TargetFrameRate(); rate > 0) {
            std::this_thread::sleep_until(last + std::chrono::nanoseconds(std::chrono::seconds(1)) / rate);
        }
        const Clock::time_point begin = std::exchange(last, Clock::now());
        goesOn = match.RunFrame(std::chrono::duration<double>(last - begin).count());
        if (engine::Loop::QuitRequested()) return false;
    }
    return true;
}

void SaveMatchPicture(OfflineMatch& match, int second, const std::string& file, const std::string& quality) {
    ShowArena(match);
    const int frame = second * LockstepManager::c_fps;
    while (LockstepManager::Instance()->CurrentFrame() < frame) {
        if (!match.RunFrame(OfflineMatch::c_frameSeconds)) throw engine::Error("the match ends before that second");
    }
    StartDrawing({.offscreen = true}, quality);
    match.RunFrame(OfflineMatch::c_frameSeconds);
    engine::Window::TakePicture().SavePng(file);
}
