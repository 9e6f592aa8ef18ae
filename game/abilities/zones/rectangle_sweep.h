#pragma once

#include "game/abilities/zones/zone_area.h"

// A band that crosses a trapezoid on the ground from its near edge to its far one. The trapezoid stays where it was
// laid out.
class RectangleSweep {
public:
    void LayOut(FixedVec3 origin, FixedVec3 forwards, Fixed nearWidth, Fixed farWidth, Fixed length);
    void MoveBand(Fixed progress, Fixed depth);  // its back edge is so far along the sides, 0 to 1
    void ShowBand(const engine::Ref<engine::SceneObject>& effect) const;  // puts it in the band's middle; maybe none

    const ZoneArea& Band() const { return m_band; }

private:
    ZoneArea::Corners m_shape;
    ZoneArea m_band;
};
