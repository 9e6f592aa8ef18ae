#pragma once

#include <functional>
#include <vector>

#include "game/ui/tweens/tweener.h"

// Plays its tweeners together, and tells when the last has come to rest. Empty entries are passed over.
class TweenerGroup : public Tweenable_Base {
public:
    static void Describe(engine::TypeBuilder<TweenerGroup>& type);

    void Play(Direction direction) override;
    void PlayReverse() override { Play(Direction::Reverse); }
    void PlayOrSkip(bool forwards, bool immediate) override;
    void Skip(Direction direction) override;
    void SkipReverse() override { Skip(Direction::Reverse); }
    void Reset() override;
    void Toggle() override;
    void SetDelay(float delay) override;

    bool IsTweening() const override;
    float GetRate() const override;          // of the first that is tweening
    float GetTweenValue() const override;    // the mean; 0 without members
    float GetInternalTime() const override;  // the sum

    void OnUpdate() override;

    std::vector<engine::Ref<Tweener>> Tweeners;
    std::function<void()> OnAllTweensFinish;  // never with a member that loops

private:
    bool m_tweenersArePlaying = false;
};

// The same for code that holds tweeners outside a component; it tells nothing.
class UITweenGroup : public ITweenable {
public:
    static void Describe(engine::TypeBuilder<UITweenGroup>& type);

    void Play(Direction direction) override;
    void PlayReverse() override { Play(Direction::Reverse); }
    void PlayOrSkip(bool forwards, bool immediate) override;
    void Skip(Direction direction) override;
    void SkipReverse() override { Skip(Direction::Reverse); }
    void Reset() override;
    void Toggle() override;
    void SetDelay(float delay) override;

    bool IsTweening() const override;
    float GetRate() const override;  // of the first member
    float GetTweenValue() const override { return 0; }
    float GetInternalTime() const override { return 0; }

    std::vector<engine::Ref<Tweener>> Tweeners;
};
