#pragma once

#include <functional>
#include <string>

#include "engine/canvas/sprite.h"

namespace engine {

// Atlases that texts name, but that are no resources. Each is asked for once; labels are built anew when it has come.
class LateAtlases {
public:
    using Answer = std::function<void(SpriteAtlas* atlas)>;
    using Provider = std::function<void(const std::string& name, Answer answer)>;

    static void SetProvider(Provider provider);
    static const SpriteAtlas* Find(const std::string& name);  // none as long as it hasn't come
};

}  // namespace engine
