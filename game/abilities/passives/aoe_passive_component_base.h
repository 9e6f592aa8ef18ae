#pragma once

#include <optional>
#include <string>

#include "game/sim/entities/entity_component.h"
#include "game/units/attacks/tick_manager.h"

class StatusEffectApply_AOE;
class UnitAttachedVFX;

// An aura: all around its unit have a status effect for as long as they stay and the unit lives.
class AOEPassiveComponent_Base : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<AOEPassiveComponent_Base>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void DeInit() override;
    void LockstepSimulate(Fixed timeStep) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;

protected:
    virtual bool SearchFilter(LockstepEntity& entity) const;
    virtual void UpdatePassiveAOEVisuals();

private:
    void ApplyTick();
    void RemoveFromLeavers(const std::vector<EntityHandle>& present);
    void RemoveFromAll();
    void SetHidden(bool hidden);

    engine::Ref<StatusEffectApply_AOE> m_statusEffect;
    bool m_requireTickRateStat = true;            // otherwise it applies in every simulated frame
    engine::Ref<engine::Transform> m_scaledRoot;  // as wide as the aura
    engine::Ref<UnitAttachedVFX> m_showAnim;      // played when the aura hides
    engine::Ref<UnitAttachedVFX> m_hideAnim;      // played when it shows again
    bool m_affectGenerals = true;
    std::string m_soundID;
    bool m_affectSelf = false;
    bool m_stopWhenOutOfRange = true;

    std::optional<TickManager::TickInstance> m_tick;
    std::vector<EntityHandle> m_targetUnits;  // those with the effect, where leaving ends it
    bool m_hidden = false;
};
