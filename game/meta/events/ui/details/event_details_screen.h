#pragma once

#include <optional>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/meta/events/model/data/player_event_record.h"
#include "game/ui/screens/base_screen.h"

// One event: its ladder, its deck and its goods. From here the player enters it and fights in it; while it is shown,
// what the entry has reached is claimed. Shown without an event, it takes the one that was looked at last.
class EventDetailsScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<EventDetailsScreen>& type);

    const TimedEventInstancePtr& LinkedEvent() const { return m_linkedEvent; }
    void OnMatchmakingClicked();
    void CancelMatchmakingSearch();

    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnShowCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void Process(float timeStep) override;

    void OnCreated() override;
    void OnDestroyed() override;

private:
    // What may change while the player looks.
    struct Situation {
        static Situation Of(const TimedEventInstancePtr& event);
        bool operator==(const Situation&) const = default;

        TimedEventInstancePtr event;
        TimedEventInstance::RunningState eventState = {};
        PlayerEventRecordPtr entry;  // none: the player isn't in it
        PlayerEventRecord::RunningState entryState = {};
        int wins = 0, livesLeft = 0;
    };

    void ShowEvent();
    void CatchUp();
    void LookAtEntry();
    void ValidateDataAndBackOutOfScreenIfNeeded();
    void OnEntryUpdated(const PlayerEventRecordPtr& /*entry*/) { ValidateDataAndBackOutOfScreenIfNeeded(); }
    void OnRewardsClaimed(int /*rung*/, const std::vector<RewardItem>& /*rewards*/, bool /*force*/) {
        ValidateDataAndBackOutOfScreenIfNeeded();
    }
    void OnLivesDeclined() { m_shown.reset(); }  // the ladder empties, whatever the server says to it
    void OnInvalidate() { m_backOutOfScreenWhenAble = true; }
    bool IsShown() const;

    TimedEventInstancePtr m_linkedEvent;
    PlayerEventRecordPtr m_linkedPlayerEntry;
    std::optional<Situation> m_shown;  // none: the next message has all drawn anew
    bool m_backOutOfScreenWhenAble = false;
    QM::Listening m_listening;
};
