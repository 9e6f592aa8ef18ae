/*
 * Draws the average health of the tracked units, either as one fill or as a row of segments that
 * empty one after another. Each BarUpdate slides the displayed share towards the real one, picks
 * the scenario from the real one, turns the displayed share into a segment and its fill, and then
 * applies flash and tint. The count of wounds selects the segment, so CountWounds has to run
 * before anything that asks for HealthBarIndex in that frame. Init clears what the last owner of a
 * reused bar left behind.
 */
#include "game/battleview/bars/health_bar.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/time/clock.h"
#include "game/battleview/bars/bar_manager.h"
#include "game/battleview/hud_parts.h"
#include "game/core/text/text_format.h"
#include "game/match/players/team_colors.h"
#include "game/ui/tweens/kinds/color.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"
#include "game/widgets/parts.h"

namespace {

// Compared with the fill of the segment in use, not with the whole health of a unit that has
// several.
constexpr float c_healthLowCheck = 0.33f;
constexpr float c_barTintOverridePulseSpeed = 4;
// Shares of the whole health per second: a fall from 1 to 0.4 takes 0.3 s.
constexpr float c_healthSlideRate = 2;
constexpr float c_whiteFlashFadeRate = 8;

// Colour tweens get the new start colour before Reset. The list must hold no empty entries.
void RestLowHealthTweens(const std::vector<engine::Ref<Tweener>>& tweens, engine::Color color) {
    for (const engine::Ref<Tweener>& tween : tweens) {
        if (auto* const tint = dynamic_cast<TweenColor*>(tween.Get())) tint->m_colorStart = color;
        tween->Reset();
        tween->SetEnabled(false);
    }
}

// The object stays active and just the image is off, so that FadeWhiteFlash has nothing but the
// image to switch.
void RestFlash(const engine::Ref<engine::Image>& flash) {
    ShowPart(flash, true);
    if (flash) flash->SetEnabled(false);
}

// Hides the marker yet still answers its transform, from which the caller can read where it stood.
engine::Transform* TakeMarker(const engine::Ref<engine::SceneObject>& marker) {
    ShowPart(marker, false);
    return marker ? &marker->transform() : nullptr;
}

}  // namespace

void HUDHealthSubBar::Describe(engine::TypeBuilder<HUDHealthSubBar>& type) {
    type.Class<QM::CachedComponent>("HUDHealthSubBar");
    ENGINE_FIELDS(m_barContainer, m_barFillContainer, m_barFillWhiteFlash, m_healthLowTweeners, m_barFills,
                  m_victoryPoint);
}

void HUDHealthSubBar::Init() {
    ShowPart(m_victoryPoint, true);
    RestFlash(m_barFillWhiteFlash);
    // Takes the colour that the first fill has at this moment, so a tint meant to count must be
    // set before.
    RestLowHealthTweens(m_healthLowTweeners, m_barFills.empty() ? engine::Color{} : m_barFills.front()->GetColor());
    SetHealthBarVisible(true);
}

void HUDHealthSubBar::SetHealthbarFillTint(engine::Color tint) {
    for (const engine::Ref<engine::Image>& fill : m_barFills) fill->SetColor(tint);
}

engine::Transform* HUDHealthSubBar::TurnOffCurrentVictoryPoint() {
    return TakeMarker(m_victoryPoint);
}

void HUDHealthBar::Describe(engine::TypeBuilder<HUDHealthBar>& type) {
    type.Class<HUDBarBase>("HUDHealthBar");
    ENGINE_FIELDS(m_healthBarRoot, m_crownRoot, m_victoryPoint, m_healthBarTweeners, m_crownTweeners, m_subHealthBars,
                  m_barContainer, m_barFillContainer, m_barFillWhiteFlash, m_hpText, m_hpTextTween, m_healthLowTweeners,
                  m_minBarFillWidth, m_tintAffectsEveryBar);
}

// The list must not be empty and its first entity must still exist, since the colours come from
// it. The displayed share starts at the real one, so a bar for a damaged unit doesn't slide down
// from full.
void HUDHealthBar::Init(HUDBarManager& mgr, const std::vector<EntityHandle>& entities) {
    const TeamColors* const colors = ColorsOf(*entities.front().Get());
    m_altColor = colors ? colors->m_healthBarColor_Alt : engine::Color{};
    m_entities = entities;
    m_displayedHealthPercent = GetTrackedUnitsCurrentAverageHealth(false);
    m_displayedHP.reset();
    m_whiteFlashTimer = 0;
    m_currentWounds = 0;
    m_victoryPointNum = TotalWounds();
    m_hpTextTweenPlayed = m_hpLowTweenersEnabled = false;
    if (m_hpTextTween) m_hpTextTween->Reset();
    PlayAll(m_healthBarTweeners, false, true);
    PlayAll(m_crownTweeners, false, true);
    ShowPart(m_healthBarRoot, false);

    HUDBarBase::Init(mgr, entities);

    ShowPart(m_healthBarRoot, true);
    ShowPart(m_crownRoot, true);
    ShowPart(m_victoryPoint, true);
    RestFlash(m_barFillWhiteFlash);
    for (const auto& subBar : m_subHealthBars) subBar->Init();
    RestLowHealthTweens(m_healthLowTweeners, m_defaultColor);
    if (IsMultiWound()) {
        // The segment that is not in use yet is full, whatever its last owner left of it.
        ShowPart(m_barFillContainer, true);
        SetWidth(*m_barFillContainer, m_barContainer->GetRect().width);
    }
    // Puts the current health on the bar now, without waiting for the next frame.
    BarUpdate();
}

// Sub-bars on the bar decide this, not the kind of unit that it follows.
int HUDHealthBar::TotalWounds() const {
    return IsMultiWound() ? GeneralUnit::MaxWoundCount() : 1;
}

// An index out of range is normal: HealthBarIndex is negative when the bar's own fill is in use,
// and callers take none to mean that fill.
HUDHealthSubBar* HUDHealthBar::SubBar(int index) const {
    return index >= 0 && index < std::ssize(m_subHealthBars) ? m_subHealthBars[index].Get() : nullptr;
}

float HUDHealthBar::GetTrackedUnitsCurrentAverageHealth(bool absolute) const {
    float sum = 0;
    float count = 0;
    for (const EntityHandle& entity : m_entities) {
        if (!entity || !entity->IsAttackable()) continue;
        const LockstepAttackable& health = *LockstepAttackable::Of(*entity.Get());
        sum += absolute ? health.CurrentHP().FloatValue() : health.GetHealthBarPercentage();
        ++count;
    }
    return count > 0 ? sum / count : 0;
}

// Goes in the order in which the segments empty. With three wounds the calls answer the markers of
// sub-bar 1, sub-bar 0 and the bar itself, then none.
engine::Transform* HUDHealthBar::TurnOffCurrentVictoryPoint() {
    if (m_victoryPointNum <= 0) return nullptr;
    if (--m_victoryPointNum == 0) return TakeMarker(m_victoryPoint);
    HUDHealthSubBar* const subBar = SubBar(m_victoryPointNum - 1);
    return subBar ? subBar->TurnOffCurrentVictoryPoint() : nullptr;
}

// --- Each frame

void HUDHealthBar::BarUpdate() {
    if (m_entities.empty()) return;
    HUDBarBase::BarUpdate();
    const float health = GetTrackedUnitsCurrentAverageHealth(false);
    // The real share is the lower bound, so a loss slides down to it and a gain lifts the
    // displayed share at once. std::clamp needs bounds in order, so the real share must not exceed
    // 1.
    m_displayedHealthPercent =
        std::clamp(m_displayedHealthPercent - c_healthSlideRate * engine::Clock::DeltaTime(), health, 1.0f);
    // Comes before the check for visibility, because a hidden bar must still notice damage that
    // should show it.
    UpdateScenario(health);
    if (!m_healthBarRoot->IsActiveInHierarchy()) return;

    if (!IsMultiWound() && health <= 0) ShowPart(m_victoryPoint, false);
    ShowFill(IsMultiWound() ? CountWounds() : m_displayedHealthPercent);
    if (m_hpText) ShowHitPoints();
    if (m_whiteFlashTimer > 0 && m_barFillWhiteFlash) FadeWhiteFlash();
    if (!ColorOverridden()) return;
    // A triangle wave from 0 up to 1 and back in half a second: 0.5 at 0.125 s, 1 at 0.25 s, 0
    // again at 0.5 s.
    const float pulse = 1 - std::abs(std::fmod(engine::Clock::SinceStart() * c_barTintOverridePulseSpeed, 2.0f) - 1);
    SetBarFillTint(engine::Lerp(m_overrideColorPrimary, m_overrideColorSecondary, pulse), false);
}

// Death is final until the bar is set up anew. A unit that falls from full to zero at once is
// first put to DamagedActive, and Death is tried on a later update.
void HUDHealthBar::UpdateScenario(float health) {
    if (CurrentScenario() == Scenarios::Death) return;
    if (health < 1 && CurrentScenario() != Scenarios::DamagedActive) {
        m_isForcedHide = false;
        TrySetCurrentScenario(Scenarios::DamagedActive, 1);
    } else if (health <= 0) {
        TrySetCurrentScenario(Scenarios::Death);
    }
}

// With three wounds and a displayed share of 0.5, 1.5 are lost: one whole wound, and a segment
// half full. It follows the displayed share, so the segments change as the slide passes their
// borders.
float HUDHealthBar::CountWounds() {
    const float lost = (1 - m_displayedHealthPercent) * static_cast<float>(TotalWounds());
    const int wounds = static_cast<int>(lost);
    if (wounds > 0 && m_hpText && m_hpTextTween && !std::exchange(m_hpTextTweenPlayed, true))
        m_hpTextTween->Play(Tweener::Direction::Forward);
    if (wounds != m_currentWounds) {
        m_currentWounds = wounds;
        // The next segment may play its own low-health tweens.
        m_hpLowTweenersEnabled = false;
        for (int i = 0; i < std::ssize(m_subHealthBars); ++i) SubBar(i)->SetHealthBarVisible(i <= HealthBarIndex());
    }
    // At exactly three of three lost the remainder is 0, which would otherwise show as a full
    // segment.
    return wounds >= TotalWounds() ? 0 : 1 - (lost - static_cast<float>(wounds));
}

void HUDHealthBar::ShowFill(float fill) {
    const HUDHealthSubBar* const subBar = SubBar(HealthBarIndex());
    const engine::Ref<engine::RectTransform>& filled = subBar ? subBar->m_barFillContainer : m_barFillContainer;
    const float width = (subBar ? subBar->m_barContainer : m_barContainer)->GetRect().width * fill;
    SetWidth(*filled, width);
    // A sliver narrower than the minimum is hidden: at a minimum of 6, a bar 100 wide shows
    // nothing below 0.06.
    ShowPart(filled, width >= m_minBarFillWidth);
    // The flag is touched only once the fill is low, so the tweens start once for a segment and
    // not on each frame.
    if (fill <= c_healthLowCheck && !std::exchange(m_hpLowTweenersEnabled, true))
        PlayAll(subBar ? subBar->m_healthLowTweeners : m_healthLowTweeners, true);
}

void HUDHealthBar::ShowHitPoints() {
    const float points = std::max(0.0f, GetTrackedUnitsCurrentAverageHealth(true));
    // An empty optional differs from any number, so the first call after Init writes the text even
    // for 0.
    if (std::exchange(m_displayedHP, points) != points) m_hpText->SetText(QM::Format("{0:N0}", points));
}

void HUDHealthBar::FadeWhiteFlash() {
    // Runs on unscaled time, so a slowed battle doesn't stretch the flash; it lasts an eighth of a
    // second.
    m_whiteFlashTimer = Clamp01(m_whiteFlashTimer - c_whiteFlashFadeRate * engine::Clock::UnscaledDeltaTime());
    const auto show = [this](const engine::Ref<engine::Image>& flash, bool takesPart) {
        if (!flash) return;
        SetAlphaOf(*flash, std::sin(m_whiteFlashTimer * std::numbers::pi_v<float> / 2));
        // BarUpdate stops calling once the timer is 0, so the call that reaches 0 must also switch
        // the image off.
        flash->SetEnabled(takesPart && m_whiteFlashTimer > 0);
    };
    const int inUse = HealthBarIndex();
    show(m_barFillWhiteFlash, m_tintAffectsEveryBar || !SubBar(inUse));
    for (int i = 0; i < std::ssize(m_subHealthBars); ++i)
        show(SubBar(i)->m_barFillWhiteFlash, m_tintAffectsEveryBar ? i <= inUse : i == inUse);
}

// --- Elements and colours

void HUDHealthBar::ShowElements(const UnitInfoBar_VisualScenarios& scenario) {
    HUDBarBase::ShowElements(scenario);
    CheckElementsAgainstScenario(scenario, Elements::Bar, m_healthBarRoot, m_healthBarTweeners);
    CheckElementsAgainstScenario(scenario, Elements::Crown, m_crownRoot, m_crownTweeners);
}

// What the base forces wins. Otherwise, outside the Spawn scenario, the spawned fade elements
// apply while the spawn time is above zero.
HUDBarBase::Elements HUDHealthBar::GetOverriddenElements(Scenarios newScenario) const {
    const Elements forced = HUDBarBase::GetOverriddenElements(newScenario);
    return forced == Elements::None && newScenario != Scenarios::Spawn && m_spawnTime > 0 ? m_spawnedFadeElements
                                                                                          : forced;
}

// The base tints the bar's own fill, which is left alone while a sub-bar is in use, unless the
// tint is for all of them.
void HUDHealthBar::SetBarFillTint(engine::Color tint, bool /*overriding*/) {
    const HUDHealthSubBar* const inUse = SubBar(HealthBarIndex());
    if (m_tintAffectsEveryBar || !inUse) HUDBarBase::SetBarFillTint(tint, false);
    for (const auto& subBar : m_subHealthBars) {
        if (m_tintAffectsEveryBar || subBar == inUse) subBar->SetHealthbarFillTint(tint);
    }
}

void HUDHealthBar::ResetBarFillTint() {
    HUDBarBase::ResetBarFillTint();
    // Neighbouring segments differ: sub-bar 0 gets the other colour, sub-bar 1 the default one,
    // and so on.
    for (int i = 0; i < std::ssize(m_subHealthBars); ++i)
        SubBar(i)->SetHealthbarFillTint(i % 2 == 0 ? m_altColor : m_defaultColor);
}
