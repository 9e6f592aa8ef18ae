#include "engine/device/render_settings.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/device/device.h"

namespace engine {

RenderSettings& RenderSettings::Current() {
    return ProcessState<RenderSettings>();
}

void RenderSettings::SetRenderSize(int width, int height) {
    Device& device = Device::Current();
    device.windowSize = device.PhysicalSize();
    device.screenWidth = std::max(width, 1);
    device.screenHeight = std::max(height, 1);
}

void RenderSettings::WindowResized(int width, int height) {
    Device::Current().windowSize = {std::max(width, 1), std::max(height, 1)};
    SetRenderSize(width, height);
    if (onWindowResized) onWindowResized();
}

}  // namespace engine
