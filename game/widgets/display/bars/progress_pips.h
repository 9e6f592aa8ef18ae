#pragma once

#include <optional>
#include <vector>

#include "engine/objects/component.h"
#include "engine/types/type_info.h"

// Lit or not, by the image on its own object.
class ProgressPip : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ProgressPip>& type);

    void SetVisibility(bool visible, bool tryDisplayTweenerGroupWhenShown);

private:
    std::optional<bool> m_currentVisibility;
};

// A row of pips, the first few of them lit. The row is the parent of the template.
class ProgressBarWithPips : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ProgressBarWithPips>& type);

    void SetupPips(int pipCount);
    void SetVisiblePips(int visiblePipCount, bool playTweenerGroupsOnNewlyShownPips);

private:
    engine::Ref<ProgressPip> m_pipTemplate;
    std::vector<engine::Ref<ProgressPip>> m_pips;
};
