#include "server/rules/quests.h"

namespace server {

void CountDeed(Turn&, Player&, std::string_view, int64_t, std::string_view) {}

}  // namespace server
