/*
 * Keeps a process-wide map from names to markers and announces its changes. A marker enters it
 * when enabled, or through FormatID if its name must be completed first, and leaves it when
 * disabled or destroyed. Hints look a name up at the moment they are checked and keep no link to
 * the marker themselves.
 */
#include "game/ui/tweens/paths/stitched_marker.h"

#include <map>

#include "engine/base/process_state.h"
#include "game/ui/text/label_format.h"

namespace {

struct HintRegistry {
    std::map<std::string, engine::Ref<StitchedMarker>> markers;
};

auto& MarkersByName() {
    return engine::ProcessState<HintRegistry>().markers;
}

}  // namespace

void StitchedMarker::Describe(engine::TypeBuilder<StitchedMarker>& type) {
    type.Class<engine::Component>("StitchedMarker");
    ENGINE_FIELDS(m_hintID, m_requiresFormatting);
    type.Operation("FormatID", &StitchedMarker::FormatID);
}

StitchedMarker& StitchedMarker::CreateNewMarker(engine::SceneObject* parent, const std::string& hintId,
                                                bool requiresFormatting) {
    auto& marker = engine::SceneObject::New(hintId, parent).AddComponent<StitchedMarker>();
    marker.m_hintID = hintId;
    marker.m_requiresFormatting = requiresFormatting;
    // The id was still empty while the component was being added, so registration is asked for
    // again now that the fields are set. A marker that waits for formatting still stays out.
    marker.OnEnabled();
    return marker;
}

void StitchedMarker::FormatID(const std::string& value) {
    if (m_hintID.empty() || !m_requiresFormatting) return;
    m_hintID = FormatLabel(m_hintID, value);
    // Cleared so that a second call changes nothing, and so that later enablings register the
    // completed name.
    m_requiresFormatting = false;
    StitchedHintRegistry::AddToRegistry(m_hintID, *this);
}

void StitchedMarker::OnEnabled() {
    if (!m_hintID.empty() && !m_requiresFormatting) StitchedHintRegistry::AddToRegistry(m_hintID, *this);
}

// By name, whichever marker holds it now.
void StitchedMarker::Withdraw() {
    if (!m_hintID.empty()) StitchedHintRegistry::RemoveFromRegistry(m_hintID);
}

StitchedMarker* StitchedHintRegistry::GetKeyValue(const std::string& key) {
    const auto found = MarkersByName().find(key);
    return found == MarkersByName().end() ? nullptr : found->second.Get();
}

void StitchedHintRegistry::AddToRegistry(const std::string& key, StitchedMarker& value) {
    const StitchedMarker* const holder = GetKeyValue(key);
    // Registering the same marker again is silent, which lets OnEnabled run more than once without
    // disturbing listeners.
    if (holder == &value) return;
    if (holder) RemoveFromRegistry(key);
    // Stored before the announcement, so that listeners who look the name up find the new marker.
    MarkersByName()[key] = value;
    Messaging::Dispatch(Messages::OnTL_StitchedRegistryChanged);
}

void StitchedHintRegistry::RemoveFromRegistry(const std::string& key) {
    MarkersByName().erase(key);
    Messaging::Dispatch(Messages::OnTL_StitchedMarkerRemoved, key);
}

void StitchedHint::CheckHintAgainstRegistry(engine::Ref<engine::Transform>& targetValue) const {
    const StitchedMarker* const marker = StitchedHintRegistry::GetKeyValue(m_hintID);
    targetValue = marker ? &marker->transform() : nullptr;
}

void engine::FieldKind<StitchedHint>::Load(const ContentNode& node, StitchedHint& value, Loading& loading) {
    // Loading starts from the present name, and the hint is rebuilt because it has no setter.
    std::string hintID = value.HintID();
    FieldKind<std::string>::Load(node, hintID, loading);
    value = StitchedHint(std::move(hintID));
}
