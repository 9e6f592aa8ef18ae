#pragma once

#include "game/core/services/installed.h"

// What only some platforms can tell about the device.
class DeviceInfo_QM : public QM::Installed<DeviceInfo_QM> {
public:
    enum class NetworkType { Unknown, Ethernet, WiFi, Mobile, G2, G3, G4 };

    virtual ~DeviceInfo_QM() = default;
    virtual NetworkType GetActiveNetworkType() const { return NetworkType::WiFi; }
};
