#pragma once

#include "engine/content/content.h"
#include "engine/content/file_source.h"

namespace engine {

// An asset whose file is no JSON, and which reads that itself. content_files.cpp says which extension makes which.
class FileAsset : public Asset {
public:
    virtual void ReadFile(const FileSource& file) = 0;  // what it raises is a fault of that file
};

}  // namespace engine
