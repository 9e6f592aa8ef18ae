#pragma once

#include <string>

#include "engine/behaviour/behaviour_tree.h"
#include "engine/canvas/image.h"
#include "engine/device/awake_screen.h"
#include "game/core/services/singleton.h"
#include "game/core/services/soak_test.h"
#include "game/core/text/date_time_helper.h"
#include "game/ui/text/ui_text.h"

class AIDefinition;

// Lets this client play match after match by itself, with the computer in the player's seat, and tells the server what
// went wrong. Clients that test at the same time look for a match at the same moments, and so meet each other.
class DsyncTestManager : public QM::Singleton<DsyncTestManager>, public SoakTest {
public:
    static void Describe(engine::TypeBuilder<DsyncTestManager>& type);

    void BeginTest();  // anew when one runs
    void EndTest();

    bool IsTestActive() const override { return m_testActive; }
    std::string AIDef() const override;
    bool OpponentsTellErrorsOnly() const override;
    void LogTestEvent(const std::string& event, const std::string& info, const std::string& details) override {
        LogTestEventToGameServer(event, info, details);
    }

    // Whether the deck changes between matches. Each end of a test sets it to true.
    bool ShouldRandomizeDeck() const { return m_randomizeDeck; }
    void SetShouldRandomizeDeck(bool randomizes) { m_randomizeDeck = randomizes; }

    int NumMatchesPlayed() const { return m_matchesPlayed; }
    int NumMatchesPlayedAtLastDeckChange() const { return m_matchesPlayedAtLastDeckChange; }
    void SetNumMatchesPlayedAtLastDeckChange(int matches) { m_matchesPlayedAtLastDeckChange = matches; }

    void SetInfo(const std::string& info);
    // Each does nothing while no test runs.
    void IncrementMatchCount();
    void IncrementDesyncCount();
    void LogTestEventToGameServer(const std::string& eventType, const std::string& info, const std::string& details);
    void OnScreenDebugCallback(const std::string& info, const std::string& callStack, const std::string& errorType,
                               bool exception);

    // Every five minutes from midnight on. 999 while the server's clock isn't known.
    static float GetSecondsUntilNextMatchmakingWindow();

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    static bool CanPlay();  // else it says why not
    void InitTestSession();
    void ShowState();

    engine::Ref<AIDefinition> m_aiDefinition;
    engine::Ref<engine::SceneObject> m_overlayCanvas;
    engine::Ref<engine::Image> m_panelImage;
    engine::Color m_colorGood, m_colorOk, m_colorWarning, m_colorError;
    engine::Ref<UIText> m_textSession, m_textTime, m_textMatchCount, m_textInfo, m_textMatchResults, m_textStats;

    bool m_testActive = false;
    int m_testNumber = 0;  // an answer to an earlier one's request is ignored
    std::string m_testSessionId;
    int m_matchesPlayed = 0, m_onlineMatches = 0;
    int m_exceptions = 0, m_asserts = 0, m_desyncs = 0;
    int m_matchesPlayedAtLastDeckChange = -1;  // never
    int m_winCount = 0, m_loseCount = 0, m_drawCount = 0;
    bool m_randomizeDeck = true;
    engine::Ref<engine::BehaviourTree> m_behaviourTree;
    QM::DateTime m_startTime;
    engine::AwakeScreen::Held m_awakeScreen;
};
