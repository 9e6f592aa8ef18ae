#pragma once

#include <optional>

#include "game/core/messages/listening.h"
#include "game/meta/events/ui/ladder/ladder_display.h"
#include "game/meta/events/ui/ladder/strikes.h"

// Switches between the four looks of an entry: in play, won, lost, and lost unless a life is bought. Between them it
// shows how a life comes back, and how the ladder empties.
class BattleLadderModeStateToggler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<BattleLadderModeStateToggler>& type);

    static bool ScreenTransitionActive();  // such an animation runs, on any of them
    static bool IsAtRest() { return !ScreenTransitionActive(); }

    void Populate(const TimedEventInstancePtr& event);
    void SetDisplayedInstance(const TimedEventInstancePtr& event) { Populate(event); }

    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    // Counts, and blocks input, for as long as it lives.
    struct Transition {
        explicit Transition(float seconds);
        ~Transition();
        Transition(const Transition&) = delete;
        Transition& operator=(const Transition&) = delete;

        float secondsLeft;
        InputBlock block;
    };

    void RefreshStates();
    void ShowOnly(const engine::Ref<engine::SceneObject>& look) const;
    bool CanBuyLife(const PlayerEventRecord& entry) const;

    void OnEntryUpdated(const PlayerEventRecordPtr& /*entry*/) { RefreshStates(); }
    void OnLivesPurchased(int bought);
    void OnLivesDeclined();

    engine::Ref<engine::SceneObject> m_activelyCompetingState, m_wonState, m_lostState, m_offerLifePurchaseState;
    engine::Ref<BattleLadderDisplay> m_ladderDisplay;
    engine::Ref<BattleLadderStrikeDisplay> m_purchaseLifeStrikesDisplay;

    TimedEventInstancePtr m_displayedInstance;
    int m_purchasedLifeCount = 0;
    bool m_playerGaveUp = false;
    std::optional<Transition> m_transition;
    QM::Listening m_listening;
};
