#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/content/content.h"
#include "game/tutorial/model/data/kinds.h"

class TutorialSet;

// One step of a lesson: what starts it, what it does then, and what ends it.
class TutorialStep {
public:
    static void Describe(engine::TypeBuilder<TutorialStep>& type);

    // --- As it was written. Kinds are numbers of TriggerType_QM or _Game, and so on.
    const std::string& Name() const { return m_name; }
    int SetID() const { return m_setID; }
    int TriggerType() const { return static_cast<int>(m_trigger); }
    const std::vector<std::string>& TriggerData() const { return m_triggerData; }  // always three
    int PayloadType() const { return static_cast<int>(m_payload); }
    const std::vector<std::string>& PayloadData() const { return m_payloadData; }  // always three
    void SetPayloadData(std::vector<std::string> data);
    engine::Asset* PayloadLinkedObject() const { return m_payloadLinkedObject.Get(); }
    int CompletionType() const { return static_cast<int>(m_completion); }
    const std::vector<std::string>& CompletionData() const { return m_completionData; }  // always three
    const std::string& AudioToPlay() const { return m_audioToPlay; }
    bool SendAnalytics() const { return m_sendAnalytics; }

    // --- Its place. There from the set's Init on.
    TutorialSet& ContainingSet() const { return *m_containingSet; }
    int StepIndex() const { return m_stepIndex; }
    void SetPlace(TutorialSet& containingSet, int stepIndex);

    // --- Running
    bool IsStepComplete() const { return m_stepComplete; }
    bool IsStepInProgress() const { return m_stepInProgress; }
    bool CheckShouldTrigger(int triggerID, const std::vector<std::string>& dataStrings);
    void MarkInProgress();
    // This run of the step. Whatever waits for its end keeps this, and completes the step only if it is still there: a
    // step that was reset, or has ended by other means, is not completed by what was armed before.
    std::weak_ptr<TutorialStep> ThisRun() const { return m_run; }
    void MarkStepComplete(bool debugCompletion);
    bool EndsByDefault() const { return CompletionType() == static_cast<int>(CompletionType_QM::Default); }
    void MarkStepCompleteIfDefault();  // when nothing else was given to end it
    void MarkStepIncomplete();
    // For as long as this step lasts; like all that its set has switched on, it ends with the set at the latest.
    void SwitchOn(const std::string& name, std::function<void()> takeBack);

    // What it does, and what it waits for. For whoever asks why a lesson doesn't go on.
    std::string InWords() const;

    void UnlockFeaturesForTriggering() const;
    void UnlockFeaturesForCompleting() const;
    void BroadcastEventForTriggering() const;
    void BroadcastEventForCompletion() const;

    std::vector<std::function<void()>> OnComplete;  // run once, as it completes
    bool CompletionTriggerOverridden = false;       // somebody else completes it

private:
    void Log(const std::string& end = {}) const;
    bool IsTriggeredBy(int triggerID, const std::vector<std::string>& dataStrings) const;

    std::string m_name;
    int m_setID = -1;
    TutorialTrigger m_trigger{};
    std::vector<std::string> m_triggerData;
    std::string m_triggerFiresEvent;
    TutorialPayload m_payload{};
    std::vector<std::string> m_payloadData;
    engine::Ref<engine::Asset> m_payloadLinkedObject;
    TutorialCompletion m_completion{};
    std::vector<std::string> m_completionData;
    std::string m_completionFiresEvent;
    int m_triggerUnlockKey = 0;
    int m_completionUnlockKey = 0;
    std::string m_audioToPlay;
    bool m_sendAnalytics = false;

    TutorialSet* m_containingSet = nullptr;
    int m_stepIndex = 0;
    bool m_stepComplete = false;
    bool m_stepInProgress = false;
    std::shared_ptr<TutorialStep> m_run;  // owns nothing: it only ends with the run
};
