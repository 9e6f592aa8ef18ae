#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>

#include "engine/base/log_listeners.h"
#include "engine/canvas/text_label.h"
#include "game/core/messages/listening.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/singleton.h"
#include "game/devtools/bots/bot_actions.h"
#include "game/match/surroundings/match_surroundings.h"
#include "services/web_request.h"

namespace Messages {
inline constexpr QM::Message<> OnBotLoggerTimedOut{"OnBotLoggerTimedOut"};  // in each frame until something is sent
}  // namespace Messages

// Reports what happens in the game to the harness that launched it. Without a scenario it removes itself.
class BotLogger : public QM::Singleton<BotLogger> {
public:
    static void Describe(engine::TypeBuilder<BotLogger>& type);
    using LogRequestType = BotLogRequestType;

    void OnSetTimeout(float timeoutLength);
    void OnFinishedFinalBotAction();

    std::function<void(const std::string& scene)> OnSceneLoadedEvent;
    std::function<void(const std::string& state)> OnFSMStateChangedEvent;

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnSceneLoaded(engine::Scene& scene) override;
    void OnDestroyed() override;

private:
    static constexpr int c_logRequestTimeout = 10;
    static constexpr float c_defaultTimeout = 60;

    void OnEngineConsoleLog(const engine::LogLine& line);
    void OnFSMStateChange(GameStates previous, GameStates current);
    void Send(LogRequestType type, services::WebRequest::Form fields);

    float m_timer = 0;  // since the last record
    float m_currentTimeout = c_defaultTimeout;
    engine::Ref<engine::TextLabel> m_timeoutText;

    int m_logListener = 0;
    bool m_isReporting = false;
    std::list<std::shared_ptr<services::WebRequest>> m_sending;
};

// Follows the steps of the scenario, and ends the game after the last, or when nothing happens for too long.
class BotActionRunner : public QM::Singleton<BotActionRunner>, public QM::MessageTarget {
public:
    static void Describe(engine::TypeBuilder<BotActionRunner>& type);

    void OnCreated() override { OnAwake(this); }
    void OnStarted() override;
    void OnDestroyed() override;

private:
    using BotAction = BotActionSequence::BotAction;
    static constexpr const char* c_botActionSequenceConfigurationPath = "Basic";

    const BotAction* CurrentAction() const;
    const BotActionSequence* FindSequence(int scenario) const;
    void On(BotLogRequestType type, const std::string& param);
    void Advance();
    void ApplyTimeouts();  // steps that are done at once
    void OnTimedOut();
    static engine::Routine End();

    const BotActionSequence* m_actionSequence = nullptr;
    std::size_t m_currentActionIndex = 0;
    QM::Listening m_listening;
};
