#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/types/field_kind.h"

// A stored field that holds a sound id. It is a string in every way, but check-content finds those that no controller
// defines.
struct AudioID : std::string {
    using std::string::string;
    using std::string::operator=;
    AudioID(std::string id) : std::string(std::move(id)) {}

    // A field whose ids must begin with one of the prefixes and end with one of the suffixes; an empty list allows all.
    static AudioID Filtered(std::vector<std::string> prefixes, std::vector<std::string> suffixes);

    std::vector<std::string> Prefixes;
    std::vector<std::string> Suffixes;
};

template <>
struct engine::FieldKind<AudioID> : engine::PlainField<AudioID> {
    static void Load(const ContentNode& node, AudioID& value, Loading& loading);
};

// The ids that the content files read so far have used, with their places.
struct UsedID {
    enum class Kind { Sound, Music, MusicLayer, MusicSequence };

    static void Note(Kind kind, const std::string& id, const engine::Loading& loading);  // unless it is empty
    static const std::vector<UsedID>& All();

    Kind kind;
    std::string id;
    std::string place;
};
