/*
 * Declares a health bar that can be split into segments, and the sub-bar that stands for one of
 * them. The sub-bars empty first, from the highest index down, and the bar's own fill comes last.
 * A bar without sub-bars uses its own fill alone. Init must run for each new owner, and BarUpdate
 * then carries the displayed share, the wound count and the flash from frame to frame.
 */
#pragma once

#include <optional>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "game/battleview/bars/bar.h"
#include "game/battleview/bars/bar_config.h"
#include "game/core/components/cached_component.h"
#include "game/sim/entities/entity_handle.h"
#include "game/ui/tweens/tweener.h"

// An earlier part of a general's health, with the victory point that it is worth.
class HUDHealthSubBar : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<HUDHealthSubBar>& type);

    void Init();
    void SetHealthBarVisible(bool visible) { sceneObject().SetActive(visible); }
    void SetHealthbarFillTint(engine::Color tint);
    engine::Transform* TurnOffCurrentVictoryPoint();

    engine::Ref<engine::RectTransform> m_barContainer;
    engine::Ref<engine::RectTransform> m_barFillContainer;
    engine::Ref<engine::Image> m_barFillWhiteFlash;
    std::vector<engine::Ref<Tweener>> m_healthLowTweeners;

private:
    // The first one's colour is also the start colour of the low-health tweens.
    std::vector<engine::Ref<engine::Image>> m_barFills;
    engine::Ref<engine::SceneObject> m_victoryPoint;
};

// The health of a unit, a tower or a general. Losses slide down, gains show at once.
class HUDHealthBar : public HUDBarBase {
public:
    static void Describe(engine::TypeBuilder<HUDHealthBar>& type);

    using HUDBarBase::Init;
    // The using line above keeps the base's other Init overloads visible, which this override
    // would hide.
    void Init(HUDBarManager& mgr, const std::vector<EntityHandle>& entities) override;
    void BarUpdate() override;
    void SetBarFillTint(engine::Color tint, bool overriding) override;
    void ResetBarFillTint() override;

    float GetTrackedUnitsCurrentAverageHealth(bool absolute) const;
    // The next update slides down from here; a share below the real health is lifted to it at
    // once.
    void SetPrevHealthPercent(float percent) { m_displayedHealthPercent = percent; }
    void StartWhiteFlash() { m_whiteFlashTimer = 1; }  // no hit does: the unit itself flashes
    bool IsMultiWound() const { return !m_subHealthBars.empty(); }
    // With three wounds: 1 while none is lost, 0 after one, and -1, the bar's own fill, after two.
    int HealthBarIndex() const { return TotalWounds() - m_currentWounds - 2; }  // of the sub-bar in use
    engine::Transform* TurnOffCurrentVictoryPoint();  // answers the marker; none when all are gone
    // Needs the embedded info bar to exist.
    engine::Transform* CrownTransform() const { return m_embeddedInfoBar->GetCrownIconTransform(); }

private:
    void ShowElements(const UnitInfoBar_VisualScenarios& scenario) override;
    Elements GetOverriddenElements(Scenarios newScenario) const override;
    int TotalWounds() const;
    HUDHealthSubBar* SubBar(int index) const;  // or none
    void UpdateScenario(float health);
    float CountWounds();  // answers how full the segment in use is
    void ShowFill(float fill);
    void ShowHitPoints();
    void FadeWhiteFlash();

    engine::Ref<engine::SceneObject> m_healthBarRoot;
    engine::Ref<engine::SceneObject> m_crownRoot;
    engine::Ref<engine::SceneObject> m_victoryPoint;
    std::vector<engine::Ref<SmoothTweener>> m_healthBarTweeners;
    std::vector<engine::Ref<SmoothTweener>> m_crownTweeners;
    // For each one to get its turn, the list has to be one shorter than the wound count.
    std::vector<engine::Ref<HUDHealthSubBar>> m_subHealthBars;
    engine::Ref<engine::RectTransform> m_barContainer;
    engine::Ref<engine::RectTransform> m_barFillContainer;
    engine::Ref<engine::Image> m_barFillWhiteFlash;
    engine::Ref<engine::TextLabel> m_hpText;
    engine::Ref<Tweener> m_hpTextTween;
    std::vector<engine::Ref<Tweener>> m_healthLowTweeners;
    float m_minBarFillWidth = 6;
    bool m_tintAffectsEveryBar = true;

    float m_displayedHealthPercent = 1;
    // Empty until the text has been written for this owner.
    std::optional<float> m_displayedHP;
    float m_whiteFlashTimer = 0;
    int m_currentWounds = 0;
    // Markers still to be taken. It falls with TurnOffCurrentVictoryPoint alone and doesn't follow
    // m_currentWounds.
    int m_victoryPointNum = 0;
    bool m_hpTextTweenPlayed = false;
    // Set when the tweens start, and cleared when the wound count changes.
    bool m_hpLowTweenersEnabled = false;
    engine::Color m_altColor;
};
