#include "engine/device/device.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <thread>

#include "engine/base/process_state.h"

namespace engine {

namespace {

struct LanguageCode {
    std::string_view code;
    DeviceLanguage language;
};
constexpr LanguageCode languageCodes[] = {
    {"en", DeviceLanguage::English},  {"fr", DeviceLanguage::French},     {"it", DeviceLanguage::Italian},
    {"de", DeviceLanguage::German},   {"es", DeviceLanguage::Spanish},    {"zh", DeviceLanguage::Chinese},
    {"pl", DeviceLanguage::Polish},   {"pt", DeviceLanguage::Portuguese}, {"ru", DeviceLanguage::Russian},
    {"ja", DeviceLanguage::Japanese}, {"ko", DeviceLanguage::Korean},     {"tr", DeviceLanguage::Turkish},
};

// "de_AT.UTF-8" says "de_AT"; "C" and "POSIX" say nothing.
std::string MachineLocale() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* setting = std::getenv(name);
        if (!setting || !*setting) continue;
        const std::string locale(setting);
        const std::string plain = locale.substr(0, locale.find_first_of(".@"));
        return plain == "C" || plain == "POSIX" ? "en_GB" : plain;
    }
    return "en_GB";
}

DeviceLanguage LanguageOf(std::string_view locale) {
    for (const LanguageCode& row : languageCodes) {
        if (locale.substr(0, locale.find('_')) == row.code) return row.language;
    }
    return DeviceLanguage::Unknown;
}

// The text after `label` in a file of "label : text" lines.
std::string ReadFact(const char* file, std::string_view label) {
    std::ifstream stream(file);
    for (std::string line; std::getline(stream, line);) {
        if (!line.starts_with(label)) continue;
        const std::size_t text = line.find_first_not_of(" \t", line.find(':') + 1);
        return text == std::string::npos ? "" : line.substr(text);
    }
    return "";
}

Device ThisMachine() {
    Device device;
    utsname system{};
    ::uname(&system);
    device.platform = system.sysname;
    device.name = system.nodename;
    device.model = system.machine;
    device.type = "Desktop";
    device.operatingSystem = std::string(system.sysname) + " " + system.release;
    device.locale = MachineLocale();
    device.language = LanguageOf(device.locale);
#ifdef CORVANE_CHECKS
    device.developmentBuild = true;
#endif
    device.processor = ReadFact("/proc/cpuinfo", "model name");
    device.processorCount = std::max(1, static_cast<int>(std::thread::hardware_concurrency()));
    device.systemMemory =
        static_cast<int>(std::strtoll(ReadFact("/proc/meminfo", "MemTotal").c_str(), nullptr, 10) / 1024);
    return device;
}

bool HasNetwork() {
    ifaddrs* first = nullptr;
    if (::getifaddrs(&first) != 0) return false;
    bool found = false;
    for (const ifaddrs* one = first; one && !found; one = one->ifa_next) {
        const bool up = (one->ifa_flags & IFF_UP) && (one->ifa_flags & IFF_RUNNING);
        const bool hasAddress =
            one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
        found = up && hasAddress && !(one->ifa_flags & IFF_LOOPBACK);
    }
    ::freeifaddrs(first);
    return found;
}

}  // namespace

const EnumTable& EnumTableOf(NetworkReachability) {
    static constexpr EnumMember members[] = {
        {"NotReachable", 0}, {"ReachableViaCarrierDataNetwork", 1}, {"ReachableViaLocalAreaNetwork", 2}};
    static constexpr EnumTable table{"NetworkReachability", members};
    return table;
}

Device& Device::Current() {
    struct State {
        Device device = ThisMachine();
    };
    return ProcessState<State>().device;
}

NetworkReachability Device::Reachability() const {
    if (reachability) return *reachability;
    return HasNetwork() ? NetworkReachability::ReachableViaLocalAreaNetwork : NetworkReachability::NotReachable;
}

std::uint64_t Device::ReservedMemory() const {
    if (reservedMemory) return *reservedMemory;
    std::ifstream sizes("/proc/self/statm");  // in pages: all addresses, then what is really held
    std::uint64_t addresses = 0, held = 0;
    sizes >> addresses >> held;
    return held * static_cast<std::uint64_t>(::sysconf(_SC_PAGESIZE));
}

}  // namespace engine
