#pragma once

#include "engine/fixed/fixed_vector.h"
#include "engine/fixed/lock_step_entity_hash.h"
#include "game/units/health/knockback_config.h"

class LockstepEntity;

// The throw of a unit that was hit hard: armed by the hit, begun by the unit's own behaviour in its next turn, then
// stepped until it comes to rest. Ground units fly and bounce, flyers are shoved aside at their height.
class LockstepAttackableKnockBack {
public:
    LockstepAttackableKnockBack() = default;
    explicit LockstepAttackableKnockBack(LockstepEntity& entity) : m_entity(&entity) {}

    // Of several hits before the throw begins, the last one counts; during the throw none does.
    void Init(const KnockbackConfig::KnockbackResponse& response, FixedVec2 knockBackDir);
    bool ConsumeKnockBack();  // begins the throw; false when none is armed
    void LockstepSimulate(Fixed timeStep);
    void CalcHashForSyncCheck(LockStepEntityHash& hash) const;

    bool IsKnockedBack() const { return m_isKnockedBack; }  // armed
    bool IsInMotion() const { return m_isInMotion; }
    bool UseRecoveryAnim() const { return m_useRecoveryAnim; }

private:
    void StopIfImmoveable();
    void StepInAir(FixedVec3& place, Fixed dt);
    void StepOverGround(FixedVec3& place, Fixed dt);
    void Land();
    void ComeToRest();

    bool m_isKnockedBack = false;
    bool m_isInMotion = false;
    FixedVec2 m_knockBackDir;
    KnockbackConfig::KnockbackResponse m_knockBackResponse;  // means something while armed
    FixedVec3 m_velocity;
    FixedVec3 m_initialPos;
    FixedVec3 m_initialVelocity;
    Fixed m_targetDir;
    int m_bouncesLeft = 0;
    bool m_airKnockback = false;
    bool m_useRecoveryAnim = false;
    LockstepEntity* m_entity = nullptr;
};
