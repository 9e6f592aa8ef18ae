#pragma once

#include <filesystem>

#include "engine/content/content.h"

namespace engine {

// An asset whose file is no JSON, and which reads that itself. content_files.cpp says which extension makes which.
class FileAsset : public Asset {
public:
    virtual void ReadFile(const std::filesystem::path& file) = 0;  // what it raises is a fault of that file
};

}  // namespace engine
