#pragma once

#include "engine/base/math.h"
#include "game/core/components/cached_component.h"

// A piece of the HUD that belongs to a place in the arena.
class IHUDWorldTracking {
public:
    virtual engine::Vec3 GetTrackedWorldPosition() = 0;

protected:
    ~IHUDWorldTracking() = default;
};

// Keeps the piece beside it over its place. Its parent has its origin at the bottom left of the screen.
class HUDTrackWorldPosition final : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<HUDTrackWorldPosition>& type);

    void OnCreated() override { m_trackingElement = GetComponent<IHUDWorldTracking>(); }
    void OnLateUpdate() override;

private:
    engine::Ref<IHUDWorldTracking> m_trackingElement;
};
