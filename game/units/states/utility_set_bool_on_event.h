#pragma once

#include <string>

#include "engine/behaviour/behaviour_tree.h"
#include "game/core/messages/listening.h"
#include "game/units/states/qm_base_state.h"

// Sets a variable of the tree to true whenever a message without arguments is sent.
class BT_Corvane_Utility_SetBoolOnEvent : public BT_QMBaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_Utility_SetBoolOnEvent>& type);
    void Init() override { m_listening.Stop(); }
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override { return engine::BehaviourStatus::Running; }
    void OnEnded() override { m_listening.Stop(); }

private:
    void OnHeroUsed();

    engine::Shared<std::string> m_eventName;
    engine::Shared<std::string> m_boolName;
    QM::Listening m_listening;
};
