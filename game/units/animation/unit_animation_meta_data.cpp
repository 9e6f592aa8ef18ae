/*
 * Loads the animation sets of a unit model and picks the variants to play. Loading matches each
 * entry by name with the sets already present, fills the fields, then merges the entry's triggers
 * into the timelines. A variant is one index into parallel lists: clip, timeline and speed
 * multiplier belong together, while the list of special clips may be shorter. Lookups return
 * pointers into these vectors, so they hold only until the vectors change.
 */
#include "game/units/animation/unit_animation_meta_data.h"

#include <algorithm>

#include "engine/content/content_node.h"
#include "engine/content/loading.h"
#include "game/sim/commands/lockstep_manager.h"

namespace {

// { "DeathDamage": 0.3 }: a trigger at that second of every variant.
void AddTriggers(const engine::ContentNode& triggers, AnimationSet& set, engine::Loading& loading) {
    const engine::Loading::Place place(loading, "Triggers");
    if (!triggers.IsObject()) return loading.Fault("expected triggers and their seconds: { \"Ability\": 0.5 }");
    for (const auto& [name, seconds] : triggers.Members()) {
        AnimationEventTimeLineData trigger;
        trigger.EventType = AnimationEventTimeLine::AnimationEventType::Trigger;
        trigger.EventParamS = name;
        engine::FieldKind<Fixed>::Load(seconds, trigger.Timing, loading);
        // Each variant gets its own copy of the trigger. A set without timelines gets none, so the
        // timelines have to be loaded first.
        for (AnimationEventTimeLine& timeline : set.Timelines) {
            auto& events = timeline.TimeLineData;
            const auto isLater = [&](const AnimationEventTimeLineData& event) { return event.Timing > trigger.Timing; };
            // Inserting before the first later event keeps a sorted timeline sorted, and equal
            // times keep their order of arrival. With events at 0.2, 0.3 and 0.5, a new trigger at
            // 0.3 lands between 0.3 and 0.5; with no later event it goes to the end.
            events.insert(std::ranges::find_if(events, isLater), trigger);
        }
    }
}

// An entry changes the set of its name that the extended file has, or adds one.
void LoadSetsByName(const engine::ContentNode& node, std::vector<AnimationSet>& sets, engine::Loading& loading) {
    if (!node.IsList()) return loading.Fault("expected a list");
    for (std::size_t i = 0; i < node.Items().size(); ++i) {
        const engine::Loading::Place place(loading, i);
        const engine::ContentNode& entry = node.Items()[i];
        const engine::ContentNode* const name = entry.Find("Name");
        if (!name || !name->IsText()) {
            loading.Fault("an animation set needs a \"Name\"");
            continue;
        }
        // The search also sees sets added earlier in this loop, so a second entry with the same
        // name changes the first instead of adding a twin.
        const auto inherited = std::ranges::find(sets, name->Text(), &AnimationSet::Name);
        AnimationSet& set = inherited != sets.end() ? *inherited : sets.emplace_back();
        // "Triggers" is no field of the set, so it is named here and handled on its own. That has
        // to come second, because it inserts into the timelines that this call may load.
        loading.LoadFields(engine::TypeInfo::Of<AnimationSet>(), &set, entry, {"Triggers"});
        if (const engine::ContentNode* const triggers = entry.Find("Triggers")) AddTriggers(*triggers, set, loading);
    }
}

}  // namespace

void AnimationSet::Describe(engine::TypeBuilder<AnimationSet>& type) {
    type.Record("AnimationSet");
    ENGINE_FIELDS(Name, Duration, AnimationClips, AnimationClipsSpecial, Timelines, AnimSpeedMultipliers, ImpactTiming,
                  ImpactParamS, Local);
}

// Each call on a set with clips takes one number from the simulation's generator, so it has to be
// called alike on all machines of a match. The range comes from the normal clips even when a
// special one is wanted, so the flag does not alter the draw.
AnimationSet::Variant AnimationSet::GetRandomAnim(bool returnSpecialCase) const {
    if (!HasClips()) return {};
    const int count = static_cast<int>(AnimationClips.size());
    return GetAnimByTimelineIdx(LockstepManager::Instance()->GameRNG().Range(0, count), returnSpecialCase);
}

// Timelines and multipliers need an element at the index, or at() throws. With three clips and one
// special clip, asking for special variant 2 gives an empty clip but still timeline 2 and its
// multiplier.
AnimationSet::Variant AnimationSet::GetAnimByTimelineIdx(int index, bool returnSpecialCase) const {
    const auto& clips = returnSpecialCase ? AnimationClipsSpecial : AnimationClips;
    const bool hasClip = index < static_cast<int>(clips.size());  // not every variant has a special one
    return {index, hasClip ? clips[index] : nullptr, &Timelines.at(index), AnimSpeedMultipliers.at(index)};
}

// The index may run from 0 to the number of clips, where the last value appends.
void AnimationSet::AddNewEntry(int index) {
    AnimationClips.emplace(AnimationClips.begin() + index);
    // The special list may end before the index, so it is first padded with empty clips. With one
    // special clip and index 3 it grows to three, and the new entry becomes the fourth.
    AnimationClipsSpecial.resize(std::max<std::size_t>(AnimationClipsSpecial.size(), index));
    AnimationClipsSpecial.emplace(AnimationClipsSpecial.begin() + index);
    Timelines.emplace(Timelines.begin() + index);
    AnimSpeedMultipliers.insert(AnimSpeedMultipliers.begin() + index, 1.0f);
}

void AnimationSet::RemoveEntry(int index) {
    AnimationClips.erase(AnimationClips.begin() + index);
    // A variant beyond the end of the special list has nothing to remove there; the other lists
    // must have the index.
    if (index < static_cast<int>(AnimationClipsSpecial.size())) {
        AnimationClipsSpecial.erase(AnimationClipsSpecial.begin() + index);
    }
    Timelines.erase(Timelines.begin() + index);
    AnimSpeedMultipliers.erase(AnimSpeedMultipliers.begin() + index);
}

void TurnOnSpotAnimationData::Describe(engine::TypeBuilder<TurnOnSpotAnimationData>& type) {
    type.Record("TurnOnSpotAnimationData");
    ENGINE_FIELDS(m_minAngleToAnimate, m_smallTurnDuration, m_smallTurnAnimLength, m_smallTurnAngle, m_smallTurnCW,
                  m_smallTurnCCW, m_largeTurnDuration, m_largeTurnAnimLength, m_largeTurnAngle, m_largeTurnCW,
                  m_largeTurnCCW);
}

void UnitAnimationMetaData::Describe(engine::TypeBuilder<UnitAnimationMetaData>& type) {
    type.Class<engine::Asset>("UnitAnimationMetaData");
    // A loader of its own lets a file that extends another change single sets by name and keep the
    // rest.
    type.Field<&LoadSetsByName>("AnimSets", &UnitAnimationMetaData::AnimSets);
    ENGINE_FIELDS(TurnOnSpotAnimationData);
}

const AnimationSet* UnitAnimationMetaData::GetAnimationSet(std::string_view name) const {
    const auto found =
        std::find_if(AnimSets.begin(), AnimSets.end(), [&](const AnimationSet& set) { return set.Name == name; });
    return found == AnimSets.end() ? nullptr : &*found;
}

// Answers by name for the plain values of a set. An unknown set or member gives an empty value,
// and so do clips, timelines and multipliers, which are not offered here.
QM::DataValue UnitAnimationMetaData::GetValue(std::string_view animationSet, std::string_view member) const {
    const AnimationSet* set = GetAnimationSet(animationSet);
    if (!set) return {};
    if (member == "Duration") return set->Duration;
    if (member == "ImpactTiming") return set->ImpactTiming;
    if (member == "ImpactParamS") return set->ImpactParamS;
    if (member == "Name") return set->Name;
    if (member == "Local") return set->Local;
    return {};
}
