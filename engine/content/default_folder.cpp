// Apart from the rest, because only this file is compiled with a path of this machine.

#include <cstdlib>

#include "engine/content/content.h"

namespace engine {

std::filesystem::path Content::DefaultFolder() {
    if (const char* const setting = std::getenv("CORVANE_CONTENT")) return setting;

    std::error_code failed;  // then there is no program to look beside
    std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe", failed);
    while (folder.has_relative_path()) {
        folder = folder.parent_path();
        if (std::filesystem::is_directory(folder / "content", failed)) return folder / "content";
    }
    return CORVANE_SOURCE_CONTENT;
}

}  // namespace engine
