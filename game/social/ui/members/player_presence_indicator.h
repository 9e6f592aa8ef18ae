#pragma once

#include "engine/objects/component.h"
#include "game/social/model/players/social_player.h"

// What a player is doing, or when he was last here.
class PlayerPresenceIndicator : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PlayerPresenceIndicator>& type);

    void Refresh(const SocialPlayer* socialPlayer);  // may be none. Cheap enough for every frame
};
