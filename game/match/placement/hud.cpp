#include "game/match/placement/hud.h"

#include "engine/objects/scene_object.h"
#include "game/abilities/hero/single_target.h"
#include "game/match/flow/game_manager.h"
#include "game/match/placement/area_indicator.h"
#include "game/match/placement/indicator.h"
#include "game/sim/host/battle_presentation.h"

void PlacementHUD::Describe(engine::TypeBuilder<PlacementHUD>& type) {
    type.Class<QM::SceneSingleton<PlacementHUD>>("PlacementHUD");
    ENGINE_FIELDS(m_areaIndicator, m_boxPlacementIndicator, m_conePlacementIndicator, m_secondaryBoxPlacementIndicator);
}

void PlacementHUD::OnCreated() {
    m_areaIndicator->sceneObject().SetActive(false);
}

void PlacementHUD::OnStarted() {
    OnAwake(this);
    m_areaIndicator->Init();
    for (const auto& indicator :
         {m_boxPlacementIndicator, m_conePlacementIndicator, m_secondaryBoxPlacementIndicator}) {
        if (indicator) indicator->Init();
    }
}

// --- One placement

void PlacementHUD::ShowPlacementIndicator(PlayerDeck::CardSlot& card, engine::Vec3 groundPos) {
    if (!m_currentPlacementIndicator) ChooseIndicators(card);
    FindNearestUnit(card, groundPos);
    m_currentPlacementIndicator->ShowPlacementIndicator(card, groundPos, false);
    if (m_currentSecondaryPlacementIndicator) {
        m_currentSecondaryPlacementIndicator->ShowPlacementIndicator(card, groundPos, true);
        const engine::Vec3 place = m_currentPlacementIndicator->transform().Position();
        m_currentSecondaryPlacementIndicator->transform().SetPosition(place);
    }
    m_constrainedTargetPos = m_currentPlacementIndicator->GetConstrainedTargetPos();
    m_isPlacementIndicatorVisible = true;
    Present([&](BattleSound& sound) { sound.PlayCardPlacementAudioLoop(); });
}

void PlacementHUD::ChooseIndicators(const PlayerDeck::CardSlot& card) {
    const ActionTargeting& targeting = card.CurrentAction()->Targeting();
    if (targeting.m_targetType == LockstepActionTarget::Direction) {
        m_currentPlacementIndicator = m_conePlacementIndicator;
        return;
    }
    m_currentPlacementIndicator = m_boxPlacementIndicator;
    const bool hasSecondShape =
        targeting.m_targetSecondarySize != Fixed::Zero || targeting.m_targetSecondaryWidth != Fixed::Zero;
    if (hasSecondShape) m_currentSecondaryPlacementIndicator = m_secondaryBoxPlacementIndicator;
}

void PlacementHUD::HidePlacementIndicator(PlacementResult result) {
    if (!m_currentPlacementIndicator) return;
    m_currentPlacementIndicator->HidePlacementIndicator(result);
    m_currentPlacementIndicator = nullptr;
    if (m_currentSecondaryPlacementIndicator) m_currentSecondaryPlacementIndicator->HidePlacementIndicator(result);
    m_currentSecondaryPlacementIndicator = nullptr;
    Present([&](BattleSound& sound) { sound.StopCardPlacementAudioLoop(c_fadeOutLength); });
    Present([&](BattleSound& sound) { sound.PlayCardPlacementResultAudio(result); });
}

bool PlacementHUD::IsCurrentPositionValid() const {
    return m_currentPlacementIndicator && m_currentPlacementIndicator->CanPlaceHere();
}

std::optional<engine::Vec3> PlacementHUD::GetCurrentPlacementWorldPos() const {
    if (!m_currentPlacementIndicator) return std::nullopt;
    return m_currentPlacementIndicator->GetCurrentPos();
}

// --- The unit that an ability would be played on

void PlacementHUD::FindNearestUnit(const PlayerDeck::CardSlot& card, engine::Vec3 groundPos) {
    const ActionTargeting& targeting = card.CurrentAction()->Targeting();
    const bool isOnUnit = targeting.m_targetArea == LockstepActionArea::OnUnit;
    if (!isOnUnit && targeting.m_targetArea != LockstepActionArea::NearFriendlyUnit) return;
    const HeroUnit* hero = card.Hero();
    m_nearestUnitOfType.Clear();
    if (!hero) return;

    const HeroAbilityComponentBase* ability = hero->GetHeroAbilityComp();
    LockstepEntityManager::ClosestQuery query;
    query.pos = FixedVec3::CreateFromFloat(groundPos);
    query.maxRange = Fixed::CreateFromInt(250);
    query.factions = GameManager::Instance()->GetLocalPlayer()->Factions();
    if (!ability || !ability->HudTargetIsOwner()) query.exclude = {hero};
    if (isOnUnit) {
        query.maxRangeFromOrigin = targeting.m_targetAreaRadius;
        query.origin = hero->Position.Current();
        if (const auto* aimed = dynamic_cast<const IHeroAbilityCompTargetSingleUnitBase*>(ability)) {
            query.filter = [aimed](LockstepEntity& unit) { return aimed->FilterUnitTargetable(unit); };
            query.factions = aimed->GetTargetFactionSet();
            query.targetSubTypes = aimed->GetTargetSubTypes();
        }
    }
    m_nearestUnitOfType = hero->EntityManager()->GetClosestAttackable(query);
}

// --- The area in which a card may be played

void PlacementHUD::ShowAreaConstraintIndicator(const PlayerDeck::CardSlot& card) {
    m_areaIndicator->Show(card);
}

void PlacementHUD::HideAreaConstraintIndicator() {
    m_areaIndicator->Hide();
}

void PlacementHUD::ShowTerritoryGrowth() {
    if (!m_isPlacementIndicatorVisible || m_areaIndicator->IsShowingTerritory()) m_areaIndicator->ShowTerritoryGrowth();
}
