#pragma once

#include <filesystem>

#include "engine/device/data_folder.h"

namespace server {

// A folder to be served, among things that must not be: every file that may be seen holds "public".
inline std::filesystem::path MakeServedFolder() {
    const std::filesystem::path around = engine::DataFolder::Path();
    const std::filesystem::path served = around / "files";
    for (const char* name : {"files/a/b c.json", "files/a.txt"}) engine::WriteFileSafely(around / name, "public");
    for (const char* name : {"secret", "files2/secret", "files/.secret"})
        engine::WriteFileSafely(around / name, "secret");
    std::filesystem::create_symlink(around / "secret", served / "out");
    std::filesystem::create_directory_symlink(around / "files2", served / "beside");
    std::filesystem::create_symlink("a.txt", served / "in");
    return served;
}

}  // namespace server
