#include "engine/engine.h"

#include "engine/behaviour/behaviour_types.h"
#include "engine/canvas/canvas_types.h"
#include "engine/content/content_types.h"
#include "engine/objects/object_types.h"
#include "engine/shown/shown_types.h"
#include "engine/sound/sound_types.h"
#include "engine/types/type_info.h"

namespace engine {

void RegisterEngineTypes() {
    TypeRegistry::BeginModule("engine");
    RegisterObjectTypes();
    RegisterContentTypes();
    RegisterShownTypes();
    RegisterSoundTypes();
    RegisterBehaviourTypes();
    RegisterCanvasTypes();
}

}  // namespace engine
