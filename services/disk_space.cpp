/*
 * Measures the free room at the data folder, or at the nearest parent that the file system can
 * answer for. A pretended figure in the process state goes before any measurement.
 */
#include "services/disk_space.h"

#include <filesystem>

#include "engine/base/process_state.h"
#include "engine/device/data_folder.h"

namespace services {
namespace {

struct PretendedSpace {
    std::optional<std::int64_t> megabytes;
};

}  // namespace

std::int64_t DiskSpace::FreeMegabytes() {
    if (const auto pretended = engine::ProcessState<PretendedSpace>().megabytes) return *pretended;
    // The folder itself is made only by the first write.
    for (std::filesystem::path folder = std::filesystem::absolute(engine::DataFolder::Path());;
         folder = folder.parent_path()) {
        std::error_code error;
        const std::filesystem::space_info space = std::filesystem::space(folder, error);
        if (!error) return static_cast<std::int64_t>(space.available >> 20);
        // At the root there is no parent left to try, so without this the loop would never end.
        if (!folder.has_relative_path()) return 0;
    }
}

void DiskSpace::SetFreeMegabytes(std::optional<std::int64_t> megabytes) {
    engine::ProcessState<PretendedSpace>().megabytes = megabytes;
}

}  // namespace services
