#pragma once

#include <string_view>
#include <vector>

#include "engine/shown/motion/timeline.h"

namespace QM {

// Finds the tracks of the timeline that a player holds, and binds them to objects of the present scene.
// Without a timeline there are none.
class SequencePlayerExtensionMethods {
public:
    // Ignores case, and one " track" at the end of each.
    static bool CompareNames(std::string_view nameA, std::string_view nameB);

    static bool HasTrack(const engine::TimelinePlayer& player, std::string_view name);
    // Outside groups, by exactly that name.
    static engine::TimelineTrack* GetTrack(const engine::TimelinePlayer& player, std::string_view name);
    // Once for each output that accepts a T, and once more if the track itself is one.
    template <class T>
    static std::vector<engine::TimelineTrack*> GetTracks(const engine::TimelinePlayer& player) {
        return GetTracks(player, engine::TypeInfo::Of<T>());
    }

    // What the first output of that name drives, if it is a T.
    template <class T>
    static T* GetBindingObject(const engine::TimelinePlayer& player, std::string_view name) {
        return dynamic_cast<T*>(GetBinding(player, name));
    }
    // The first output of that name that accepts `value` gets it.
    static void SetBindingObject(engine::TimelinePlayer& player, std::string_view name, engine::Object& value);
    // Every output that accepts a T gets it.
    template <class T>
    static void SetBindingObject(engine::TimelinePlayer& player, engine::Object& value) {
        SetBindings(player, engine::TypeInfo::Of<T>(), value);
    }

private:
    static std::vector<engine::TimelineTrack*> GetTracks(const engine::TimelinePlayer& player,
                                                         const engine::TypeInfo& type);
    static engine::Object* GetBinding(const engine::TimelinePlayer& player, std::string_view name);
    static void SetBindings(engine::TimelinePlayer& player, const engine::TypeInfo& type, engine::Object& value);
};

}  // namespace QM
