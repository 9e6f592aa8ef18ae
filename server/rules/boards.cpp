#include "server/rules/boards.h"

namespace server {

Standing StandingOf(Turn&, Board, std::string_view) {
    return {};
}
Json GuildEntry(Turn&, std::string_view) {
    return {};
}

}  // namespace server
