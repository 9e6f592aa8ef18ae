#pragma once

#include <string_view>
#include <vector>

#include "engine/shown/models/renderer.h"
#include "game/match/players/team_colors.h"
#include "game/sim/entities/entity_component.h"
#include "game/units/health/freeze_style.h"

// The colours at the edge of the holes, and how narrow that edge is.
class DissolveConfig : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<DissolveConfig>& type);

    engine::Ref<engine::Texture> m_revealGradient;
    float m_revealGradientScale = 1;
    engine::Ref<engine::Texture> m_dissolveGradient;
    float m_dissolveGradientScale = 1;
};

// Lets one unit's model flash, freeze, appear and dissolve, in materials of its own. The entity initialises it with its
// other components, but nothing of it is simulated; while nobody watches the battle it does nothing at all.
class MaterialFXManager : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<MaterialFXManager>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    void BeginLife();  // what Init does for the looks: nothing of an earlier life stays

    void FindAndSetRenderers();
    void SetRenderers(std::vector<engine::Ref<engine::Renderer>> renderers) { m_renderers = std::move(renderers); }
    void RefreshMaterialReferences();
    void ToggleShaderKeyword(std::string_view keyword, bool enabled);

    void TriggerFlash(HitFXStyle style, const TeamColors& teamColors);
    void StartDissolve(float seconds) { StartVisibilityEffect(VisibilityEffect::Dissolve, seconds); }
    void StartReveal(float seconds) { StartVisibilityEffect(VisibilityEffect::Reveal, seconds); }
    void SetFrozen(FreezeStyle style);
    void SetEmissive(engine::Color color);
    bool BeginsFullyDissolved() const { return m_beginFullyDissolved; }

    void OnUpdate() override;

private:
    enum class VisibilityEffect { None, Dissolve, Reveal };
    static constexpr float c_freezeRate = 5;  // strength a second
    static constexpr float c_defrostRate = 2;

    void RestoreSharedMaterials();
    void StartVisibilityEffect(VisibilityEffect effect, float seconds);
    void SetGradient(engine::Texture* gradient, float scale);
    void UpdateFlash(float seconds);
    void UpdateVisibility(float seconds);
    void UpdateFreeze(float seconds);
    void Write(engine::NameHash name, float value);
    void Write(engine::NameHash name, engine::Color color);

    engine::Ref<DissolveConfig> m_dissolveConfig;
    std::vector<engine::Ref<engine::Renderer>> m_renderers;  // none: all below
    bool m_beginFullyDissolved = true;

    std::vector<std::vector<engine::Ref<engine::Material>>> m_originalMaterials;  // by renderer
    std::vector<engine::Ref<engine::Material>> m_materials;

    float m_flashTimer = 0;
    float m_flashTotalTime = 0;
    HitFXStyle m_flashInProgress = HitFXStyle::None;
    engine::Curve m_flashCurve;

    VisibilityEffect m_currentVisibilityEffectInProgress = VisibilityEffect::None;
    VisibilityEffect m_currentVisibilityStatus = VisibilityEffect::None;  // the last one started
    float m_visibilityEffectTimer = 0;
    float m_visibilityEffectTotalTime = 0;

    FreezeStyle m_currentFreezeStyle = FreezeStyle::None;
    float m_freezeLerp = 0;
    float m_curFreezeLerp = -1;  // as last written
};
