#pragma once

#include <string>
#include <vector>

namespace engine {

// What features ask of their content, beyond that it loads. Whoever registers a feature's classes adds its checks.
class ContentChecks {
public:
    using Check = std::vector<std::string> (*)();  // the faults, a line each

    static void Add(Check check);  // adding one twice changes nothing
    // All that is wrong with the open content: what doesn't load, then what each feature finds in its own.
    static std::vector<std::string> Run();
};

}  // namespace engine
