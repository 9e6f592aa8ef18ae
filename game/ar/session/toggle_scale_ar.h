#pragma once

#include "engine/objects/component.h"
#include "engine/types/event.h"

// Hides its object, by a scale of 0, in augmented reality or outside it. Where the whole scenery is shown there, that
// counts as outside.
class ToggleScaleAR : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ToggleScaleAR>& type);

    bool ShowWhenInAR() const { return m_showWhenInAR; }
    void SetShowWhenInAR(bool value);  // seen at once

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Apply();

    bool m_showWhenInAR = false;
    engine::Event<bool>::Token m_modeChanged{};
    engine::Event<>::Token m_environmentChanged{};
};
