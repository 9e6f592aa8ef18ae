#pragma once

#include <memory>

#include "engine/base/process_state.h"
#include "engine/device/device.h"

namespace engine {

// While anybody holds one, the screen doesn't go to sleep, unless the game is minimised.
class AwakeScreen {
public:
    using Held = std::shared_ptr<const AwakeScreen>;

    static Held Hold() {
        std::weak_ptr<const AwakeScreen>& latest = ProcessState<Latest>().held;
        Held held = latest.lock();
        if (!held) latest = held = std::make_shared<const AwakeScreen>();
        return held;
    }

    AwakeScreen() { Device::Current().screenNeverSleeps = true; }
    ~AwakeScreen() { Device::Current().screenNeverSleeps = false; }
    AwakeScreen(const AwakeScreen&) = delete;

private:
    struct Latest {
        std::weak_ptr<const AwakeScreen> held;
    };
};

}  // namespace engine
