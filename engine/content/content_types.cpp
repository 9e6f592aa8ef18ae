#include "engine/content/content_types.h"

#include "engine/content/content.h"

namespace engine {

void RegisterContentTypes() {
    TypeRegistry::Add<Asset>();
}

}  // namespace engine
