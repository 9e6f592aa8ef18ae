#pragma once

#include <string_view>
#include <vector>

#include "engine/objects/object.h"

namespace engine {

// What a file of the content holds, for a check that goes through all of them: a scene's root objects, else the one
// template or asset. `path` is one of Content::Paths.
std::vector<Object*> ObjectsInFile(std::string_view path);

}  // namespace engine
