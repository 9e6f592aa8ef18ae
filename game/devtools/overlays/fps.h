#pragma once

#include <array>

#include "game/core/components/cached_component.h"

namespace QM {

// Tells how many frames a second are shown.
class IFPSProvider {
public:
    virtual ~IFPSProvider() = default;
    virtual float CurrentFPS() const = 0;
    virtual float AverageFPS() const = 0;
};

// Samples the frame rate from the first question on, for the rest of the run.
class FPS : public CachedComponent, public IFPSProvider {
public:
    static void Describe(engine::TypeBuilder<FPS>& type) { type.Class<CachedComponent>("QM.FPS"); }

    static float CurrentFps();
    static float AverageFps();  // of the last ten frames, with zeros for those that haven't been

    float CurrentFPS() const override { return m_currentFPS; }
    float AverageFPS() const override { return m_avgFPS; }

    void OnUpdate() override;

private:
    static constexpr std::size_t m_numAverageSamples = 10;
    static const IFPSProvider* Provider();

    std::array<float, m_numAverageSamples> m_avgFPSSamples{};
    std::size_t m_avgSampleIndex = 0;
    float m_avgFPS = 0;
    float m_currentFPS = 0;
};

}  // namespace QM
