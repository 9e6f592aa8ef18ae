#include "game/platform/ui/platform_ui_types.h"

#include "engine/types/type_info.h"
#include "game/platform/ui/links/deep_linking_manager.h"

void RegisterPlatformUITypes() {
    engine::TypeRegistry::Add<DeepLinkingManager>();
}
