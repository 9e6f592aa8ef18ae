#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "engine/shown/motion/timeline.h"
#include "engine/types/enum_table.h"
#include "engine/types/type_info.h"
#include "game/core/messages/messaging.h"
#include "game/ui/tweens/paths/animatable_over_time.h"

class BaseScreen;

// Plays authored flourishes over the interface by their ids: coins that fly to a counter, the tutorial's pointer. It
// watches each until it is complete or has taken too long, and halts them all when a screen begins to hide.
class MetaAnimTimelineManager : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<MetaAnimTimelineManager>& type);

    static constexpr const char* c_playerGainXpFromUnitID = "CurrencyConvey_PlayerXP_fromUnit";
    static constexpr const char* c_playerGainXpFromDonation = "CurrencyConvey_PlayerXP_fromDonation";
    static constexpr const char* c_softCurrencyFromBattleID = "CurrencyConvey_fromBattle_softCurrency";

    enum class CompletionTrigger { AnyUserInput, Message, TimelineFinished, TutorialMessage, ParticlesConcluded };
    friend const engine::EnumTable& EnumTableOf(CompletionTrigger);
    enum class TriggerTimelineResult { Success, NotFound, AlreadyPlaying };
    using Action = std::function<void()>;

    // The messages that may end a timeline, by which content names them. Higher folders send them, so they are set
    // where the classes are named, and like their names they outlive a process reset.
    static void SetCompletionMessages(std::span<const QM::Message<>> messages);

    // One timeline, and what ends it. Between Init and Cleanup it must stay where it is.
    class TimelineTrigger : public QM::MessageTarget {
    public:
        static void Describe(engine::TypeBuilder<TimelineTrigger>& type);

        const std::string& TimelineID() const { return m_timelineID; }
        engine::TimelinePlayer* Timeline() const { return m_timeline.Get(); }
        BaseAnimatableOverTime* Animatable() const { return m_animatable.Get(); }
        float TimeoutBuffer() const { return m_timoutBuffer; }
        bool IsPlaying() const;

        void Init(MetaAnimTimelineManager& manager);
        void Cleanup();
        void Trigger(Action actionAfterFirstExpired, Action actionAfterAllExpired);
        bool CheckTrigger();
        bool CheckCompletionTrigger();  // completes it, if that is due
        void CompleteTimeline();
        std::string MissingMessage() const;  // what should end it, where that is no message; else empty

    private:
        const QM::Message<>* CompletionMessage() const;
        bool IsDirectorPlaying() const { return m_timeline && m_timeline->IsPlaying(); }
        void OnCompletionMessage() { m_completed = true; }
        void OnTutorialMessage(const std::string& message) { m_completed |= message == m_completionMessage; }

        std::string m_timelineID;
        CompletionTrigger m_completionTrigger = CompletionTrigger::AnyUserInput;
        std::string m_completionMessage;
        engine::Ref<engine::TimelinePlayer> m_timeline;
        engine::Ref<BaseAnimatableOverTime> m_animatable;
        std::string m_audioID;
        float m_timoutBuffer = 4;  // seconds beyond the timeline's own

        engine::Ref<MetaAnimTimelineManager> m_parentManager;
        bool m_completed = false;
    };

    // The two are called when the first and when the last item has arrived, or the flight is cut off. Without Success,
    // and for a timeline without an animatable, they never are.
    TriggerTimelineResult TriggerTimeline(std::string_view timelineID, Action actionAfterFirstExpired = {},
                                          Action actionAfterAllExpired = {}, bool stopCurrentTimeline = false);
    void CompleteTimeline(std::string_view timelineID, bool prematureHalt);
    bool IsActiveTimeline() const { return !m_activeTimelines.empty(); }
    TimelineTrigger* FindTimelineTrigger(std::string_view id);
    const std::vector<TimelineTrigger>& OwnTriggers() const { return m_timelineTriggers; }

    // Its owner removes a trigger before it ends.
    void AddDynamic(TimelineTrigger& trigger);
    void RemoveDynamic(TimelineTrigger& trigger);

    void OnStarted() override { InitOnce(); }
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    struct ActiveTimelineTrigger {
        TimelineTrigger* timelineTrigger;
        float timeout;  // seconds left
    };

    void InitOnce();
    void AddActiveTimeline(TimelineTrigger& trigger);
    ActiveTimelineTrigger* FindActive(const TimelineTrigger* trigger);
    void RemoveActive(const TimelineTrigger* trigger);
    void OnScreenHideStart(BaseScreen* screen);

    std::vector<TimelineTrigger> m_timelineTriggers;
    std::vector<TimelineTrigger*> m_dynamicTriggers;
    std::vector<ActiveTimelineTrigger> m_activeTimelines;
    TimelineTrigger* m_currentTimelineTrigger = nullptr;
    bool m_initialised = false;
};
