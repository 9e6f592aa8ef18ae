#pragma once

#include <functional>
#include <optional>

#include "game/meta/chests/model/slots/slot_requests.h"

// Offers an advert that shortens the unlocking of the chest in that slot. Whoever watches it gets what it promises,
// also when the panel that offered it has closed meanwhile. `onEnded` gets nothing where no advert was watched.
void OfferAdvertFor(int slotIndex, std::function<void(std::optional<SlotAnswer>)> onEnded);
