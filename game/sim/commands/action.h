#pragma once

#include <string>
#include <vector>

#include "game/core/data/data_object.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/player/catalogue/unit_stats_info.h"
#include "game/sim/entities/entity_component.h"
#include "game/sim/entities/resource_bar.h"

class LockstepAction;
class NetMessageLockstepCommand;

// What an action needs of the hand slot that shows it. The player's deck implements it.
class CardSlot {
public:
    virtual ~CardSlot() = default;
    // Whether the card may still be played, and there; a refusal returns what was reserved for it.
    virtual bool ConfirmPlayCard(LockstepAction& action, FixedVec3 target) = 0;
    virtual void AfterCardPlayed() = 0;
};

// A player's hand, for actions that burn its cards.
class CardHand {
public:
    virtual ~CardHand() = default;
    virtual int SlotCount() const = 0;
    virtual void BurnCard(int slot) = 0;  // shows it burning and returns the card to the deck
    virtual bool CanReach(const LockstepAction& action, FixedVec3 target) const = 0;  // by hand, a little late
};

enum class LockstepActionTarget { Box, Direction, None };
enum class LockstepActionArea { Anywhere, Territory, AroundHero, OnUnit, NearFriendlyUnit };
enum class LockstepActionInteractionType { Drag, Click };
const engine::EnumTable& EnumTableOf(LockstepActionTarget);
const engine::EnumTable& EnumTableOf(LockstepActionArea);
const engine::EnumTable& EnumTableOf(LockstepActionInteractionType);

// How a card is aimed and where it may be placed; read by input, indicators and the computer opponent.
struct ActionTargeting {
    static void Describe(engine::TypeBuilder<ActionTargeting>& type);
    void Read(const QM::QMDataObject& data);

    LockstepActionTarget m_targetType = LockstepActionTarget::Box;
    Fixed m_targetSize;
    Fixed m_targetWidth;
    Fixed m_targetHeight;
    Fixed m_targetRoundedness;
    Fixed m_targetSecondarySize;
    Fixed m_targetSecondaryWidth;
    Fixed m_targetSecondaryHeight;
    Fixed m_targetSecondaryRoundedness;
    LockstepActionArea m_targetArea = LockstepActionArea::Anywhere;
    bool m_targetConstrainToGround = false;
    Fixed m_targetConstrainToGroundPercent;
    bool m_targetConstrainToGroundPassable = false;
    Fixed m_targetAreaRadius;
    Fixed m_targetConeInnerWidth;
    Fixed m_targetConeOuterWidth;
    LockstepActionInteractionType m_interactionType = LockstepActionInteractionType::Drag;
};

struct LockstepActionParams {
    FixedVec3 m_targetPos;
    std::string m_unitId;
    std::string m_extraArg;
};

// Something a player can do to the battle. Playing it only queues a command with its id; when the command's frame
// comes, every client runs the same three steps: CanExecute, Execute, AfterExecute.
class LockstepAction : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LockstepAction>& type);

    virtual void Init(LockstepEntity* entity);
    virtual void InitFromUnitId(LockstepEntity* entity, std::string actionId, std::string unitId);
    virtual bool CanExecute(const LockstepActionParams& params);
    virtual void Execute(const LockstepActionParams& /*params*/) {}
    virtual void AfterExecute();
    virtual bool IsCard() const { return false; }  // online only who holds it may play it

    void QueueCommand(FixedVec2 target);
    void QueueCommand(FixedVec3 target) { QueueCommand(target.xz()); }

    const std::string& DisplayName() const { return m_name; }
    const std::string& CardSprite() const { return m_cardSprite; }
    const ActionTargeting& Targeting() const { return m_targeting; }
    Fixed Cost() const { return m_cost; }
    void SetCost(Fixed cost) { m_cost = cost; }
    bool IsActionPending() const { return m_actionPending; }  // queued here, not run yet
    CardSlot* CurrentCardSlot() const { return m_currentCardSlot; }
    void SetCardSlot(CardSlot* slot) {
        m_currentCardSlot = slot;
        m_takesOrdersUntil = 0;
    }
    void TakeLateOrder(int untilFrame) { m_takesOrdersUntil = untilFrame; }  // of a card that has just been replaced
    LockstepResourceBar* GetResourceBar() const { return m_resourceBar; }
    void SetResourceBar(LockstepResourceBar* bar) { m_resourceBar = bar; }
    LockstepEntity* GetEntity() const { return m_entity; }
    const std::string& ActionId() const { return m_actionId; }
    void SetActionId(std::string id) { m_actionId = std::move(id); }
    const std::string& UnitId() const { return m_unitId; }
    void SetUnitId(std::string id) { m_unitId = std::move(id); }
    const std::string& ExtraArg() const { return m_extraArg; }
    void SetExtraArg(std::string arg) { m_extraArg = std::move(arg); }

protected:
    std::string m_name;
    std::string m_cardSprite;
    ActionTargeting m_targeting;
    Fixed m_cost;
    LockstepResourceBar* m_resourceBar = nullptr;
    LockstepEntity* m_entity = nullptr;
    std::string m_actionId;
    std::string m_unitId;
    std::string m_extraArg;
    bool m_actionPending = false;
    CardSlot* m_currentCardSlot = nullptr;
    int m_takesOrdersUntil = 0;  // without a slot
};

// Plays a unit, hero or spell card.
class LockstepAction_Spawn : public LockstepAction {
public:
    static void Describe(engine::TypeBuilder<LockstepAction_Spawn>& type);

    using LockstepAction::InitFromUnitId;
    void InitFromUnitId(LockstepEntity* entity, std::string actionId, std::string unitId,
                        QM::QMDataObjectPtr heroAbilityDef, UnitStatsInfoPtr overrideStats);
    void Execute(const LockstepActionParams& params) override;
    bool IsCard() const override { return true; }

    void SetSpawnUnitType(UnitDefinition::UnitType type) { m_spawnUnitType = type; }
    const QM::QMDataObjectPtr& HeroAbilityDef() const { return m_heroAbilityDef; }
    const EntityHandle& SpawnedUnit() const { return m_spawnedUnit; }

private:
    UnitDefinition::UnitType m_spawnUnitType = UnitDefinition::UnitType::None;
    QM::QMDataObjectPtr m_heroAbilityDef;
    EntityHandle m_spawnedUnit;
    UnitStatsInfoPtr m_overrideStats;
};

// An action of a hero's own; its ability card turns into it while the hero lives.
class LockstepAction_HeroAbilityBase : public LockstepAction {
public:
    static void Describe(engine::TypeBuilder<LockstepAction_HeroAbilityBase>& type);

    using LockstepAction::Init;
    void Init(LockstepEntity* hero, QM::QMDataObjectPtr heroAbilityDef);
    virtual void InitHeroAbility(LockstepResourceBar* resourceBar, QM::QMDataObjectPtr heroAbilityDef,
                                 std::string unitId);

protected:
    LockstepEntity* m_hero = nullptr;
    QM::QMDataObjectPtr m_heroAbilityDef;
};

class LockstepAction_TriggerHeroAbility : public LockstepAction_HeroAbilityBase {
public:
    static void Describe(engine::TypeBuilder<LockstepAction_TriggerHeroAbility>& type);
    void Execute(const LockstepActionParams& params) override;
    bool IsCard() const override { return true; }
};

// Gives a card of the hero's player back to the deck; the extra argument names its slot.
class LockstepAction_BurnHeroAbility : public LockstepAction {
public:
    static void Describe(engine::TypeBuilder<LockstepAction_BurnHeroAbility>& type);
    void Init(LockstepEntity* hero) override;
    void Execute(const LockstepActionParams& params) override;
};

// Readies the general's ability, which also spends its cost.
class LockstepAction_GeneralAbilityTrigger : public LockstepAction {
public:
    static void Describe(engine::TypeBuilder<LockstepAction_GeneralAbilityTrigger>& type);
    void Init(LockstepEntity* general) override;
    void Execute(const LockstepActionParams& params) override;
};

// Buffs the owner's own side around it.
class LockstepAction_BuffStatRange : public LockstepAction {
public:
    static void Describe(engine::TypeBuilder<LockstepAction_BuffStatRange>& type);
    enum class StatType { Move, Attack };

    void Execute(const LockstepActionParams& params) override;

private:
    Fixed m_boostMultiplier;
    Fixed m_boostTime;
    StatType m_statType = StatType::Move;
};
const engine::EnumTable& EnumTableOf(LockstepAction_BuffStatRange::StatType);

// The actions of one entity, addressed by commands through their ids.
class LockstepActions : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LockstepActions>& type);

    void Init(LockstepEntity& entity);
    void ExecuteCommand(const NetMessageLockstepCommand& command);
    void QueueCommand(const LockstepAction& action, FixedVec2 target, std::string unitId, std::string extraArg);

    std::vector<LockstepAction*>& ActionList() { return m_actions; }
    engine::SceneObject& ActionsParent() const;                     // below which the objects of actions lie
    LockstepAction* FindAction(const std::string& actionId) const;  // the first with that id
    template <class Action>
    Action* FindAction() const {
        for (LockstepAction* action : m_actions) {
            if (auto* found = dynamic_cast<Action*>(action)) return found;
        }
        return nullptr;
    }

private:
    engine::Ref<engine::Transform> m_actionsParent;  // its direct children carry the template's actions
    std::vector<LockstepAction*> m_actions;
    LockstepEntity* m_entity = nullptr;
};
