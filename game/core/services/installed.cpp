/*
 * Keeps a process-wide list of services, each as its type and the address of its class's pointer,
 * so NotHandedIn() sees the pointer's present value.
 */
#include "game/core/services/installed.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <memory>

#include "engine/base/reset.h"

namespace QM {

namespace {

struct KnownService {
    const std::type_info* type;
    void** handedIn;
};

std::vector<KnownService>& KnownServices() {
    // Made on first use, because Add() runs during the initialisation of statics in other files.
    static std::vector<KnownService> services;
    return services;
}

std::string ClassName(const std::type_info& type) {
    // The demangled name comes from malloc, hence std::free; on failure it is null and the mangled
    // name serves.
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                      std::free);
    return name ? name.get() : type.name();
}

}  // namespace

std::vector<std::string> InstalledServices::NotHandedIn() {
    std::vector<std::string> names;
    for (const KnownService& service : KnownServices()) {
        if (!*service.handedIn) names.push_back(ClassName(*service.type));
    }
    std::ranges::sort(names);
    return names;
}

bool InstalledServices::Add(const std::type_info& service, void*& handedIn) {
    KnownServices().push_back({&service, &handedIn});
    engine::OnReset([&handedIn] { handedIn = nullptr; });
    return true;
}

}  // namespace QM
