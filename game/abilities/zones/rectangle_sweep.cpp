/*
 * Sweeps a band along a trapezoid: LayOut fixes the whole shape, MoveBand cuts the active part out
 * of it, and ShowBand places an effect in the middle of that part. LayOut has to come first.
 */
#include "game/abilities/zones/rectangle_sweep.h"

#include "game/sim/host/battle_presentation.h"
#include "game/units/spawning/gameplay_space.h"

void RectangleSweep::LayOut(FixedVec3 origin, FixedVec3 forwards, Fixed nearWidth, Fixed farWidth, Fixed length) {
    const FixedVec3 halfRight = FixedVec3(forwards.z, Fixed::Zero, -forwards.x) * Fixed::Half;
    m_shape = {origin - halfRight * nearWidth, origin - halfRight * farWidth + forwards * length,
               origin + halfRight * farWidth + forwards * length, origin + halfRight * nearWidth};
}

void RectangleSweep::MoveBand(Fixed progress, Fixed depth) {
    const auto& [nearLeft, farLeft, farRight, nearRight] = m_shape;
    const FixedVec3 left = farLeft - nearLeft;
    const FixedVec3 right = farRight - nearRight;
    // Progress is a fraction of the side but depth is a distance along it. On a side 10 long,
    // progress 0.2 and depth 3 put the band between 2 and 5.
    const Fixed front = progress * left.Magnitude() + depth;
    m_band.m_verts = {nearLeft + left * progress, nearLeft + left.Normalized() * front,
                      nearRight + right.Normalized() * front, nearRight + right * progress};
    m_band.Measure();
}

void RectangleSweep::ShowBand(const engine::Ref<engine::SceneObject>& effect) const {
    if (!effect) return;
    Present([&] {
        const engine::Vec3 corners = (m_band.m_extentsMin + m_band.m_extentsMax).ToVector3();
        effect->transform().SetPosition(GameplaySpaceToWorldSpace(corners / 2));
    });
}
