#pragma once

#include <string>
#include <vector>

#include "game/audio/mix/audio_controller_loader.h"
#include "game/tutorial/model/data/switched_on.h"
#include "game/tutorial/model/data/tutorial_step.h"

class TutorialData_QM;
class TutorialSetData;

// Which other sets must have been learnt before one may begin, and which must not.
class TutorialUnlockCondition {
public:
    static void Describe(engine::TypeBuilder<TutorialUnlockCondition>& type);

    enum class RequiredSetMatchMode { All, Any };
    friend const engine::EnumTable& EnumTableOf(RequiredSetMatchMode);

    bool IsUnlocked() const;
    bool IsBlocked() const { return !IsUnlocked(); }
    bool IsPassed() const;  // it won't hold any more: a set is complete that must not be

private:
    bool m_debugUnlock = false;
    std::vector<engine::Ref<TutorialSetData>> m_requiredSets;
    RequiredSetMatchMode m_requiredSetMatchMode = RequiredSetMatchMode::All;
    std::vector<engine::Ref<TutorialSetData>> m_requiredIncompleteSets;
};

// A set of lessons: the least that is learnt at once. Only whole sets are remembered; one that was cut off begins anew.
class TutorialSet {
public:
    static void Describe(engine::TypeBuilder<TutorialSet>& type);

    // --- As it was written
    const std::string& ShortName() const { return m_shortName; }
    int UniqueSaveID() const { return m_saveID; }
    std::vector<TutorialStep>& Steps() { return m_steps; }
    const std::vector<int>& UnlockKeys() const { return m_unlockKeys; }
    const TutorialUnlockCondition& UnlockCondition() const { return m_unlockCondition; }
    int AutocompleteConditionType() const { return static_cast<int>(m_autocompleteConditionType); }
    const std::string& AutocompleteConditionData() const { return m_autocompleteConditionData; }

    bool IsComplete() const { return m_DEBUG_Complete || m_isComplete; }
    bool IsUnlocked() const { return !m_DEBUG_Complete && m_unlockCondition.IsUnlocked(); }
    bool IsBattle() const;  // it sets up a match, and lasts as long as that
    bool CanStillRun() const { return !IsComplete() && !m_unlockCondition.IsPassed(); }
    bool IsFirstStep(const TutorialStep& step) const { return !m_steps.empty() && &step == &m_steps.front(); }

    // --- Running
    void Init(TutorialData_QM& owner);
    TutorialStep* CheckStepTriggers(int trigger, const std::vector<std::string>& dataStrings);  // which began, if any
    void OnStepComplete(TutorialStep& step, bool debugCompletion);
    void MarkComplete(bool debugCompletion);    // saves it, and tells everybody
    void SetInternalIsComplete(bool complete);  // as it was loaded; false: ready to begin anew
    void Debug_ResetTransientState();           // of the steps alone
    void Debug_SetComplete() { MarkComplete(true); }
    void MarkAnalyticsComplete();
    SwitchedOn& WhatIsOn() { return m_whatIsOn; }  // all of it ends with the set
    bool IsLogged() const;                         // each of its steps

private:
    void OnSetStarted();
    void UnloadAudio();

    std::string m_shortName;
    int m_saveID = -1;
    bool m_DEBUG_Complete = false;
    TutorialUnlockCondition m_unlockCondition;
    TutorialAutocomplete m_autocompleteConditionType{};
    std::string m_autocompleteConditionData;
    std::vector<TutorialStep> m_steps;
    std::vector<int> m_unlockKeys;
    std::string m_analyticsEventName;
    std::string m_audioController;

    TutorialData_QM* m_owner = nullptr;
    bool m_isComplete = false;
    AudioControllerLoaderPtr m_audioLoader;
    SwitchedOn m_whatIsOn;
};

// The asset that holds a set, so that others can name it.
class TutorialSetData : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<TutorialSetData>& type);

    TutorialSet Set;
};
