/*
 * Starts timelines by id, watches them each frame and ends them when their completion trigger
 * holds. TriggerTimeline finds a trigger among the manager's own and the lent ones, and Trigger
 * plays it and enters it in m_activeTimelines, which OnUpdate works through. Arrival callbacks can
 * start, end or remove timelines in the middle of this, so pointers are looked up again after a
 * halt, and lists are copied before they are walked. Listeners and lists hold triggers by address,
 * which is why triggers must not move once initialised.
 */
#include "game/widgets/display/timelines/timeline_manager.h"

#include <algorithm>
#include <utility>

#include "engine/device/input.h"
#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/tutorial_progress.h"
#include "game/ui/screens/base_screen.h"
#include "game/widgets/parts.h"

namespace {

// A view that owns nothing: the messages must live as long as it is in use. Until it is set, no
// message name is found.
std::span<const QM::Message<>> s_completionMessages;

}  // namespace

const engine::EnumTable& EnumTableOf(MetaAnimTimelineManager::CompletionTrigger) {
    // The numbers match the order of the enumerators: ParticlesConcluded comes fifth and is 4. A
    // change to one needs the same change to the other.
    static constexpr engine::EnumMember members[] = {{"AnyUserInput", 0},
                                                     {"Message", 1},
                                                     {"TimelineFinished", 2},
                                                     {"TutorialMessage", 3},
                                                     {"ParticlesConcluded", 4}};
    static constexpr engine::EnumTable table{"MetaAnimTimelineManager.CompletionTrigger", members};
    return table;
}

// Call this before triggers are initialised, since Init adds no listener for a name it can't find.
// Cleanup looks the name up again, so the set must still hold it then.
void MetaAnimTimelineManager::SetCompletionMessages(std::span<const QM::Message<>> messages) {
    s_completionMessages = messages;
}

// --- One timeline

void MetaAnimTimelineManager::TimelineTrigger::Describe(engine::TypeBuilder<TimelineTrigger>& type) {
    // m_parentManager and m_completed are not listed; Init sets them.
    type.Record("MetaAnimTimelineManager.TimelineTrigger");
    ENGINE_FIELDS(m_timelineID, m_completionTrigger, m_completionMessage, m_timeline, m_animatable, m_audioID,
                  m_timoutBuffer);
}

const QM::Message<>* MetaAnimTimelineManager::TimelineTrigger::CompletionMessage() const {
    if (m_completionTrigger != CompletionTrigger::Message) return nullptr;
    const auto found = std::ranges::find(s_completionMessages, m_completionMessage, &QM::Message<>::id);
    return found != s_completionMessages.end() ? &*found : nullptr;
}

std::string MetaAnimTimelineManager::TimelineTrigger::MissingMessage() const {
    // The quotes keep the result from being empty even where the name itself is.
    const bool isMissing = m_completionTrigger == CompletionTrigger::Message && !CompletionMessage();
    return isMissing ? "\"" + m_completionMessage + "\"" : "";
}

// Only the two message triggers add a listener; the others are polled in CheckTrigger. The
// listener is bound to this address, so each Init needs a Cleanup before the trigger moves or
// ends.
void MetaAnimTimelineManager::TimelineTrigger::Init(MetaAnimTimelineManager& manager) {
    m_parentManager = manager;
    m_completed = false;
    if (m_completionTrigger == CompletionTrigger::TutorialMessage) {
        Messaging::AddListener(Messages::OnRequestTriggerTutorial, this, &TimelineTrigger::OnTutorialMessage);
    } else if (const QM::Message<>* const message = CompletionMessage()) {
        Messaging::AddListener(*message, this, &TimelineTrigger::OnCompletionMessage);
    }
}

// Takes the same branches as Init, so the trigger kind and message name must not change between
// the two.
void MetaAnimTimelineManager::TimelineTrigger::Cleanup() {
    if (m_completionTrigger == CompletionTrigger::TutorialMessage) {
        Messaging::RemoveListener(Messages::OnRequestTriggerTutorial, this, &TimelineTrigger::OnTutorialMessage);
    } else if (const QM::Message<>* const message = CompletionMessage()) {
        Messaging::RemoveListener(*message, this, &TimelineTrigger::OnCompletionMessage);
    }
}

// Either part counts: particles can still be under way when the director has finished.
bool MetaAnimTimelineManager::TimelineTrigger::IsPlaying() const {
    return (m_animatable && m_animatable->IsAnimating()) || IsDirectorPlaying();
}

// Needs a timeline and an earlier Init, as m_timeline and m_parentManager are used without a
// check.
void MetaAnimTimelineManager::TimelineTrigger::Trigger(Action actionAfterFirstExpired, Action actionAfterAllExpired) {
    // A message that came before the start doesn't count towards this run.
    m_completed = false;
    // CompleteTimeline may have hidden the object after the last run, so it is shown before it
    // plays.
    m_timeline->sceneObject().SetActive(true);
    if (m_animatable) {
        m_animatable->SetEnabledState(true);
        m_animatable->SetActionAfter(std::move(actionAfterFirstExpired), std::move(actionAfterAllExpired));
    }
    m_timeline->Play();
    AudioController::Play(m_audioID);
    m_parentManager->AddActiveTimeline(*this);
}

bool MetaAnimTimelineManager::TimelineTrigger::CheckTrigger() {
    switch (m_completionTrigger) {
        case CompletionTrigger::AnyUserInput:
            return engine::Input::PointerHeld() || engine::Input::PointerPressed();
        case CompletionTrigger::Message:
        case CompletionTrigger::TutorialMessage:
            return m_completed;
        case CompletionTrigger::TimelineFinished:
            return !IsDirectorPlaying();
        case CompletionTrigger::ParticlesConcluded:
            // This check also acts: once the director has stopped, it halts the particles, and the
            // timeline is complete when the animatable no longer animates.
            if (m_animatable && !IsDirectorPlaying()) m_animatable->HaltParticles();
            return !m_animatable || !m_animatable->IsAnimating();
    }
    return false;
}

bool MetaAnimTimelineManager::TimelineTrigger::CheckCompletionTrigger() {
    if (!CheckTrigger()) return false;
    CompleteTimeline();
    return true;
}

// Doesn't end the manager's watch. That entry goes in OnUpdate, or when the trigger is removed.
void MetaAnimTimelineManager::TimelineTrigger::CompleteTimeline() {
    m_completed = false;
    if (m_timeline) m_timeline->Stop();
    if (m_animatable) {
        m_animatable->SetEnabledState(false);
    } else {
        ShowPart(m_timeline, false);
    }
}

// --- The manager

void MetaAnimTimelineManager::Describe(engine::TypeBuilder<MetaAnimTimelineManager>& type) {
    type.Class<engine::Component>("MetaAnimTimelineManager");
    ENGINE_FIELDS(m_timelineTriggers);
}

void MetaAnimTimelineManager::InitOnce() {
    // Runs from OnStarted or from the first TriggerTimeline, whichever is earlier, so a timeline
    // can be triggered before the manager has started. The flag keeps the listeners from being
    // added twice.
    if (std::exchange(m_initialised, true)) return;
    for (TimelineTrigger& trigger : m_timelineTriggers) trigger.Init(*this);
    Messaging::AddListener(Messages::OnScrnHideStart, this, &MetaAnimTimelineManager::OnScreenHideStart);
}

void MetaAnimTimelineManager::OnDestroyed() {
    // Without InitOnce there are no listeners of its own to remove. Lent triggers are cleaned up
    // in RemoveDynamic.
    if (!m_initialised) return;
    for (TimelineTrigger& trigger : m_timelineTriggers) trigger.Cleanup();
    Messaging::RemoveListener(Messages::OnScrnHideStart, this, &MetaAnimTimelineManager::OnScreenHideStart);
}

MetaAnimTimelineManager::TriggerTimelineResult MetaAnimTimelineManager::TriggerTimeline(std::string_view timelineID,
                                                                                        Action actionAfterFirstExpired,
                                                                                        Action actionAfterAllExpired,
                                                                                        bool stopCurrentTimeline) {
    InitOnce();
    // Stops the timeline that was started last, without a premature halt. m_currentTimelineTrigger
    // stays set after a timeline ends, so this may be one that is already over.
    if (stopCurrentTimeline && m_currentTimelineTrigger) m_currentTimelineTrigger->CompleteTimeline();
    TimelineTrigger* trigger = FindTimelineTrigger(timelineID);
    if (trigger && !trigger->IsPlaying() && trigger->Animatable() && trigger->Animatable()->MovesParticles()) {
        CompleteTimeline(timelineID, true);  // the rest of a flight that was stopped: its callbacks would be replaced
        // The callbacks of the halted flight may have removed this trigger or started it again, so
        // it is looked up anew and IsPlaying is asked once more below.
        trigger = FindTimelineTrigger(timelineID);
    }
    if (!trigger) return TriggerTimelineResult::NotFound;
    if (trigger->IsPlaying()) return TriggerTimelineResult::AlreadyPlaying;
    trigger->Trigger(std::move(actionAfterFirstExpired), std::move(actionAfterAllExpired));
    m_currentTimelineTrigger = trigger;
    return TriggerTimelineResult::Success;
}

void MetaAnimTimelineManager::CompleteTimeline(std::string_view timelineID, bool prematureHalt) {
    TimelineTrigger* trigger = FindTimelineTrigger(timelineID);
    if (!trigger) return;
    // The animatable is held apart from the trigger, because the trigger may be gone after the
    // halt. Without an animatable, prematureHalt makes no difference.
    if (const engine::Ref<BaseAnimatableOverTime> animatable = trigger->Animatable(); animatable && prematureHalt) {
        animatable->PrematureHalt();
        // Its callbacks may have removed the timeline, or begun the next flight.
        trigger = FindTimelineTrigger(timelineID);
        if (!trigger || (animatable && animatable->IsAnimating())) return;
    }
    trigger->CompleteTimeline();
}

// With duplicate ids the manager's own trigger wins, then the lent one that was added first.
MetaAnimTimelineManager::TimelineTrigger* MetaAnimTimelineManager::FindTimelineTrigger(std::string_view id) {
    const auto own = std::ranges::find(m_timelineTriggers, id, &TimelineTrigger::TimelineID);
    if (own != m_timelineTriggers.end()) return &*own;
    const auto added = std::ranges::find(m_dynamicTriggers, id, &TimelineTrigger::TimelineID);
    return added != m_dynamicTriggers.end() ? *added : nullptr;
}

void MetaAnimTimelineManager::AddDynamic(TimelineTrigger& trigger) {
    trigger.Init(*this);
    m_dynamicTriggers.push_back(&trigger);
}

void MetaAnimTimelineManager::RemoveDynamic(TimelineTrigger& trigger) {
    // An unknown or already removed trigger stops here, so its listeners aren't removed twice.
    if (std::erase(m_dynamicTriggers, &trigger) == 0) return;
    trigger.Cleanup();
    // The active list and the current trigger also hold the bare address, and it must be gone from
    // both before the owner destroys the trigger.
    RemoveActive(&trigger);
    if (m_currentTimelineTrigger == &trigger) m_currentTimelineTrigger = nullptr;
}

// The result points into the vector, so it holds only until an entry is added or removed.
MetaAnimTimelineManager::ActiveTimelineTrigger* MetaAnimTimelineManager::FindActive(const TimelineTrigger* trigger) {
    const auto found = std::ranges::find(m_activeTimelines, trigger, &ActiveTimelineTrigger::timelineTrigger);
    return found != m_activeTimelines.end() ? &*found : nullptr;
}

void MetaAnimTimelineManager::RemoveActive(const TimelineTrigger* trigger) {
    std::erase_if(m_activeTimelines,
                  [=](const ActiveTimelineTrigger& active) { return active.timelineTrigger == trigger; });
}

void MetaAnimTimelineManager::AddActiveTimeline(TimelineTrigger& trigger) {
    // A timeline of 2 seconds with the default buffer of 4 is watched for 6 seconds.
    const float timeout = static_cast<float>(trigger.Timeline()->Duration()) + trigger.TimeoutBuffer();
    if (ActiveTimelineTrigger* const active = FindActive(&trigger)) {
        // A restart renews the time of the one entry. A second entry would make OnUpdate count the
        // time down twice a frame.
        active->timeout = timeout;
    } else {
        m_activeTimelines.push_back({&trigger, timeout});
    }
}

// Completing one runs callbacks, which may begin or remove others.
void MetaAnimTimelineManager::OnUpdate() {
    // Walks a copy, newest first, so callbacks may change the real list. Timelines begun meanwhile
    // wait for the next frame.
    const std::vector<ActiveTimelineTrigger> watched = m_activeTimelines;
    for (auto entry = watched.rbegin(); entry != watched.rend(); ++entry) {
        TimelineTrigger* const trigger = entry->timelineTrigger;
        // The copy's timeout is out of date, so time is counted in the live entry. If that is
        // gone, the trigger may be too, and it isn't touched.
        ActiveTimelineTrigger* const active = FindActive(trigger);
        if (!active) continue;
        active->timeout -= engine::Clock::DeltaTime();
        const bool isComplete = trigger->CheckTrigger();
        // Running out of time ends only the watch; the timeline is completed only if its trigger
        // holds. The entry goes first, so that a callback which starts the timeline again keeps
        // its new one.
        if (isComplete || active->timeout <= 0) RemoveActive(trigger);
        if (isComplete) trigger->CompleteTimeline();
    }
}

void MetaAnimTimelineManager::OnScreenHideStart(BaseScreen*) {
    // Copies the ids, since halting one flight may change the list or remove triggers.
    // CompleteTimeline skips an id that no longer exists.
    std::vector<std::string> ids;
    for (const ActiveTimelineTrigger& active : m_activeTimelines) ids.push_back(active.timelineTrigger->TimelineID());
    for (const std::string& id : ids) CompleteTimeline(id, true);
}
