/*
 * Shows flashes, dissolving and freezing on a unit's renderers by switching shader keywords and
 * writing material values. BeginLife puts everything back to the start; the calls that trigger an
 * effect set its state and timer, and OnUpdate moves the three kinds on independently of each
 * other. They share m_materials, which ToggleShaderKeyword gathers afresh, so a keyword is
 * switched before the values that belong to it are written.
 */
#include "game/camera/looks/material_fx_manager.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/battleview/effects/weapon_trail.h"
#include "game/camera/looks/arena_looks.h"
#include "game/camera/looks/player_material_swapper.h"
#include "game/sim/host/battle_presentation.h"

namespace {

constexpr std::string_view c_flashKeyword = "ENABLE_HITFLASH";
constexpr std::string_view c_dissolveKeyword = "ENABLE_DISSOLVE";
constexpr std::string_view c_freezeKeyword = "ENABLE_FREEZE_FX";

constexpr engine::NameHash c_hitFlashColour = "_HitFlashColour", c_hitFlashAmount = "_HitFlashAmount",
                           c_dissolveAmount = "_DissolveAmount", c_dissolveScales = "_DissolveScales",
                           c_dissolveGradient = "_DissolveGradient", c_freezeColor = "_FreezeColor",
                           c_freezeScrollRate = "_FreezeScrollRate", c_freezeLerp = "_FreezeLerp",
                           c_emissiveColour = "_EmissiveColour";

struct FreezeLook {
    FreezeStyle style;
    engine::Color color;
    float scrollRate;
};
// FreezeStyle::None has no row, and by this SetFrozen knows that a thaw begins.
constexpr FreezeLook c_freezeLooks[] = {
    {FreezeStyle::Ice, {0.8f, 0.9f, 1, 1}, 4},
    {FreezeStyle::Fear, {0, 0.5f, 0.25f, 1}, -12},
    {FreezeStyle::Stun, {0.243f, 0.7f, 0.84f, 1}, 2},
};

// What takes no time is over at once.
float ShareLeft(float timer, float duration) {
    // Half a second with 0.25 left gives 0.5. In an effect's last frame the timer may have run
    // below 0, and the share with it.
    return duration > 0 ? timer / duration : 0;
}

bool DrawsModel(const engine::Renderer& renderer) {
    const bool drawsMesh = dynamic_cast<const engine::MeshRenderer*>(&renderer) ||
                           dynamic_cast<const engine::SkinnedMeshRenderer*>(&renderer);
    // Weapon trails are left out even where they draw a mesh, so that they do not flash or
    // dissolve with the body.
    return drawsMesh && !renderer.GetComponent<WeaponTrail>();
}

}  // namespace

void DissolveConfig::Describe(engine::TypeBuilder<DissolveConfig>& type) {
    type.Class<engine::Asset>("DissolveConfig");
    ENGINE_FIELDS(m_revealGradient, m_revealGradientScale, m_dissolveGradient, m_dissolveGradientScale);
}

void MaterialFXManager::Describe(engine::TypeBuilder<MaterialFXManager>& type) {
    type.Class<ComponentBase>("MaterialFXManager");
    ENGINE_FIELDS(m_dissolveConfig, m_renderers, m_beginFullyDissolved);
}

void MaterialFXManager::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                             LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    const bool watched = ArenaLooks::IsInstanceCreated();
    // Without ArenaLooks the component stays disabled and the materials are never touched.
    SetEnabled(watched);
    if (watched) Present([this] { BeginLife(); });
}

void MaterialFXManager::BeginLife() {
    if (m_renderers.empty()) FindAndSetRenderers();
    // Comes before the keywords are set, which would otherwise go to materials that are replaced
    // right after.
    RestoreSharedMaterials();
    ToggleShaderKeyword(c_dissolveKeyword, m_beginFullyDissolved);
    ToggleShaderKeyword(c_flashKeyword, false);
    ToggleShaderKeyword(c_freezeKeyword, false);
    if (m_beginFullyDissolved) Write(c_dissolveAmount, 1);

    m_flashInProgress = HitFXStyle::None;
    m_currentVisibilityEffectInProgress = m_currentVisibilityStatus = VisibilityEffect::None;
    m_currentFreezeStyle = FreezeStyle::None;
    m_freezeLerp = 0;
    // No strength is ever -1, so the first real one differs from it and is written.
    m_curFreezeLerp = -1;
}

void MaterialFXManager::FindAndSetRenderers() {
    m_renderers.clear();
    for (engine::Renderer* renderer : sceneObject().GetComponentsBelow<engine::Renderer>(engine::Inactive::Include)) {
        if (DrawsModel(*renderer)) m_renderers.emplace_back(renderer);
    }
}

// Remembers each renderer's materials when its index is first met, and in every later life sets
// out from these again. The swap works on a copy, so the remembered ones stay as they were before
// it.
void MaterialFXManager::RestoreSharedMaterials() {
    const PlayerMaterialSwapper* const swapper = GetComponent<PlayerMaterialSwapper>();
    for (std::size_t i = 0; i < m_renderers.size(); ++i) {
        engine::Renderer* const renderer = m_renderers[i].Get();
        if (i == m_originalMaterials.size()) {
            // An entry is made even for a missing renderer, to keep the indices of both lists in
            // step.
            m_originalMaterials.emplace_back();
            if (renderer) m_originalMaterials.back() = renderer->SharedMaterials();
        }
        if (!renderer) continue;
        std::vector<engine::Ref<engine::Material>> materials = m_originalMaterials[i];
        for (engine::Ref<engine::Material>& material : materials) {
            if (swapper) material = swapper->Swap(material);
        }
        renderer->SetSharedMaterials(std::move(materials));
    }
}

void MaterialFXManager::RefreshMaterialReferences() {
    m_materials.clear();
    for (const engine::Ref<engine::Renderer>& renderer : m_renderers) {
        if (renderer) std::ranges::copy(renderer->Materials(), std::back_inserter(m_materials));
    }
    std::erase(m_materials, nullptr);
}

void MaterialFXManager::ToggleShaderKeyword(std::string_view keyword, bool enabled) {
    RefreshMaterialReferences();
    for (const engine::Ref<engine::Material>& material : m_materials) material->SetKeyword(keyword, enabled);
}

void MaterialFXManager::Write(engine::NameHash name, float value) {
    // A single number travels in the red component.
    Write(name, engine::Color{value, 0, 0, 0});
}

void MaterialFXManager::Write(engine::NameHash name, engine::Color color) {
    for (const engine::Ref<engine::Material>& material : m_materials) {
        // Time may have passed since the list was gathered, so a material can be gone by now.
        if (material) material->SetColor(name, color);
    }
}

void MaterialFXManager::TriggerFlash(HitFXStyle style, const TeamColors& teamColors) {
    if (style == HitFXStyle::None) return;
    const TeamColors::HitFlashStyle* const flash = teamColors.GetHitFlashStyle(style);
    const TeamColors::HitFlashStyle* const running = teamColors.GetHitFlashStyle(m_flashInProgress);
    // A weaker flash does not interrupt a stronger one. With priority 2 running, a 1 is dropped,
    // while another 2 takes over and starts from the beginning.
    if (!flash || (running && flash->m_hitFxPriority < running->m_hitFxPriority)) return;
    m_flashCurve = flash->m_hitFlashCurve;
    ToggleShaderKeyword(c_flashKeyword, true);
    Write(c_hitFlashColour, flash->m_hitFlashColor);
    m_flashTimer = m_flashTotalTime = flash->m_hitFlashDuration;
    m_flashInProgress = style;
}

void MaterialFXManager::StartVisibilityEffect(VisibilityEffect effect, float seconds) {
    // The status outlasts the effect, so asking again for what was last started does nothing, even
    // long after it ended; the opposite effect or a new life has to come between.
    if (m_currentVisibilityStatus == effect) return;
    ToggleShaderKeyword(c_dissolveKeyword, true);
    m_visibilityEffectTimer = m_visibilityEffectTotalTime = seconds;
    m_currentVisibilityEffectInProgress = m_currentVisibilityStatus = effect;
    // Without a config the effect still runs, with the gradient that the materials already have.
    if (!m_dissolveConfig) return;
    const DissolveConfig& config = *m_dissolveConfig;
    if (effect == VisibilityEffect::Dissolve) {
        SetGradient(config.m_dissolveGradient.Get(), config.m_dissolveGradientScale);
    } else {
        SetGradient(config.m_revealGradient.Get(), config.m_revealGradientScale);
    }
}

void MaterialFXManager::SetGradient(engine::Texture* gradient, float scale) {
    for (const engine::Ref<engine::Material>& material : m_materials) {
        if (!material->Has(c_dissolveScales)) continue;
        // Read first and written back whole, because only z is the gradient's scale and the other
        // components must survive.
        engine::Vec4 scales = material->GetVector(c_dissolveScales);
        scales.z = scale;
        material->SetVector(c_dissolveScales, scales);
        material->SetTexture(c_dissolveGradient, gradient ? *gradient : engine::Texture::Black());
    }
}

void MaterialFXManager::SetFrozen(FreezeStyle style) {
    // The exchange stores the new style and compares the old one, so a repeated call costs
    // nothing.
    if (std::exchange(m_currentFreezeStyle, style) == style) return;
    const FreezeLook* const look = std::ranges::find(c_freezeLooks, style, &FreezeLook::style);
    if (look == std::end(c_freezeLooks)) return;  // it thaws over the next frames
    ToggleShaderKeyword(c_freezeKeyword, true);
    Write(c_freezeColor, look->color);
    Write(c_freezeScrollRate, look->scrollRate);
    // A change from one style to another goes on at the strength reached. It is written here
    // because UpdateFreeze stays silent while the strength does not change, as at full frost.
    Write(c_freezeLerp, m_curFreezeLerp = m_freezeLerp);
}

void MaterialFXManager::SetEmissive(engine::Color color) {
    Write(c_emissiveColour, color);
}

void MaterialFXManager::OnUpdate() {
    const float seconds = engine::Clock::DeltaTime();
    if (m_flashInProgress != HitFXStyle::None) UpdateFlash(seconds);
    if (m_currentVisibilityEffectInProgress != VisibilityEffect::None) UpdateVisibility(seconds);
    UpdateFreeze(seconds);
}

void MaterialFXManager::UpdateFlash(float seconds) {
    m_flashTimer -= seconds;
    // The curve is read from 0 to 1 over the flash: with 0.15 of 0.2 seconds left, at 0.25. A
    // flash without duration is read at 1 and ends in the same frame.
    Write(c_hitFlashAmount, std::max(0.0f, m_flashCurve.Evaluate(1 - ShareLeft(m_flashTimer, m_flashTotalTime))));
    if (m_flashTimer > 0) return;
    m_flashInProgress = HitFXStyle::None;
    ToggleShaderKeyword(c_flashKeyword, false);
    Write(c_hitFlashAmount, 0);  // frost shares its program
}

void MaterialFXManager::UpdateVisibility(float seconds) {
    const bool reveals = m_currentVisibilityEffectInProgress == VisibilityEffect::Reveal;
    m_visibilityEffectTimer -= seconds;
    const float left = ShareLeft(m_visibilityEffectTimer, m_visibilityEffectTotalTime);
    // The amount is 0 for a whole model and 1 for a vanished one. After 0.5 of 2 seconds a reveal
    // writes 0.75 and a dissolve 0.25.
    Write(c_dissolveAmount, reveals ? left : 1 - left);
    if (m_visibilityEffectTimer > 0) return;
    // After a dissolve the keyword stays on, or the model would be back in full.
    if (reveals) ToggleShaderKeyword(c_dissolveKeyword, false);
    m_currentVisibilityEffectInProgress = VisibilityEffect::None;
}

// Frost is complete after 0.2 seconds and gone after half a second.
void MaterialFXManager::UpdateFreeze(float seconds) {
    if (m_currentFreezeStyle != FreezeStyle::None) {
        m_freezeLerp = std::min(m_freezeLerp + c_freezeRate * seconds, 1.0f);
    } else if (m_freezeLerp > 0) {
        m_freezeLerp = std::max(m_freezeLerp - c_defrostRate * seconds, 0.0f);
        // The comparison is exact because the max above yields 0 itself at the end.
        if (m_freezeLerp == 0) {
            ToggleShaderKeyword(c_freezeKeyword, false);
            Write(c_freezeLerp, m_curFreezeLerp = 0);  // flashes share its program
        }
    }
    // Units that were never frozen write nothing here, and neither do those at full strength. The
    // final 0 is left to the thaw above.
    if (m_freezeLerp > 0 && m_freezeLerp != m_curFreezeLerp) Write(c_freezeLerp, m_curFreezeLerp = m_freezeLerp);
}
