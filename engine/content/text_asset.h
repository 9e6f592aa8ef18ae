#pragma once

#include <string>

#include "engine/content/content.h"

namespace engine {

// A content file that the game reads itself: .xml, .txt and .glsl files become one.
class TextAsset : public Asset {
public:
    static void Describe(TypeBuilder<TextAsset>& type) { type.Class<Asset>("TextAsset"); }
    std::string text;
};

}  // namespace engine
