/*
 * Adds four of the platform's model types to the engine's type registry in one call, so that the
 * caller needs none of their headers.
 */
#include "game/platform/model/platform_model_types.h"

#include "engine/types/type_info.h"
#include "game/platform/model/adverts/advertising_provider.h"
#include "game/platform/model/deeplink_tooltip_assets.h"
#include "game/platform/model/notifications/notification.h"
#include "game/platform/model/sharing/attribution_provider.h"

void RegisterPlatformModelTypes() {
    engine::TypeRegistry::Add<QM::Notification, AdvertisingProvider, AttributionProvider, DeeplinkTooltipAssets>();
}
