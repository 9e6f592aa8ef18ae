/*
 * Resolves a record to an asset in one of three places: the resources folder, a bundle, or a file
 * that is built in. The untyped Load and LoadASync choose among them and keep the result in
 * m_object, so it is not loaded again. A record with "file" for its bundle is settled by
 * IsBuiltInFile, which may rewrite the bundle's name. Only LoadASync holds a bundle reference,
 * which UnLoad gives back.
 */
#include "game/core/services/asset_resource.h"

#include <algorithm>

#include "engine/content/asset_bundle.h"

namespace QM {

AssetResource AssetResource::InBundle(std::string bundle, const std::string& asset) {
    AssetResource resource;
    resource.Set(asset, asset);  // the same file, whichever bundle it lies in
    resource.m_assetBundleName = std::move(bundle);
    return resource;
}

void AssetResource::Describe(engine::TypeBuilder<AssetResource>& type) {
    type.Record("AssetResource");
    ENGINE_FIELDS(m_sourceGUID, m_resourcePath, m_fullAssetPath, m_inResourcePath, m_assetBundleName);
}

void AssetResource::LoadShort(const engine::ContentNode& node, engine::Loading& loading) {
    if (!node.IsText()) return loading.Fault("expected the path of a resource");
    *this = {};
    const std::string& text = node.Text();
    if (text.empty()) return;
    const std::size_t colon = text.find(':');
    m_inResourcePath = colon == text.npos;
    m_assetBundleName = m_inResourcePath ? "" : text.substr(0, colon);
    // Without a colon npos + 1 wraps to 0 and the whole text is the path; "store:DLG_Offer" gives
    // the bundle "store" and the path "DLG_Offer".
    m_resourcePath = text.substr(colon + 1);
    m_sourceGUID = m_resourcePath;
    m_fullAssetPath = m_inResourcePath ? "resources/" + text : m_resourcePath;
    if (m_inResourcePath && !engine::Content::Has(m_fullAssetPath)) loading.Fault("no resource \"" + text + "\"");
    // Only a check has every file at hand.
    if (m_assetBundleName == c_file && engine::ContentInventory::IsBeingChecked() &&
        !engine::Content::Has(m_resourcePath))
        loading.Fault("no \"" + text + "\"");
}

// Asks the bundles where a "file" record lies. Once a bundle is found its name replaces "file", so
// later calls stop at the first test.
bool AssetResource::IsBuiltInFile() {
    if (m_assetBundleName != c_file) return false;
    std::string bundle = BundleDelivery::Get().BundleOfFile(m_resourcePath);
    if (bundle.empty()) return true;
    m_assetBundleName = std::move(bundle);
    return false;
}

std::string AssetResource::AssetName() const {
    const std::size_t folder = m_resourcePath.find_last_of("/\\");
    const std::string file = folder == std::string::npos ? m_resourcePath : m_resourcePath.substr(folder + 1);
    // "Dialogs/DLG_Info.prefab" gives "DLG_Info". Without a dot rfind answers npos, and the name
    // stays whole.
    return file.substr(0, file.rfind('.'));
}

void AssetResource::Set(std::string guid, std::string path) {
    m_sourceGUID = std::move(guid);
    m_resourcePath = std::move(path);
}

engine::Object* AssetResource::Load() {
    if (!m_object && IsBuiltInFile()) {
        m_object = engine::Content::Load(m_resourcePath);
    } else if (!m_object) {
        m_object = m_inResourcePath ? engine::Resources::Load<engine::Object>(m_resourcePath)
                                    : BundleDelivery::Get().LoadAssetSync(m_assetBundleName, AssetName());
    }
    return m_object.Get();
}

engine::Object* AssetResource::Instantiate() {
    engine::Object* asset = Load();
    const bool isCopied = dynamic_cast<engine::SceneObject*>(asset) || dynamic_cast<engine::Component*>(asset);
    return isCopied ? &engine::Instantiate(*asset) : asset;
}

// From the bundle that the record names. One that moved is found again among the bundled audio controllers.
std::shared_ptr<AssetBundles::AssetBundleLoadAssetOperation> AssetResource::StartBundleLoad() {
    BundleDelivery& bundles = BundleDelivery::Get();
    const std::vector<std::string>& names = bundles.AllBundleNamesInManifest();
    if (std::find(names.begin(), names.end(), m_assetBundleName) == names.end()) {
        const std::vector<AssetResource>& controllers = bundles.BundledAudioControllers();
        const auto moved = std::find_if(controllers.begin(), controllers.end(), [&](const AssetResource& controller) {
            // The GUID can still match when the bundle's name does not; the new name is kept, so
            // the next load finds it directly.
            return controller.m_sourceGUID == m_sourceGUID;
        });
        if (moved == controllers.end()) return nullptr;
        m_assetBundleName = moved->m_assetBundleName;
    }
    return bundles.LoadAssetAsync(m_assetBundleName, AssetName(), true);
}

// Reports completion even when nothing was found: whoever waits must look at the asset, not only
// at LoadAsyncComplete.
engine::Routine AssetResource::LoadASync() {
    m_loadAsyncComplete = false;
    if (!m_object && m_inResourcePath) {
        const std::shared_ptr<engine::ResourceRequest> request = engine::Resources::LoadAsync(m_resourcePath);
        co_await std::static_pointer_cast<engine::AsyncOperation>(request);
        m_object = request->Asset();
    } else if (!m_object && IsBuiltInFile()) {
        co_await engine::NextFrame{};
        Load();
    } else if (!m_object) {
        const auto operation = StartBundleLoad();
        if (operation) {
            // Taken before the wait, so UnLoad can give the bundle back even while the load is
            // still running.
            m_assetBundleRef = operation->GetAssetBundleReference();
            co_await std::static_pointer_cast<engine::AsyncOperation>(operation);
            m_object = operation->GetAsset();  // stays empty when the bundle lacks the asset
        }
        co_await engine::NextFrame{};
    }
    m_loadAsyncComplete = true;
    co_yield m_object;
    co_await engine::NextFrame{};
}

void AssetResource::UnLoad() {
    // The reference is emptied as it is handed over, so a second UnLoad does not release it twice.
    if (m_assetBundleRef) BundleDelivery::Get().ReleaseBundleReference(std::exchange(m_assetBundleRef, nullptr));
    m_object = nullptr;
}

}  // namespace QM
