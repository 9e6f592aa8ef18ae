/*
 * Looks up the outputs and tracks of a player's timeline by name or by type, and reads or changes
 * what they are bound to. Most lookups go through OutputsOf, with CompareNames for names and
 * Accepts for types. The public templates in the header turn a T into a TypeInfo, or cast the
 * result back to T.
 */
#include "game/core/components/sequence_player_extension_methods.h"

#include <algorithm>

#include "game/core/utilities/reflection_helper.h"

namespace QM {

namespace {

// The empty list for a player without a timeline lets callers loop without a check of their own.
std::vector<engine::TimelineOutput> OutputsOf(const engine::TimelinePlayer& player) {
    return player.Asset() ? player.Asset()->Outputs() : std::vector<engine::TimelineOutput>();
}

// True if the type is the output's target type or derives from it. An output without a target type
// accepts nothing here.
bool Accepts(const engine::TimelineOutput& output, const engine::TypeInfo& type) {
    return output.targetType && type.IsA(*output.targetType);
}

// Takes off one ending in any case: "Camera Track" gives "Camera", and "Camera track track" gives
// "Camera track". The size is compared first because the subtraction would wrap round for a
// shorter name.
std::string_view WithoutTrack(std::string_view name) {
    constexpr std::string_view ending = " track";
    const bool ends =
        name.size() >= ending.size() && EqualIgnoringCase(name.substr(name.size() - ending.size()), ending);
    return ends ? name.substr(0, name.size() - ending.size()) : name;
}

}  // namespace

bool SequencePlayerExtensionMethods::CompareNames(std::string_view nameA, std::string_view nameB) {
    return EqualIgnoringCase(WithoutTrack(nameA), WithoutTrack(nameB));
}

bool SequencePlayerExtensionMethods::HasTrack(const engine::TimelinePlayer& player, std::string_view name) {
    const std::vector<engine::TimelineOutput> outputs = OutputsOf(player);
    return std::any_of(outputs.begin(), outputs.end(),
                       [&](const engine::TimelineOutput& output) { return CompareNames(output.streamName, name); });
}

engine::TimelineTrack* SequencePlayerExtensionMethods::GetTrack(const engine::TimelinePlayer& player,
                                                                std::string_view name) {
    if (!player.Asset()) return nullptr;
    for (const std::shared_ptr<engine::TimelineTrack>& track : player.Asset()->RootTracks()) {
        // An exact comparison, unlike CompareNames: "Camera" doesn't find a track named "Camera
        // Track".
        if (track->Name() == name) return track.get();
    }
    return nullptr;
}

std::vector<engine::TimelineTrack*> SequencePlayerExtensionMethods::GetTracks(const engine::TimelinePlayer& player,
                                                                              const engine::TypeInfo& type) {
    std::vector<engine::TimelineTrack*> found;
    if (!player.Asset()) return found;
    for (engine::TimelineTrack* track : player.Asset()->OutputTracks()) {
        // A track can enter the list several times: with two accepting outputs and a fitting type
        // of its own it appears three times. Callers that need each track once must allow for
        // that.
        for (const engine::TimelineOutput& output : track->Outputs()) {
            if (Accepts(output, type)) found.push_back(track);
        }
        if (track->Type().IsA(type)) found.push_back(track);
    }
    return found;
}

engine::Object* SequencePlayerExtensionMethods::GetBinding(const engine::TimelinePlayer& player,
                                                           std::string_view name) {
    for (const engine::TimelineOutput& output : OutputsOf(player)) {
        // The first matching name decides, even if nothing is bound to it; later outputs of that
        // name are not tried.
        if (CompareNames(output.streamName, name)) return player.Binding(*output.source);
    }
    return nullptr;
}

void SequencePlayerExtensionMethods::SetBindingObject(engine::TimelinePlayer& player, std::string_view name,
                                                      engine::Object& value) {
    for (const engine::TimelineOutput& output : OutputsOf(player)) {
        if (!CompareNames(output.streamName, name)) continue;
        // An output without a target type takes any value here, though Accepts refuses it. If the
        // type doesn't fit, the search goes on to the next output of that name; if none fits,
        // nothing changes.
        if (!output.targetType || Accepts(output, value.Type())) return player.SetBinding(*output.source, value);
    }
}

void SequencePlayerExtensionMethods::SetBindings(engine::TimelinePlayer& player, const engine::TypeInfo& type,
                                                 engine::Object& value) {
    for (const engine::TimelineOutput& output : OutputsOf(player)) {
        // Changes every fitting output, whatever its name. It tests the T of the caller, not the
        // class of the value itself.
        if (Accepts(output, type)) player.SetBinding(*output.source, value);
    }
}

}  // namespace QM
