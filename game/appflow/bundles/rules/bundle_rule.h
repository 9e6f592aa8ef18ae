#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/types/enum_table.h"
#include "engine/types/type_info.h"

// Says which files make a bundle, or a bundle for each of many things. Patterns are paths below content/ without
// extension: "*" stands for any part of one name, "**" for anything, "{id}" for the thing that the bundle is for.
// In `files`, "{word}" is the last word of that id in lower case: "augur" of "generalDuskAugur".
struct BundleRule {
    static void Describe(engine::TypeBuilder<BundleRule>& type);

    enum class Holds { Other, UnitInGame, UnitFrontEnd, LoadingScreens, ShopArt };
    friend const engine::EnumTable& EnumTableOf(Holds);

    std::string bundle;  // with the id in lower case
    std::string group;
    std::string forEach;           // a pattern: each id in it makes a bundle, with the files that match
    std::vector<std::string> ids;  // each of these does, too
    std::vector<std::string> files;
    std::vector<std::string> needs;  // bundles that its files refer to by no path that is written out
    Holds holds = Holds::Other;
};

// One bundle, as the rules make it.
struct BundlePlan {
    // A file belongs to the first rule that it matches, unless it is named as built in. `paths` are sorted.
    static std::vector<BundlePlan> Make(const std::vector<BundleRule>& rules, const std::vector<std::string>& builtIn,
                                        const std::vector<std::string>& paths);

    std::string name;
    std::string group;
    std::string id;
    BundleRule::Holds holds = BundleRule::Holds::Other;
    std::vector<std::string> paths;
    std::vector<std::string> needs;
};
