/*
 * Makes this folder's UI types known to the engine's type registry and adds the folder's content
 * check. It holds no state; everything happens in the one function.
 */
#include "game/platform/ui/platform_ui_types.h"

#include "engine/content/content_checks.h"
#include "engine/types/type_info.h"
#include "game/platform/ui/capture/capture_preview_dialog.h"
#include "game/platform/ui/capture/screen_photographer.h"
#include "game/platform/ui/links/deep_linking_manager.h"
#include "game/platform/ui/platform_check.h"
#include "game/platform/ui/reminders/local_notification_scheduler.h"
#include "game/platform/ui/widgets/review_game_dialog.h"
#include "game/platform/ui/widgets/scene_object_disabler.h"
#include "game/platform/ui/widgets/scene_object_toggler_web_url.h"
#include "game/platform/ui/widgets/temp_social_status_label.h"
#include "game/platform/ui/widgets/watch_advert_dialog.h"

void RegisterPlatformUITypes() {
    engine::TypeRegistry::Add<DeepLinkingManager, LocalNotificationScheduler, ScreenPhotographer,
                              UIDialog_CapturePreview>();
    engine::TypeRegistry::Add<QMSceneObjectDisabler, SceneObjectTogglerWebURL, TempSocialStatusLabel,
                              UIDialog_ReviewGame, UIDialog_WatchAdvert>();
    // The function is handed over here, not called. It takes no arguments and returns its faults
    // as strings, with an empty list when it finds none, and a replacement must keep that form.
    engine::ContentChecks::Add(CheckLinksAndReminders);
}
