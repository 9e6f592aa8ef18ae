#include "game/platform/recording/recording_types.h"

#include "engine/types/type_info.h"
#include "game/platform/recording/recording_controls.h"

void RegisterRecordingTypes() {
    engine::TypeRegistry::Add<ScreenRecording, ScreenRecordingUIControls, ScreenBroadcasting,
                              ScreenBroadcastingUIControls>();
}
