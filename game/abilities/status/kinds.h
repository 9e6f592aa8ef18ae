#pragma once

#include "game/abilities/status/base.h"
#include "game/units/health/freeze_style.h"

// --- Damage and healing over time: the strongest source acts, by what it does in a second

class StatusEffectOverTime : public StatusEffectBase {
public:
    using StatusEffectBase::StatusEffectBase;

protected:
    void OnTick(const StatusEffectDataContainer& active) override { ApplyTickHit(active.tickDamage); }
    Fixed CalculateScore(const StatusEffectDataContainer& entry) const override;
    void PlayVFX() override { PlayOnUnit(FirstVFXForSize(), c_ownLength); }
};

class StatusEffectPoison : public StatusEffectOverTime {
public:
    using StatusEffectOverTime::StatusEffectOverTime;

private:
    void OnTick(const StatusEffectDataContainer& active) override;
};

class StatusEffectBurning : public StatusEffectOverTime {
public:
    using StatusEffectOverTime::StatusEffectOverTime;
    void LockstepSimulate(Fixed timestep) override;
};

class StatusEffectHeal : public StatusEffectOverTime {
public:
    using StatusEffectOverTime::StatusEffectOverTime;

private:
    void OnTick(const StatusEffectDataContainer& active) override;
    void PlayVFX() override;
};

// The unit can fight on but not leave its place.
class StatusEffectRooted : public StatusEffectOverTime {
public:
    using StatusEffectOverTime::StatusEffectOverTime;

private:
    void Begin() override;
    void End() override;
    void PlayVFX() override;

    bool m_wasImmoveable = false;
};

class StatusEffectFrozen : public StatusEffectOverTime {
public:
    using StatusEffectOverTime::StatusEffectOverTime;

private:
    void Begin() override;
    void End() override;
    void PlayVFX() override;
    void PlaySound(const std::string& sound) const;

    std::string m_soundOfThaw;  // the data are those of the latest freeze anywhere
};

// --- States without ticks: the longest application acts

class StatusEffectState : public StatusEffectBase {
public:
    using StatusEffectBase::StatusEffectBase;

protected:
    Fixed CalculateScore(const StatusEffectDataContainer& entry) const override { return entry.timeRemaining; }
};

class StatusEffectStun : public StatusEffectState {
public:
    using StatusEffectState::StatusEffectState;

private:
    void Begin() override;
    void End() override;
};

class StatusEffectFear : public StatusEffectState {
public:
    using StatusEffectState::StatusEffectState;

private:
    void Begin() override;
    void End() override;
};

// The unit fights whoever is near, friend or enemy.
class StatusEffectConfuse : public StatusEffectState {
public:
    using StatusEffectState::StatusEffectState;
    bool IsEntityValid() const override;

private:
    void Begin() override { SetConfused(true); }
    void End() override { SetConfused(false); }
    void SetConfused(bool confused);
    void ResetTarget();
};

// --- Multipliers on the unit's speed or damage

// The multiplier lies in one of the unit's components, where it follows the entries. A unit without that component
// carries the effect to no avail.
class StatusEffectMultiplier : public StatusEffectBase {
public:
    using StatusEffectBase::StatusEffectBase;
    bool IsEntityValid() const override;
    bool IsEffectActive() const override;

protected:
    void Begin() override;
    void End() override;
    void UpdateStatModifier() override;
    Fixed CalculateScore(const StatusEffectDataContainer& entry) const override { return entry.totalDamage; }

    virtual bool HasComponent() const = 0;
    virtual UnitStatModifier::Handle ApplyStatBoost(Fixed multiplier, Fixed time) = 0;
    virtual void RemoveStatBoost(const UnitStatModifier::Handle& boost) = 0;

private:
    bool m_statModifierOverridden = false;  // by the one in the component
};

class StatusEffectSlow : public StatusEffectMultiplier {
public:
    using StatusEffectMultiplier::StatusEffectMultiplier;
    bool IsEntityValid() const override;

private:
    void UpdateStatModifier() override;
    Fixed CalculateScore(const StatusEffectDataContainer& entry) const override;
    bool HasComponent() const override { return m_victim.moveComponent; }
    UnitStatModifier::Handle ApplyStatBoost(Fixed multiplier, Fixed time) override;
    void RemoveStatBoost(const UnitStatModifier::Handle& boost) override;
};

class StatusEffectDmgBuff : public StatusEffectMultiplier {
public:
    using StatusEffectMultiplier::StatusEffectMultiplier;

private:
    bool HasComponent() const override { return m_victim.attackComponent; }
    UnitStatModifier::Handle ApplyStatBoost(Fixed multiplier, Fixed time) override;
    void RemoveStatBoost(const UnitStatModifier::Handle& boost) override;
};

// A general's gift: speed and damage by the general's own stats, for as long as the first application was to last.
class StatusEffectBrugnarrBuff : public StatusEffectBase {
public:
    using StatusEffectBase::StatusEffectBase;
    bool IsEntityValid() const override;

private:
    void Begin() override;
    void End() override;
    Fixed CalculateScore(const StatusEffectDataContainer& entry) const override { return entry.totalDamage; }

    UnitStatModifier::Handle m_moveBoost;
    UnitStatModifier::Handle m_attackBoost;
};

// None for those types that no status effect implements.
std::unique_ptr<StatusEffectBase> CreateStatusEffect(const StatusEffectData& data, const StatusEffectVictim& victim);
