/*
 * Reads sound ids from content, notes each one that isn't empty together with its place, and
 * reports a fault for an id that its field doesn't take.
 */
#include "game/audio/playback/audio_id.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/types/type_info.h"

AudioID AudioID::Filtered(std::vector<std::string> prefixes, std::vector<std::string> suffixes) {
    AudioID id;
    id.Prefixes = std::move(prefixes);
    id.Suffixes = std::move(suffixes);
    return id;
}

void engine::FieldKind<AudioID>::Load(const ContentNode& node, AudioID& value, Loading& loading) {
    // Fills only the string part, so the prefixes and suffixes set by Filtered are still there for
    // the check below.
    FieldKind<std::string>::Load(node, value, loading);
    UsedID::Note(UsedID::Kind::Sound, value, loading);

    const auto begins = [&](const std::string& prefix) { return value.starts_with(prefix); };
    const auto ends = [&](const std::string& suffix) { return value.ends_with(suffix); };
    // Both lists must agree. With the prefix "UI_" and no suffixes, "UI_Click" fits and "Step" is
    // a fault, though it has been noted already.
    const bool fits = (value.Prefixes.empty() || std::ranges::any_of(value.Prefixes, begins)) &&
                      (value.Suffixes.empty() || std::ranges::any_of(value.Suffixes, ends));
    if (!fits && !value.empty()) loading.Fault("\"" + value + "\" is not of the sounds that this field takes");
}

void UsedID::Note(Kind kind, const std::string& id, const engine::Loading& loading) {
    if (!id.empty()) engine::ProcessState<std::vector<UsedID>>().push_back({kind, id, loading.Where()});
}

const std::vector<UsedID>& UsedID::All() {
    return engine::ProcessState<std::vector<UsedID>>();
}
