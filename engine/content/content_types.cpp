/*
 * Puts the asset classes into TypeRegistry, where the content code looks classes up by name.
 */
#include "engine/content/content_types.h"

#include "engine/content/palette.h"
#include "engine/content/text_asset.h"

namespace engine {

void RegisterContentTypes() {
    TypeRegistry::Add<Asset>();
    TypeRegistry::Add<TextAsset>();
    TypeRegistry::Add<Palette>();
}

}  // namespace engine
