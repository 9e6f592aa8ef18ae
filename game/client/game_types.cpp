#include "game/client/game_types.h"

#include "game/ai/ai_types.h"
#include "game/appflow/appflow_types.h"
#include "game/appflow/downloads/download_types.h"
#include "game/appflow/units/unit_loading_types.h"
#include "game/audio/audio_types.h"
#include "game/audio/reactions/reaction_types.h"
#include "game/battleview/hud_types.h"
#include "game/battleview/views/views_types.h"
#include "game/camera/camera_types.h"
#include "game/camera/components/components_types.h"
#include "game/client/arena_plan.h"
#include "game/client/gallery/gallery_types.h"
#include "game/frontend/account/account_types.h"
#include "game/frontend/frontend_types.h"
#include "game/meta/progression/progression_types.h"
#include "game/meta/quests/quest_types.h"
#include "game/online/screens/screen_types.h"
#include "game/platform/platform_types.h"
#include "game/player/ui/player_types.h"
#include "game/ui/ui_types.h"
#include "game/widgets/widget_types.h"

void RegisterGameTypes() {
    RegisterPlatformTypes();
    RegisterAITypes();
    RegisterAudioReactionTypes();
    RegisterUITypes();
    RegisterWidgetTypes();
    RegisterOnlineScreenTypes();
    RegisterDownloadTypes();
    RegisterPlayerTypes();
    RegisterProgressionTypes();
    RegisterQuestTypes();
    RegisterUnitLoadingTypes();
    RegisterAccountTypes();
    RegisterFrontEndTypes();
    RegisterGalleryTypes();
    engine::TypeRegistry::Add<ArenaPlan>();  // only tools read it, but it lies in the content
    RegisterCameraTypes();
    RegisterAppFlowTypes();
    RegisterCameraComponentTypes();
    RegisterViewsTypes();
    RegisterHUDTypes();
}
