#pragma once

#include <string_view>

namespace engine {

// The folder devtools/ of the content is laid out like the content itself: resources/, scenes/ and whatever these refer
// to. Only the developers' tools have its files found.
class DeveloperFiles {
public:
    static constexpr std::string_view c_folder = "devtools/";

    // From the next opening of the content on, they are found as if they lay one folder higher.
    static void Find();
};

}  // namespace engine
