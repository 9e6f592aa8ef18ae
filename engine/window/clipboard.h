#pragma once

#include <string>

namespace engine {

// The system's clipboard while there is a window; without one, a text that only this process sees.
class Clipboard {
public:
    static void SetText(const std::string& text);
    static std::string Text();
};

}  // namespace engine
