#pragma once

#include <memory>

#include "engine/content/file_source.h"
#include "engine/content/loading.h"

namespace engine {

class SceneObject;

struct PictureFile {
    FileSource source;
    bool checked = false;  // all its faults are asked for, however long that takes
};

// What the content format needs of the canvas, which stands above it and fills this in when it names its classes.
struct ContentFormat {
    static ContentFormat& Get() {
        static ContentFormat format;
        return format;
    }

    // The member "place" of a template object whose components and parents are there.
    void (*place)(SceneObject& object, const ContentNode& node, Loading& loading) = nullptr;
    std::unique_ptr<Object> (*makeSprite)(const PictureFile& file, Loading& loading) = nullptr;
};

}  // namespace engine
