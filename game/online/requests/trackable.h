#pragma once

#include <string>

#include "game/online/requests/base_request.h"

// The server keeps what a claim or purchase has granted until the client says that the player has seen it. Each such
// result has an id "prefix|remainder", whose prefix names its kind.

// Base of the script data of such an answer. The `Fields` of a subclass calls this one.
struct TrackableScriptData {
    void Fields(RecordFields& field) { field("trackedResponseId", trackedResponseId); }
    std::string trackedResponseId;
};

// The whole answer to a tracked claim.
template <class DataType>
struct TrackableResponse : ResponseOf<DataType> {
    const DataType* TrackedPayload() const { return this->scriptData ? &*this->scriptData : nullptr; }
};
