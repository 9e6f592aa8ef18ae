// Damages an archive and a manifest at random: each is refused, or holds only names that stay inside.
//   archive_fuzz [SECONDS [SEED]]

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "services/bundles/archive.h"
#include "services/bundles/manifest.h"

int main(int argc, char** argv) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(argc > 1 ? std::atoi(argv[1]) : 60);
    const std::string archive = services::WriteArchive({{"aa/b.json", std::string(300, 'x')}, {"c.txt", "text"}});
    // Every bundle here depends on "b.hd", even "b.hd" itself, so looking up dependencies has a
    // circle to get out of.
    services::AssetBundleManifest good({"ui/a", "b.hd"},
                                       [](const std::string&) { return std::vector<std::string>{"b.hd"}; });
    for (const std::string& name : good.GetAllAssetBundles()) good.SetAssetBundleHash(name, std::string(32, 'a'));

    std::mt19937 random(argc > 2 ? std::atoi(argv[2]) : 1);
    // Takes the bytes by value, so each round damages a fresh copy. One to four places change, and
    // about half the changes put in a dot or a slash, which reach the path checks far more often
    // than random bytes would.
    const auto damaged = [&](std::string bytes) {
        for (auto count = 1 + random() % 4; count > 0; --count) {
            bytes[random() % bytes.size()] = random() % 2 ? static_cast<char>(random()) : "./\\"[random() % 3];
        }
        return bytes;
    };
    const auto require = [](const std::string& name) {
        // The added slashes let one search find ".." as the first, middle or last part: "a/.."
        // becomes "/a/../", while "a..b" passes.
        if (name.starts_with('/') || name.find('\\') != name.npos || ("/" + name + "/").find("/../") != name.npos)
            std::abort();
    };
    long rounds = 0, accepted = 0;
    for (; std::chrono::steady_clock::now() < end; ++rounds) {
        if (const auto manifest = services::AssetBundleManifest::Parse(damaged(good.ToText()))) {
            for (const std::string& name : manifest->GetAllAssetBundles()) {
                require(name);
                // The result is dropped; the call only has to come to an end.
                manifest->GetAllDependencies(name);
            }
        }
        try {
            // Refusal is an engine::Error here, but an empty result for the manifest. Any other
            // exception ends the run.
            for (const auto& [name, bytes] : services::ReadArchive(damaged(archive))) require(name);
            ++accepted;
        } catch (const engine::Error&) {
        }
    }
    std::printf("%ld rounds without a fault; %ld damaged archives were still sound\n", rounds, accepted);
}
