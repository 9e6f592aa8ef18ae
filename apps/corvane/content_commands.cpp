#include "apps/corvane/content_commands.h"

#include <algorithm>
#include <cstdio>

#include "apps/corvane/arena_builder.h"
#include "game/client/content_checks.h"

int CheckContent() {
    std::vector<std::string> faults = CheckGameContent();
    std::ranges::move(OutdatedArenaFiles(), std::back_inserter(faults));
    for (const std::string& fault : faults) std::printf("%s\n", fault.c_str());
    std::printf("content: %zu faults\n", faults.size());
    return faults.empty() ? 0 : 1;
}

int WriteArenas() {
    BuildArenas();
    return 0;
}
