#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/fixed/fixed_vector.h"
#include "game/units/animation/animation_event_timeline.h"
#include "game/units/states/unit_state.h"

class AnimationEventTimeLineProgression;

// A state in which the unit plays an animation: carries out the animation's events when their moments come.
class BT_AnimatedState : public BT_UnitState {
public:
    static void Describe(engine::TypeBuilder<BT_AnimatedState>& type);
    ~BT_AnimatedState() override;
    void Init() override;
    void OnEnded() override { StopTimeline(); }

protected:
    // What an animation can do in this state besides showing effects, making sounds and striking.
    struct EventRights {
        bool reveals = false;
        bool dissolves = false;
        bool speaks = true;
        bool triggers = true;
        bool turnsEffects = false;  // with the unit
    };
    explicit BT_AnimatedState(EventRights rights);

    // The one that ran before ends. Without such an animation none runs.
    void PlayTimeline(std::string_view animationSet, int variant, Fixed speed = Fixed::One, bool looping = false);
    void PlayRandomTimeline(std::string_view animationSet, bool looping = false);  // draws the variant, if there is one
    void StopTimeline();
    void AdvanceTimeline();  // by one update
    const AnimationEventTimeLineProgression* Timeline() const { return m_timeline.get(); }
    std::int32_t TimelineHash() const;  // 0 without one

    virtual bool ShowsEffects() const { return true; }
    virtual FixedVec3 EffectPlace(const AnimationEventTimeLineData& event) const;
    virtual void OnImpactEvent() {}
    virtual void OnTriggerEvent(const AnimationEventTimeLineData& event);

private:
    void CarryOut(const AnimationEventTimeLineData& event);
    void ShowEffect(const AnimationEventTimeLineData& event) const;

    const EventRights m_rights;
    std::unique_ptr<AnimationEventTimeLineProgression> m_timeline;
    std::vector<const AnimationEventTimeLineData*> m_animEventsTriggeredThisUpdate;
};
