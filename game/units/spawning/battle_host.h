#pragma once

#include "engine/fixed/fixed.h"
#include "engine/objects/scene_object.h"
#include "game/core/services/installed.h"

class StatusEffectCollection;
class TowerContainer;
class UnitTower;

// What units ask of the match they fight in, beyond what the simulation's core does. The match flow hands one in;
// without one nothing is overridden and nobody keeps count.
class BattleHost : public QM::Installed<BattleHost> {
public:
    virtual ~BattleHost() = default;

    virtual bool BlockRiftdoorPath() const { return false; }  // units stay out of the strip before the capture gate
    virtual Fixed SpireHealthOverride(bool /*localPlayer*/) const { return Fixed(); }  // 0: by the tower's stats
    virtual Fixed GetGlobalDamageMultiplier() const { return Fixed::One; }
    virtual StatusEffectCollection* GetStatusEffectCollection() const { return nullptr; }
    virtual int WinnerPeerId() const { return -1; }               // -1: nobody, yet or in a tie
    virtual bool IsInGameFinishedState() const { return false; }  // the winner is known and shown
    virtual const TowerContainer* TowerModels() const { return nullptr; }
    virtual engine::SceneObject* GameplayView() const { return nullptr; }  // what lies in the arena lies below it
    virtual void OnTowerDestroyed(UnitTower& /*tower*/) {}
};
