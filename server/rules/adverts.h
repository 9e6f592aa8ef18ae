#pragma once

#include "server/play/turn.h"

namespace server {

// Whether a reward may be claimed for having watched an advert. The server can't check that anybody has, so it believes
// it in development alone.
bool AdvertsPay(const Turn& turn);

}  // namespace server
