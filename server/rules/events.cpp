#include "server/rules/events.h"

namespace server {

bool MayFightInEvent(Turn&, const Player&, std::string_view) {
    return false;
}

EventRules RulesOfEvent(const Turn&, std::string_view) {
    return {};
}

std::vector<std::string> GoodsShownByEvents(const Turn&) {
    return {};
}

}  // namespace server
