#include "game/ui/layout/device_size_canvas_scaler.h"

#include "game/platform/performance/performance_manager_qm.h"

void DeviceSizeCanvasScaler_QM::CanvasHeights::Describe(engine::TypeBuilder<CanvasHeights>& type) {
    type.Record("DeviceSizeCanvasScaler_QM.CanvasHeights");
    type.Field("Inches_0_to_4", &CanvasHeights::Inches_0_to_4);
    type.Field("Inches_4_to_6", &CanvasHeights::Inches_4_to_6);
    type.Field("Inches_6_to_8", &CanvasHeights::Inches_6_to_8);
    type.Field("Inches_8_to_10", &CanvasHeights::Inches_8_to_10);
    type.Field("Inches_10_to_12", &CanvasHeights::Inches_10_to_12);
    type.Field("Inches_12_to_20", &CanvasHeights::Inches_12_to_20);
}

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
    type.Field("m_canvasHeights", &DeviceSizeCanvasScaler_QM::m_canvasHeights);
    type.Field("m_canvasScalers", &DeviceSizeCanvasScaler_QM::m_canvasScalers);
}

float DeviceSizeCanvasScaler_QM::GetDeviceSize() {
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
        if (reference.y > 0) scaler->SetReferenceResolution({height / reference.y * reference.x, height});
    }
    DoLogPerGame(inches, height);
}

void DeviceSizeCanvasScaler::Describe(engine::TypeBuilder<DeviceSizeCanvasScaler>& type) {
    type.Class<DeviceSizeCanvasScaler_QM>("DeviceSizeCanvasScaler");
}
