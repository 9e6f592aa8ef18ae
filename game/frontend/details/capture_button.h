#pragma once

#include "engine/canvas/image.h"
#include "game/ui/input/buttons/press_and_hold.h"
#include "game/ui/tweens/tweener.h"

// In augmented reality: a tap takes a picture. A longer press fills its ring, and is the hold button's to tell.
class UnitDetailsARCaptureButton : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UnitDetailsARCaptureButton>& type);

    void OnDown() { m_pressTween->Play(Tweener::Direction::Forward); }
    void OnUp();
    void UpdateFill();

    void OnEnabled() override;
    void OnStarted() override { UpdateFill(); }
    void OnUpdate() override { UpdateFill(); }

private:
    float TapShare() const;  // of a whole hold

    engine::Ref<Tweener> m_pressTween;
    engine::Ref<engine::Image> m_holdFill;
    engine::Ref<PressAndHoldButton> m_pressAndHoldButton;
    float m_tapInterval = 0.32f;

    float m_latestProgress = 0;
};
