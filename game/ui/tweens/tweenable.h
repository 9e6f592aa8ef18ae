#pragma once

#include "game/core/components/cached_component.h"

// Whatever animates in and out: a tweener, or a group of them. Its value is 0 at the start and 1 at the end.
class ITweenable {
public:
    enum class Direction { Forward, Reverse };

    virtual ~ITweenable() = default;

    virtual void Play(Direction direction) = 0;  // from where it stands
    virtual void PlayReverse() = 0;
    virtual void PlayOrSkip(bool forwards, bool immediate) = 0;  // immediately back is Reset
    virtual void Skip(Direction direction) = 0;                  // to that end, without a finish callback
    virtual void SkipReverse() = 0;
    virtual void Reset() = 0;                // to the start, with the delay still to come
    virtual void Toggle() = 0;               // from either end to the other; nothing in between
    virtual void SetDelay(float delay) = 0;  // seconds before a forward play from the start moves

    virtual bool IsTweening() const = 0;  // during the delay, too
    virtual float GetRate() const = 0;    // of the value in a second; 0 when stopped
    virtual float GetTweenValue() const = 0;
    virtual float GetInternalTime() const = 0;  // seconds on its own time line, below 0 during the delay
};
const engine::EnumTable& EnumTableOf(ITweenable::Direction);

// A tweenable that content can refer to.
class Tweenable_Base : public QM::CachedComponent, public ITweenable {
public:
    static void Describe(engine::TypeBuilder<Tweenable_Base>& type);
};
