#pragma once

#include "engine/objects/component.h"
#include "game/meta/quests/model/quests/quest.h"

// Base of a panel that shows one goal, which the player may claim: a quest, an achievement, the comet of the quests.
class GoalPanelBase : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GoalPanelBase>& type) { type.Class<engine::Component>("GoalPanelBase"); }
    enum class ProgressState { Locked, InProgress, Claimable, Claimed };
    friend const engine::EnumTable& EnumTableOf(ProgressState);

    // False: there is nothing to claim. An override calls it first. Every caller claims all rewards, and so names -1.
    virtual bool RequestClaim(bool /*claimAllRewards*/, int /*specficRewardBeingClaimed*/) {
        return m_currentState == ProgressState::Claimable && !m_locked;
    }

protected:
    ProgressState m_currentState = ProgressState::Locked;
    bool m_waitingServerResponse = false;  // for a claim's answer
    bool m_locked = false;
    Quest m_quest;
};
