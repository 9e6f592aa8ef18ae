#pragma once

#include "engine/base/reset.h"

namespace QM {

// One service that a higher folder hands in. Never absent: until then, and after null, it is the one that does nothing.
template <class Service>
class Installed {
public:
    static Service& Get() { return s_service ? *s_service : s_doesNothing; }
    static void Set(Service* service) {
        [[maybe_unused]] static const bool forgottenOnReset = (engine::OnReset([] { s_service = nullptr; }), true);
        s_service = service;
    }

private:
    inline static Service s_doesNothing;
    inline static Service* s_service = nullptr;
};

}  // namespace QM
