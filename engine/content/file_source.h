#pragma once

#include <filesystem>
#include <istream>
#include <memory>
#include <string>

namespace engine {

// Where the bytes of a content file are: on the disk, or in memory since its bundle was opened. For any thread.
struct FileSource {
    FileSource() = default;
    FileSource(std::filesystem::path file, std::shared_ptr<const std::string> inMemory = nullptr)
        : path(std::move(file)), bytes(std::move(inMemory)) {}

    std::unique_ptr<std::istream> Open() const;  // a stream that has failed when there is no such file
    std::string Read() const;                    // empty when there is none

    std::filesystem::path path;
    std::shared_ptr<const std::string> bytes;
};

}  // namespace engine
