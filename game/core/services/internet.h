#pragma once

#include "engine/device/device.h"
#include "game/core/services/singleton.h"

namespace QM {

// Whether there is a network connection: asked of the device once a second, remembered in between.
class Internet : public Singleton<Internet> {
public:
    static void Describe(engine::TypeBuilder<Internet>& type);

    static constexpr float c_testPeriod = 1;  // seconds

    // The first call asks the device, and so does a forced one. While the application quits: the last answer.
    static bool IsConnected(bool forceCheck = false);
    static engine::NetworkReachability Reachability();

    void OnCreated() override { OnAwake(this); }
    void OnUpdate() override;

private:
    bool m_initialCheck = true;
    float m_timer = 0;
};

}  // namespace QM
