#pragma once

#include "game/meta/chests/records/gacha_requests.h"
#include "services/backend/messages.h"

// What the answers to the requests about match-win slots do to the signed-in player.

// False: the answer holds no slots.
bool UpdateInventoryIfIncludedInResponse(const services::BackendAnswer& answer);

// The slots are replaced, and what the rush cost is paid.
void HandleResponse(const RushedGacha& rushed);
