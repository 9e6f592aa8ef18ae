/*
 * Fills the engine's type registry with the game's classes, feature by feature, so that content
 * can name them. RegisterGameTypes keeps no state: it calls one registering function after
 * another, declared in the headers included here, and adds ArenaPlan itself.
 * StartOfflineClientProcess runs it before it opens the content, and the other two start-up
 * functions reach it through that one.
 */
#include "game/client/game_types.h"

#include "game/ai/ai_types.h"
#include "game/appflow/appflow_types.h"
#include "game/appflow/downloads/download_types.h"
#include "game/appflow/units/unit_loading_types.h"
#include "game/ar/model/ar_model_types.h"
#include "game/ar/session/ar_session_types.h"
#include "game/ar/ui/ar_ui_types.h"
#include "game/audio/reactions/reaction_types.h"
#include "game/battleview/hud_types.h"
#include "game/battleview/views/views_types.h"
#include "game/camera/camera_types.h"
#include "game/camera/components/components_types.h"
#include "game/client/arena_plan.h"
#include "game/client/gallery/gallery_types.h"
#include "game/frontend/account/account_types.h"
#include "game/frontend/frontend_types.h"
#include "game/meta/chests/model/chests_model_types.h"
#include "game/meta/chests/ui/chests_ui_types.h"
#include "game/meta/events/model/events_model_types.h"
#include "game/meta/events/ui/events_ui_types.h"
#include "game/meta/progression/model/progression_types.h"
#include "game/meta/progression/ui/progression_ui_types.h"
#include "game/meta/quests/model/quests_model_types.h"
#include "game/meta/quests/quest_types.h"
#include "game/meta/quests/ui/quests_ui_types.h"
#include "game/meta/store/model/store_model_types.h"
#include "game/meta/store/ui/store_ui_types.h"
#include "game/online/screens/screen_types.h"
#include "game/platform/model/platform_model_types.h"
#include "game/platform/platform_types.h"
#include "game/platform/recording/recording_types.h"
#include "game/platform/ui/platform_ui_types.h"
#include "game/player/ui/player_types.h"
#include "game/social/model/social_model_types.h"
#include "game/social/presence/presence_types.h"
#include "game/social/ui/social_ui_types.h"
#include "game/tutorial/model/tutorial_model_types.h"
#include "game/tutorial/ui/tutorial_ui_types.h"
#include "game/ui/ui_types.h"
#include "game/widgets/widget_types.h"

// A new feature whose classes appear in content needs its own call here, and its header among the
// includes.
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
    // The quests have three registering functions, for the directory itself, its model and its UI.
    // This is the first; the other two are called further down, and none stands in for another.
    RegisterQuestTypes();
    RegisterUnitLoadingTypes();
    RegisterAccountTypes();
    RegisterFrontEndTypes();
    RegisterGalleryTypes();
    // Added directly, since its header is included for the class itself and not for a registering
    // function.
    engine::TypeRegistry::Add<ArenaPlan>();  // only tools read it, but it lies in the content
    RegisterCameraTypes();
    RegisterAppFlowTypes();
    // Separate from RegisterCameraTypes: the camera's components have a directory and a
    // registering function of their own.
    RegisterCameraComponentTypes();
    RegisterViewsTypes();
    RegisterHUDTypes();
    // Each feature names its own.
    RegisterARSessionTypes();
    RegisterPresenceTypes();
    RegisterPlatformModelTypes();
    RegisterRecordingTypes();
    RegisterChestsModelTypes();
    RegisterStoreModelTypes();
    RegisterTutorialModelTypes();
    RegisterEventsModelTypes();
    RegisterQuestsModelTypes();
    RegisterSocialModelTypes();
    RegisterARModelTypes();
    // The UI types come after the model types of the same features. Progression has its model
    // types further up, beside the quests, so only its UI types are named in this group.
    RegisterChestsUITypes();
    RegisterStoreUITypes();
    RegisterEventsUITypes();
    RegisterQuestsUITypes();
    RegisterProgressionUITypes();
    RegisterSocialUITypes();
    RegisterARUITypes();
    RegisterPlatformUITypes();
    RegisterTutorialUITypes();
}
