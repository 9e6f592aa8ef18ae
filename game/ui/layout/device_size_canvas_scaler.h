#pragma once

#include <vector>

#include "engine/canvas/canvas.h"

// Chooses, when it is created, how many units high its canvases are: by the physical size of the screen.
class DeviceSizeCanvasScaler_QM : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DeviceSizeCanvasScaler_QM>& type);

    struct CanvasHeights {
        static void Describe(engine::TypeBuilder<CanvasHeights>& type);

        float GetHeightFromScreenInches(float screenInches) const;

        float Inches_0_to_4 = 1080;
        float Inches_4_to_6 = 1080;
        float Inches_6_to_8 = 1080;
        float Inches_8_to_10 = 1080;
        float Inches_10_to_12 = 1080;
        float Inches_12_to_20 = 1080;
    };

    static float GetDeviceSize();  // the diagonal, in inches

    void OnCreated() override;

protected:
    virtual void DoLogPerGame(float /*deviceSizeInches*/, float /*canvasHeight*/) {}

private:
    CanvasHeights m_canvasHeights;
    std::vector<engine::Ref<engine::CanvasScaler>> m_canvasScalers;
};

// The game's own.
class DeviceSizeCanvasScaler : public DeviceSizeCanvasScaler_QM {
public:
    static void Describe(engine::TypeBuilder<DeviceSizeCanvasScaler>& type);
};
