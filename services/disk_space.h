#pragma once

#include <cstdint>
#include <optional>

namespace services {

// The room that is left where the data folder lies.
class DiskSpace {
public:
    static std::int64_t FreeMegabytes();
    static void SetFreeMegabytes(std::optional<std::int64_t> megabytes);  // for tests; none: the machine is asked again
};

}  // namespace services
