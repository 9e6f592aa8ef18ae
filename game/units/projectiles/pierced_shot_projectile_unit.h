#pragma once

#include <optional>
#include <vector>

#include "game/units/projectiles/projectile_unit.h"

class BoxTargetZone;

// A shot that flies straight through everybody in its way and strikes each once, weaker with every hit.
class PiercedShotProjectileUnit : public ProjectileUnit {
public:
    static void Describe(engine::TypeBuilder<PiercedShotProjectileUnit>& type);

    // What one hit does; the last entry serves all further ones.
    struct ShotDecayInfo {
        static void Describe(engine::TypeBuilder<ShotDecayInfo>& type);
        Fixed DecayPercentage = Fixed::CreateFromInt(100);  // of the full damage
        KnockbackStrength Knockback = KnockbackStrength::None;
    };

    void SetTarget(LockstepEntity& target) override;
    void SetTarget(FixedVec3 direction) override;  // refused: it needs somebody to aim at

    void Init(LockstepEntity* parent, FixedVec3 position) override;

protected:
    void CalculateLerpRateAndArcHeight() override;
    void LockstepSimulate_Alive(Fixed timeStep) override;

private:
    static constexpr Fixed c_longestRange = Fixed::CreateFromInt(250);

    void ReadSizes();
    Fixed RangeBeyondArena() const;
    bool WasDamaged(const LockstepEntity& entity) const;
    void Strike(LockstepEntity& entity);

    engine::Ref<engine::SceneObject> m_spawnedTrailVfx;
    BoxTargetZone* m_targetZone = nullptr;
    std::optional<Fixed> m_boxLength;
    std::vector<ShotDecayInfo> m_decayInfo = {ShotDecayInfo()};
    bool m_stopDamageAtEndOfDecayArray = false;
    bool m_unlimitedRange = false;
    FixedVec3 m_shotDirection;
    std::vector<EntityHandle> m_damagedEntities;  // the shooter among them
    int m_decayIndex = 0;
};
