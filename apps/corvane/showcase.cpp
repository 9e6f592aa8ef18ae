/*
 * Runs a small scene whose own components turn objects and print their places. RunShowcase sets up
 * the game core, opens a window if there is a display, loads the scene and hands control to the
 * frame loop. From there Spinner works in each update and Reporter in a routine, which also ends
 * the loop when no window is open.
 */
#include "apps/corvane/showcase.h"

#include <cstdio>

#include "engine/objects/scene.h"
#include "engine/shown/particle_system.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"
#include "game/core/core.h"
#include "game/core/text.h"

namespace {

// Turns its object about the vertical.
class Spinner : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Spinner>& type) {
        type.Class<engine::Component>("Spinner");
        type.Field("m_turnsPerSecond", &Spinner::m_turnsPerSecond);
    }
    void OnUpdate() override {
        // With the default 0.1 turns and a frame of 1/60 s this is 0.6 degrees, so the speed does
        // not depend on the frame rate.
        const float degrees = 360 * m_turnsPerSecond * engine::Clock::DeltaTime();
        // The new turn stands on the left and so comes last: it goes about the parent's vertical,
        // even when the object itself is tilted.
        transform().SetLocalRotation(engine::Quat::AngleAxis(degrees, {0, 1, 0}) * transform().LocalRotation());
    }

private:
    float m_turnsPerSecond = 0.1f;
};

// Tells once a second where things are.
class Reporter : public engine::Component {
public:
    // Nothing in the class sets the watched objects or the sparks, so they have to come in through
    // these described fields.
    static void Describe(engine::TypeBuilder<Reporter>& type) {
        type.Class<engine::Component>("Reporter");
        type.Field("m_watched", &Reporter::m_watched);
        type.Field("m_sparks", &Reporter::m_sparks);
        type.Field("m_seconds", &Reporter::m_seconds);
    }
    void OnStarted() override { StartRoutine(Report()); }

private:
    engine::Routine Report() {
        for (int second = 1; second <= m_seconds; ++second) {
            // Waits before it prints, so the first line shows the state after one second.
            co_await engine::Seconds{1};
            std::printf("%2d s  %zu sparks", second, m_sparks->Particles().size());
            for (const engine::Ref<engine::Transform>& watched : m_watched) {
                const engine::Vec3 place = watched->Position();
                std::printf("   %s (%5.2f, %5.2f, %5.2f)", watched->Name().c_str(), place.x, place.y, place.z);
            }
            std::printf("\n");
        }
        if (!engine::Window::IsOpen()) engine::Loop::Quit();  // else whoever looks at it does
    }

    std::vector<engine::Ref<engine::Transform>> m_watched;
    engine::Ref<engine::ParticleSystem> m_sparks;
    int m_seconds = 3;
};

}  // namespace

void RegisterShowcaseTypes() {
    engine::TypeRegistry::Add<Spinner>();
    engine::TypeRegistry::Add<Reporter>();
}

void RunShowcase() {
    // Comes before the language and the text are asked for on the next line.
    QM::Core::Init();
    std::printf("%s: %s\n", QM::Languages::GetCurrentLanguageID().c_str(), QM::Text::Get("STR_ALLIANCE_DAWN").c_str());
    if (engine::Window::HasDisplay()) {
        engine::Window::Open();
    } else {
        std::printf("No display: running without a window.\n");
    }
    engine::Scenes::Load("Showcase");
    engine::Loop::Run();
}
