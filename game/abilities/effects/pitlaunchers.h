#pragma once

#include "game/abilities/effects/spell_effect.h"
#include "game/sim/entities/interpolation.h"
#include "game/units/attacks/attack_info.h"

class TargetZone_Circle;

// A volley of divers from behind the caster's side: each flies in, crashes near the target and hurts those around its
// own place there. It acts without being switched on, and ends its spell when every diver is done.
class SpellEffect_Pitlaunchers : public SpellEffect {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_Pitlaunchers>& type);

    enum class State { Idle, Flying, Crashing, Damage, PostDamage, Done };

    void LockstepSimulate(Fixed timeStep) override;

    // --- For what is shown. Progress goes from 0 to 1.
    Fixed FlightDistance() const { return m_flatDistance; }
    int UnitCount() const { return static_cast<int>(m_divers.size()); }
    State GetDiverState(int idx) const { return m_divers.at(idx).state; }
    FixedVec3 GetPitlauncherFlyInOffset(int idx) const { return m_divers.at(idx).landingOffset; }  // from the spell
    float GetFlightNormalizedProgress(int idx) const;                                              // with the crash
    Fixed GetCrashNormalizedDurationFraction(int idx) const;  // how much of that is the crash
    float GetPostDamageNormalizedProgress(int idx) const;

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;

private:
    struct Diver {
        State state = State::Idle;
        Fixed launchTime;         // since the cast
        LockstepScalar progress;  // its own clock, from its launch
        Fixed crashStart;         // on that clock
        FixedVec3 landingOffset;
    };

    static constexpr Fixed c_crashDuration = Fixed::CreateFromInt(1);       // seconds
    static constexpr Fixed c_postDamageDuration = Fixed::CreateFromInt(2);  // seconds

    Fixed DistanceFromGeneral() const;
    void DrawDivers(int count);
    void Advance(Diver& diver, Fixed timeStep);
    void DealAOEDamage(const Diver& diver);

    KnockbackStrength m_knockbackStrength = KnockbackStrength::None;
    Fixed m_flyInRandomOffset;
    Fixed m_flyInTimeOffsetMin;  // seconds between two launches
    Fixed m_flyInTimeOffsetMax;
    Fixed m_startTimeOverride;  // where each diver's own clock starts
    Fixed m_flySpeed = Fixed::CreateFromInt(8);

    engine::Ref<TargetZone_Circle> m_targetArea;
    Fixed m_flatDistance;    // of the flight, along the ground
    Fixed m_averageFlyTime;  // seconds until the crash
    Fixed m_overallTimer;
    std::vector<Diver> m_divers;
};
