/*
 * Fits canvases to the physical screen. On creation the diagonal in inches picks one of six
 * heights, and the listed scalers get that height with a width scaled to match. Nothing here
 * repeats this when the screen changes later.
 */
#include "game/ui/layout/device_size_canvas_scaler.h"

#include "game/platform/performance/performance_manager_qm.h"

void DeviceSizeCanvasScaler_QM::CanvasHeights::Describe(engine::TypeBuilder<CanvasHeights>& type) {
    type.Record("DeviceSizeCanvasScaler_QM.CanvasHeights");
    ENGINE_FIELDS(Inches_0_to_4, Inches_4_to_6, Inches_6_to_8, Inches_8_to_10, Inches_10_to_12, Inches_12_to_20);
}

// Lower bounds are inclusive: exactly 4 inches gives Inches_4_to_6. The last field also serves
// everything above 20.
float DeviceSizeCanvasScaler_QM::CanvasHeights::GetHeightFromScreenInches(float screenInches) const {
    if (screenInches < 4) return Inches_0_to_4;
    if (screenInches < 6) return Inches_4_to_6;
    if (screenInches < 8) return Inches_6_to_8;
    if (screenInches < 10) return Inches_8_to_10;
    if (screenInches < 12) return Inches_10_to_12;
    return Inches_12_to_20;
}

void DeviceSizeCanvasScaler_QM::Describe(engine::TypeBuilder<DeviceSizeCanvasScaler_QM>& type) {
    type.Class<engine::Component>("DeviceSizeCanvasScaler_QM");
    ENGINE_FIELDS(m_canvasHeights, m_canvasScalers);
}

float DeviceSizeCanvasScaler_QM::GetDeviceSize() {
    // Prefers the manager's measurement, and works the size out from the device when there is no
    // manager or it has none.
    const PhysicalScreenResolution* const measured =
        PerformanceManager_QM::HasInstance() ? PerformanceManager_QM::PhysicalScreen() : nullptr;
    return (measured ? *measured : PhysicalScreenResolution::OfDevice()).DiagonalSizeInches();
}

void DeviceSizeCanvasScaler_QM::OnCreated() {
    const float inches = GetDeviceSize();
    const float height = m_canvasHeights.GetHeightFromScreenInches(inches);
    for (const engine::Ref<engine::CanvasScaler>& scaler : m_canvasScalers) {
        if (!scaler || height <= 0) continue;
        const engine::Vec2 reference = scaler->ReferenceResolution();
        // Keeps the proportions: 1920 by 1080 with a height of 1200 becomes about 2133 by 1200. A
        // reference height of 0 would mean dividing by zero, so such a scaler is left as it is.
        if (reference.y > 0) scaler->SetReferenceResolution({height / reference.y * reference.x, height});
    }
    DoLogPerGame(inches, height);
}

void DeviceSizeCanvasScaler::Describe(engine::TypeBuilder<DeviceSizeCanvasScaler>& type) {
    type.Class<DeviceSizeCanvasScaler_QM>("DeviceSizeCanvasScaler");
}
