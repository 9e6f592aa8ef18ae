#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/match/flow/quit_type.h"
#include "game/tutorial/model/game_tutorial_data.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/ui/dialogs/dialog_instance.h"
#include "services/backend/messages.h"

class LockstepEntityReference;

// The game's own lessons: what steps can do and wait for in its battles and menus, and when they are cut off. What each
// kind of payload does stands in game/tutorial/ui/payloads.
class TutorialsManager : public TutorialsManager_QM {
public:
    static void Describe(engine::TypeBuilder<TutorialsManager>& type);

    static constexpr const char* c_ftueBattle1SetName = TutorialData::c_ftueBattle1SetName;
    static constexpr const char* c_ftueBattle2SetName = TutorialData::c_ftueBattle2SetName;
    static constexpr const char* c_ftueBattle3SetName = TutorialData::c_ftueBattle3SetName;
    static constexpr const char* c_tierSetName = TutorialData::c_tierSetName;

    // --- The next match of a lesson
    std::optional<MatchConfiguration> FTUEMatchConfig() const override { return m_ftueMatchConfig; }
    void SetFTUEMatchConfig(MatchConfiguration config) { m_ftueMatchConfig = std::move(config); }
    void ForgetFTUEMatchConfig() override { m_ftueMatchConfig.reset(); }
    const std::vector<std::string>& CustomDeckOrder() const { return m_customDeckOrder; }
    void SetCustomDeckOrder(std::vector<std::string> unitIds) { m_customDeckOrder = std::move(unitIds); }
    std::vector<std::string> TakeCustomDeckOrder() override { return std::exchange(m_customDeckOrder, {}); }

    bool SetProgressRequestPending() const;
    bool IsSavePending() const override { return SetProgressRequestPending(); }
    static void OnNeedReloadGameDialogAction(const DialogChoice& choice);  // "button1" reloads

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void ReloadTutorialData() override;

protected:
    bool GetIsInGameplay() const override { return false; }  // the engine's own payloads then leave a battle alone
    bool GetHUDIsInstantiated() const override { return false; }
    bool GetIsGameplayTest() const override { return false; }
    std::string LastSetName() const override { return TutorialData::c_lastSetName; }

    void SetupTriggerListeners() override;
    void CleanupTriggerListeners() override;
    void CheckTrigger_AllSteps(int trigger, const std::vector<std::string>& dataStrings) override;
    void InvokeTutorialStepPayload(TutorialStep& step) override;
    void SetupTutorialStepCompletionListener(TutorialStep& step) override;
    bool IsSetAutocompleteConditionComplete(const TutorialSet& set) const override;

private:
    // What a step waits for in the simulation. One at a time: the next takes its place.
    struct ArmedCondition {
        CompletionType_Game type;
        float threshold = 0;  // power, or the general's health from 0 to 1
        int remainingUnits = 0;
        std::string unitId{};
        bool countsRemoteUnits = true;
        int frame = 0;
    };

    // --- When lessons begin and end
    void Trigger(TriggerType_Game trigger, const std::string& data);
    void OnPlayerUnitWasKilled(const std::string& unitType) { Trigger(TriggerType_Game::PlayerUnitKilled, unitType); }
    void OnCarouselBecomesSettled(const std::string& screen) {
        Trigger(TriggerType_Game::CarouselScreenBecomesSettled, screen);
    }
    void OnPlayerUsedCard(const std::string& cardType) { Trigger(TriggerType_Game::PlayerUsedCard, cardType); }
    void OnResourceGained(int count) { Trigger(TriggerType_Game::ResourceGained, std::to_string(count)); }
    void OnReloadGame();
    void OnBootStart() { m_isGameReloading = false; }
    void OnInterruptFTUE();
    void OnQuitMatch(QuitType quitType);
    void OnFrontEndLeft();
    void OnSetComplete(const TutorialSet* set);
    void OnRankPointsGiven(int change);
    void CutOff(bool (*ends)(const TutorialSet&));

    // --- Completion conditions
    void Arm(TutorialStep& step, std::optional<ArmedCondition> condition);
    void ArmCounting(TutorialStep& step, CompletionType_Game type);
    int FrameAfter(float seconds) const;
    void Count(LockstepEntityReference* unit);
    bool IsMet(const ArmedCondition& condition) const;
    void TestForStepCompletion();

    void AskForAnalytics();
    void OnAnalyticsAnswer(const services::BackendAnswer& answer);

    std::optional<MatchConfiguration> m_ftueMatchConfig;
    std::vector<std::string> m_customDeckOrder;  // empty: none
    bool m_isGameReloading = false;

    std::optional<ArmedCondition> m_armed;
    std::weak_ptr<TutorialStep> m_endsWithCondition;
    bool m_testsEachFrame = false;
    QM::Listening m_listening;
    QM::Listening m_counting;
};
