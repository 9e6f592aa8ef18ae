#include "game/match/placement/indicator.h"

#include <algorithm>

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/match/arena/arena.h"
#include "game/match/flow/game_manager.h"
#include "game/match/placement/hud.h"
#include "game/units/kinds/hero_unit.h"

namespace {

std::unique_ptr<engine::Material> CopyOf(const engine::Ref<engine::Material>& material) {
    return material ? material->Copy() : nullptr;
}

}  // namespace

void PlacementIndicator::Describe(engine::TypeBuilder<PlacementIndicator>& type) {
    type.Class<engine::Component>("PlacementIndicator");
    ENGINE_FIELDS(m_maxFadeValue, m_greyedMaterial, m_invalidRedMaterial, m_activeMaterial, m_guideMaterial);
}

void PlacementIndicator::Init() {
    m_looks = {CopyOf(m_greyedMaterial), CopyOf(m_invalidRedMaterial), CopyOf(m_activeMaterial),
               CopyOf(m_guideMaterial)};
    sceneObject().SetActive(false);
}

void PlacementIndicator::SetShapes(AimingIndicatorComponent& shape, AimingIndicatorComponent& guide) {
    m_renderer = shape.GetRenderer();
    guide.GetRenderer().SetSharedMaterial(m_looks.guide.get());
}

void PlacementIndicator::ShowPlacementIndicator(PlayerDeck::CardSlot& card, engine::Vec3 groundPos, bool isSecondary) {
    if (!m_visible) {
        InitPlacementShape(card, isSecondary);
        m_placement = {groundPos};
    }
    m_cardSlot = &card;
    m_result = PlacementResult::None;
    m_visible = true;
    m_fadeOut = m_maxFadeValue;
    m_indicatorGreyed = !card.CanPlayCard();
    sceneObject().SetActive(true);
    if (!isSecondary) Place(card, AimAt(card, groundPos));
    ShowLook();  // its first frame is drawn before its first update
}

void PlacementIndicator::PlaceObject(engine::Vec3 gameplayPos) {
    m_currentPos = GameManager::Instance()->GameplaySpaceToWorldSpace(gameplayPos);
    transform().SetPosition(m_currentPos);
}

void PlacementIndicator::HidePlacementIndicator(PlacementResult result) {
    if (m_result != PlacementResult::None) return;
    m_visible = false;
    m_cardSlot = nullptr;
    m_result = result;
    m_fadeRate = result == PlacementResult::Success ? 2 : 6;
}

void PlacementIndicator::OnUpdate() {
    if (m_visible) {
        m_indicatorGreyed = !m_cardSlot->CanPlayCard();
    } else {
        m_fadeOut = std::max(0.0f, m_fadeOut - engine::Clock::UnscaledDeltaTime() * m_fadeRate);
        if (m_fadeOut <= 0) sceneObject().SetActive(false);
    }
    ShowLook();
}

void PlacementIndicator::ShowLook() {
    if (!m_renderer) return;
    const std::unique_ptr<engine::Material>& look = m_indicatorGreyed     ? m_looks.greyed
                                                    : m_placement.isValid ? m_looks.active
                                                                          : m_looks.invalidRed;
    if (m_renderer->SharedMaterial() != look.get()) m_renderer->SetSharedMaterial(look.get());
    for (engine::Material* material : {look.get(), m_looks.guide.get()}) {
        if (material) SetAlpha(*material, m_fadeOut);
    }
}

void PlacementIndicator::SetAlpha(engine::Material& material, float alpha) {
    engine::Color color = material.MainColor();
    color.a = alpha;
    material.SetMainColor(color);
}

// --- What the rules need

PlacementRules PlacementIndicator::Rules() {
    GameManager& match = *GameManager::Instance();
    const Arena* arena = match.GetArena();
    return {arena ? arena->GetEnvGrid() : nullptr, arena ? arena->GetTerritoryGrid() : nullptr, match.GetLocalPlayer()};
}

PlacementAim PlacementIndicator::AimAt(const PlayerDeck::CardSlot& card, engine::Vec3 groundPos) const {
    PlacementAim aim;
    aim.ground = groundPos;
    aim.previous = m_placement.position;
    if (const HeroUnit* hero = card.Hero()) aim.hero = hero->Position.Interpolated();
    const engine::Ref<PlacementHUD> hud = PlacementHUD::Instance();
    if (const LockstepEntity* nearest = hud ? hud->NearestUnitOfType() : nullptr) {
        aim.nearest = nearest->Position.Interpolated();
    }
    if (const auto& constraint = GameManager::Instance()->CurrentPlacementConstraintPosition()) {
        aim.constraint = engine::Vec3{constraint->x, 0, constraint->y};
    }
    return aim;
}
