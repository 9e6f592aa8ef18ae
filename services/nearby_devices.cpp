#include "services/nearby_devices.h"

#include "engine/base/process_state.h"

namespace services {

namespace {

struct HandedInDevices {
    NearbyDevices* devices = nullptr;
};

}  // namespace

NearbyDevices& NearbyDevices::Get() {
    static NearbyDevices nobody;
    NearbyDevices* const devices = engine::ProcessState<HandedInDevices>().devices;
    return devices ? *devices : nobody;
}

void NearbyDevices::Set(NearbyDevices* devices) {
    engine::ProcessState<HandedInDevices>().devices = devices;
}

}  // namespace services
