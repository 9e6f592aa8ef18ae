// Apart from the rest, because only this file is compiled with a path of this machine.

#include <cstdlib>

#include "engine/content/content.h"

namespace engine {

std::filesystem::path Content::DefaultFolder() {
    if (const char* const setting = std::getenv("CORVANE_CONTENT")) return setting;

    std::error_code failed;  // then there is no program to look beside
    std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe", failed);
    // Before the search: a folder "content" above an installed program is somebody else's.
    const std::filesystem::path installed = folder.parent_path().parent_path() / "share/games/corvane/content";
    if (std::filesystem::is_directory(installed, failed)) return installed;
    while (folder.has_relative_path()) {
        folder = folder.parent_path();
        if (std::filesystem::is_directory(folder / "content", failed)) return folder / "content";
    }
    return CORVANE_SOURCE_CONTENT;
}

}  // namespace engine
