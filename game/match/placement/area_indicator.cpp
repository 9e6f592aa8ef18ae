#include "game/match/placement/area_indicator.h"

#include <algorithm>

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/match/flow/game_manager.h"
#include "game/match/placement/hud.h"
#include "game/match/territory/player_territory.h"
#include "game/units/kinds/hero_unit.h"

namespace {

const engine::NameHash c_maskTexture("_MaskTex");

// Each of the surface's own materials, and the asset that it was copied from.
template <class Do>
void ForEachMaterial(engine::SceneObject& surface, const Do& act) {
    auto* renderer = surface.GetComponent<engine::Renderer>();
    if (!renderer) return;
    const std::vector<engine::Ref<engine::Material>> own = renderer->Materials();
    for (std::size_t i = 0; i < own.size(); ++i) {
        if (own[i]) act(*own[i], *renderer->SharedMaterials()[i]);
    }
}

void SetMesh(engine::SceneObject& surface, const PlayerTerritory& territory) {
    if (auto* filter = surface.GetComponent<engine::MeshFilter>()) filter->SetSharedMesh(territory.GetMesh());
}

// Where the tutorial lets the player place cards; none when they may go anywhere in the territory.
const PlayerTerritory* TutorialTerritory(const Player& player) {
    return TutorialProgress::Get().IsLastSetComplete() ? nullptr : player.FTUEPlacementTerritory();
}

}  // namespace

void AreaIndicator::Describe(engine::TypeBuilder<AreaIndicator>& type) {
    type.Class<engine::Component>("AreaIndicator");
    ENGINE_FIELDS(m_rangeAroundHeroMesh, m_territoryRenderer, m_territoryMaskWithTower, m_territoryMaskNoTower,
                  m_territoryPulse, m_ftuePlacementGridColor, m_ftuePlacementGridPulseColor,
                  m_ftueRegularGridMaskTexture);
}

void AreaIndicator::Init() {
    transform().SetLocalPosition({});
    transform().SetLocalRotation({});
    transform().SetLocalScale({1, 1, 1});
    sceneObject().SetActive(false);
}

void AreaIndicator::Show(const PlayerDeck::CardSlot& card) {
    const ActionTargeting& targeting = card.CurrentAction()->Targeting();
    m_area = targeting.m_targetArea;
    m_range = targeting.m_targetAreaRadius.FloatValue();
    m_directionalAiming = targeting.m_targetType == LockstepActionTarget::Direction;
    if (!IsShowingTerritory()) m_territoryGrowthTimer = 0;
    if (const HeroUnit* hero = card.Hero()) m_heroPos = hero->Position.Interpolated();
    Appear();
}

void AreaIndicator::ShowTerritoryGrowth() {
    m_area = LockstepActionArea::Territory;
    m_range = 0;
    m_directionalAiming = false;
    m_territoryGrowthTimer = 1;
    Appear();
}

void AreaIndicator::Appear() {
    // Its places are those of the gameplay view.
    engine::SceneObject* view = GameManager::Instance()->GameplayView();
    if (view && sceneObject().Parent() != view) sceneObject().SetParent(view, engine::Keep::LocalValues);
    m_visible = true;
    Refresh();
    sceneObject().SetActive(true);
    Draw();
}

void AreaIndicator::Hide() {
    if (m_territoryGrowthTimer <= 0) m_visible = false;
}

// --- What the card's area looks like

void AreaIndicator::Refresh() {
    m_territoryRenderer->SetActive(IsShowingTerritory());
    switch (m_area) {
        case LockstepActionArea::Territory:
            ShowRing(std::nullopt);
            Refresh_Territory();
            break;
        case LockstepActionArea::AroundHero:
        case LockstepActionArea::OnUnit:
            ShowRing(m_directionalAiming ? std::nullopt : std::optional(m_heroPos));
            break;
        case LockstepActionArea::NearFriendlyUnit:
            Refresh_NearFriendlyUnit();
            break;
        case LockstepActionArea::Anywhere:
            ShowRing(std::nullopt);
            break;
    }
    Refresh_FTUEPlacementTerritory();
}

void AreaIndicator::ShowRing(std::optional<engine::Vec3> around) {
    engine::SceneObject& ring = m_rangeAroundHeroMesh->sceneObject();
    if (around) {
        ring.transform().SetLocalPosition({around->x, ring.transform().LocalPosition().y, around->z});
        if (m_rangeAroundHeroMesh->m_radius != m_range) {
            m_rangeAroundHeroMesh->m_radius = m_range;
            m_rangeAroundHeroMesh->RebuildMesh();
        }
    }
    ring.SetActive(around.has_value());
}

void AreaIndicator::Refresh_NearFriendlyUnit() {
    const engine::Ref<PlacementHUD> hud = PlacementHUD::Instance();
    const LockstepEntity* unit = hud && hud->IsPlacementIndicatorVisible() ? hud->NearestUnitOfType() : nullptr;
    if (!unit) return ShowRing(std::nullopt);
    m_rangeAroundHeroMesh->transform().SetLocalPosition({});  // on the ground, wherever a hero's ring was
    ShowRing(unit->Position.Interpolated());
}

void AreaIndicator::Refresh_Territory() {
    const Player* player = GameManager::Instance()->GetLocalPlayer();
    if (!player || !player->Territory()) return;
    m_territoryRenderer->transform().SetLocalScale({1, 1, player->PlayerIdx() == 0 ? 1.0f : -1.0f});
    SetMesh(*m_territoryRenderer, *player->Territory());
    const bool showsOwnMask = !TutorialTerritory(*player);
    ForEachMaterial(*m_territoryRenderer, [&](engine::Material& material, const engine::Material& original) {
        DrawGrowth(material, *player->Territory());
        if (!original.Has(c_maskTexture)) return;
        material.SetTexture(c_maskTexture,
                            showsOwnMask ? original.GetTexture(c_maskTexture) : m_ftueRegularGridMaskTexture.Get());
    });
}

// Over the player's own territory, in colours of its own.
void AreaIndicator::Refresh_FTUEPlacementTerritory() {
    constexpr int c_drawnLater = 50;
    const Player* player = GameManager::Instance()->GetLocalPlayer();
    const PlayerTerritory* territory = player ? TutorialTerritory(*player) : nullptr;
    if (!territory) {
        engine::Destroy(m_placementTerritoryRenderer.Get());
        m_placementTerritoryRenderer = nullptr;
        return;
    }
    if (!m_placementTerritoryRenderer) {
        m_placementTerritoryRenderer = engine::Instantiate(*m_territoryRenderer, m_territoryRenderer->Parent());
        m_placementTerritoryRenderer->SetActive(true);  // the original is hidden for some cards
    }
    SetMesh(*m_placementTerritoryRenderer, *territory);
    ForEachMaterial(*m_placementTerritoryRenderer, [&](engine::Material& material, const engine::Material& original) {
        DrawGrowth(material, *player->Territory());
        if (original.Has(c_maskTexture)) material.SetTexture(c_maskTexture, nullptr);
        material.SetMainColor(m_ftuePlacementGridColor);
        material.SetColor("_PulseColor", m_ftuePlacementGridPulseColor);
        material.SetRenderQueue(original.RenderQueue() + c_drawnLater);
    });
}

void AreaIndicator::DrawGrowth(engine::Material& material, const PlayerTerritory& own) const {
    const float grow = std::clamp(m_territoryGrowthTimer * 2 - 1, 0.0f, 1.0f);
    material.SetTexture("_CellTypeTex", own.IsTowerStillAlive() ? m_territoryMaskWithTower : m_territoryMaskNoTower);
    material.SetFloat("_LerpToPrev", grow * grow * (3 - 2 * grow));
    material.SetFloat("_Pulse", m_territoryPulse.Evaluate(1 - m_territoryGrowthTimer));
}

// --- Coming and going

void AreaIndicator::OnUpdate() {
    constexpr float c_fadeRate = 4;
    const float seconds = engine::Clock::UnscaledDeltaTime();
    if (m_territoryGrowthTimer > 0) {
        if (m_alpha >= 1)
            m_territoryGrowthTimer = std::max(0.0f, m_territoryGrowthTimer - seconds * c_territoryGrowthRate);
        Refresh();
    }
    m_alpha = std::clamp(m_alpha + (m_visible ? seconds : -seconds) * c_fadeRate, 0.0f, 1.0f);
    if (!m_visible && m_alpha <= 0) sceneObject().SetActive(false);
    Draw();
}

void AreaIndicator::Draw() {
    m_rangeAroundHeroMesh->SetAlpha(m_alpha);
    const engine::Ref<PlacementHUD> hud = PlacementHUD::Instance();
    const std::optional<engine::Vec3> placement = hud ? hud->GetCurrentPlacementWorldPos() : std::nullopt;
    constexpr float c_farAway = 1000;
    const engine::Vec4 highlight{placement ? placement->x : c_farAway, placement ? placement->z : c_farAway, 0.035f,
                                 0.035f};
    ForEachMaterial(*m_territoryRenderer, [&](engine::Material& material, const engine::Material&) {
        engine::Color color = material.MainColor();
        color.a = m_alpha;
        material.SetMainColor(color);
        material.SetVector("_MaskOfsScale", highlight);
    });
}
