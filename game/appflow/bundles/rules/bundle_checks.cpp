/*
 * Holds the division of the content into bundles against the references between files and against
 * the names in use, and returns each fault as a sentence; an empty list means that none was found.
 * CheckBundles builds a manifest from the contents and hands both to the checks, which append to
 * one shared list and change nothing else.
 */
#include "game/appflow/bundles/rules/bundle_checks.h"

#include <algorithm>

#include "engine/content/asset_bundle.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "services/bundles/cache.h"

namespace {

using Faults = std::vector<std::string>;
using services::AssetBundleManifest;

// A file may refer to its own bundle, to one that its bundle depends on, or to a file in no
// bundle. If the file itself is in none, own is empty, and a target that lies in a bundle is
// reported as a reference from something built in.
void CheckReferences(const BundleContents_QM& contents, const AssetBundleManifest& manifest, Faults& faults) {
    for (const auto& [path, targets] : engine::ContentInventory::References()) {
        const std::string own = contents.BundleOfFile(path);
        const std::vector<std::string> dependencies = manifest.GetAllDependencies(own);
        for (const std::string& target : targets) {
            const std::string other = contents.BundleOfFile(target);
            if (other.empty() || other == own || std::ranges::count(dependencies, other)) continue;
            const std::string reference = " refers to " + target + " of the bundle \"" + other + "\"";
            faults.push_back(own.empty() ? path + " is built in, but" + reference
                                         : path + reference + ": name that in \"needs\" of \"" + own + "\"");
        }
    }
}

void CheckNames(const BundleContents_QM& contents, const AssetBundleManifest& manifest, Faults& faults) {
    std::map<std::string, std::string> byLastName, byVariableName;
    std::set<std::string> seen;
    for (const BundlePlan& plan : contents.Plans()) {
        const auto fault = [&](const std::string& what) {
            faults.push_back("the bundle \"" + plan.name + "\" " + what);
        };
        const std::string base = BundleNameUtilities::WithoutVariant(plan.name);
        if (!AssetBundleManifest::IsBundleName(plan.name)) fault("has no valid name");
        if (!seen.insert(plan.name).second) fault("is made twice");
        if (!contents.GetBundleGroupFromBundle(plan.name)) fault("is in no group");
        for (const std::string& needed : plan.needs) {
            if (!manifest.Lists(needed)) fault("needs \"" + needed + "\", which no rule makes");
        }

        // Both maps lead from a shortened name to the first base name that claimed it. emplace
        // leaves an existing entry alone and returns it, so a later bundle with another base sees
        // its rival here. Variants of one bundle have the same base and don't clash.
        const std::string& namesake = byLastName.emplace(services::BundleCache::FolderName(base), base).first->second;
        const std::string& twin =
            byVariableName.emplace(BundleNameUtilities::BundleNameToVaraibleName(plan.name), base).first->second;
        const std::string folder = services::BundleCache::FolderName(plan.name);
        if (twin != base) fault("shares its variable name with \"" + twin + "\"");
        if (namesake != base) {
            // The way back from folder to bundle is tried only if the folder's name is not already
            // disputed. The variant is left out of the comparison.
            fault("shares its last name with \"" + namesake + "\"");
        } else if (BundleNameUtilities::WithoutVariant(
                       AssetBundles::AssetBundleManager::GetBundleNameFromCacheBundle(folder, manifest)) != base) {
            fault("lies in a folder in which the cache won't find it again");
        }
    }
}

// Groups and phases judge themselves; what a phase can't know is whether its groups exist. The
// phases were expanded on loading, so "*" has become names by now, while a "+" that matched no
// earlier phase is still there as written and is reported as no group.
void CheckGroupsAndPhases(const BundleContents_QM& contents, Faults& faults) {
    const std::vector<std::string> groups = contents.GetAllBundleGroupNames();
    for (const BundleGroup& group : contents.BundleGroups()) group.Validate(faults);
    for (const DownloadPhase& phase : contents.DownloadPhases()) {
        phase.Validate(faults);
        for (const std::string& group : phase.m_bundleGroupsRequired) {
            if (!std::ranges::count(groups, group))
                faults.push_back("the phase \"" + phase.m_phaseId + "\" asks for \"" + group + "\", which is no group");
        }
    }
}

}  // namespace

std::vector<std::string> CheckBundles() {
    const BundleContents_QM* const contents = BundleContents_QM::Instance();
    if (!contents) return {"there is no resource \"BundleContents\""};
    // The function refers to the local pointer, so this manifest must not outlive the call.
    const AssetBundleManifest manifest(contents->AllBundleNames(),
                                       [&](const std::string& bundle) { return contents->FindDependencies(bundle); });
    Faults faults;
    CheckReferences(*contents, manifest, faults);
    CheckNames(*contents, manifest, faults);
    CheckGroupsAndPhases(*contents, faults);
    for (std::string& fault : faults) fault.insert(0, "content/resources/BundleContents.json: ");
    return faults;
}
