/*
 * Keeps one set of probes in force for the whole process and finds the probe nearest to a point in
 * it.
 */
#include "engine/shown/views/light_probes.h"

#include <algorithm>

#include "engine/base/process_state.h"

namespace engine {

void LightProbe::Describe(TypeBuilder<LightProbe>& type) {
    type.Record("LightProbe");
    ENGINE_FIELDS(position, coefficients);
}

void LightProbes::Describe(TypeBuilder<LightProbes>& type) {
    type.Class<Component>("LightProbes");
    ENGINE_FIELDS(probes);
}

void LightProbes::PutIntoForce() {
    ProcessState<Ref<LightProbes>>() = this;
}

LightProbes* LightProbes::InForce() {
    return ProcessState<Ref<LightProbes>>().Get();
}

// Looks at every probe, and of equally near ones the first wins. Disabling a set does not take it
// out of force, hence the check here.
const LightProbe* LightProbes::Nearest(Vec3 point) {
    const LightProbes* const current = InForce();
    if (!current || !current->IsActiveAndEnabled() || current->probes.empty()) return nullptr;
    return &*std::ranges::min_element(current->probes, {},
                                      [&](const LightProbe& probe) { return Length(probe.position - point); });
}

}  // namespace engine
