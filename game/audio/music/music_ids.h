#pragma once

#include "engine/types/type_info.h"
#include "game/audio/playback/audio_id.h"

// Stored fields that name music, a layer or a sequence: strings whose values check-content looks up.
template <UsedID::Kind kind>
struct MarkedID : std::string {
    using std::string::string;
    using std::string::operator=;
};

using MusicID = MarkedID<UsedID::Kind::Music>;
using MusicLayerID = MarkedID<UsedID::Kind::MusicLayer>;
using MusicSequenceID = MarkedID<UsedID::Kind::MusicSequence>;

template <UsedID::Kind kind>
struct engine::FieldKind<MarkedID<kind>> : engine::PlainField<MarkedID<kind>> {
    static void Load(const ContentNode& node, MarkedID<kind>& value, Loading& loading) {
        FieldKind<std::string>::Load(node, value, loading);
        UsedID::Note(kind, value, loading);
    }
};
