/*
 * Splits the open content into archives with a manifest, which are to be served, and a copy of the
 * files that lie in no bundle. PackBundles makes its checks before it touches the target, clears
 * an earlier pack, copies the built-in files and then writes an archive for each plan. That loop
 * also gathers the hashes for the manifest and the sizes for BundleMetadata, so both are written
 * after it.
 */
#include "game/appflow/bundles/rules/packing.h"

#include <algorithm>

#include "engine/content/asset_bundle.h"
#include "engine/content/developer_files.h"
#include "engine/device/data_folder.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "services/bundles/archive.h"
#include "services/bundles/manifest.h"
#include "services/json.h"

namespace {

namespace fs = std::filesystem;
using services::Json;

const fs::path c_listOfBundledFiles = "resources/" + std::string(BundleContents_QM::c_bundledFilesResource) + ".txt";

void RemoveEarlierPack(const PackedContent& pack) {
    // The list of bundled files is the mark of a pack. It lies in the content folder but speaks
    // for both, so a served folder without its content folder is refused as well.
    const bool isEarlierPack = fs::exists(pack.content / c_listOfBundledFiles);
    // Both folders are checked before either is removed, so a refusal leaves everything in place.
    for (const fs::path& folder : {pack.served, pack.content}) {
        if (fs::exists(folder) && !isEarlierPack) throw engine::Error(folder.string() + " is in the way");
    }
    fs::remove_all(pack.served);
    fs::remove_all(pack.content);
}

std::string ArchiveOf(const BundlePlan& plan) {
    engine::BundleFiles files;
    for (const std::string& path : plan.paths) {
        const std::string name = engine::ContentInventory::FileName(path);
        std::optional<std::string> bytes = engine::ReadFile(engine::Content::Folder() / name);
        if (!bytes) throw engine::Error(name + " can't be read");
        files[name] = std::move(*bytes);
    }
    std::string archive = services::WriteArchive(files);
    services::ReadArchive(archive);  // what no client would accept fails here
    return archive;
}

void CopyBuiltInFiles(const BundleContents_QM& contents, const fs::path& to) {
    const fs::path& from = engine::Content::Folder();
    // Linked folders are followed, so what they hold is copied as well.
    for (const auto& entry : fs::recursive_directory_iterator(from, fs::directory_options::follow_directory_symlink)) {
        const fs::path file = entry.path().lexically_relative(from);
        if (file.generic_string().starts_with(engine::DeveloperFiles::c_folder)) continue;
        // The rules know paths without extension. It is taken off a copy, because the file is
        // copied under its full name below.
        if (!entry.is_regular_file() || !contents.BundleOfFile(fs::path(file).replace_extension().string()).empty())
            continue;
        fs::create_directories((to / file).parent_path());
        fs::copy_file(entry.path(), to / file);
    }
}

std::string BundledPaths(const BundleContents_QM& contents) {
    std::string lines;
    for (const std::string& path : engine::ContentInventory::AllPaths()) {
        if (!contents.BundleOfFile(path).empty()) lines += path + "\n";
    }
    return lines;
}

}  // namespace

PackedContent PackBundles(const fs::path& folder, const std::string& address) {
    const BundleContents_QM* const contents = BundleContents_QM::Instance();
    if (!contents) throw engine::Error("there is no resource \"BundleContents\"");
    if (fs::exists(engine::Content::Folder() / c_listOfBundledFiles))
        throw engine::Error("the content is packed already");
    // The empty last part gives both paths a closing separator: "/a/content2" isn't taken to lie
    // inside "/a/content", but "/a/content" itself is. The target may not exist yet, hence the
    // weak form of canonical().
    if ((fs::weakly_canonical(folder) / "").string().starts_with((engine::Content::Folder() / "").string()))
        throw engine::Error(folder.string() + " lies inside the content");

    PackedContent pack{folder / "bundles", folder / "content", contents->Plans().size()};
    RemoveEarlierPack(pack);
    // Written before anything else, so that a pack that breaks off halfway still bears its mark
    // and the next run can replace it. The copy below can't run into this file, as content that
    // has one was refused above.
    engine::WriteFileSafely(pack.content / c_listOfBundledFiles, BundledPaths(*contents));
    CopyBuiltInFiles(*contents, pack.content);

    // The HTTP sources put the same platform folder into their addresses, so an archive is found
    // at the served address, the platform and the bundle's name.
    const fs::path archives = pack.served / AssetBundles::Utility::GetPlatformName();
    services::AssetBundleManifest manifest(
        contents->AllBundleNames(), [&](const std::string& bundle) { return contents->FindDependencies(bundle); });
    Json sizes = Json::Array();
    for (const BundlePlan& plan : contents->Plans()) {
        // Checked before the name becomes part of a file's path.
        if (!services::AssetBundleManifest::IsBundleName(plan.name))
            throw engine::Error("\"" + plan.name + "\" is no name for a bundle");
        const std::string archive = ArchiveOf(plan);
        engine::WriteFileSafely(archives / plan.name, archive);
        manifest.SetAssetBundleHash(plan.name, services::ArchiveHash(archive));
        sizes.Add(Json::Object({{"m_bundleName", plan.name}, {"m_bundleSizeInBytes", archive.size()}}));
        pack.bytes += std::ssize(archive);
    }
    engine::WriteFileSafely(archives / BundleContents_QM::c_manifestBundleName, manifest.ToText());
    // This file and the next must follow the copy: copy_file() raises an error when its target
    // exists, so content that has files of these names would stop the packing.
    engine::WriteFileSafely(pack.content / "resources/BundleMetadata.json",
                            Json::Object({{"asset", "BundleMetadata"}, {"m_bundles", sizes}}).ToText());
    engine::WriteFileSafely(
        pack.content / "settings/BundleSource.json",
        Json::Object({{"asset", "AssetBundleSource_GenericHTTP"}, {"m_genericCdnUrl", address}}).ToText());
    return pack;
}
