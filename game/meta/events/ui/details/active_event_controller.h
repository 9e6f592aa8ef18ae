#pragma once

#include "engine/time/routine.h"
#include "game/core/messages/listening.h"
#include "game/meta/events/model/data/player_event_record.h"
#include "game/ui/text/data_binding.h"

// What the buttons of an event's panel do, in the list and in its details. Taps while events are fetched do nothing.
class ActiveEventController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ActiveEventController>& type);
    static constexpr int c_totalAmountOfMegabytesOfDownload = 30;

    const TimedEventInstancePtr& ActiveEvent() const { return m_activeEvent; }
    void SetActiveEvent(const TimedEventInstancePtr& event) { m_activeEvent = event; }

    void OnClicked();  // shows its details, or offers to download what it needs
    void OnRequestEnrollClicked();
    void OnRequestPurchaseLifeClicked();
    void OnGiveUpClicked();
    void OnStartAgainClicked();  // gives up without a question
    void OnFinalize();           // what the entry has reached is claimed first
    void OnRulesClicked();
    void OnClaimFinalLadderGachaClicked();

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    void OfferDownload();
    void GiveUp();
    engine::Routine GiveUpRoutine();
    void OnEntryUpdated(const PlayerEventRecordPtr& /*entry*/) { DataBinding::MarkChanged(*this); }

    TimedEventInstancePtr m_activeEvent;
    QM::Listening m_listening;
};

// Switches a panel between its looks for who has entered the event and who hasn't.
class ActiveEventStateToggler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ActiveEventStateToggler>& type);

    void SetActiveEvent(const TimedEventInstancePtr& event) { Populate(event); }
    void Populate(const TimedEventInstancePtr& event);

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    void RefreshStates();
    void OnEntryUpdated(const PlayerEventRecordPtr& /*entry*/) { RefreshStates(); }

    TimedEventInstancePtr m_displayedInstance;
    engine::Ref<engine::SceneObject> m_hasEntry, m_noEntry;
    engine::Ref<engine::SceneObject> m_eventRewardCometPanel, m_ladderFinalGachaContentsPanel;
    QM::Listening m_listening;
};
