#include "server/rules/adverts.h"

namespace server {

bool AdvertsPay(const Turn& turn) {
    return turn.world.settings.development;
}

}  // namespace server
