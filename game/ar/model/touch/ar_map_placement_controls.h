#pragma once

#include "game/ar/model/touch/ar_touch_controls.h"

// The marker of the place for a local match, while its host chooses it.
class ARMapPlacementControls : public ARTouchControls {
public:
    static void Describe(engine::TypeBuilder<ARMapPlacementControls>& type);

    void DragMove(engine::Vec2 screenTouchPosition) override;
    void SetRotation(float turnAmount) override;
    void SetScale(float pinchAmount) override;
    void SetPosition(engine::Vec3 position) override;
    bool ShouldBlockInput() const override;
    void OnEnabled() override;

private:
    engine::Ref<engine::Transform> m_lastPlaneHit;
};
