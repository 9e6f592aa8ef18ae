#include "services/ar_kit.h"

#include "engine/base/process_state.h"

namespace services {

namespace {

struct HandedInKit {
    ARKit* kit = nullptr;
};

}  // namespace

ARKit& ARKit::Get() {
    static ARKit supportsNothing;
    ARKit* const kit = engine::ProcessState<HandedInKit>().kit;
    return kit ? *kit : supportsNothing;
}

void ARKit::Set(ARKit* kit) {
    engine::ProcessState<HandedInKit>().kit = kit;
}

}  // namespace services
