#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

// Who starts the program while one runs with the same data folder, and on the same desktop, hands that one what he
// wanted, and can go.
class OtherStarts {
public:
    // True once the one that listens there has it; false when there is none, or none that answers.
    static bool HandOver(std::string_view wish);

    // From here on, until a process reset, each such wish arrives here in a frame.
    static void Listen(std::function<void(const std::string& wish)> follow);
    static bool IsAnyWaiting();  // for the next frame
};

}  // namespace engine
