#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "engine/time/clock.h"
#include "game/core/services/module_log.h"

inline constexpr float c_longestAudioWait = 10;  // seconds

// A music store or an audio controller that the game waits for, but never for good: the wait is over once it is
// loaded, isn't listed, has failed, or has taken too long. It also ends for a loader that someone else had begun.
template <class Loader>
class AwaitedAudio {
public:
    using OnOver = std::function<void(bool loaded)>;

    // `onOver` is called once, from a later Update, unless the wait is begun anew or cleared before.
    void Begin(std::string name, std::shared_ptr<Loader> loader, OnOver onOver = {}) {
        *this = {};
        m_name = std::move(name);
        m_loader = std::move(loader);
        m_onOver = std::move(onOver);
        m_state = State::Waiting;
    }

    // Answers the loader, to be unloaded.
    std::shared_ptr<Loader> Clear() { return std::exchange(*this, {}).m_loader; }

    bool IsOver() const { return m_state == State::Over; }
    bool IsLoaded() const { return m_loader && m_loader->IsLoaded(); }

    void Update() {
        if (m_state != State::Waiting) return;
        const bool loads = m_loader && m_loader->CurrentState == Loader::State::Loading;
        if (loads && (m_waited += engine::Clock::UnscaledDeltaTime()) < c_longestAudioWait) return;
        m_state = State::Over;
        if (!IsLoaded()) {
            QM::ModuleLog::Get("QM.AudioDirector").Warning("The game goes on without the audio \"" + m_name + "\"");
        }
        if (m_onOver) std::exchange(m_onOver, nullptr)(IsLoaded());
    }

private:
    enum class State { NotAsked, Waiting, Over };

    std::string m_name;
    std::shared_ptr<Loader> m_loader;
    OnOver m_onOver;
    State m_state = State::NotAsked;
    float m_waited = 0;
};
