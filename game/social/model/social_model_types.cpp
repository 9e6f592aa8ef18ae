/*
 * Enters the social model's singletons and providers into the engine's type registry, with players
 * and guilds in the first call and the activity feed and card donations in the second.
 */
#include "game/social/model/social_model_types.h"

#include "game/social/model/donations/donation_requests.h"
#include "game/social/model/feeds/activity_feed_provider.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/model/players/social_presence.h"

void RegisterSocialModelTypes() {
    engine::TypeRegistry::Add<SocialDataStore, GuildsProvider, SocialPlayerProvider, SocialPresenceModel>();
    engine::TypeRegistry::Add<ActivityFeedProvider, CardDonationsMakeDonationProvider,
                              CardDonationsRushRequestBlockTimerProvider>();
}
