/*
 * Turns the names of bundles and sprite atlases into joined, capitalised names, lists all bundles
 * under such names, and compares files by their hash. Both conversions share one helper that
 * splits a name at '_', '.' and '/'; it drops the variants "hd" and "sd" for bundles only.
 */
#include "game/appflow/bundles/rules/bundle_names.h"

#include <algorithm>

#include "engine/base/letter_case.h"
#include "engine/device/data_folder.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "services/crypto.h"

namespace {

std::string JoinCapitalised(std::string_view name, bool dropVariants) {
    std::string joined;
    for (std::size_t begin = 0; begin < name.size();) {
        const std::size_t end = std::min(name.find_first_of("_./", begin), name.size());
        const std::string_view part = name.substr(begin, end - begin);
        // Steps over the separator. After the last part this is one past the size, which ends the
        // loop.
        begin = end + 1;
        if (dropVariants && (part == "hd" || part == "sd")) continue;
        for (std::size_t i = 0; i < part.size(); ++i) {
            // A part of two characters is raised whole, a longer one only at its front:
            // "ui/my_box" becomes "UIMYBox".
            const bool isRaised = i == 0 || part.size() == 2;
            joined += isRaised ? engine::UpperCase(part[i]) : part[i];
        }
    }
    return joined;
}

}  // namespace

std::map<std::string, std::string> BundleNames::All() {
    std::map<std::string, std::string> all;
    if (!BundleContents_QM::IsInstanceCreated()) return all;
    for (const std::string& name : BundleContents_QM::Instance()->AllBundleNames()) {
        // "ui/box.hd" and "ui/box.sd" share the key "UIBox" and the value "ui/box", so the
        // variants of a bundle leave one entry.
        all[BundleNameUtilities::BundleNameToVaraibleName(name)] = BundleNameUtilities::WithoutVariant(name);
    }
    return all;
}

std::string BundleNameUtilities::BundleNameToVaraibleName(std::string_view bundleName) {
    return JoinCapitalised(bundleName, true);
}

bool BundleNameUtilities::FilesAreEqual_Hash(const std::filesystem::path& first, const std::filesystem::path& second) {
    const auto one = engine::ReadFile(first), other = engine::ReadFile(second);
    // A file that can't be read equals nothing, not even itself.
    return one && other && services::Sha256(*one) == services::Sha256(*other);
}

std::string SpriteAtlasUtilities::AtlasNameToVaraibleName(std::string atlasName) {
    for (std::size_t at = 0; (at = atlasName.find("sa_", at)) != std::string::npos;) atlasName.erase(at, 3);
    return JoinCapitalised(atlasName, false);
}
