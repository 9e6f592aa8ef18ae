/*
 * Blends the canvas's reference resolution between two configured aspects whenever the screen size
 * changes.
 */
#include "game/battleview/hud/aspect_scaler.h"

#include <utility>

#include "engine/canvas/canvas.h"
#include "engine/device/device.h"
#include "game/battleview/hud_parts.h"

void HUDAspectScaler::Describe(engine::TypeBuilder<HUDAspectScaler>& type) {
    type.Class<engine::Component>("HUDAspectScaler");
    ENGINE_FIELDS(m_wide, m_square);
}

void HUDAspectScaler::OnUpdate() {
    const engine::Vec2 screen{static_cast<float>(engine::Device::Current().screenWidth),
                              static_cast<float>(engine::Device::Current().screenHeight)};
    // The new size is stored before the height is tested, and a height of 0 stops here, ahead of
    // the division.
    if (std::exchange(m_screen, screen) == screen || screen.y <= 0) return;
    const float square = m_square.x / m_square.y;
    // A 16:10 screen is 1.6, which lies 0.6 of the way from 4:3 to 16:9, so the defaults give 1920
    // by 1224.
    const float wideness = Fraction(screen.x / screen.y - square, m_wide.x / m_wide.y - square);
    GetComponent<engine::CanvasScaler>()->SetReferenceResolution(
        {engine::Lerp(m_square.z, m_wide.z, wideness), engine::Lerp(m_square.w, m_wide.w, wideness)});
}
