/*
 * Enters the bundle manager, the four bundle sources and the two bundle content classes in the
 * engine's type registry under the game assembly's module name, and adds the bundle check to the
 * content checks.
 */
#include "game/appflow/bundles/bundle_types.h"

#include "engine/content/content_checks.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_checks.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/bundles/rules/bundle_metadata.h"
#include "game/core/core_types.h"
#include "game/core/utilities/reflection_helper.h"

void RegisterBundleTypes() {
    using engine::TypeRegistry;
    // The core types are registered before the game module begins, so the additions below directly
    // follow its opening.
    QM::RegisterCoreTypes();
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<AssetBundles::AssetBundleManager>();
    TypeRegistry::Add<AssetBundleSource_AmazonS3>();
    TypeRegistry::Add<AssetBundleSource_GenericHTTP>();
    TypeRegistry::Add<AssetBundleSource_LocalDevServer>();
    TypeRegistry::Add<AssetBundleSource_PackagedAssets>();
    TypeRegistry::Add<BundleContents>();
    TypeRegistry::Add<BundleMetadata>();
    engine::ContentChecks::Add(CheckBundles);
}
