#include "game/match/placement/indicator_rounded_box.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/match/arena/arena.h"
#include "game/match/flow/game_manager.h"
#include "game/sim/commands/action.h"

using engine::Vec3;

namespace {

// How near the tutorial's place a card must be dragged to lie there.
float SnapRange(const PlacementBox& box) {
    const float size = std::min(box.width, box.height);
    if (TutorialProgress::Get().IsLastSetComplete()) return size;
    const MatchConfiguration& config = GameManager::Instance()->MatchConfig();
    return std::min(size * config.m_snapDistanceModifier, config.m_maxSnapDistance);
}

Vec3 InWorld(Vec3 gameplayPos) {
    return GameManager::Instance()->GameplaySpaceToWorldSpace(gameplayPos);
}

}  // namespace

void PlacementIndicatorRoundedBox::Describe(engine::TypeBuilder<PlacementIndicatorRoundedBox>& type) {
    type.Class<PlacementIndicator>("PlacementIndicatorRoundedBox");
    ENGINE_FIELDS(m_aimingBoxMesh, m_guideAimingBoxMesh, m_targetHintArrow, m_bloomyGlowRenderer,
                  m_positiveFeedbackParticles, m_targetHintArrowRed, m_targetHintArrowGreen, m_uvScrollRate);
}

void PlacementIndicatorRoundedBox::Init() {
    PlacementIndicator::Init();
    if (m_targetHintArrow) m_targetHintArrow->Hide();
}

void PlacementIndicatorRoundedBox::InitPlacementShape(const PlayerDeck::CardSlot& card, bool isSecondary) {
    const ActionTargeting& targeting = card.CurrentAction()->Targeting();
    const auto choose = [&](Fixed first, Fixed second) { return (isSecondary ? second : first).FloatValue(); };
    m_box.width = choose(targeting.m_targetWidth, targeting.m_targetSecondaryWidth);
    m_box.height = choose(targeting.m_targetHeight, targeting.m_targetSecondaryHeight);
    const float roundedness = choose(targeting.m_targetRoundedness, targeting.m_targetSecondaryRoundedness);
    m_box.radius = engine::Lerp(0.5f, std::min(m_box.width, m_box.height) * 0.5f, std::clamp(roundedness, 0.0f, 1.0f));

    for (AimingBoxMesh* outline : {m_aimingBoxMesh.Get(), m_guideAimingBoxMesh.Get()}) {
        outline->m_width = m_box.width;
        outline->m_height = m_box.height;
        outline->m_radius = m_box.radius;
        outline->RebuildMesh();
    }
    SetShapes(*m_aimingBoxMesh, *m_guideAimingBoxMesh);
    m_guideAimingBoxMesh->sceneObject().SetActive(false);
    if (m_bloomyGlowRenderer) {
        m_bloomyGlowRenderer->transform().SetLocalScale({m_box.width * 2.5f, m_box.height * 2.5f, 1});
    }
    m_displayPos.reset();
    InitHintArrow(card, isSecondary);
}

void PlacementIndicatorRoundedBox::InitHintArrow(const PlayerDeck::CardSlot& card, bool isSecondary) {
    m_placementTargetingHelper.reset();
    const UnitDefinition* unit = card.GetUnitDefinition();
    if (unit && card.CurrentAction() == card.SpawnAction()) m_placementTargetingHelper.emplace(unit->UnitId());

    const QM::QMDataObjectPtr spawnable = unit ? unit->PlayerSpawnableDef() : nullptr;
    const bool isToldBy = spawnable && spawnable->Contains("hideArrow");
    m_hideArrow = isToldBy && (isSecondary || spawnable->GetBool("hideArrow", false));
    if (isToldBy && m_targetHintArrow) m_targetHintArrow->Hide();
}

void PlacementIndicatorRoundedBox::Place(const PlayerDeck::CardSlot& card, PlacementAim aim) {
    if (aim.constraint) aim.snapRange = SnapRange(m_box);
    m_placement = Rules().PlaceBox(card.CurrentAction()->Targeting(), m_box, aim);
    GlideTo(m_placement.position);

    const bool isGuided = aim.constraint && !m_placement.isValid;
    m_guideAimingBoxMesh->sceneObject().SetActive(isGuided);
    if (isGuided) m_guideAimingBoxMesh->transform().SetPosition(*aim.constraint);
}

void PlacementIndicatorRoundedBox::GlideTo(Vec3 position) {
    constexpr float c_longestGlide = 3;
    constexpr float c_glideRate = 24;
    if (m_displayPos && engine::Length(position - *m_displayPos) <= c_longestGlide) {
        const float part = std::clamp(engine::Clock::UnscaledDeltaTime() * c_glideRate, 0.0f, 1.0f);
        m_displayPos = engine::Lerp(*m_displayPos, position, part);
    } else {
        m_displayPos = position;
    }
    PlaceObject(*m_displayPos);
}

void PlacementIndicatorRoundedBox::HidePlacementIndicator(PlacementResult result) {
    if (m_visible && result == PlacementResult::Success && m_positiveFeedbackParticles) {
        m_positiveFeedbackParticles->Play();
    }
    PlacementIndicator::HidePlacementIndicator(result);
}

void PlacementIndicatorRoundedBox::OnUpdate() {
    PlacementIndicator::OnUpdate();
    ScrollTextures();
    engine::Material* glow = m_bloomyGlowRenderer ? m_bloomyGlowRenderer->OwnMaterial() : nullptr;
    if (glow) SetAlpha(*glow, m_indicatorGreyed ? 0 : m_fadeOut);
    UpdateTargetingArrow();
}

void PlacementIndicatorRoundedBox::ScrollTextures() {
    if (m_indicatorGreyed) {
        m_uvScroll = 1;
    } else {
        m_uvScroll -= m_uvScrollRate * engine::Clock::UnscaledDeltaTime();
        if (m_uvScroll < -1) m_uvScroll += 1;
    }
    for (const auto* look : {&m_looks.greyed, &m_looks.invalidRed, &m_looks.active, &m_looks.guide}) {
        if (*look) (*look)->SetMainTextureOffset({0, m_uvScroll});
    }
}

// --- The hint arrow

void PlacementIndicatorRoundedBox::UpdateTargetingArrow() {
    if (!m_targetHintArrow) return;
    if (m_hideArrow || !CanPlaceHere() || !m_displayPos || !m_placementTargetingHelper ||
        !m_placementTargetingHelper->IsValid()) {
        return m_targetHintArrow->Hide();
    }
    const FixedVec3 place = FixedVec3::CreateFromFloat(m_placement.position);
    if (const LockstepEntity* target = m_placementTargetingHelper->EvaluateTargets(place)) {
        PointAt(*target);
    } else {
        PointAlongThePath(place);
    }
}

void PlacementIndicatorRoundedBox::PointAt(const LockstepEntity& target) {
    constexpr float c_shortest = 2;
    const Vec3 from = InWorld(*m_displayPos);
    const Vec3 at = target.Position.Interpolated();
    Vec3 way = InWorld(at) - from;
    way.y = 0;
    const float radius = target.HasCollider() ? target.Collider()->CollisionRadius.FloatValue() : 0;
    Vec3 tip = from + engine::Normalized(way) * std::max(c_shortest, engine::Length(way) - radius);
    tip.y = std::max(k_fMinArrowHeight, at.y);
    m_targetHintArrow->Show({from.x, k_fMinArrowHeight, from.z}, tip, m_targetHintArrowRed, m_fadeOut);
}

// Straight ahead, or turned to the side to which the ground leads.
void PlacementIndicatorRoundedBox::PointAlongThePath(FixedVec3 place) {
    constexpr float c_length = 7;
    const GameManager& match = *GameManager::Instance();
    const EnvGrid* ground = match.GetEnvGrid();
    const PlayerDeck* deck = match.GetLocalPlayer() ? match.GetLocalPlayer()->Deck() : nullptr;
    if (!ground || !deck) return m_targetHintArrow->Hide();
    const float aside = ground->SampleFlowField(place, deck->PlayDirection()).x.FloatValue();
    const float x = std::abs(aside) > 0.25f ? std::copysign(2.5f, aside) : 0;
    const Vec3 root{m_displayPos->x, k_fMinArrowHeight, m_displayPos->z};
    const Vec3 tip = root + engine::Normalized(Vec3{x, 0, static_cast<float>(deck->PlayDirection())}) * c_length;
    m_targetHintArrow->Show(InWorld(root), InWorld(tip), m_targetHintArrowGreen, m_fadeOut);
}
