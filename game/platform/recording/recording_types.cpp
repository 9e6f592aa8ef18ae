#include "game/platform/recording/recording_types.h"

void RegisterRecordingTypes() {}
