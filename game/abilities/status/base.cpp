/*
 * Runs one status effect on one unit from the entries of its sources. AddEffect makes or refreshes
 * an entry, ActiveEntry picks the one with the highest score, and UpdateStatModifier carries its
 * value into the stat modifier. LockstepSimulate then drives the ticks from the active entry,
 * counts all entries down and drops those that are over. AddEffect must come before Initialize,
 * since the visuals and the Begin of some kinds read the active entry without a check.
 */
#include "game/abilities/status/base.h"

#include "game/units/animation/unit_effects_manager.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/movement/lockstep_collider.h"

// The data are held by reference and must outlive the effect; the victim is copied, though the
// unit and the parts it points to are not.
StatusEffectBase::StatusEffectBase(const StatusEffectData& data, const StatusEffectVictim& victim)
    : m_data(data), m_victim(victim) {}
StatusEffectBase::~StatusEffectBase() = default;

void StatusEffectBase::Initialize(bool showVFX) {
    if (showVFX) PlayVFX();
    Begin();
}

void StatusEffectBase::Cleanup() {
    if (m_activeEffectGroup && m_activeEffectGroup->IsPlaying()) m_activeEffectGroup->Stop(true);
    // The modifier is cleared before the health bar is updated, because the tint depends on
    // whether a modifier is active. End comes last, so a kind's End finds the effect's own
    // modifier cleared.
    m_statModifier.Clear();
    UpdateHealthBarVisuals();
    End();
}

bool StatusEffectBase::IsEffectActive() const {
    return m_statModifier.IsModifierActive() && m_appliedModifier->TimeRemaining > Fixed::Zero;
}

void StatusEffectBase::LockstepSimulate(Fixed timestep) {
    m_statModifier.LockstepSimulate(timestep);
    // An active entry implies that m_tick exists, as AddEffect makes both. Ticks run before the
    // countdown, so an entry with 0.1 s left still counts in a step of 0.1 s and is removed just
    // after.
    if (const StatusEffectDataContainer* const active = ActiveEntry())
        m_tick->LockstepSimulate(timestep, active->tickRate);
    for (StatusEffectDataContainer& entry : m_entries) entry.timeRemaining = entry.timeRemaining - timestep;
    const auto isOver = [](const StatusEffectDataContainer& entry) { return entry.timeRemaining <= Fixed::Zero; };
    // Scores are set once, so passing time alone can't change which entry acts; only a removal
    // calls for a new choice here.
    if (std::erase_if(m_entries, isOver) > 0) UpdateStatModifier();
}

// --- Entries

void StatusEffectBase::AddEffect(Fixed damage, Fixed duration, Fixed tickRate, StatusEffectCalcType valueType,
                                 LockstepEntity* sourceEntity) {
    if (!Refresh(sourceEntity, duration)) {
        m_entries.push_back(MakeEntry(damage, duration, tickRate, valueType));
        m_entries.back().sourceEntity = sourceEntity;
    }
    UpdateStatModifier();
    if (!m_tick) {
        m_tick.emplace(ActiveEntry()->tickRate, [this] {
            // A copy: a hit may lead to another application.
            if (const StatusEffectDataContainer* const active = ActiveEntry())
                OnTick(StatusEffectDataContainer(*active));
        });
    }
    if (!m_tick->Duration() || *m_tick->Duration() < duration) m_tick->UpdateDuration(duration);
}

bool StatusEffectBase::Refresh(LockstepEntity* sourceEntity, Fixed duration) {
    // Applications without a source are never matched, so each adds an entry of its own.
    if (!sourceEntity) return false;
    bool isKnown = false;
    for (StatusEffectDataContainer& entry : m_entries) {
        if (entry.sourceEntity != sourceEntity) continue;
        entry.timeRemaining = duration;
        isKnown = true;
    }
    return isKnown;
}

StatusEffectDataContainer StatusEffectBase::MakeEntry(Fixed damage, Fixed duration, Fixed tickRate,
                                                      StatusEffectCalcType valueType) const {
    StatusEffectDataContainer entry;
    entry.timeRemaining = entry.duration = duration;
    // A rate of zero or less becomes one, so that the tick calculations below get a positive rate.
    entry.tickRate = tickRate > Fixed::Zero ? tickRate : Fixed::One;
    if (valueType == StatusEffectCalcType::Total) {
        // A total can't be spread over faster ticks.
        if (entry.tickRate < Fixed::CreateRaw(409)) entry.tickRate = Fixed::CreateRaw(410);
        entry.totalDamage = damage;
        entry.tickDamage = TickManager::CalculateTickValue(damage, duration, entry.tickRate).value;
    }
    if (valueType == StatusEffectCalcType::Tick) {
        entry.tickDamage = damage;
        entry.totalDamage = TickManager::CalculateTotalValue(damage, duration, entry.tickRate);
    }
    // Comes last because the kinds compute the score from the fields filled in above.
    entry.score = CalculateScore(entry);
    return entry;
}

void StatusEffectBase::RemoveEffect(const LockstepEntity& sourceEntity) {
    const auto isOfSource = [&](const StatusEffectDataContainer& entry) { return entry.sourceEntity == &sourceEntity; };
    if (std::erase_if(m_entries, isOfSource) > 0) UpdateStatModifier();
}

// Scores of 2, 5 and 5 give the third entry, scores of -1 and -3 the first. The pointer leads into
// m_entries, so it must not be used after entries are added or removed.
const StatusEffectDataContainer* StatusEffectBase::ActiveEntry() const {
    if (m_entries.empty()) return nullptr;
    const StatusEffectDataContainer* best = &m_entries.front();  // also when all scores are negative
    Fixed bestScore;
    for (const StatusEffectDataContainer& entry : m_entries) {
        if (entry.score < bestScore) continue;
        best = &entry;
        bestScore = entry.score;
    }
    return best;
}

Fixed StatusEffectBase::LongestTimeRemaining() const {
    Fixed longest;
    for (const StatusEffectDataContainer& entry : m_entries) longest = Fixed::Max(longest, entry.timeRemaining);
    return longest;
}

// The value is the active entry's, but the time is the longest one's. With a strong entry of 3 s
// and a weak one of 8 s, the strong value is set with 8 s; when the strong entry runs out, the
// next call puts in the weak value. Without entries both become zero, and IsEffectActive turns
// false.
void StatusEffectBase::UpdateStatModifier() {
    const StatusEffectDataContainer* const active = ActiveEntry();
    const Fixed modifier = active ? active->totalDamage : Fixed::Zero;
    if (!m_appliedModifier) {
        m_appliedModifier = m_statModifier.AddModifier(modifier, LongestTimeRemaining());
        return;
    }
    m_appliedModifier->TimeRemaining = LongestTimeRemaining();
    m_appliedModifier->Modifier = modifier;
}

// --- On the unit

void StatusEffectBase::ApplyTickHit(Fixed damage) {
    if (m_victim.attackable) m_victim.attackable->ApplyAttack(AttackInfo(&m_victim.unit, damage, HitFXStyle::Normal));
}

void StatusEffectBase::UpdateHealthBarVisuals() {
    const StatusEffectData::VisualData& visuals = m_data.m_visualData;
    if (!visuals.EnableBarTint || !m_victim.attackable) return;
    Present([&](BattlePresentation& view) {
        if (m_statModifier.IsModifierActive()) {
            view.TintBar(m_victim.unit, visuals.BarFillTint, visuals.SecondaryBarFillTint);
        } else {
            view.ResetBarTint(m_victim.unit);
        }
    });
}

void StatusEffectBase::PlayVFX() {
    PlayOnUnit(VFXForSize(), ActiveEntry()->duration.FloatValue());
}

float StatusEffectBase::HeightOfUnit() const {
    const LockstepCollider* const collider = LockstepCollider::Of(m_victim.unit);
    return collider ? collider->CollisionHeight.FloatValue() : 0;
}

// Heights of 2.9, 3 and 6 give the small, medium and large effect. A unit without a collider
// counts as height 0.
const std::string& StatusEffectBase::VFXForSize() const {
    const StatusEffectData::VisualData& visuals = m_data.m_visualData;
    const float height = HeightOfUnit();
    return height < c_vfxMediumHeight  ? visuals.VFXSmallString
           : height < c_vfxLargeHeight ? visuals.VFXMediumString
                                       : visuals.VFXLargeString;
}

// Searches upward only: at height 2 an empty small name leads to the medium one, and an empty
// medium one to the large one.
const std::string& StatusEffectBase::FirstVFXForSize() const {
    const StatusEffectData::VisualData& visuals = m_data.m_visualData;
    const float height = HeightOfUnit();
    if (height < c_vfxMediumHeight && !visuals.VFXSmallString.empty()) return visuals.VFXSmallString;
    if (height < c_vfxLargeHeight && !visuals.VFXMediumString.empty()) return visuals.VFXMediumString;
    return visuals.VFXLargeString;
}

void StatusEffectBase::PlayOnUnit(const std::string& effectGroup, float duration) {
    UnitEffectsManager* const effects = UnitEffectsManager::OfMatch();
    if (!effects || effectGroup.empty()) return;
    m_activeEffectGroup = effects->PlayEffectGroup(effectGroup, true, &m_victim.unit.transform(), {}, duration);
}
