#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/core/messages/screen_messages.h"
#include "game/core/services/provider.h"
#include "game/core/services/tutorial_progress.h"
#include "game/match/flow/match_configuration.h"
#include "game/tutorial/model/data/tutorial_data.h"
#include "game/tutorial/model/time_slower.h"

class ButtonHandler;

// Leads a new player through the lessons: whatever happens in the game may begin a step, and whatever the step waits
// for ends it. The game's own manager, which lies above all that it teaches, derives from this one. Who only wants to
// know how far the player is asks TutorialProgress.
class TutorialsManager_QM : public QM::Provider<TutorialsManager_QM>, public TutorialProgress {
public:
    static void Describe(engine::TypeBuilder<TutorialsManager_QM>& type);

    // --- These answer without a manager, too: then there is nothing to teach.
    static bool HasValidData();  // it is known how far the player is
    static bool IsFirstBoot();   // he had to go through the login screen in this run
    static void SetIsFirstBoot(bool first);

    // --- How far the player is
    TutorialData_QM* Data() const { return m_data.Get(); }
    TutorialSet* GetEarliestIncompleteSet() const;
    int GetSetIDFromShortName(const std::string& shortName) const;  // -1 for none
    bool IsTutorialSetComplete_bySaveID(const std::string& integerSaveID) const;
    bool IsTutorialSetComplete_byName(const std::string& shortName) const;
    struct CompletionStatus {
        bool allComplete = false;
        int lastSetCompleted = -1;  // these count from 1; -1: not known
        int lastStepCompleted = -1;
        std::string lastStepCompletedName;
    };
    CompletionStatus GetTutorialCompletionStatus() const;

    bool IsRunning() const override { return true; }
    bool IsSetComplete(const std::string& setName) const override { return IsTutorialSetComplete_byName(setName); }
    bool IsLastSetComplete() const override;
    std::string EarliestIncompleteSet() const override;  // of those that can still run
    bool WasSkipped() const override { return m_ftueSkipped; }
    void ClearSkipped() override { m_ftueSkipped = false; }
    void SetFTUESkipped(bool skipped) { m_ftueSkipped = skipped; }
    // The player has hurried a comet by himself, which the next step about opening one takes into account.
    bool CometRushed() const { return m_cometRushed; }
    void SetCometRushed(bool rushed) { m_cometRushed = rushed; }

    // --- For those who begin matches and sessions
    virtual std::optional<MatchConfiguration> FTUEMatchConfig() const { return std::nullopt; }  // of the next lesson
    virtual void ForgetFTUEMatchConfig() {}  // before another one is asked for
    virtual void ReloadTutorialData();       // the account is another one now

    void CheckSetsForAutocompleteConditions();
    void MARK_COMPLETED(TutorialStep& step) { step.MarkStepComplete(false); }
    void TransitionToDefaultAudioMixerSnapshot();

    // --- For those who write lessons
    std::string WhatIsAwaited() const;  // a line for each set that goes on or could begin
    void Debug_ResetTutorialsData();
    void Debug_CompleteTutorials();
    void Debug_PressZ();  // triggers steps that wait for it
    void Debug_PressC();  // completes the last one that waits for it

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override {}
    void OnCreated() override;
    void OnDestroyed() override;

protected:
    virtual bool GetIsInGameplay() const = 0;
    virtual bool GetHUDIsInstantiated() const = 0;
    virtual bool GetIsGameplayTest() const = 0;
    virtual std::string LastSetName() const = 0;

    bool IsProgressKnown() const { return m_data && m_data->IsLoadedAndReady(); }
    static void CompleteRun(const std::weak_ptr<TutorialStep>& run);  // nothing when it has ended
    void OnRequestTriggerTutorial(const std::string& eventReference);

    // --- What the game's manager extends by its own kinds: it handles those, and hands the others on.
    virtual void SetupTriggerListeners();
    virtual void CleanupTriggerListeners() { m_listening.Stop(); }
    virtual void CheckTrigger_AllSteps(int trigger, const std::vector<std::string>& dataStrings);
    virtual void InvokeTutorialStepPayload(TutorialStep& step);
    virtual void SetupTutorialStepCompletionListener(TutorialStep& step);
    virtual bool IsSetAutocompleteConditionComplete(const TutorialSet& set) const;

    // --- What a step can do
    void Payload_SimplePopup(TutorialStep& step, engine::Asset* dialogObject);
    void Payload_ButtonTooltip(TutorialStep& step, const std::string& tutorialTooltipID, const std::string& buttonID);
    void Payload_GameplayTutorialDialog(TutorialStep& step, const std::string& dialogDef, bool freezeTime);
    void Payload_GameplayTutorialHUDTooltip(TutorialStep& step, const std::string& tutorialTooltipID);
    void Payload_HUDMessage_Positioned(TutorialStep& step, const std::string& quickTutMsgID);
    void Payload_DispatchMessage(TutorialStep& step, const std::string& messageName, const std::string& messagePayload);

    // --- What can end it
    void SetupCompletion_DismissAnyDialog(TutorialStep& step);
    void SetupCompletion_TapAnywhere(TutorialStep& step);
    void SetupCompletion_UIButtonClicked(TutorialStep& step, const std::string& buttonID);
    void SetupCompletion_DatalessMessageSentToTutorials(TutorialStep& step, const std::string& message);
    void SetupCompletion_PressC(TutorialStep& step);
    void SetupCompletion_FE_PanelClosed(TutorialStep& step, const std::string& panelID);
    void SetupCompletion_WaitForTimer(TutorialStep& step, const std::string& durationString);

private:
    static constexpr float c_HUDMessage_Positioned_AudioMixerSnapshotDelay = 1;

    // What ends a run of a step: a message with this text, or with any.
    struct AwaitedMessage {
        std::string_view id;
        std::string text;
        bool takesAnyText = false;
        std::weak_ptr<TutorialStep> step;
    };

    void LoadTutorialData();
    TutorialSet* FindSet(const std::string& shortName) const;  // or none

    void OnFEPanelShown(const std::string& panelId);
    void OnFEPanelClosed(const std::string& panelId);
    void OnDialogClosed(const DialogInstancePtr& dialog);
    void OnButtonClicked(const std::string& buttonId, ButtonHandler* button);
    void OnTutorialAdvance(int setId);

    void Await(std::string_view messageId, TutorialStep& step, const std::string& text, bool takesAnyText = false);
    void CompleteThoseAwaiting(std::string_view messageId, const std::string& text);
    std::vector<AwaitedMessage> TakeAwaited(std::string_view messageId, const std::string& text);

    engine::Ref<TutorialData_QM> m_data;
    TutorialSet* m_lastTutorialSet = nullptr;
    bool m_dataLoadWasStarted = false;
    bool m_ftueSkipped = false;
    bool m_cometRushed = false;

    std::vector<AwaitedMessage> m_awaited;
    std::weak_ptr<TutorialStep> m_endsWithTap;
    std::weak_ptr<TutorialStep> m_endsWithPressC;
    std::weak_ptr<TutorialStep> m_endsWithTimer;
    std::optional<double> m_waitTimerEnd;  // game time
    engine::Ref<TutorialTimeSlower> m_tutorialTimeSlower;
    QM::Listening m_listening;
};
