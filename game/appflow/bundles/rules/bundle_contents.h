#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/appflow/bundles/rules/bundle_rule.h"
#include "game/appflow/bundles/rules/sources.h"
#include "game/core/services/asset_resource.h"

namespace engine {
class Sprite;
}

// Bundles that are downloaded together, from one source.
struct BundleGroup {
    static void Describe(engine::TypeBuilder<BundleGroup>& type);

    const std::string& GroupName() const { return m_groupName; }
    const std::vector<std::string>& Bundles() const { return m_bundles; }
    const std::vector<std::string>& PermittedDependencyGroupNames() const { return m_permittedDependencyGroupNames; }
    const AssetBundleSource* GetActiveSource() const;
    bool Validate(std::vector<std::string>& errors) const;  // adds what is wrong; true when nothing is

    std::string m_groupName;
    engine::Ref<AssetBundleSource> m_source;
    std::vector<std::string> m_bundles;
    std::vector<std::string> m_permittedDependencyGroupNames;
};

// What a player needs at one stage of the game.
struct DownloadPhase {
    static void Describe(engine::TypeBuilder<DownloadPhase>& type);
    bool Validate(std::vector<std::string>& errors) const;

    std::string m_phaseId;
    std::vector<std::string> m_bundleGroupsRequired;  // in content "*" stands for all, "+init" for those of that phase
};

// The resource "BundleContents": the rules that divide the content into bundles, and all that follows from them and
// from the names of the files. See docs/bundles.md.
class BundleContents_QM : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<BundleContents_QM>& type);
    static constexpr const char* c_manifestBundleName = "_manifest_";
    // Of packed content, whose folder lacks them: a resource with the bundled files' paths, one a line.
    static constexpr const char* c_bundledFilesResource = "BundledFiles";

    static BundleContents_QM* Instance();  // none when the resource is missing
    static bool IsInstanceCreated() { return Instance() != nullptr; }
    static bool IsOneBigBuild();

    const AssetBundleSource* OneBigBuildSource() const { return m_oneBigBuildSource.Get(); }
    const AssetBundleSource* ManifestSource() const { return m_manifestSource.Get(); }
    const std::string& TimeStamp() const { return m_bundleTimestamp; }
    const std::string& VersionString() const { return m_bundleVersion; }
    const std::vector<BundleGroup>& BundleGroups() const { return m_bundleGroups; }
    const std::vector<DownloadPhase>& DownloadPhases() const { return m_downloadPhases; }

    const std::vector<QM::AssetResource>& BundledAudioControllers() const { return m_bundledAudioControllers; }
    const QM::AssetResource* FindBundledAudioController(const std::string& prefix) const;
    const QM::AssetResource* FindBundledMusicStore(const std::string& prefix) const;

    std::vector<std::string> GetAllBundleGroupNames() const;
    std::vector<const AssetBundleSource*> GetAllSources() const;
    const BundleGroup* GetBundleGroupFromBundle(std::string_view bundleName) const;
    const AssetBundleSource* GetActiveSourceForBundle(std::string_view bundleName) const;  // none: it is in no group
    std::string GetBundleURL(const std::string& bundleName) const;                         // then empty
    const std::vector<std::string>& GetAllAssetBundlesWithVariant() const { return m_cachedBundlesWithVariant; }

    const std::vector<BundlePlan>& Plans() const { return m_plans; }
    const BundlePlan* FindPlan(std::string_view bundleName) const;
    std::vector<std::string> AllBundleNames() const;
    std::string BundleOfFile(std::string_view path) const;  // empty: it is built in
    // The bundles whose files' paths are written in this one's. It looks into the content folder.
    std::vector<std::string> FindDependencies(const std::string& bundleName) const;

    bool ClearAllCachedBundlesOnUpdate = false;

protected:
    virtual void List(const BundlePlan& plan);  // enters a bundle and its files into the lists
    static const QM::AssetResource* FindAsset(const std::vector<QM::AssetResource>& list, std::string_view assetName);

private:
    void ApplyRules();
    void JoinGroup(const BundlePlan& plan);
    void ExpandPhases();

    engine::Ref<AssetBundleSource> m_oneBigBuildSource;
    engine::Ref<AssetBundleSource> m_manifestSource;  // also that of every group that isn't written out
    std::vector<BundleGroup> m_bundleGroups;
    std::vector<DownloadPhase> m_downloadPhases;
    std::vector<std::string> m_builtIn;
    std::vector<BundleRule> m_rules;
    std::string m_bundleTimestamp;
    std::string m_bundleVersion;

    std::vector<BundlePlan> m_plans;
    std::map<std::string, std::string, std::less<>> m_bundleOfFile;
    std::map<std::string, std::size_t, std::less<>> m_groupOfBundle;
    std::vector<QM::AssetResource> m_bundledAudioControllers;
    std::vector<QM::AssetResource> m_bundledMusicStores;
    std::vector<std::string> m_cachedBundlesWithVariant;
};

// The game's own lists: where units, pictures and atlases lie.
class BundleContents : public BundleContents_QM {
public:
    static void Describe(engine::TypeBuilder<BundleContents>& type);
    static BundleContents* Instance() { return dynamic_cast<BundleContents*>(BundleContents_QM::Instance()); }

    struct BundledUnit {
        std::string m_bundleName;
        std::string m_unitId;
    };

    const std::vector<std::string>& BundlesNotRequiredInFrontend() const { return m_bundlesNotRequiredInFrontend; }
    const std::vector<QM::AssetResource>& BundledLoadingScreens() const { return m_bundledLoadingScreens; }
    const std::vector<QM::AssetResource>& BundledShopArt() const { return m_bundledShopArt; }
    const std::vector<QM::AssetResource>& BundledSpriteAtlases() const { return m_bundledSpriteAtlases; }
    const std::vector<BundledUnit>& BundledUnitsInGame() const { return m_bundledUnitsInGame; }
    const std::vector<BundledUnit>& BundledUnitsFrontEnd() const { return m_bundledUnitsFrontEnd; }

    const BundledUnit* FindBundleForUnitInGame(std::string_view unitId) const;
    const BundledUnit* FindBundleForUnitFrontEnd(std::string_view unitId) const;
    bool IsInGameUnitBundled(std::string_view unitId) const { return FindBundleForUnitInGame(unitId) != nullptr; }

    // Empty when there is no such asset.
    std::string GetShopArtBundleFromAsset(std::string_view assetName) const;
    std::string GetSpriteAtlasBundleNameFromAsset(std::string_view assetName) const;
    std::string GetLoadingScreenBundleFromAsset(std::string_view assetName) const;
    // Its bundle must be loaded.
    engine::Sprite* GetSpriteFromAtlasInBundle(const std::string& atlasName, std::string_view assetName) const;

private:
    void List(const BundlePlan& plan) override;
    static std::string BundleOfAsset(const std::vector<QM::AssetResource>& list, std::string_view assetName);

    std::vector<std::string> m_bundlesNotRequiredInFrontend;
    std::vector<QM::AssetResource> m_bundledLoadingScreens;
    std::vector<QM::AssetResource> m_bundledShopArt;
    std::vector<QM::AssetResource> m_bundledSpriteAtlases;
    std::vector<BundledUnit> m_bundledUnitsInGame;
    std::vector<BundledUnit> m_bundledUnitsFrontEnd;
};
