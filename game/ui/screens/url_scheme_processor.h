#pragma once

#include <map>
#include <string>
#include <string_view>

#include "game/ui/screens/show_request.h"

class ScreenManager;

namespace QM {

// Follows links into the game: "corvane://goto/UnitDetailsScreen?unitId=uFootman" shows that screen.
class URLSchemeProcessor {
public:
    using Query = std::map<std::string, std::string>;  // the screen's payload

    // What is no link, or has another host than "goto", does nothing.
    static void ProcessURL(std::string_view url, ScreenManager& screenManager, StackInteraction stackInteraction);
    static Query ParseQueryString(std::string_view query);
};

}  // namespace QM
