#include "game/social/ui/members/player_presence_indicator.h"

void PlayerPresenceIndicator::Describe(engine::TypeBuilder<PlayerPresenceIndicator>& type) {
    type.Class<engine::Component>("PlayerPresenceIndicator");
}

// --- Not there yet

void PlayerPresenceIndicator::Refresh(const SocialPlayer* /*socialPlayer*/) {}
