#include "apps/corvane/content_commands.h"

#include <algorithm>
#include <cstdio>

#include "apps/corvane/arena_builder.h"
#include "engine/content/content.h"
#include "game/client/content_checks.h"
#include "server/server.h"

int CheckContent() {
    std::vector<std::string> faults = CheckGameContent();
    std::ranges::move(OutdatedArenaFiles(), std::back_inserter(faults));
    std::ranges::move(server::CheckData(engine::Content::Folder()), std::back_inserter(faults));
    for (const std::string& fault : faults) std::printf("%s\n", fault.c_str());
    std::printf("content: %zu faults\n", faults.size());
    return faults.empty() ? 0 : 1;
}

int WriteArenas() {
    BuildArenas();
    return 0;
}
