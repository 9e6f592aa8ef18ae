#include "game/battleview/hand/card.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas/canvas_group.h"
#include "engine/time/clock.h"
#include "game/battleview/hud_parts.h"
#include "game/match/flow/game_manager.h"
#include "game/sim/host/match_host.h"
#include "game/widgets/parts.h"

namespace {

constexpr float c_cardSpawnAnimDuration = 0.7f;
constexpr float c_cardPlayedAnimDuration = 0.5f;
constexpr float c_heroDiedAnimDuration = 1;
constexpr float c_activePulseRate = 1.75f;
constexpr float c_resourcePulseMaxScale = 1.2f;
constexpr float c_freezeRate = 8;
constexpr float c_thawRate = 2.5f;

int CostOf(const UnitDefinition& definition, const LockstepAction* action) {
    if (action) return action->Cost().IntValue();
    return definition.PlayerSpawnableDef() ? definition.PlayerSpawnableDef()->GetInt("resourceCost", 0) : 0;
}

}  // namespace

void HUDCard::Describe(engine::TypeBuilder<HUDCard>& type) {
    type.Class<engine::Component>("HUDCard");
    ENGINE_FIELDS(m_cardRoot, m_cardLockedOverlay, m_heroIcon, m_cardExtrasGeneral, m_cardExtrasLegendary,
                  m_cardExtrasEpic, m_resourceCostGroup, m_cardFrameImage, m_cardArt, m_frozenOverlay,
                  m_confusedOverlay, m_activationGlowAbove, m_activationGlowBelow, m_overrideCardArtSprite,
                  m_overrideAbilitySprite, m_cardFrameSpriteLegendary, m_cardFrameSpriteEpic, m_cardFrameSpriteRare,
                  m_cardFrameSpriteCommon, m_cardFrameGeneral, m_cardFrameLegendary, m_cardFrameEpic, m_cardFrameRare,
                  m_cardFrameCommon, m_activationGlowAlpha, m_resourceCostText, m_heroAbilityTransition, m_cardArtTint,
                  m_cardArtSaturationInAbilityState, m_abilityTransitionRate, m_abilityBounceRate,
                  m_abilityActiveBounce, m_nextCardTransform, m_nextCardPosLerp);
}

void HUDCard::SetUp() {
    if (std::exchange(m_initialised, true)) return;
    m_animator = GetComponent<engine::Animator>();
    if (m_animator) m_animator->SetSpeed(1);
    m_initialPos = transform().LocalPosition();
    if (m_resourceCostGroup) m_costGroupInitialScale = m_resourceCostGroup->transform().LocalScale();
    SetState(State::Hidden);
}

// --- States

void HUDCard::SetState(State state) {
    SetUp();
    if (state == m_state) return;
    const State previous = std::exchange(m_state, state);
    TellAnimator();
    if (previous == State::SpawnNewCard) transform().SetLocalPosition(m_initialPos);

    const auto animate = [this](const char* trigger, float seconds) {
        if (m_animator) m_animator->SetTrigger(trigger);
        m_cardAnimTimer = seconds;
    };
    switch (state) {
        case State::Hidden:
            return m_cardRoot->SetActive(false);
        case State::SpawnNewCard:
            m_cardRoot->SetActive(true);
            return animate("spawn", c_cardSpawnAnimDuration);
        case State::Unselected:
            if (previous != State::Selected && m_cooldownPercent >= 1) TriggerActivePulse();
            return m_cardRoot->SetActive(true);
        case State::Selected:
            return m_cardRoot->SetActive(true);
        case State::Played:
            return animate("played", c_cardPlayedAnimDuration);
        case State::HeroDied:
            return animate("herodied", c_heroDiedAnimDuration);
        case State::AbilityTransition:
        case State::Invalid:
            return;
    }
}

void HUDCard::TellAnimator() {
    if (!m_animator) return;
    m_animator->SetBool("selected", m_state == State::Selected);
    m_animator->SetBool("active", m_state == State::Selected || m_state == State::Unselected);
}

void HUDCard::SetCardLocked(bool locked) {
    if (m_cardLocked && !locked) TriggerActivePulse();
    m_cardLocked = locked;
    ShowPart(m_cardLockedOverlay, locked && m_state != State::Hidden);
    RefreshFrame();
}

void HUDCard::SetAbilityMode(bool enable, bool instant) {
    ResetConditions();
    m_abilityMode = enable;
    m_showsAbilityCost = false;
    if (!instant) return;
    m_abilityPercent = enable ? 1 : 0;
    ApplyAbilityTransition(true);
}

// --- Contents

void HUDCard::ShowUnit(const std::string& unitId) {
    RefreshContents(UnitSource::Get().GetUnitDefinition(unitId));
    if (m_unitDef) SetState(State::Unselected);
}

void HUDCard::RefreshContents(const UnitDefinition* ud, const LockstepAction* spawnAction) {
    SetUp();
    m_unitDef = ud ? std::optional(*ud) : std::nullopt;
    if (m_animator) {
        m_animator->SetBool("selected", false);
        m_animator->SetBool("played", false);
    }
    if (ud) {
        UnitMetaDataIndex* const index = UnitMetaDataIndex::Instance();
        m_unitMetaData = index ? index->GetUnitMetaData(ud->UnitId()) : nullptr;
        RefreshFrame();
        RefreshArt();
        SetCost(CostOf(*ud, spawnAction));
    } else {
        SetState(State::Hidden);
    }
    m_activePulseTimer = 0;
    SetAbilityMode(false, true);
    ApplyPulse();
}

void HUDCard::RefreshFrame() {
    if (!m_unitDef) return;
    using Rarity = CardEnums::Rarity;
    const auto rarity = static_cast<Rarity>(m_unitDef->Rarity());
    ShowPart(m_cardFrameImage, true);
    ShowPart(m_cardExtrasGeneral, m_unitDef->IsGeneral());
    ShowPart(m_cardExtrasLegendary, rarity == Rarity::Legendary);
    ShowPart(m_cardExtrasEpic, rarity == Rarity::Epic);
    ShowPart(m_heroIcon, m_unitDef->IsHero());

    const auto [material, sprite] = [&] {
        if (m_unitDef->IsGeneral()) return std::pair(m_cardFrameGeneral, m_cardFrameSpriteCommon);
        if (rarity == Rarity::Rare) return std::pair(m_cardFrameRare, m_cardFrameSpriteRare);
        if (rarity == Rarity::Epic) return std::pair(m_cardFrameEpic, m_cardFrameSpriteEpic);
        if (rarity == Rarity::Legendary) return std::pair(m_cardFrameLegendary, m_cardFrameSpriteLegendary);
        return std::pair(m_cardFrameCommon, m_cardFrameSpriteCommon);
    }();
    m_cardFrameImage->SetSprite(sprite);
    if (std::exchange(m_frameMaterial, material) != material) m_cardFrameImage->SetMaterial(material);

    engine::Material& frame = m_cardFrameImage->OwnMaterial();
    frame.SetKeyword("ENABLE_RING", m_unitDef->IsHero());
    const engine::Sprite* const ability = AbilitySprite();
    // Unseen without an ability, but whichever cards are dealt first, the program for a hero's frame is then rehearsed.
    const engine::Sprite* const medal = ability || !m_unitMetaData ? ability : m_unitMetaData->GetCardSprite();
    if (medal) frame.SetTexture("_AbilityTex", medal->GetTexture());
    if (!ability) return;
    const engine::Edges uv = ability->OuterUv();
    m_abilityTexOfsScale = {uv.right - uv.left, uv.top - uv.bottom, (uv.left + uv.right) / 2, (uv.bottom + uv.top) / 2};
}

engine::Sprite* HUDCard::AbilitySprite() const {
    if (m_overrideAbilitySprite) return m_overrideAbilitySprite.Get();
    return m_unitMetaData ? m_unitMetaData->GetAbiltyCardSprite() : nullptr;
}

void HUDCard::RefreshArt() {
    engine::Sprite* art = m_overrideCardArtSprite.Get();
    if (!art && m_unitMetaData) art = m_unitMetaData->GetCardSprite();
    m_cardArt->SetSprite(art);
    m_cardArt->SetEnabled(art != nullptr);
}

void HUDCard::SetCost(int cost) {
    m_showsAbilityCost = m_abilityMode;
    if (!m_resourceCostText) return;
    m_resourceCostText->SetText(std::to_string(cost));
    ShowPart(m_resourceCostGroup, cost > 0);
}

void HUDCard::ResetConditions() {
    m_frozen = m_confused = {};
    ShowPart(m_frozenOverlay, false);
    ShowPart(m_confusedOverlay, false);
}

// --- Each frame

void HUDCard::OnUpdate() {
    float seconds = engine::Clock::UnscaledDeltaTime();
    if (GameManager::IsInstanceValid() && GameManager::Instance()->IsReplayMode()) {
        seconds *= GameManager::Instance()->ReplaySpeed();
        if (m_animator) m_animator->SetSpeed(GameManager::Instance()->ReplaySpeed());
    }
    m_cardAnimTimer = std::max(0.0f, m_cardAnimTimer - seconds);
    m_abilityPercent = Clamp01(m_abilityPercent + (m_abilityMode ? seconds : -seconds) * m_abilityTransitionRate);
    if (m_abilityMode || m_cardLocked) m_cooldownPercent = c_maxCooldownValue;
    ApplyShade();
    if (m_activePulseTimer > 0) {
        m_activePulseTimer = Clamp01(m_activePulseTimer - seconds * c_activePulseRate);
        ApplyPulse();
    }
    ApplyAbilityTransition(false);
    m_frozen.Show(m_frozenOverlay, seconds);
    m_confused.Show(m_confusedOverlay, seconds);
}

void HUDCard::OnLateUpdate() {
    if (m_state != State::SpawnNewCard || !m_nextCardTransform) return;
    const engine::Vec3 from = transform().Parent()->InverseTransformPoint(m_nextCardTransform->Position());
    transform().SetLocalPosition(engine::Lerp(from, m_initialPos, Clamp01(m_nextCardPosLerp)));
}

void HUDCard::ApplyShade() {
    if (!m_unitDef || m_cooldownPercent == m_prevCooldownPercent) return;
    m_prevCooldownPercent = m_cooldownPercent;
    const bool affordable = m_cooldownPercent >= 1;
    engine::Material& art = m_cardArt->OwnMaterial();
    art.SetKeyword("ENABLE_COOLDOWN", true);
    art.SetFloat("_CooldownPercent", affordable ? c_maxCooldownValue : m_cooldownPercent);
    if (affordable && !m_abilityMode && (m_state == State::Unselected || m_state == State::Selected))
        TriggerActivePulse();
}

void HUDCard::ApplyPulse() {
    if (!m_activationGlowAbove || !m_activationGlowBelow) return;
    const bool glows = m_activePulseTimer > 0 && !m_cardLocked;
    const float alpha = glows ? m_activationGlowAlpha.Evaluate(1 - m_activePulseTimer) : 0;
    for (const engine::Ref<engine::Image>& glow : {m_activationGlowAbove, m_activationGlowBelow}) {
        ShowPart(glow, glows);
        SetAlphaOf(*glow, alpha);
    }
    if (m_resourceCostGroup)
        m_resourceCostGroup->transform().SetLocalScale(m_costGroupInitialScale *
                                                       engine::Lerp(1, c_resourcePulseMaxScale, alpha));
}

void HUDCard::ApplyAbilityTransition(bool force) {
    const float progress = m_abilityPercent;
    const bool changed = std::exchange(m_abilityPercentPrev, progress) != progress || force;
    if (changed && m_heroAbilityTransition) Scrub(*m_heroAbilityTransition, progress);
    if (changed && m_resourceCostGroup) {
        if (auto* const badge = m_resourceCostGroup->GetComponent<engine::CanvasGroup>())
            badge->SetAlpha(m_showsAbilityCost ? 1 : 1 - progress);
    }
    if (!m_unitDef || (!changed && progress <= 0)) return;

    engine::Material& frame = m_cardFrameImage->OwnMaterial();
    if (changed) {
        engine::Material& art = m_cardArt->OwnMaterial();
        const float offset = m_unitMetaData ? m_unitMetaData->m_cardYOfsHUDAbility : 0;
        art.SetFloat("_CardArtYOfs", offset * progress * progress * (3 - 2 * progress));
        art.SetFloat("_Saturation", engine::Lerp(1, m_cardArtSaturationInAbilityState, progress));
        art.SetColor("_Color", engine::Lerp(engine::Color{}, m_cardArtTint, progress));
        frame.SetKeyword("ENABLE_ABILITY", progress > 0 && AbilitySprite());
        frame.SetVector("_AbilityTint", {progress, progress, progress, progress});
    }
    const float bounce =
        m_abilityActiveBounce.Evaluate(std::fmod(engine::Clock::SinceSceneLoad() * m_abilityBounceRate, 1.0f));
    const engine::Vec4 part = m_abilityTexOfsScale;
    frame.SetVector("_AbilityOfsScale", {part.x * bounce, part.y * bounce, part.z, part.w});
}

void HUDCard::Condition::Show(const engine::Ref<engine::Image>& overlay, float seconds) {
    if (!overlay || (!on && alpha <= 0)) return;
    alpha = Clamp01(alpha + seconds * (on ? c_freezeRate : -c_thawRate));
    ShowPart(overlay, alpha > 0);
    SetAlphaOf(*overlay, alpha);
}
