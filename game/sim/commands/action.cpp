#include "game/sim/commands/action.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <utility>

#include "engine/objects/scene_object.h"
#include "game/sim/commands/command_manager.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/match_host.h"

const engine::EnumTable& EnumTableOf(LockstepActionTarget) {
    static constexpr engine::EnumMember members[] = {{"Box", 0}, {"Direction", 1}, {"None", 2}};
    static constexpr engine::EnumTable table{"LockstepActionTarget", members};
    return table;
}

const engine::EnumTable& EnumTableOf(LockstepActionArea) {
    static constexpr engine::EnumMember members[] = {
        {"Anywhere", 0}, {"Territory", 1}, {"AroundHero", 2}, {"OnUnit", 3}, {"NearFriendlyUnit", 4}};
    static constexpr engine::EnumTable table{"LockstepActionArea", members};
    return table;
}

const engine::EnumTable& EnumTableOf(LockstepActionInteractionType) {
    static constexpr engine::EnumMember members[] = {{"Drag", 0}, {"Click", 1}};
    static constexpr engine::EnumTable table{"LockstepActionInteractionType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(LockstepAction_BuffStatRange::StatType) {
    static constexpr engine::EnumMember members[] = {{"Move", 0}, {"Attack", 1}};
    static constexpr engine::EnumTable table{"LockstepAction_BuffStatRange.StatType", members};
    return table;
}

namespace {

// A peer may aim anywhere. From farther off distances overflow, and the battle would stand still.
FixedVec3 WithinReach(FixedVec2 target) {
    constexpr std::int64_t c_farthest = 200 * Fixed::RawOne;
    const std::int64_t x = target.x.RawValue, z = target.y.RawValue;
    const std::int64_t farthest = std::max({c_farthest, std::abs(x), std::abs(z)});
    const auto shortened = [&](std::int64_t raw) { return static_cast<std::int32_t>(raw * c_farthest / farthest); };
    return FixedVec3::CreateRaw(shortened(x), 0, shortened(z));
}

}  // namespace

// --- Targeting

void ActionTargeting::Describe(engine::TypeBuilder<ActionTargeting>& type) {
    type.Record("ActionTargeting");
    ENGINE_FIELDS(m_targetType, m_targetSize, m_targetWidth, m_targetHeight, m_targetRoundedness, m_targetSecondarySize,
                  m_targetSecondaryWidth, m_targetSecondaryHeight, m_targetSecondaryRoundedness, m_targetArea,
                  m_targetConstrainToGround, m_targetConstrainToGroundPercent, m_targetConstrainToGroundPassable,
                  m_targetAreaRadius, m_targetConeInnerWidth, m_targetConeOuterWidth, m_interactionType);
}

void ActionTargeting::Read(const QM::QMDataObject& data) {
    const Fixed two = Fixed::CreateFromInt(2);
    m_targetType = data.GetEnum("targetMode", LockstepActionTarget::Box);
    m_targetSize = data.GetFixed("targetSize", Fixed::Zero);
    m_targetWidth = data.GetFixed("targetWidth", m_targetSize);
    m_targetHeight = data.GetFixed("targetHeight", m_targetSize);
    m_targetRoundedness = data.GetFixed("targetRoundedness", Fixed::CreateRaw(1024));
    m_targetSecondarySize = data.GetFixed("targetSecondarySize", Fixed::Zero);
    m_targetSecondaryWidth = data.GetFixed("targetSecondaryWidth", m_targetSecondarySize);
    m_targetSecondaryHeight = data.GetFixed("targetSecondaryHeight", m_targetSecondarySize);
    m_targetSecondaryRoundedness = data.GetFixed("targetSecondaryRoundedness", m_targetRoundedness);
    m_targetArea = data.GetEnum("targetArea", LockstepActionArea::Territory);
    m_targetConstrainToGround = data.GetBool("targetConstrainToGround", true);
    m_targetConstrainToGroundPercent = data.GetFixed("targetConstrainToGroundPercent", Fixed::One);
    m_targetConstrainToGroundPassable = data.GetBool("targetConstrainToGroundPassable", false);
    m_targetAreaRadius = data.GetFixed("range", Fixed::CreateFromInt(10));
    m_targetConeInnerWidth = data.GetFixed("targetConeInnerWidth", two);
    m_targetConeOuterWidth = data.GetFixed("targetConeOuterWidth", two);
    m_interactionType = data.GetEnum("interactionType", LockstepActionInteractionType::Drag);
}

// --- One action

void LockstepAction::Describe(engine::TypeBuilder<LockstepAction>& type) {
    type.Class<engine::Component>("LockstepAction");
    ENGINE_FIELDS(m_name, m_targeting, m_cost, m_actionId, m_unitId, m_extraArg);
}

void LockstepAction::Init(LockstepEntity* entity) {
    m_entity = entity;
    m_resourceBar = entity->HasResourceBar() ? entity->ResourceBar() : nullptr;
    m_actionPending = false;
    m_takesOrdersUntil = 0;
}

void LockstepAction::InitFromUnitId(LockstepEntity* entity, std::string actionId, std::string unitId) {
    m_actionId = std::move(actionId);
    m_unitId = std::move(unitId);
    Init(entity);
    const UnitDefinition* definition = UnitSource::Get().GetUnitDefinition(m_unitId);
    if (!definition || !definition->PlayerSpawnableDef()) return;
    const QM::QMDataObject& card = *definition->PlayerSpawnableDef();
    m_cost = card.GetFixed("resourceCost", Fixed::Zero);
    m_name = definition->UnitName();
    m_cardSprite = UnitSource::Get().CardSprite(m_unitId);
    m_targeting.Read(card);
}

bool LockstepAction::CanExecute(const LockstepActionParams& params) {
    if (!m_currentCardSlot) {
        // Online the command may come from a peer who doesn't hold the card.
        const LockstepManager& session = *LockstepManager::Instance();
        const bool isLateOrder = std::exchange(m_takesOrdersUntil, 0) >= session.CurrentFrame();
        if (!IsCard() || !session.MistrustsCommands()) return true;
        return isLateOrder && m_entity->Player()->Hand()->CanReach(*this, params.m_targetPos);
    }
    if (!m_currentCardSlot->ConfirmPlayCard(*this, params.m_targetPos)) return false;
    if (m_resourceBar) m_resourceBar->ConsumeResources(m_cost);
    m_actionPending = false;
    return true;
}

void LockstepAction::AfterExecute() {
    if (m_currentCardSlot) m_currentCardSlot->AfterCardPlayed();
}

void LockstepAction::QueueCommand(FixedVec2 target) {
    m_actionPending = true;
    LockstepManager::Instance()->CommandManager()->QueueCommand(m_entity->EntityId(), m_actionId, m_unitId, m_extraArg,
                                                                target);
}

// --- Playing a card

void LockstepAction_Spawn::Describe(engine::TypeBuilder<LockstepAction_Spawn>& type) {
    type.Class<LockstepAction>("LockstepAction_Spawn");
}

void LockstepAction_Spawn::InitFromUnitId(LockstepEntity* entity, std::string actionId, std::string unitId,
                                          QM::QMDataObjectPtr heroAbilityDef, UnitStatsInfoPtr overrideStats) {
    InitFromUnitId(entity, std::move(actionId), std::move(unitId));
    m_overrideStats = std::move(overrideStats);
    m_heroAbilityDef = std::move(heroAbilityDef);
}

void LockstepAction_Spawn::Execute(const LockstepActionParams& params) {
    // A recording may name anything as a card, also what is in a battle only once: a deck within a deck has no hand.
    const UnitDefinition* const definition = UnitSource::Get().GetUnitDefinition(m_unitId);
    if (!definition || !definition->PlayerSpawnableDef()) return;
    // Nor need it know a price: thousands at once would slow down whoever watches, for minutes. Honest battles hold
    // some fifty entities.
    constexpr std::size_t c_mostEntities = 500;
    if (m_entity->EntityManager()->GetEntities().size() >= c_mostEntities) return;
    LockstepEntity* spawned = m_entity->EntityManager()->SpawnUnit(m_unitId, m_entity, params.m_targetPos,
                                                                   EntitySpawnType::Default, m_overrideStats);
    m_spawnedUnit = spawned;
    if (spawned && m_spawnUnitType == UnitDefinition::UnitType::Hero && m_heroAbilityDef) {
        spawned->InitHeroAbility(m_heroAbilityDef);
    }
}

// --- Abilities

void LockstepAction_HeroAbilityBase::Describe(engine::TypeBuilder<LockstepAction_HeroAbilityBase>& type) {
    type.Class<LockstepAction>("LockstepAction_HeroAbilityBase");
}

void LockstepAction_HeroAbilityBase::Init(LockstepEntity* hero, QM::QMDataObjectPtr heroAbilityDef) {
    m_entity = m_hero = hero;
    m_actionId = NetMessageLockstepCommand::HeroAbilityActionId;
    m_heroAbilityDef = std::move(heroAbilityDef);
}

void LockstepAction_HeroAbilityBase::InitHeroAbility(LockstepResourceBar* resourceBar,
                                                     QM::QMDataObjectPtr heroAbilityDef, std::string unitId) {
    m_actionId = NetMessageLockstepCommand::HeroAbilityActionId;
    m_unitId = std::move(unitId);
    m_resourceBar = resourceBar;
    m_cardSprite = UnitSource::Get().HeroAbilityCardSprite(m_unitId);
    m_cost = heroAbilityDef->GetFixed("resourceCost", Fixed::Zero);
    m_targeting.Read(*heroAbilityDef);
}

void LockstepAction_TriggerHeroAbility::Describe(engine::TypeBuilder<LockstepAction_TriggerHeroAbility>& type) {
    type.Class<LockstepAction_HeroAbilityBase>("LockstepAction_TriggerHeroAbility");
}

void LockstepAction_TriggerHeroAbility::Execute(const LockstepActionParams& params) {
    if (m_hero) m_hero->TriggerHeroAbility(params);
}

void LockstepAction_BurnHeroAbility::Describe(engine::TypeBuilder<LockstepAction_BurnHeroAbility>& type) {
    type.Class<LockstepAction>("LockstepAction_BurnHeroAbility");
}

void LockstepAction_BurnHeroAbility::Init(LockstepEntity* hero) {
    LockstepAction::Init(hero);
    m_actionId = NetMessageLockstepCommand::BurnCardActionId;
}

// The slot comes from a peer's message: whatever names no slot of the hand is ignored.
void LockstepAction_BurnHeroAbility::Execute(const LockstepActionParams& params) {
    CardHand* hand = m_entity->Player() ? m_entity->Player()->Hand() : nullptr;
    int slot = -1;
    const std::string& text = params.m_extraArg;
    const auto parsed = std::from_chars(text.data(), text.data() + text.size(), slot);
    const bool isNumber = parsed.ec == std::errc() && parsed.ptr == text.data() + text.size();
    if (hand && isNumber && slot >= 0 && slot < hand->SlotCount()) hand->BurnCard(slot);
}

void LockstepAction_GeneralAbilityTrigger::Describe(engine::TypeBuilder<LockstepAction_GeneralAbilityTrigger>& type) {
    type.Class<LockstepAction>("LockstepAction_GeneralAbilityTrigger");
}

void LockstepAction_GeneralAbilityTrigger::Init(LockstepEntity* general) {
    LockstepAction::Init(general);
    m_actionId = NetMessageLockstepCommand::HeroAbilityActionId;
}

void LockstepAction_GeneralAbilityTrigger::Execute(const LockstepActionParams&) {
    m_entity->SetGeneralAbilityPending();
}

// --- Buffing around the owner

void LockstepAction_BuffStatRange::Describe(engine::TypeBuilder<LockstepAction_BuffStatRange>& type) {
    type.Class<LockstepAction>("LockstepAction_BuffStatRange");
    ENGINE_FIELDS(m_boostMultiplier, m_boostTime, m_statType);
}

void LockstepAction_BuffStatRange::Execute(const LockstepActionParams&) {
    LockstepEntityManager::RadiusQuery around;
    around.pos = m_entity->Position.Current();
    around.searchRangeOuter = m_targeting.m_targetAreaRadius;
    around.factions = m_entity->Player() ? m_entity->Player()->Factions() : EntityFactionSet(m_entity->Faction());
    around.sourceEntity = m_entity;
    std::vector<LockstepEntity*> friends;
    m_entity->EntityManager()->GetAllAttackablesInsideRadius(around, friends);
    for (LockstepEntity* entity : friends) {
        if (m_statType == StatType::Attack) {
            entity->ApplyAttackBoost(m_boostMultiplier, m_boostTime);
        } else {
            entity->ApplyMoveBoost(m_boostMultiplier, m_boostTime);
        }
    }
}

// --- An entity's actions

void LockstepActions::Describe(engine::TypeBuilder<LockstepActions>& type) {
    type.Class<engine::Component>("LockstepActions");
    ENGINE_FIELDS(m_actionsParent);
}

void LockstepActions::Init(LockstepEntity& entity) {
    m_entity = &entity;
    m_actions.clear();
    if (m_actionsParent) {
        const engine::SceneObject& parent = m_actionsParent->sceneObject();
        for (int i = 0; i < parent.ChildCount(); ++i) {
            if (auto* action = parent.Child(i).GetComponent<LockstepAction>()) m_actions.push_back(action);
        }
    }
    for (LockstepAction* action : m_actions) action->Init(&entity);
}

engine::SceneObject& LockstepActions::ActionsParent() const {
    return m_actionsParent ? m_actionsParent->sceneObject() : sceneObject();
}

void LockstepActions::QueueCommand(const LockstepAction& action, FixedVec2 target, std::string unitId,
                                   std::string extraArg) {
    LockstepManager::Instance()->CommandManager()->QueueCommand(m_entity->EntityId(), action.ActionId(),
                                                                std::move(unitId), std::move(extraArg), target);
}

void LockstepActions::ExecuteCommand(const NetMessageLockstepCommand& command) {
    LockstepAction* action = FindAction(command.m_actionId);
    const LockstepActionParams params{WithinReach(command.m_targetPos), command.m_unitId, command.m_extraArg};
    if (!action || !action->CanExecute(params)) return;
    action->Execute(params);
    action->AfterExecute();
}

LockstepAction* LockstepActions::FindAction(const std::string& actionId) const {
    for (LockstepAction* action : m_actions) {
        if (action->ActionId() == actionId) return action;
    }
    return nullptr;
}
