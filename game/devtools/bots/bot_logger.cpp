/*
 * Two singletons drive a bot run. BotLogger turns console errors, scene loads and state changes
 * into web requests, and restarts its timer with each record. It passes scenes and states on to
 * BotActionRunner, which compares them with the current step and moves on when they match. The
 * runner in turn sets the logger's timeout and reports the end of the steps. When the timer
 * reaches the timeout, a message makes the runner end the game, marked as failed if a step was
 * still open.
 */
#include "game/devtools/bots/bot_logger.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "game/appflow/states/corvane_fsm.h"
#include "game/core/services/module_log.h"
#include "game/core/text/device_time.h"
#include "game/core/text/text_format.h"
#include "game/devtools/bots/launch_data.h"

namespace {

QM::ModuleLog& Log() {
    return QM::ModuleLog::Get("Bot");
}

}  // namespace

// --- Reporting

void BotLogger::Describe(engine::TypeBuilder<BotLogger>& type) {
    type.Class<Singleton>("BotLogger");
}

void BotLogger::OnCreated() {
    OnAwake(this);
}

void BotLogger::OnStarted() {
    // The whole scene object goes, and m_isReporting stays false, so OnDestroyed has no listener
    // to remove.
    if (IntentLaunchReceiever::Scenario().value_or(0) == 0) return engine::Destroy(&sceneObject());
    m_timeoutText = sceneObject().GetComponentBelow<engine::TextLabel>();
    m_logListener = engine::AddLogListener([this](const engine::LogLine& line) { OnEngineConsoleLog(line); });
    // The callback stays with the state machine after this logger is destroyed; the reference then
    // turns it into a no-op.
    CorvaneFSM::Instance()->OnStateChange() = [self = engine::Ref<BotLogger>(this)](GameStates previous,
                                                                                    GameStates current) {
        if (self) self->OnFSMStateChange(previous, current);
    };
    m_isReporting = true;
    Log().Write("BotLogger initialised");
}

void BotLogger::OnDestroyed() {
    if (std::exchange(m_isReporting, false)) {
        engine::RemoveLogListener(m_logListener);
        Log().Write("BotLogger destroyed");
    }
    Singleton::OnDestroyed();
}

void BotLogger::OnUpdate() {
    // Unscaled, so that a paused or slowed game still times out.
    m_timer += engine::Clock::UnscaledDeltaTime();
    if (m_timer >= m_currentTimeout) Messaging::Dispatch(Messages::OnBotLoggerTimedOut);
    if (!m_timeoutText) return;
    // Rounded up, so 1.7 seconds left show as 2 and 0 appears only once the time is over.
    const float left = std::max(0.0f, std::ceil(m_currentTimeout - m_timer));
    m_timeoutText->SetText(std::to_string(static_cast<int>(left)));
}

// What it logs itself is no error, and so isn't sent.
void BotLogger::OnEngineConsoleLog(const engine::LogLine& line) {
    if (line.level != engine::LogLevel::Error) return;
    // Without a ": " find gives npos, and the minimum makes the whole text the place. In "a.cpp
    // Assert: x" the place is "a.cpp Assert", which marks an assert.
    const std::size_t end = std::min(line.text.find(": "), line.text.size());  // of the place where it was written
    const bool isAssert = line.text.substr(0, end).ends_with(" Assert");
    Send(LogRequestType::EngineConsoleError, {{"logType", line.isException ? "Exception"
                                                          : isAssert       ? "Assert"
                                                                           : "Error"},
                                              {"logString", line.text},
                                              {"stackTrace", line.text.substr(0, end)}});
}

void BotLogger::OnSceneLoaded(engine::Scene& scene) {
    // Scenes that load before OnStarted is through are neither sent nor passed on to the runner.
    if (!m_isReporting) return;
    // Sent before the runner is told, as its next step may send a SetTimeout record, which belongs
    // after this one.
    Send(LogRequestType::SceneLoaded, {{"sceneName", scene.Name()}});
    if (OnSceneLoadedEvent) OnSceneLoadedEvent(scene.Name());
}

void BotLogger::OnFSMStateChange(GameStates previous, GameStates current) {
    const std::string state(engine::EnumName(current));
    Send(LogRequestType::FSMStateChange,
         {{"previousState", std::string(engine::EnumName(previous))}, {"newState", state}});
    if (OnFSMStateChangedEvent) OnFSMStateChangedEvent(state);
}

void BotLogger::OnSetTimeout(float timeoutLength) {
    // Send sets the timer to 0, so the new timeout counts in full from here.
    m_currentTimeout = timeoutLength;
    Send(LogRequestType::SetTimeout, {{"timeoutLength", QM::ToText(timeoutLength)}});
}

void BotLogger::OnFinishedFinalBotAction() {
    m_currentTimeout = c_defaultTimeout;
    Send(LogRequestType::FinishedFinalBotAction, {});
}

void BotLogger::Send(LogRequestType type, services::WebRequest::Form fields) {
    // Comes before the check of the address, so that events hold off the timeout even when nothing
    // is sent.
    m_timer = 0;
    const std::optional<std::string> url = IntentLaunchReceiever::URL();
    if (!url) return;
    fields.emplace_back("type", std::string(engine::EnumName(type)));
    const std::string now = QM::DeviceTime::ToText(QM::DeviceTime::Now());
    // Keeps the time of day only. Without a 'T', npos + 1 wraps to 0 and the whole text stays.
    fields.emplace_back("timestamp", now.substr(now.find('T') + 1));
    const double begin = engine::Clock::SinceStartUnscaled();
    // Captures only the start time, not the logger, so it may run after the logger is gone.
    const auto onDone = [begin](const services::WebRequest& request) {
        if (!request.IsNetworkError() && !request.IsHttpError())
            return Log().Write(
                QM::Format("BotLogger sent successfully {1}:{0}", request.Error(), request.ResponseCode()));
        // A warning, not an error: OnEngineConsoleLog would send an error as a new record, which
        // could fail in its turn and go on without end.
        Log().Warning(QM::Format("BotLogger failed to send log web request: {1}:{0}, Time taken before failure: {2}",
                                 request.Error(), request.ResponseCode(),
                                 static_cast<float>(engine::Clock::SinceStartUnscaled() - begin)));
    };
    // The list shares ownership of the requests under way; finished ones are dropped at the next
    // send.
    std::erase_if(m_sending, [](const auto& request) { return request->IsDone(); });
    m_sending.push_back(services::WebRequest::Post(*url, fields, onDone, {.idleSeconds = c_logRequestTimeout}));
}

// --- The scenario

void BotActionRunner::Describe(engine::TypeBuilder<BotActionRunner>& type) {
    type.Class<Singleton>("BotActionRunner");
}

const BotActionSequence* BotActionRunner::FindSequence(int scenario) const {
    const auto* const all =
        engine::Resources::Load<BotActionSequenceConfiguration>(c_botActionSequenceConfigurationPath);
    const BotActionSequence* const sequence = all ? all->GetBotActionSequence(scenario) : nullptr;
    if (!all) {
        Log().Error("Failed to find BotActionSequenceConfiguration");
    } else if (!sequence) {
        Log().Error("Failed to find BotActionSequence for scenario");
        for (const int known : all->GetConfigScenarioIDs()) Log().Write(QM::Format("There is scenario {0}", known));
    } else if (sequence->BotActions().empty()) {
        // An empty sequence counts as none. Otherwise ApplyTimeouts would find no step left and
        // end the game as if all had been done.
        Log().Error("BotActionSequence contains zero actions");
        return nullptr;
    }
    return sequence;
}

void BotActionRunner::OnStarted() {
    const int scenario = IntentLaunchReceiever::Scenario().value_or(0);
    if (scenario == 0) return engine::Destroy(this);
    BotLogger& logger = *BotLogger::Instance();  // it reports without a sequence, too
    m_actionSequence = FindSequence(scenario);
    if (!m_actionSequence) return;
    logger.OnSceneLoadedEvent = [this](const std::string& scene) { On(BotLogRequestType::SceneLoaded, scene); };
    logger.OnFSMStateChangedEvent = [this](const std::string& state) { On(BotLogRequestType::FSMStateChange, state); };
    m_listening.To(Messages::OnBotLoggerTimedOut, this, &BotActionRunner::OnTimedOut);
    // Steps at the front that set a timeout are carried out here, since no event completes them.
    ApplyTimeouts();
}

void BotActionRunner::OnDestroyed() {
    // Set only if OnStarted got as far as subscribing, as nothing is hooked up without a sequence.
    if (m_actionSequence) {
        m_listening.Stop();
        if (BotLogger::IsInstanceCreated())
            BotLogger::Instance()->OnSceneLoadedEvent = BotLogger::Instance()->OnFSMStateChangedEvent = nullptr;
    }
    Singleton::OnDestroyed();
}

// Needs m_actionSequence to be set. Null means that all steps are done.
const BotActionSequence::BotAction* BotActionRunner::CurrentAction() const {
    const auto& actions = m_actionSequence->BotActions();
    return m_currentActionIndex < actions.size() ? &actions[m_currentActionIndex] : nullptr;
}

// Compares with the current step alone. An event that comes too early is not remembered and has to
// happen again once its step is reached.
void BotActionRunner::On(BotLogRequestType type, const std::string& param) {
    const BotAction* const action = CurrentAction();
    if (action && action->m_requestType == type && action->m_param == param) Advance();
}

void BotActionRunner::Advance() {
    ++m_currentActionIndex;
    ApplyTimeouts();
}

// With the steps SetTimeout 30 and SceneLoaded "Menu", the first call sets 30 and stops at index
// 1; when Menu loads, Advance moves to index 2, where no step is left, and the run finishes. A
// parameter that is no number counts as 0.
void BotActionRunner::ApplyTimeouts() {
    const BotAction* action = CurrentAction();
    for (; action && action->m_requestType == BotLogRequestType::SetTimeout; action = CurrentAction()) {
        BotLogger::Instance()->OnSetTimeout(static_cast<float>(QM::ParseNumber(action->m_param).value_or(0)));
        ++m_currentActionIndex;
    }
    if (action) return;
    BotLogger::Instance()->OnFinishedFinalBotAction();
    StartRoutine(End());
}

void BotActionRunner::OnTimedOut() {
    // After the last step there is no current action, so a timeout during the wait in End marks no
    // failure.
    if (CurrentAction()) IntentLaunchReceiever::MarkFailed();
    StartRoutine(End());
}

engine::Routine BotActionRunner::End() {
    // Leaves the record just sent some time to go out before the game quits.
    co_await engine::RealSeconds{2};
    IntentLaunchReceiever::EndScenario();
}
