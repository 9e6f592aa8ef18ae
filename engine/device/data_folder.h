#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

enum class Readers { Everybody, OwnerOnly };

// Replaces a file as a whole: whatever happens meanwhile, the old or the new content is there, never a part of one.
// Makes missing folders. Raises an error that names the file.
void WriteFileSafely(const std::filesystem::path& file, std::string_view content, Readers readers = Readers::Everybody);

// None when there is no such file or it can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& file);

// Where the application keeps its own files on the device.
class DataFolder {
public:
    // The setting CORVANE_DATA, or the player's own folder for application data.
    static std::filesystem::path OfPlayer();

    // Programs open the player's folder first of all. Until then everything lies in an empty temporary folder, which
    // goes with the process: tests and tools never see or touch what a player has stored.
    static void Open(std::filesystem::path folder = OfPlayer());
    static const std::filesystem::path& Path();

    // Keeps the open folder for this process until it ends, however it ends. Raises an error when another has it.
    static void Claim();
};

}  // namespace engine
