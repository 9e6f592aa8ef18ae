/*
 * Hands out the one device info object, which is the Android kind, and turns the network state
 * into a type and a name.
 */
#include "game/platform/device_info.h"

#include "engine/device/device.h"

DeviceInfo_QM& DeviceInfo_QM::Instance() {
    static DeviceInfo_Android s_instance;
    return s_instance;
}

std::string DeviceInfo_QM::GetActiveNetworkTypeString() const {
    constexpr const char* c_names[] = {"Unknown", "Ethernet", "WiFi", "Mobile", "2G", "3G", "4G"};
    // The names are picked by the enum's number, so their order has to follow NetworkType.
    return c_names[static_cast<std::size_t>(GetActiveNetworkType())];
}

engine::DeviceLanguage DeviceInfo_Android::SelectPreferredChineseLanguage(engine::DeviceLanguage lang) const {
    return LanguageHooks::SelectPreferredChineseLanguage(lang);
}

DeviceInfo_QM::NetworkType DeviceInfo_Android::GetActiveNetworkType() const {
    const engine::Device& device = engine::Device::Current();
    // Other platforms count as WiFi without being asked.
    if (device.platform != "Android") return NetworkType::WiFi;
    // Indexed by the reachability value: 0 gives Unknown, 1 Mobile and 2 WiFi.
    constexpr NetworkType c_byReachability[] = {NetworkType::Unknown, NetworkType::Mobile, NetworkType::WiFi};
    return c_byReachability[static_cast<std::size_t>(device.Reachability())];
}
