/*
 * Declares the bar that follows units: a pooled component that holds handles to its units, a fade
 * state and a current scenario, with an embedded strip for level and crown. Two questions are kept
 * apart: the fade state decides how visible the whole bar is, the scenario's element flags decide
 * which parts are grown. The base class runs both and leaves hooks for subclasses, such as what
 * happens once the bar is hidden. A bar is usable only after Init, and BarUpdate then has to be
 * called repeatedly to move it along.
 */
#pragma once

#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "engine/shown/motion/curve.h"
#include "game/battleview/bars/bar_config.h"
#include "game/battleview/bars/world_tracking.h"
#include "game/core/pools/pool.h"
#include "game/match/players/team_colors.h"
#include "game/sim/entities/entity.h"
#include "game/sim/entities/entity_handle.h"
#include "game/sim/host/battle_presentation.h"
#include "game/ui/tweens/tweener.h"
#include "game/units/stats/unit_stats.h"

class HUDBarManager;

// The strip in every bar: the unit's level, and a hero's crown.
class HUDUnitInfoBarInline : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDUnitInfoBarInline>& type);

    void Setup(const UnitStats* stats);
    void Setup(LockstepEntity& entity);
    void OnCapturePointVisited();

    int Level() const { return m_level; }
    bool ShouldDisplayCrown() const { return m_shouldDisplayCrownIcon; }
    // Null when no crown icon is assigned.
    engine::Transform* GetCrownIconTransform() const { return m_crownIcon ? &m_crownIcon->transform() : nullptr; }

private:
    void ShowCrown(bool shown);

    engine::Ref<engine::SceneObject> m_crownRoot;
    engine::Ref<engine::Image> m_crownIcon;
    engine::Ref<engine::Image> m_crownMissingIcon;

    int m_level = 1;
    bool m_shouldDisplayCrownIcon = false;
};

// A bar over units. Whether it is seen, and which of its elements, follows from the scenario that its units are in,
// unless someone forces it.
class HUDBarBase : public QM::Poolable, public IHUDWorldTracking {
public:
    static void Describe(engine::TypeBuilder<HUDBarBase>& type);

    // The usual round is Hidden, DelayFadingIn, FadingIn, Active, FadingOut and back to Hidden.
    // DelayFadingIn already counts as seen when a scenario is chosen.
    enum class FadeState { Hidden, DelayFadingIn, FadingIn, Active, FadingOut };
    using Scenarios = UnitInfoBar_VisualScenarios::Scenarios;
    using Elements = UnitInfoBar_VisualScenarios::ShrinkGrowElements;

    virtual void Init(HUDBarManager& mgr, const std::vector<EntityHandle>& entities);
    // Over a place, without an entity.
    virtual void Init(HUDBarManager& mgr, engine::Vec3 position, UnitInfoBarConfig& barConfig, const TeamColors* colors,
                      const UnitStats* stats, bool isLocalPlayer);
    // May give the bar back to its pool, so a caller that walks the manager's list needs a copy of
    // it.
    virtual void BarUpdate();
    engine::Vec3 GetTrackedWorldPosition() override;

    void ForceShowBar();
    void ForceHideBar();
    // Clears the flags without touching the fade, so a bar hidden by force stays hidden until a
    // scenario or a state change brings it back.
    void StopForceHideShow() { m_isForcedShow = m_isForcedHide = false; }
    // Applies the current scenario again, needed after a flag or the crown it depends on has
    // changed; it does nothing while a minimum duration runs.
    void RefreshCurrentScenario() { TrySetCurrentScenario(m_currentScenario); }
    void OnCapturePointVisited();

    virtual void SetBarFillTint(engine::Color tint, bool overriding);
    virtual void ResetBarFillTint();
    void SetBarTintOverride(engine::Color primary, engine::Color secondary);
    bool ColorOverridden() const { return m_colorOverridden; }

    int SetCanvasLayer(int newLayer);  // answers the next free one, downwards
    void RegisterSpawnedEntity(LockstepEntity& spawned);
    // Handles may be dead; test each before use.
    const std::vector<EntityHandle>& TrackedEntities() const { return m_entities; }
    bool Tracks(const LockstepEntity& entity) const;
    HUDBarType BarType() const { return m_barType; }
    Scenarios CurrentScenario() const { return m_currentScenario; }
    FadeState CurrentVisibilityState() const { return m_currentVisibilityState; }
    // Sets the state alone; fade time and alpha stay as they are until BarUpdate.
    void SetCurrentVisibilityState(FadeState state) { m_currentVisibilityState = state; }

    // Drops the handles, so that a pooled bar no longer answers to Tracks for its old units.
    void OnReturnToPool() override { m_entities.clear(); }

protected:
    static const TeamColors* ColorsOf(const LockstepEntity& entity);
    // False means that nothing was changed. A minimumDuration above 0 holds off later scenarios
    // until it has run down.
    bool TrySetCurrentScenario(Scenarios newScenario, float minimumDuration = 0);
    virtual void ShowElements(const UnitInfoBar_VisualScenarios& scenario);
    virtual Elements GetOverriddenElements(Scenarios newScenario) const;
    // Called on each update while Hidden; the base just waits, so the bar can be shown again.
    virtual void Hidden_Update() {}
    void CheckElementsAgainstScenario(const UnitInfoBar_VisualScenarios& scenario, Elements element,
                                      const engine::Ref<engine::SceneObject>& root,
                                      const std::vector<engine::Ref<SmoothTweener>>& tweeners);

    std::vector<engine::Ref<engine::Image>> m_barFills;
    engine::Ref<HUDUnitInfoBarInline> m_embeddedInfoBar;

    std::vector<EntityHandle> m_entities;
    engine::Ref<HUDBarManager> m_manager;
    engine::Color m_defaultColor;
    engine::Color m_overrideColorPrimary;
    engine::Color m_overrideColorSecondary;
    float m_spawnTime = -1;  // left of the spawn phase
    Elements m_spawnedFadeElements = Elements::None;
    bool m_isForcedHide = false;

private:
    void BeginLife(HUDBarManager& mgr, UnitInfoBarConfig* config, const TeamColors* colors, bool isLocalPlayer);
    bool BeginSpawnPhase();  // false without such a scenario
    void Fade(float direction);
    void Active_Update();
    Elements ShownIn(const UnitInfoBar_VisualScenarios& scenario) const;

    HUDBarType m_barType = HUDBarType::None;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    std::vector<engine::Ref<engine::Canvas>> m_canvases;
    engine::Ref<engine::SceneObject> m_levelQualityRoot;
    std::vector<engine::Ref<SmoothTweener>> m_levelQualityTweeners;

    engine::Ref<UnitInfoBarConfig> m_barConfig;
    bool m_colorOverridden = false;
    bool m_isLocalPlayer = false;
    bool m_isForcedShow = false;
    float m_delayTimer = -1;
    // Runs from 0 (hidden) to 1 (shown); the curve turns it into alpha.
    float m_fadeTime = 0;
    float m_currentFadeDuration = 1;
    engine::Curve m_currentFadeCurve;  // empty: linear
    Scenarios m_currentScenario = Scenarios::Spawn;
    // While above 0 it blocks every change of scenario, a refresh included.
    float m_currentScenarioMinimumDuration = -1;
    FadeState m_currentVisibilityState = FadeState::Hidden;
    // The last known place, kept when no entity is left.
    engine::Vec3 m_worldPos;
};

// The level of what was just played. It ends itself once it is hidden.
class HUDUnitInfoBar : public HUDBarBase {
public:
    static void Describe(engine::TypeBuilder<HUDUnitInfoBar>& type);

    void Init(HUDBarManager& mgr, const std::vector<EntityHandle>& entities) override;
    void Init(HUDBarManager& mgr, engine::Vec3 position, UnitInfoBarConfig& barConfig, const TeamColors* colors,
              const UnitStats* stats, bool isLocalPlayer) override;

private:
    void Hidden_Update() override;
    void ShowLevel();

    engine::Ref<engine::TextLabel> m_unitLevel;
};
