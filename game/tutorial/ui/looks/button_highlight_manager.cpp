/*
 * Keeps the places that a step wants highlighted and decides about ten times a second which of
 * them shows it. AddHighlight replaces whatever was there; ShowThoseInSight then gives an instance
 * to the first place in sight and takes it from the others. The watching runs as a routine between
 * BeginPerformOperation and EndPerformOperation, and ends by itself with the last tutorial set. An
 * entry goes when its step completes or expires, when its type is cleared, or when another is
 * added.
 */
#include "game/tutorial/ui/looks/button_highlight_manager.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/canvas_group.h"
#include "engine/content/content.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/tutorial/ui/looks/button_highlight.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/screens/base_screen.h"
#include "game/widgets/dialogs/account_dialogs.h"

namespace {

constexpr float c_secondsBetweenLooks = 0.1f;

// A page that slides is none to point at.
bool IsInSight(const UITag& tag) {
    constexpr float c_mostOffset = 400;
    constexpr float c_leastAlpha = 0.4f;
    const engine::SceneObject& target = tag.sceneObject();
    // A tag on a screen is judged by the screen's sideways shift alone. Equal margins cancel out:
    // offsets of 20 and -20 give 0, which is in sight, while -1080 and -1080 give 1080, which is
    // not.
    if (const BaseScreen* const screen = target.GetComponentAbove<BaseScreen>(engine::Inactive::Include)) {
        const auto* const rect = engine::RectTransform::Of(screen->sceneObject());
        return rect && std::abs(rect->OffsetMin().x + rect->OffsetMax().x) / 2 < c_mostOffset;
    }
    // Reached only without a screen above the tag. The nearest group's alpha then decides, and
    // whether the object is active matters only if there is no group either.
    if (const auto* const group = target.GetComponentAbove<engine::CanvasGroup>(engine::Inactive::Include))
        return group->Alpha() > c_leastAlpha;
    return target.IsActiveInHierarchy();
}

}  // namespace

const engine::EnumTable& EnumTableOf(HighlightType) {
    // The numbers must stay equal to the values of HighlightType, which count up from 0 in the
    // same order.
    static constexpr engine::EnumMember members[] = {{"Undefined", 0}, {"Drag", 1}, {"Pulse", 2}, {"Tap", 3}};
    static constexpr engine::EnumTable table{"FTUE_ButtonHighlight.Type", members};
    return table;
}

void FTUE_ButtonHighlightManager::Describe(engine::TypeBuilder<FTUE_ButtonHighlightManager>& type) {
    type.Class<Provider>("FTUE_ButtonHighlightManager");
}

void FTUE_ButtonHighlightManager::OnCreated() {
    Provider::OnCreated();
    m_listening.To(Messages::OnTutorialAdvance, this, &FTUE_ButtonHighlightManager::OnTutorialAdvance);
    m_listening.To(Messages::OnTutorialSetComplete, this, &FTUE_ButtonHighlightManager::OnTutorialSetComplete);
}
void FTUE_ButtonHighlightManager::OnDestroyed() {
    // Listening stops first, so no message can reach the list while it is being taken down.
    m_listening.Stop();
    ClearAllHighlightActions(HighlightType::Pulse);
    ClearAllHighlightActions(HighlightType::Tap);
    Provider::OnDestroyed();
}

// BeginPerformOperation uses the manager's instance without a check and relies on this condition.
bool FTUE_ButtonHighlightManager::ShouldRun() const {
    return TutorialsManager_QM::HasInstance() && TutorialsManager_QM::HasValidData();
}
void FTUE_ButtonHighlightManager::BeginPerformOperation() {
    m_tutorialComplete = TutorialsManager_QM::Instance()->IsLastSetComplete();
    if (!m_tutorialComplete) StartRoutine(WatchTargets());
}
void FTUE_ButtonHighlightManager::EndPerformOperation() {
    StopAllRoutines();
}

// --- What is highlighted

void FTUE_ButtonHighlightManager::AddHighlight(TutorialStep& tutorialStep, HighlightType type,
                                               const std::vector<std::string>& uiTagNames,
                                               HighlightActionComplete onComplete, bool overwriteUISort) {
    // The entry holds the step's run weakly: it doesn't keep the step alive, and OnTutorialAdvance
    // can tell from the expired pointer that the run is over.
    TutorialStepHighlight added{
        .linkedTutorialStep = tutorialStep.ThisRun(), .type = type, .overwriteUISort = overwriteUISort};
    for (const std::string& tag : uiTagNames) {
        if (tag.empty() || added.definitions.size() == c_maxHighlightsPerElement) continue;
        // The exchange gives the callback to the first place that is kept and leaves an empty one
        // for the rest. With the tags "", "a" and "b", it goes to "a".
        added.definitions.push_back({.uiTagName = tag, .onComplete = std::exchange(onComplete, {})});
    }
    // Hiding comes before clearing: an entry doesn't clean up its instances when it is dropped, so
    // they would stay in the scene.
    std::ranges::for_each(m_activeButtonHighlights, HideAll);
    m_activeButtonHighlights.clear();
    m_activeButtonHighlights.push_back(std::move(added));
    // Done here as well as in the loop, so the highlight needn't wait for the next look.
    ShowThoseInSight();
}
void FTUE_ButtonHighlightManager::ClearAllHighlightActions(HighlightType type) {
    std::erase_if(m_activeButtonHighlights, [=](TutorialStepHighlight& highlight) {
        if (highlight.type == type) HideAll(highlight);
        return highlight.type == type;
    });
}

void FTUE_ButtonHighlightManager::OnTutorialAdvance(int /*setId*/) {
    std::erase_if(m_activeButtonHighlights, [](TutorialStepHighlight& highlight) {
        const std::shared_ptr<TutorialStep> step = highlight.linkedTutorialStep.lock();
        const bool hasEnded = !step || step->IsStepComplete();  // whoever completes it may still hold it
        if (hasEnded) HideAll(highlight);
        return hasEnded;
    });
}
void FTUE_ButtonHighlightManager::OnTutorialSetComplete(const TutorialSet* /*set*/) {
    // WatchTargets reads this flag before each round, so the loop ends without being stopped.
    m_tutorialComplete = TutorialsManager_QM::Instance()->IsLastSetComplete();
}

// --- Where it is seen

engine::Routine FTUE_ButtonHighlightManager::WatchTargets() {
    while (!m_tutorialComplete) {
        ShowThoseInSight();
        co_await engine::Seconds{c_secondsBetweenLooks};
    }
}
void FTUE_ButtonHighlightManager::ShowThoseInSight() {
    OnTutorialAdvance(0);  // a step that was cut off tells nobody
    const auto* const dialog = UIDialogManager::Instance()->CurrentDialog().get();
    // The player's profile covers what lies below, so isShown starts as true and every place gets
    // hidden.
    const bool isCovered = dynamic_cast<const DialogInstance_PlayerProfile*>(dialog) != nullptr;
    for (TutorialStepHighlight& highlight : m_activeButtonHighlights) {
        bool isShown = isCovered;
        for (FTUE_HighlightDefinition& definition : highlight.definitions) {
            // Once a place is shown, the later ones get no tag and are hidden. If B and C of the
            // places A, B and C are in sight, only B shows a highlight; when B goes out of sight,
            // C takes over on the next look.
            const UITag* const tag = isShown ? nullptr : UITag::Find(definition.uiTagName);
            if (!tag || !IsInSight(*tag)) {
                Hide(definition);
                continue;
            }
            isShown = true;
            // Lists reuse their cards: the tag may have moved on.
            if (definition.instance && !definition.instance->LiesOn(*tag)) Hide(definition);
            // An instance is a child of its target and is destroyed along with it. The Ref is then
            // empty, and a new one is made as soon as the tag is found again.
            if (!definition.instance) Show(highlight, definition);
        }
    }
}
void FTUE_ButtonHighlightManager::Show(const TutorialStepHighlight& highlight, FTUE_HighlightDefinition& definition) {
    // Any type but Pulse gets the tap template.
    const char* const path = highlight.type == HighlightType::Pulse ? c_pulseTemplatePath : c_tapTemplatePath;
    const auto* const original = engine::Resources::Load<FTUE_ButtonHighlight>(path);
    if (!original) throw engine::Error("there is no template \"" + std::string(path) + "\"");
    definition.instance = engine::Instantiate(*original);
    // A press alone doesn't end it: its step may go on, and lead to the next place.
    if (definition.onComplete) definition.instance->OnComplete.push_back(definition.onComplete);
    definition.instance->Initialise(definition.uiTagName, highlight.overwriteUISort);
}
void FTUE_ButtonHighlightManager::Hide(FTUE_HighlightDefinition& definition) {
    if (definition.instance) definition.instance->Cleanup();
    // With the reference cleared, hiding again does nothing and the next look may show a new
    // instance.
    definition.instance = nullptr;
}
void FTUE_ButtonHighlightManager::HideAll(TutorialStepHighlight& highlight) {
    std::ranges::for_each(highlight.definitions, Hide);
}
