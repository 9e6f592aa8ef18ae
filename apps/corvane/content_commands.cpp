/*
 * Commands that check, build and pack the content, each answering an exit code. CheckContent
 * gathers the faults of three separate checks before it prints any, so one run shows them all;
 * WriteBundles runs it first.
 */
#include "apps/corvane/content_commands.h"

#include <algorithm>
#include <cstdio>

#include "apps/corvane/arena_builder.h"
#include "engine/content/content.h"
#include "engine/content/content_checks.h"
#include "game/appflow/bundles/rules/packing.h"
#include "server/server.h"

int CheckContent() {
    std::vector<std::string> faults = engine::ContentChecks::Run();
    // A generated arena file that no longer matches its plan counts as a fault like the others.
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

int WriteBundles(const std::string& folder, const std::string& address) {
    // Nothing is packed while a fault remains; the check has already printed the list.
    if (CheckContent() != 0) return 1;
    const PackedContent pack = PackBundles(folder, address);
    std::printf(
        "%zu bundles, %.1f MB\nserve: corvane-server --bundles %s\nplay:  CORVANE_CONTENT=%s corvane --server HOST\n",
        pack.bundleCount, static_cast<double>(pack.bytes) / (1 << 20), pack.served.c_str(), pack.content.c_str());
    return 0;
}
