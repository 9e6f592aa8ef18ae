#pragma once

#include "engine/base/process_state.h"

namespace services {

// Base of what some devices offer: class Adverts : public DeviceEnd<Adverts>. Until one is handed in, and after a reset
// of the process, the class itself answers, which offers nothing.
template <class End>
class DeviceEnd {
public:
    static End& Get() {
        static End offersNothing;
        End* const end = engine::ProcessState<HandedIn>().end;
        return end ? *end : offersNothing;
    }
    static void Set(End* end) { engine::ProcessState<HandedIn>().end = end; }  // it must outlive its use; null: none

private:
    struct HandedIn {
        End* end = nullptr;
    };
};

}  // namespace services
