#pragma once

#include <array>

#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"

// Shows how long a simulated frame takes, and how many run in a rendered one.
class LockstepSimPerfCounter : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LockstepSimPerfCounter>& type);
    void OnUpdate() override;

private:
    static constexpr std::size_t c_spfHistoryLength = 32;

    engine::Ref<engine::TextLabel> m_timeField;
    engine::Ref<engine::TextLabel> m_stepsPerFrameField;
    float m_simTime = 0;  // smoothed seconds
    std::array<float, c_spfHistoryLength> m_spfHistory{};
    std::size_t m_nextSpfEntry = 0;
};
