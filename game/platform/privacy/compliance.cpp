/*
 * Answers from a copy in process state, which is filled from the stored settings at the first
 * question.
 */
#include "game/platform/privacy/compliance.h"

#include <optional>

#include "engine/base/process_state.h"
#include "engine/device/stored_settings.h"

namespace {

constexpr const char* c_consentKey = "GDPRAccepted";

struct Consent {
    std::optional<int> s_GDPRAccepted;  // read when first asked for
};

}  // namespace

bool Compliance::GDPRAccepted() {
    std::optional<int>& accepted = engine::ProcessState<Consent>().s_GDPRAccepted;
    // With nothing stored this is 0, so the terms count as not accepted.
    if (!accepted) accepted = engine::StoredSettings::GetInt(c_consentKey, 0);
    return accepted == 1;
}

void Compliance::SetGDPRAccepted(bool accepted) {
    // Replaces the copy too, or GDPRAccepted would keep giving its earlier answer.
    engine::ProcessState<Consent>().s_GDPRAccepted = accepted ? 1 : 0;
    engine::StoredSettings::SetInt(c_consentKey, accepted ? 1 : 0);
    engine::StoredSettings::Save();
}
