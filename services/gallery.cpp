/*
 * Finds the folder for the player's pictures and saves files there without replacing any. Folder
 * chooses between the desktop's settings and the data folder, FreePath finds an unused name, and
 * Save reports through the engine's loop whether the write succeeded or not.
 */
#include "services/gallery.h"

#include <cstdlib>
#include <sstream>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/device/data_folder.h"
#include "engine/time/loop.h"

namespace services {

namespace fs = std::filesystem;

namespace {

std::string Setting(const char* name) {
    const char* const value = std::getenv(name);
    return value ? value : "";
}

// What the desktop's settings name: XDG_PICTURES_DIR="$HOME/Bilder".
fs::path PicturesFolderOfDesktop(const fs::path& home) {
    constexpr std::string_view c_key = "XDG_PICTURES_DIR=\"", c_home = "$HOME/";
    const std::string own = Setting("XDG_CONFIG_HOME");
    // A missing or unreadable settings file counts as empty, which leads to the default below.
    std::istringstream lines(
        engine::ReadFile((own.empty() ? home / ".config" : fs::path(own)) / "user-dirs.dirs").value_or(""));
    for (std::string line; std::getline(lines, line);) {
        if (!line.starts_with(c_key) || !line.ends_with('"')) continue;
        // Cuts off the key and the closing quote; what remains of the example is $HOME/Bilder,
        // which becomes "Bilder" below home. A value that is neither below $HOME/ nor absolute is
        // passed over.
        const std::string value = line.substr(c_key.size(), line.size() - c_key.size() - 1);
        if (value.starts_with(c_home)) return home / value.substr(c_home.size());
        if (value.starts_with('/')) return value;
    }
    return home / "Pictures";
}

fs::path FreePath(const fs::path& folder, const std::string& name, const std::string& extension) {
    fs::path path = folder / (name + extension);
    // Counts from 2, as the plain name is the first: view.png, then "view (2).png", then "view
    // (3).png".
    for (int number = 2; fs::exists(path); ++number)
        path = folder / (name + " (" + std::to_string(number) + ")" + extension);
    return path;
}

}  // namespace

fs::path Gallery::Folder() {
    const fs::path home = Setting("HOME");
    const fs::path& data = engine::DataFolder::Path();
    // Without a HOME there is no desktop to ask, so the pictures then stay with the data.
    const bool isPlayers = !home.empty() && data == engine::DataFolder::OfPlayer();
    return (isPlayers ? PicturesFolderOfDesktop(home) : data / "pictures") / "Corvane";
}

void Gallery::Save(const std::string& name, const std::string& extension, const std::string& bytes,
                   std::function<void(const std::optional<fs::path>&)> answered) {
    std::optional<fs::path> saved;
    try {
        const fs::path path = FreePath(Folder(), name, extension);
        engine::WriteFileSafely(path, bytes);
        // Set only after the write, so that an exception leaves it empty and the caller is told of
        // the failure.
        saved = path;
    } catch (const std::exception& error) {  // the player is told, in his own words
        engine::Log(engine::LogLevel::Warning, error.what());
    }
    engine::Loop::Deliver([saved, answered = std::move(answered)] { answered(saved); });
}

}  // namespace services
