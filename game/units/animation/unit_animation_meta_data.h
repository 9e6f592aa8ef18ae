#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/content/content.h"
#include "engine/shown/motion/animation_clip.h"
#include "game/player/catalogue/stat_sources.h"
#include "game/units/animation/animation_event_timeline.h"

// Interchangeable clips for one thing that a unit does, with the events of each. Which one is played is drawn from the
// simulation's random numbers, because its events decide when a blow lands.
struct AnimationSet {
    static void Describe(engine::TypeBuilder<AnimationSet>& type);

    struct Variant {
        int index = -1;  // -1: the set has no clips, and no number was drawn
        engine::Ref<engine::AnimationClip> clip;
        const AnimationEventTimeLine* timeline = nullptr;
        float speedMultiplier = 1;
        explicit operator bool() const { return index >= 0; }
    };
    Variant GetRandomAnim(bool returnSpecialCase = false) const;
    Variant GetAnimByTimelineIdx(int index, bool returnSpecialCase = false) const;
    bool HasClips() const { return !AnimationClips.empty(); }

    // For tools: the lists stay aligned.
    void AddNewEntry(int index);
    void RemoveEntry(int index);

    std::string Name;  // also of the animator's slot that it fills
    Fixed Duration;    // seconds, of every variant
    std::vector<engine::Ref<engine::AnimationClip>> AnimationClips;
    std::vector<engine::Ref<engine::AnimationClip>> AnimationClipsSpecial;  // played instead by an injured unit
    std::vector<AnimationEventTimeLine> Timelines;
    std::vector<float> AnimSpeedMultipliers;
    Fixed ImpactTiming;  // seconds
    std::string ImpactParamS;
    bool Local = false;  // for tools
};

// How a mounted unit turns on the spot: a small and a large turn each way. Angles in degrees, the rest in seconds.
struct TurnOnSpotAnimationData {
    static void Describe(engine::TypeBuilder<TurnOnSpotAnimationData>& type);
    bool HasSmallTurn() const { return m_smallTurnCW && m_smallTurnCCW; }
    bool HasLargeTurn() const { return m_largeTurnCW && m_largeTurnCCW; }

    Fixed m_minAngleToAnimate;
    Fixed m_smallTurnDuration;
    Fixed m_smallTurnAnimLength;
    Fixed m_smallTurnAngle;
    engine::Ref<engine::AnimationClip> m_smallTurnCW;
    engine::Ref<engine::AnimationClip> m_smallTurnCCW;
    Fixed m_largeTurnDuration;
    Fixed m_largeTurnAnimLength;
    Fixed m_largeTurnAngle;
    engine::Ref<engine::AnimationClip> m_largeTurnCW;
    engine::Ref<engine::AnimationClip> m_largeTurnCCW;
};

// The animation sets of one unit model. Drawn or not, a match needs them: they hold durations and events.
class UnitAnimationMetaData : public engine::Asset, public AnimationValues {
public:
    static void Describe(engine::TypeBuilder<UnitAnimationMetaData>& type);

    const AnimationSet* GetAnimationSet(std::string_view name) const;  // none when missing
    QM::DataValue GetValue(std::string_view animationSet, std::string_view member) const override;

    std::vector<AnimationSet> AnimSets;
    std::optional<::TurnOnSpotAnimationData> TurnOnSpotAnimationData;
};
