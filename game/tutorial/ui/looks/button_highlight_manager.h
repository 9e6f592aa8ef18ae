#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/services/provider.h"

class FTUE_ButtonHighlight;
class TutorialStep;

enum class HighlightType { Undefined, Drag, Pulse, Tap };

// Whoever had something highlighted hears that its button was pressed.
using HighlightActionComplete = std::function<void(FTUE_ButtonHighlight&)>;

// Rings whatever a step speaks of, as long as that is really in sight. One step at a time has highlights, and they end
// with it.
class FTUE_ButtonHighlightManager : public QM::Provider<FTUE_ButtonHighlightManager> {
public:
    static void Describe(engine::TypeBuilder<FTUE_ButtonHighlightManager>& type);
    static constexpr std::size_t c_maxHighlightsPerElement = 8;  // tags beyond that are passed over

    // Takes the place of all others. The callback may be empty; only the first tag's button calls it.
    void AddHighlight(TutorialStep& tutorialStep, HighlightType type, const std::vector<std::string>& uiTagNames,
                      HighlightActionComplete onComplete, bool overwriteUISort);
    void ClearAllHighlightActions(HighlightType type);

    bool ShouldRun() const override { return false; }
    void BeginPerformOperation() override {}
    void PerformOperation() override {}
    void EndPerformOperation() override {}
};
