#pragma once

#include <memory>

// A click on the button of the local match is being handled: the comet's panel beside it ignores its own clicks.
class HandlingArClick {
public:
    using Mark = std::shared_ptr<const HandlingArClick>;

    static Mark Begin();  // until the last copy of the mark is gone
    static bool IsActive();
};
