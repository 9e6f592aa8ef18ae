/*
 * Declares a component that ties the active state of its object to one switch of the match
 * configuration.
 */
#pragma once

#include "engine/objects/component.h"
#include "game/core/messages/listening.h"

// Shows its object exactly while a switch of the match's configuration stands as required.
class MatchConfigConditionalEnable : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<MatchConfigConditionalEnable>& type);

    // The numbers index the flags in Evaluate and stand in the name table, so all three must
    // change together.
    enum class Condition {
        IsFtueMatch,
        CapturePointsEnabled,
        DeckEnabled,
        GeneralAbilityEnabled,
        GeneralAbilityTimersEnabled,
        ScoreBarEnabled,
    };

    void OnStarted() override;
    void OnDestroyed() override;

private:
    void Evaluate();

    Condition m_condition = Condition::IsFtueMatch;
    // False shows the object while the switch is off.
    bool m_requiredState = false;
    QM::Listening m_listening;
};
const engine::EnumTable& EnumTableOf(MatchConfigConditionalEnable::Condition);
