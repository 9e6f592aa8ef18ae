#pragma once

#include <memory>
#include <utility>

#include "game/meta/events/model/data/player_event_record.h"
#include "game/ui/text/data_binding.h"

// An entry's way up the ladder, which stays as long as somebody draws it.
using BattleLadderEventProgressPtr = std::shared_ptr<BattleLadderEventProgress>;

// Offers the ladder of an event: that of the player's entry, or a blank one.
class BattleLadderView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<BattleLadderView>& type) {
        type.Class<DataBindingView>("BattleLadderView");
        type.Member("Wins", [](const BattleLadderView& view) {
            const BattleLadderEventProgressPtr way = view.BattleLadderProgression();
            return way ? way->CurrentWins() : 0;
        });
    }

    const TimedEventInstancePtr& ActiveEvent() const { return m_activeEvent; }
    void SetActiveEvent(const TimedEventInstancePtr& event) {
        if (std::exchange(m_activeEvent, event) != event) RefreshBindings();
    }
    BattleLadderEventProgressPtr BattleLadderProgression() const { return ProgressionOf(m_activeEvent); }
    static BattleLadderEventProgressPtr ProgressionOf(const TimedEventInstancePtr& event);  // none without a ladder

private:
    TimedEventInstancePtr m_activeEvent;
};

// Base of what draws such a way.
class BaseBattleLadderProgressDisplay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<BaseBattleLadderProgressDisplay>& type) {
        type.Class<engine::Component>("BaseBattleLadderProgressDisplay");
    }

    void SetCurrentProgress(BattleLadderEventProgressPtr progress) {
        m_currentProgress = std::move(progress);
        RefreshUI();
    }
    void SetEventUI(GenericEventUIPtr eventUI) { m_eventUI = std::move(eventUI); }
    virtual void RefreshUI() = 0;

protected:
    BattleLadderEventProgressPtr m_currentProgress;
    GenericEventUIPtr m_eventUI;
};
