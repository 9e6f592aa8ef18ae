/*
 * Runs a bar's life from one use to the next. Init wipes the state of the last use, fills the
 * strip and starts the spawn phase; from then on BarUpdate advances a small state machine that
 * fades the canvas group and ends the spawn phase. After the start, a change of scenario goes
 * through TrySetCurrentScenario, which picks the fade and lets ShowElements grow or shrink the
 * parts. The forcing flags stand above the scenarios and are read by both steps, so they have to
 * be set before a refresh.
 */
#include "game/battleview/bars/bar.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/time/clock.h"
#include "game/battleview/bars/bar_manager.h"
#include "game/battleview/hud_parts.h"
#include "game/match/flow/game_manager.h"
#include "game/sim/entities/entity_faction.h"
#include "game/ui/tweens/tweener_util.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/kinds/unit_base.h"
#include "game/widgets/parts.h"

namespace {

// Tests bits, so a set of 6 contains LevelQuality (2) and Crown (4) but not Bar (1).
bool HasElement(HUDBarBase::Elements set, HUDBarBase::Elements element) {
    return (static_cast<int>(set) & static_cast<int>(element)) != 0;
}

}  // namespace

void HUDUnitInfoBarInline::Describe(engine::TypeBuilder<HUDUnitInfoBarInline>& type) {
    type.Class<engine::Component>("HUDUnitInfoBarInline");
    ENGINE_FIELDS(m_crownRoot, m_crownIcon, m_crownMissingIcon);
}

void HUDUnitInfoBarInline::Setup(const UnitStats* stats) {
    m_level = stats ? stats->Level() : 1;
    ShowCrown(false);
    ShowPart(m_crownRoot, false);
}

void HUDUnitInfoBarInline::Setup(LockstepEntity& entity) {
    Setup(static_cast<const UnitStats*>(entity.Stats()));
    UnitBase* const unit = entity.AsUnit();
    if (!unit || !unit->AsHero()) return;
    ShowPart(m_crownRoot, true);
    ShowCrown(true);
}

// Switches both icon objects together, then lets the enabled flags choose the picture.
// OnCapturePointVisited later swaps only those flags, so the missing icon's object has to be on
// already.
void HUDUnitInfoBarInline::ShowCrown(bool shown) {
    m_shouldDisplayCrownIcon = shown;
    ShowPart(m_crownIcon, shown);
    ShowPart(m_crownMissingIcon, shown);
    if (m_crownIcon) m_crownIcon->SetEnabled(shown);
    if (m_crownMissingIcon) m_crownMissingIcon->SetEnabled(false);
}

void HUDUnitInfoBarInline::OnCapturePointVisited() {
    // The exchange lets only the first visit through; later ones, and units without a crown, find
    // false and change nothing.
    if (!std::exchange(m_shouldDisplayCrownIcon, false)) return;
    if (m_crownIcon) m_crownIcon->SetEnabled(false);
    if (m_crownMissingIcon) m_crownMissingIcon->SetEnabled(true);
}

void HUDBarBase::Describe(engine::TypeBuilder<HUDBarBase>& type) {
    type.Class<QM::Poolable>("HUDBarBase");
    ENGINE_FIELDS(m_barFills, m_embeddedInfoBar, m_barType, m_canvasGroup, m_canvases, m_levelQualityRoot,
                  m_levelQualityTweeners);
}

// The list must not be empty and its first handle must be live: that entity decides config,
// colours and side for the whole bar.
void HUDBarBase::Init(HUDBarManager& mgr, const std::vector<EntityHandle>& entities) {
    m_entities = entities;
    LockstepEntity& first = *entities.front().Get();
    BeginLife(mgr, dynamic_cast<UnitInfoBarConfig*>(LockstepEntity::FindUnitInfoBarFromEnt(&first)), ColorsOf(first),
              first.Player() && first.Player()->IsLocalPlayer());
    // Filled before a scenario is applied, because the element check asks the strip whether a
    // crown is due.
    m_embeddedInfoBar->Setup(first);
    GetTrackedWorldPosition();

    UnitBase* const parent = first.Parent() ? first.Parent()->AsUnit() : nullptr;
    // Units whose parent is a general start hidden and get no spawn phase. Others without a Spawn
    // scenario are forced to show, as BeginLife has left them Hidden.
    if (parent && parent->AsGeneral()) {
        ForceHideBar();
    } else if (!BeginSpawnPhase()) {
        ForceShowBar();
    }
    BarUpdate();
}

void HUDBarBase::Init(HUDBarManager& mgr, engine::Vec3 position, UnitInfoBarConfig& barConfig, const TeamColors* colors,
                      const UnitStats* stats, bool isLocalPlayer) {
    // With no entities to average, GetTrackedWorldPosition keeps answering the position stored
    // below.
    m_entities.clear();
    m_worldPos = position;
    BeginLife(mgr, &barConfig, colors ? colors : GameManager::Instance()->GetTeamColours(EntityFaction::Neutral),
              isLocalPlayer);
    m_embeddedInfoBar->Setup(stats);
    BeginSpawnPhase();
    BarUpdate();
}

// Nothing of the last unit's bar is left.
void HUDBarBase::BeginLife(HUDBarManager& mgr, UnitInfoBarConfig* config, const TeamColors* colors,
                           bool isLocalPlayer) {
    m_manager = mgr;
    m_barConfig = config;
    m_isLocalPlayer = isLocalPlayer;
    m_defaultColor = colors ? colors->m_healthBarColor : engine::Color{};
    // Needs m_defaultColor from the line above, and also drops a tint override of the previous
    // use.
    ResetBarFillTint();
    StopForceHideShow();
    m_currentVisibilityState = FadeState::Hidden;
    m_currentScenario = Scenarios::Spawn;
    m_spawnedFadeElements = Elements::None;
    // A minimum duration left running would make the coming TrySetCurrentScenario refuse.
    m_delayTimer = m_spawnTime = m_currentScenarioMinimumDuration = -1;
    m_currentFadeDuration = 1;
    m_currentFadeCurve = {};
    m_fadeTime = 0;
    m_canvasGroup->SetAlpha(0);
    ShowPart(m_levelQualityRoot, true);
    PlayAll(m_levelQualityTweeners, false, true);
}

bool HUDBarBase::BeginSpawnPhase() {
    if (!TrySetCurrentScenario(Scenarios::Spawn)) return false;
    m_spawnedFadeElements = ShownIn(*m_barConfig->GetCurrentScenario(Scenarios::Spawn));
    m_delayTimer = m_barConfig->m_delay;
    m_spawnTime = m_barConfig->m_spawnDuration;
    // Replaces the state chosen by TrySetCurrentScenario: spawning goes through the delay whatever
    // UseDelay says, and a delay of 0 still costs one update.
    m_currentVisibilityState = FadeState::DelayFadingIn;
    return true;
}

const TeamColors* HUDBarBase::ColorsOf(const LockstepEntity& entity) {
    const auto* const owner = static_cast<const Player*>(entity.Player());
    return owner ? owner->GetTeamColors() : GameManager::Instance()->GetTeamColours(EntityFaction::Neutral);
}

// --- Whom it follows

engine::Vec3 HUDBarBase::GetTrackedWorldPosition() {
    engine::Vec3 sum;
    float count = 0;
    for (const EntityHandle& entity : m_entities) {
        if (!entity) continue;
        sum += entity->Position.Interpolated();
        if (entity->IsAttackable()) sum.y += LockstepAttackable::Of(*entity.Get())->GetHUDBarHeight();
        ++count;
    }
    // Averages over live entities only, with attackable ones raised by their bar height: two at y
    // 0 with heights 2 and 4 give y 3 before the conversion. Once all are gone the last position
    // stays.
    if (count > 0) m_worldPos = GameManager::GameplayToWorldMatrix().Point(sum / count);
    return m_worldPos;
}

bool HUDBarBase::Tracks(const LockstepEntity& entity) const {
    return std::ranges::any_of(m_entities, [&](const EntityHandle& tracked) { return tracked == &entity; });
}

void HUDBarBase::RegisterSpawnedEntity(LockstepEntity& spawned) {
    // A second entry would count twice in the averaged position.
    if (!Tracks(spawned)) m_entities.push_back(spawned);
}

void HUDBarBase::OnCapturePointVisited() {
    m_embeddedInfoBar->OnCapturePointVisited();
    RefreshCurrentScenario();
}

// --- Whether it is seen

// The delay and the spawn phase count rendered frames, whatever their length.
void HUDBarBase::BarUpdate() {
    if (m_currentScenarioMinimumDuration > 0) m_currentScenarioMinimumDuration -= engine::Clock::DeltaTime();
    // One state is handled per call, so a change made here acts from the next update on.
    // Hidden_Update may hand the bar back to its pool, hence nothing runs after it.
    switch (m_currentVisibilityState) {
        case FadeState::Hidden:
            return Hidden_Update();
        case FadeState::DelayFadingIn:
            m_delayTimer -= engine::Clock::FixedStep();
            if (m_delayTimer <= 0) m_currentVisibilityState = FadeState::FadingIn;
            return;
        case FadeState::FadingIn:
            return Fade(1);
        case FadeState::Active:
            return Active_Update();
        case FadeState::FadingOut:
            return Fade(-1);
    }
}

void HUDBarBase::Fade(float direction) {
    // Both directions share m_fadeTime, so a fade reversed at 0.6 goes back from 0.6 instead of
    // starting at an end. Unscaled time keeps it independent of the game's time scale.
    m_fadeTime = Clamp01(m_fadeTime + direction * Fraction(engine::Clock::UnscaledDeltaTime(), m_currentFadeDuration));
    m_canvasGroup->SetAlpha(m_currentFadeCurve.IsEmpty() ? m_fadeTime : m_currentFadeCurve.Evaluate(m_fadeTime));
    if (direction > 0 && m_fadeTime >= 1) m_currentVisibilityState = FadeState::Active;
    if (direction < 0 && m_fadeTime <= 0) m_currentVisibilityState = FadeState::Hidden;
}

void HUDBarBase::Active_Update() {
    // Reached only while Active, so the spawn duration begins once the fade-in is done. A bar that
    // had no spawn phase holds -1 and stays.
    if (m_spawnTime <= 0) return;
    m_spawnTime -= engine::Clock::FixedStep();
    if (m_spawnTime > 0) return;
    if (m_barConfig->m_disableAfterSpawn) {
        TrySetCurrentScenario(Scenarios::Death);
        // Set directly, because the Death scenario may be absent or refused and the bar has to
        // leave all the same.
        m_currentVisibilityState = FadeState::FadingOut;
    } else {
        // A scenario set during the spawn phase is kept and applied again; only a bar still in
        // Spawn moves on to Active.
        TrySetCurrentScenario(m_currentScenario == Scenarios::Spawn ? Scenarios::Active : m_currentScenario);
    }
}

void HUDBarBase::ForceShowBar() {
    m_isForcedShow = true;
    m_isForcedHide = false;
    RefreshCurrentScenario();
    // The refresh may be refused, or its scenario may not fade in, so the state is put right here.
    // A bar waiting in DelayFadingIn keeps its delay.
    if (m_currentVisibilityState == FadeState::Hidden || m_currentVisibilityState == FadeState::FadingOut)
        m_currentVisibilityState = FadeState::FadingIn;
}

void HUDBarBase::ForceHideBar() {
    m_isForcedHide = true;
    m_isForcedShow = false;
    RefreshCurrentScenario();
    if (m_currentVisibilityState != FadeState::Hidden) m_currentVisibilityState = FadeState::FadingOut;
}

bool HUDBarBase::TrySetCurrentScenario(Scenarios newScenario, float minimumDuration) {
    const UnitInfoBar_VisualScenarios* const scenario =
        m_barConfig ? m_barConfig->GetCurrentScenario(newScenario) : nullptr;
    // Refuses without a config, without an entry for the scenario, or while an earlier minimum
    // duration still runs.
    if (!scenario || m_currentScenarioMinimumDuration > 0) return false;
    m_currentScenario = newScenario;

    const bool isSeen =
        m_currentVisibilityState != FadeState::Hidden && m_currentVisibilityState != FadeState::FadingOut;
    const bool fadesIn = scenario->VisualFadeType == UnitInfoBar_VisualScenarios::FadeType::FadeIn;
    // A fade starts only when it would change something: a visible bar given FadeIn goes on
    // undisturbed, as does a hidden one given FadeOut. A forced hide blocks fading in, a forced
    // show fading out; the elements below are updated all the same.
    if (isSeen != fadesIn && !(fadesIn ? m_isForcedHide : m_isForcedShow)) {
        m_currentFadeDuration = scenario->FadeDuration;
        m_currentFadeCurve = scenario->FadeCurve;
        m_currentVisibilityState = !fadesIn             ? FadeState::FadingOut
                                   : scenario->UseDelay ? FadeState::DelayFadingIn
                                                        : FadeState::FadingIn;
    }
    ShowElements(*scenario);
    if (minimumDuration > 0) m_currentScenarioMinimumDuration = minimumDuration;
    return true;
}

// --- What of it is seen

void HUDBarBase::ShowElements(const UnitInfoBar_VisualScenarios& scenario) {
    CheckElementsAgainstScenario(scenario, Elements::LevelQuality, m_levelQualityRoot, m_levelQualityTweeners);
}

HUDBarBase::Elements HUDBarBase::GetOverriddenElements(Scenarios) const {
    return m_isForcedShow ? static_cast<Elements>(~0) : Elements::None;
}

HUDBarBase::Elements HUDBarBase::ShownIn(const UnitInfoBar_VisualScenarios& scenario) const {
    return m_isLocalPlayer ? scenario.ShowFriendly : scenario.ShowEnemy;
}

void HUDBarBase::CheckElementsAgainstScenario(const UnitInfoBar_VisualScenarios& scenario, Elements element,
                                              const engine::Ref<engine::SceneObject>& root,
                                              const std::vector<engine::Ref<SmoothTweener>>& tweeners) {
    const auto options = std::ranges::find(scenario.ShrinkGrowOptions, element,
                                           &UnitInfoBar_VisualScenarios::ShrinkGrowOptionsClass::TargetElement);
    if (!root || options == scenario.ShrinkGrowOptions.end()) return;
    float duration = options->Duration;
    bool hide =
        !HasElement(GetOverriddenElements(scenario.Scenario), element) && !HasElement(ShownIn(scenario), element);
    // Once the crown is no longer due it shrinks with a duration of its own, whatever the scenario
    // shows; only a forced show overrules this.
    if (element == Elements::Crown && !m_embeddedInfoBar->ShouldDisplayCrown() &&
        m_barConfig->m_removeCrownAfterRiftdoor) {
        hide = true;
        duration = m_barConfig->m_removeCrownDuration;
    }

    // For example, a ShowEnemy of 4 tested for LevelQuality gives 4 & 2 = 0, so on an enemy's bar
    // that part shrinks unless the bar is forced to show.
    const bool grows = m_isForcedShow || !(hide || m_isForcedHide);
    if (grows) root->SetActive(true);
    for (const engine::Ref<SmoothTweener>& tween : tweeners) {
        if (tween->GetTweenValue() == (grows ? 1 : 0)) {
            // It may be about to leave that end.
            PlayAll(std::array{tween}, grows, true);
        } else if (duration > 0) {
            tween->m_duration = duration;
            tween->OverrideAnimation(options->Curve, TweenerUtil::TweenType2::Curve);
            // Starts from the opposite end, so a tween caught halfway plays its full length again.
            PlayAll(std::array{tween}, !grows, true);
            PlayAll(std::array{tween}, grows);
        } else {
            PlayAll(std::array{tween}, grows, true);
            // The root is switched off only on this path; an animated shrink leaves it active.
            root->SetActive(grows);
        }
    }
}

void HUDBarBase::SetBarFillTint(engine::Color tint, bool overriding) {
    for (const engine::Ref<engine::Image>& fill : m_barFills) fill->SetColor(tint);
    // Keeps an override that was set before when a plain tint follows.
    m_colorOverridden |= overriding;
}

void HUDBarBase::SetBarTintOverride(engine::Color primary, engine::Color secondary) {
    m_overrideColorPrimary = primary;
    m_overrideColorSecondary = secondary;
    m_colorOverridden = true;
}

void HUDBarBase::ResetBarFillTint() {
    // Named with its class to bypass overrides of the virtual. Passing false cannot clear the
    // flag, hence the next line.
    HUDBarBase::SetBarFillTint(m_defaultColor, false);
    m_colorOverridden = false;
}

int HUDBarBase::SetCanvasLayer(int newLayer) {
    // Starting at -1, three canvases get -1, -2 and -3, and the answer is -4.
    for (const engine::Ref<engine::Canvas>& canvas : m_canvases) canvas->SetSortingOrder(newLayer--);
    return newLayer;
}

void HUDUnitInfoBar::Describe(engine::TypeBuilder<HUDUnitInfoBar>& type) {
    type.Class<HUDBarBase>("HUDUnitInfoBar");
    ENGINE_FIELDS(m_unitLevel);
}

void HUDUnitInfoBar::Init(HUDBarManager& mgr, const std::vector<EntityHandle>& entities) {
    HUDBarBase::Init(mgr, entities);
    ShowLevel();
}

void HUDUnitInfoBar::Init(HUDBarManager& mgr, engine::Vec3 position, UnitInfoBarConfig& barConfig,
                          const TeamColors* colors, const UnitStats* stats, bool isLocalPlayer) {
    HUDBarBase::Init(mgr, position, barConfig, colors, stats, isLocalPlayer);
    ShowLevel();
}

void HUDUnitInfoBar::ShowLevel() {
    m_unitLevel->SetText(std::to_string(std::max(1, m_embeddedInfoBar->Level())));
}

void HUDUnitInfoBar::Hidden_Update() {
    m_manager->ReleaseBar(*this);
}
