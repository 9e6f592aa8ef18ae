#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/time/routine.h"
#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"

class FTUE_ButtonHighlight;
class TutorialSet;
class TutorialStep;

enum class HighlightType { Undefined, Drag, Pulse, Tap };
const engine::EnumTable& EnumTableOf(HighlightType);

// Whoever had something highlighted hears that its button was pressed.
using HighlightActionComplete = std::function<void(FTUE_ButtonHighlight&)>;

// Rings whatever a step speaks of, as long as that is really in sight. One step at a time has highlights, and they end
// with it.
class FTUE_ButtonHighlightManager : public QM::Provider<FTUE_ButtonHighlightManager> {
public:
    static void Describe(engine::TypeBuilder<FTUE_ButtonHighlightManager>& type);
    static constexpr std::size_t c_maxHighlightsPerElement = 8;  // tags beyond that are passed over

    // The templates of the two kinds.
    static constexpr const char* c_pulseTemplatePath = "Prefabs/FTUE_HighlightPulse";
    static constexpr const char* c_tapTemplatePath = "Prefabs/FTUE_HighlightTap";

    // One highlighted place.
    struct FTUE_HighlightDefinition {
        std::string uiTagName;
        HighlightActionComplete onComplete;            // of the first place only
        engine::Ref<FTUE_ButtonHighlight> instance{};  // while it shows one
    };
    // Those of a step. The first that is in sight shows it.
    struct TutorialStepHighlight {
        std::weak_ptr<TutorialStep> linkedTutorialStep;
        HighlightType type = HighlightType::Undefined;
        bool overwriteUISort = false;
        std::vector<FTUE_HighlightDefinition> definitions{};
    };

    // Takes the place of all others. The callback may be empty; only the first tag's button calls it.
    void AddHighlight(TutorialStep& tutorialStep, HighlightType type, const std::vector<std::string>& uiTagNames,
                      HighlightActionComplete onComplete, bool overwriteUISort);
    void ClearAllHighlightActions(HighlightType type);
    const std::vector<TutorialStepHighlight>& ActiveButtonHighligts() const { return m_activeButtonHighlights; }

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override {}
    void EndPerformOperation() override;
    void OnCreated() override;
    void OnDestroyed() override;

private:
    engine::Routine WatchTargets();
    void ShowThoseInSight();
    void Show(const TutorialStepHighlight& highlight, FTUE_HighlightDefinition& definition);
    static void Hide(FTUE_HighlightDefinition& definition);
    static void HideAll(TutorialStepHighlight& highlight);
    void OnTutorialAdvance(int setId);
    void OnTutorialSetComplete(const TutorialSet* set);

    std::vector<TutorialStepHighlight> m_activeButtonHighlights;
    bool m_tutorialComplete = false;
    QM::Listening m_listening;
};
