#pragma once

#include "game/core/messages/messaging.h"
#include "game/units/states/fighting/ability_state.h"

class GeneralUnit;

namespace Messages {
inline constexpr QM::Message<bool> OnGeneralAbilityUsed{"OnGeneralAbilityUsed"};  // by the local player?
}

// A general uses its ability, seen by both players. It may outlast the general.
class BT_Corvane_GeneralAbility : public BT_AbilityState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_GeneralAbility>& type);
    BT_Corvane_GeneralAbility();
    void Init() override;
    void OnStarted() override;
    engine::BehaviourStatus OnUpdated() override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

private:
    void ShowStart() const;

    GeneralUnit* m_generalUnit = nullptr;
};
