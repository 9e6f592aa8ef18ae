#pragma once

#include "game/abilities/effects/spell_effect.h"
#include "game/units/attacks/attack_info.h"

// Several blasts over the whole area, each at a time drawn when the spell is cast. It acts without being switched on.
class SpellEffect_MultiBlast : public SpellEffect {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_MultiBlast>& type);

    void LockstepSimulate(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

    // --- For what is shown. Times are seconds since the cast.
    FixedVec3 GetBurstPositionOffset(int blastIdx) const { return m_blastOriginOffsets.at(blastIdx); }
    const std::vector<Fixed>& GetBlastTimings() const { return m_blastTimings; }
    Fixed GetTimeBeforeEachBlast() const { return m_timeBeforeEachBlast; }
    Fixed GetCurrentSpellTimer() const { return m_currentTimerValue; }
    Fixed GetRemainingTimeToLive() const;  // of the spell; -1 when it has no time of its own

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;

private:
    void DrawBlasts(int count);
    void DealAOEDamage();

    KnockbackStrength m_knockbackStrength = KnockbackStrength::None;
    engine::Ref<TargetZone> m_targetArea;
    Fixed m_timeBeforeEachBlast;  // seconds, to which a random time is added
    Fixed m_blastTimeOffsetMin;
    Fixed m_blastTimeOffsetMax;
    Fixed m_randomPosOffsetMax;

    std::vector<FixedVec3> m_blastOriginOffsets;  // from the spell: where each is seen
    std::vector<Fixed> m_blastTimings;            // ascending
    Fixed m_currentTimerValue;
};
