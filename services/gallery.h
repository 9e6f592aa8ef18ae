#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>

#include "services/device_end.h"

namespace services {

// The player's own pictures, where other programs find them, too: the folder "Corvane" below his pictures folder. While
// the game's data lie elsewhere than a player's, as in tests, so do the pictures.
class Gallery : public DeviceEnd<Gallery> {
public:
    virtual ~Gallery() = default;

    static std::filesystem::path Folder();

    // Beside what has that name already. The answer comes in a later frame, and is none when it couldn't be written.
    virtual void Save(const std::string& name, const std::string& extension, const std::string& bytes,
                      std::function<void(const std::optional<std::filesystem::path>&)> answered);
};

}  // namespace services
