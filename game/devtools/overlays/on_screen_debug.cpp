/*
 * Catches errors from the log and from debug assertions and shows them in a panel, one at a time.
 * Init makes the overlay and hooks up the two handlers; both lead to Display, which filters
 * repeats, tells the callback, and then shows the error or queues it. DismissAssert moves on to
 * the next in the queue. What is known of past errors belongs to the process and not to the
 * component, so the static functions can use it without an instance.
 */
#include "game/devtools/overlays/on_screen_debug.h"

#include <set>
#include <string_view>
#include <utility>

#include "engine/base/log_listeners.h"
#include "engine/base/process_state.h"
#include "engine/content/content.h"
#include "engine/objects/scene.h"
#include "game/core/services/module_log.h"
#include "game/core/settings/settings.h"
#include "game/ui/skin/root.h"

namespace QM {

namespace {

struct Errors {
    std::set<std::string> unique;  // since the last Init
    OnScreenDebug::OnScreenDebugCallback callback;
    // Raised while Display runs, so that an error caused by showing an error is dropped and
    // doesn't recurse.
    bool isTelling = false;
    bool isListening = false;
    std::string toldAssertion;  // the end of the line that the log will bring, too
};
Errors& Known() {
    return engine::ProcessState<Errors>();
}

// A module's line begins with where it was written: "deck.cpp (12) Deck: no cards".
std::pair<std::string, std::string> SplitPlace(const std::string& line) {
    // Cuts at the first ": ", so the line above gives "no cards" and "deck.cpp (12) Deck". A line
    // with no source file before that cut is returned whole, with an empty place.
    const std::size_t end = line.find(": ");
    const std::string_view place = std::string_view(line).substr(0, end);
    if (end == std::string::npos || place.find(".cpp (") == std::string_view::npos) return {line, ""};
    return {line.substr(end + 2), std::string(place)};
}

void HandleLogMessage(const engine::LogLine& line) {
    if (line.level != engine::LogLevel::Error || !OnScreenDebug::IsInstanceValid()) return;
    // Cleared whether it matches or not, so one assertion can silence no more than the next error
    // line.
    const std::string told = std::exchange(Known().toldAssertion, "");
    // Compares only the end, because the log's line may have the place in front.
    if (!told.empty() && line.text.ends_with(told)) return;
    const auto [info, place] = SplitPlace(line.text);
    if (line.isException) return OnScreenDebug::Instance()->DisplayException(info, place);
    OnScreenDebug::Instance()->DisplayAssert(info, place, "Error");
}

void HandleQMDebugAssert(const std::string& message, const std::string& stackTrace, const std::string& assertType) {
    if (!OnScreenDebug::IsInstanceValid()) return;
    OnScreenDebug::Instance()->DisplayAssert(message, stackTrace, assertType);
    // Set after the display: an error logged by the callback meanwhile would pass through
    // HandleLogMessage and use it up.
    Known().toldAssertion = assertType + ": " + message;
}

}  // namespace

void OnScreenDebug::Describe(engine::TypeBuilder<OnScreenDebug>& type) {
    type.Class<Singleton>("QM.OnScreenDebug");
    ENGINE_FIELDS(m_assertRoot, m_assertInfo, m_assertCallStack, m_assertTitle, m_assertColor, m_exceptionColor,
                  m_colourables, m_counterRoot);
    type.Operation("DismissAssert", &OnScreenDebug::DismissAssert);
}

// --- Start

void OnScreenDebug::Init() {
    // Comes before the early return, so a reload forgets the known errors even when the overlay
    // already exists.
    Known().unique.clear();
    const Settings& settings = Settings::Instance();
    // Its canvas wants a camera: until the interface is there, the next call makes it.
    if (!settings.OnScreenDebugEnabled() || IsInstanceCreated() || !engine::Scenes::FindFirst<UIRoot>()) return;
    if (const auto* const original = engine::Resources::Load<engine::SceneObject>(k_templateLocation))
        engine::Instantiate(*original).SetName(original->Name());
    // Reached even if the template didn't load; the handlers check for an instance each time.
    if (settings.OnScreenDebugExceptions()) ListenForErrors();
}

void OnScreenDebug::ListenForErrors() {
    // The listeners are not removed again, so a second registration would deliver each error
    // twice.
    if (std::exchange(Known().isListening, true)) return;
    engine::AddLogListener(HandleLogMessage);
    Debug::assertMessageReceived().Add(HandleQMDebugAssert);
}

void OnScreenDebug::SetOnScreenDebugCallback(OnScreenDebugCallback osdCallback) {
    Known().callback = std::move(osdCallback);
}

void OnScreenDebug::OnCreated() {
    OnAwake(this);
    // An overlay can also come into being without Init, so the setting is checked here too.
    if (!Settings::Instance().OnScreenDebugEnabled()) return engine::Destroy(&sceneObject());
    m_assertRoot->SetActive(false);
    RefreshCounterVisibility();
}

void OnScreenDebug::ToggleCounters() {
    const Settings& settings = Settings::Instance();
    if (!settings.OnScreenDebugEnabled() || !settings.BuildConfig || !IsInstanceValid()) return;
    // The setting has to change first, because RefreshCounterVisibility asks Settings for the
    // state.
    settings.BuildConfig->OnScreenDebugFPS = !settings.BuildConfig->OnScreenDebugFPS;
    Instance()->RefreshCounterVisibility();
}

void OnScreenDebug::RefreshCounterVisibility() {
    const bool shown = Settings::Instance().OnScreenDebugFPS();
    for (const auto& counter : m_counterRoot->Children()) counter->SetActive(shown);
}

// --- Errors

void OnScreenDebug::DisplayAssert(const std::string& info, const std::string& callStack,
                                  const std::string& assertType) {
    // The key includes the place and the type, so the same message from two places counts as two
    // errors.
    Display(info + callStack + assertType, {info, callStack, assertType, false}, assertType);
}

void OnScreenDebug::DisplayException(const std::string& info, const std::string& callStack) {
    if (IsApplicationQuitting()) return;
    // The type stays empty because UpdateTitle has a fixed title for exceptions; only the callback
    // gets the word.
    Display(info + callStack, {info, callStack, "", true}, "EXCEPTION");
}

void OnScreenDebug::Display(const std::string& key, const QueuedAssert& error, const std::string& toldType) {
    // Comes before the insertion, so an error dropped here still counts as new when it is raised
    // later.
    if (Known().isTelling) return;
    const bool isNew = Known().unique.insert(key).second;
    if (!isNew && Settings::Instance().OnScreenDebugUniqueErrorsOnly()) return;

    // The destructor lowers the flag on each way out, also when the callback throws.
    struct Telling {
        Telling() { Known().isTelling = true; }
        ~Telling() { Known().isTelling = false; }
    } const telling;
    // It may replace itself.
    if (const OnScreenDebugCallback callback = Known().callback)
        callback(error.m_info, error.m_callStack, toldType, error.m_isException);
    if (!m_assertRoot->IsActive()) return Show(error);
    // The one on show counts, too: nine wait at most, and a further error is dropped from the
    // panel although the callback has heard of it.
    if (m_assertQueue.size() + 1 < k_maxAssertsQueued) m_assertQueue.push(error);
    UpdateTitle();
}

void OnScreenDebug::Show(const QueuedAssert& error) {
    m_assertRoot->SetActive(true);
    m_assertInfo->SetText(error.m_info);
    m_assertCallStack->SetText(error.m_callStack);
    m_isException = error.m_isException;
    m_type = error.m_type;
    UpdateTitle();
}

void OnScreenDebug::UpdateTitle() {
    // One on show and two waiting make "Error! (3)"; a single one has no number.
    const std::size_t count = m_assertQueue.size() + 1;
    const std::string title = m_isException ? "ENGINE EXCEPTION!" : m_type + "!";
    const engine::Color color = m_isException ? m_exceptionColor : m_assertColor;
    m_assertTitle->SetText(count > 1 ? title + " (" + std::to_string(count) + ")" : title);
    m_assertTitle->SetColor(color);
    for (const auto& part : m_colourables) part->SetColor(color);
}

void OnScreenDebug::DismissAssert() {
    if (!m_assertRoot->IsActive()) return;
    m_assertRoot->SetActive(false);
    if (m_assertQueue.empty()) return;
    // Taken out before the pop, which destroys the front element. Show must follow the pop, or the
    // title would count this error twice.
    const QueuedAssert next = std::move(m_assertQueue.front());
    m_assertQueue.pop();
    Show(next);
}

// Leaves the set of known errors as it is: if only unique ones are shown, those dismissed here
// stay away until the next Init.
void OnScreenDebug::DismissAll() {
    if (!m_assertRoot->IsActive()) return;
    m_assertRoot->SetActive(false);
    m_assertQueue = {};
}

}  // namespace QM
