#pragma once

#include "game/core/services/tutorial_progress.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/spawning/arena_object_selector.h"

class AITrigger;
class ArenaSpawnZone;
class GeneralTroopSpawner;

namespace Messages {
inline constexpr QM::Message<bool> OnGeneralAbilityReady{"OnGeneralAbilityReady"};  // the local player's?
inline constexpr QM::Message<int, int> OnGeneralWounded{"OnGeneralWounded"};        // player index, wounds
}  // namespace Messages

// The commander of one side. Its ability charges over time and is paid from the player's resources; its health counts
// in wounds: one at half, one at the end.
class GeneralUnit : public HeroUnit {
public:
    static void Describe(engine::TypeBuilder<GeneralUnit>& type);
    GeneralUnit();

    static constexpr int c_maxWounds = 2;
    static constexpr int c_woundInjureThreshold = 1;
    static constexpr float c_injuryBlendTime = 0.75f;  // seconds

    void ApplyUnitDefinition(const UnitDefinition* definition) override;
    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void LockstepSimulate(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;
    void OnDestroyed() override;
    void OnUpdate() override;
    GeneralUnit* AsGeneral() override { return this; }

    // --- The ability
    bool OnAbilityTriggerAttempted();          // the local player asks for it; false: not now
    void SetGeneralAbilityPending() override;  // the command has come: every client spends the cost
    int OnHeroAbilityStart(Fixed animSpeedScale) override;
    void OnAbilityExecutionFinished() override;
    bool BT_GeneralAbilityPending() const { return m_abilityPending; }
    bool AbilityTriggered() const { return m_abilityBlockTriggerAttempts; }  // asked for and not begun

    // With the local value, what the player has spent but the simulation not yet counts as gone.
    bool PlayerHasEnoughResourcesForAbility(bool useLocalResourceValue) const;
    bool IsAbilityReady(bool useLocalResourceValue) const;
    bool AbilityIsCharged() const { return m_abilityChargeTimer.Current >= m_abilityTotalChargeTime; }
    Fixed AbilityChargePercent() const;        // 0 to 1
    Fixed AbilityChargeTimeRemaining() const;  // seconds
    float AbilityChargeTimeRemainingInterpolated() const;
    Fixed AbilityTotalChargeTime() const { return m_abilityTotalChargeTime; }
    Fixed AbilityTimer() const { return m_abilityTimer; }
    Fixed AbilityCost() const { return m_abilityCost; }
    Fixed AbilityDamage() const { return m_abilityDamage; }
    bool IsAIAbilityTriggerSatisfied() const;
    bool ShouldShowGeneralAbilityRigSequence() const;  // its cinematic

    // --- Wounds
    static int MaxWoundCount() { return c_maxWounds; }
    static int WoundInjureThreshold() { return c_woundInjureThreshold; }
    int WoundsCount() const { return m_currentWounds; }
    int RemainingWoundsCount() const { return std::max(c_maxWounds - m_currentWounds, 0); }
    void CountWounds();  // those of the last blow

    // --- What a match or developer changes
    void OverrideGeneralCurrentHealth(Fixed health);
    void OverrideGeneralInitialHealth(Fixed health, bool setCurrent);
    void OverrideGeneralAbilityCooldown(Fixed seconds) { m_abilityTotalChargeTime = seconds; }
    void OverrideGeneralDamagePerHit(Fixed damage);

    void ApplyRiftdoorSpawnParams(ArenaSpawnZone& spawnZone) const;
    FixedVec3 GetWeaponPositionOnGeneral(int weaponSlot) const;
    engine::Vec3 EmotePosition() const;
    const std::string& CardSprite() const { return m_cardSprite; }

    // Sounds and voice lines of this general.
    std::string AbilityStartReadyAudioID() const { return UnitId() + "_AbilityStartReady"; }
    std::string AbilityLeaveReadyAudioID() const { return UnitId() + "_AbilityLeaveReady"; }
    std::string PortalCapturedVO() const { return UnitId() + "_VO_PortalCaptured"; }

protected:
    void UpdateState_Spawn(Fixed timeStep) override;

private:
    LockstepResourceBar* OwnersResources() const;
    std::string SeenKey() const;  // of the stored setting that this player has seen the ability
    void ApplyMatchOverrides();
    void ChargeAbility(Fixed timeStep);
    void TakeWound();
    void ShowInjury();
    void ShowAbilityStart();

    // --- Content
    engine::Ref<AITrigger> m_aiGeneralAbilityTriggerTemplate;
    engine::Ref<GeneralTroopSpawner> m_generalTroopSpawner;
    engine::Ref<engine::Transform> m_emoteAttachTransform;

    Fixed m_abilityCost = Fixed::One;
    Fixed m_abilityDamage;
    Fixed m_abilityTotalChargeTime;
    std::string m_cardSprite;
    engine::Ref<AITrigger> m_aiGeneralAbilityTriggerInstance;

    bool m_abilityPending = false;
    bool m_abilityBlockTriggerAttempts = false;
    bool m_abilityActive = false;
    bool m_abilityChargeEnabled = true;
    LockstepScalar m_abilityChargeTimer;
    Fixed m_abilityTimer;  // seconds since the command, then since the start

    int m_currentWounds = 0;
    int m_woundPointsAvailable = 1;  // first wounds that may still be announced
    Fixed m_prevHealthPercent;
    float m_latestWoundChangeTime = 0;  // shown time
};

// The player taps their general to use its ability.
class GeneralArenaObjectSelector : public ArenaObjectSelector {
public:
    static void Describe(engine::TypeBuilder<GeneralArenaObjectSelector>& type);
    bool OnSelected() override;
};
