/*
 * The public ways into the content, all served by one store of files. Names are turned into store
 * paths first: slashes are made uniform, and scenes and resources get the folder they lie below.
 * Most calls then return what the store gives, but a missing scene raises an error, and an
 * asynchronous load is handed to the loop.
 */
#include "engine/content/content.h"

#include <algorithm>

#include "engine/content/content_files.h"
#include "engine/content/developer_files.h"
#include "engine/time/loop.h"

namespace engine {
namespace {

std::string WithForwardSlashes(std::string_view path) {
    std::string normal(path);
    std::ranges::replace(normal, '\\', '/');
    return normal;
}

// For example, "ui\icon" becomes "resources/ui/icon".
std::string ResourcePath(std::string_view path) {
    return "resources/" + WithForwardSlashes(path);
}

std::string ScenePath(std::string_view name) {
    return "scenes/" + WithForwardSlashes(name);
}

class ResourceLoad final : public ResourceRequest {
public:
    void Complete(Object* asset) {
        // Set before Finish, so that whoever learns of the end finds the asset in place.
        m_asset = asset;
        Finish();
    }
};

}  // namespace

void Asset::Describe(TypeBuilder<Asset>& type) {
    type.Class<Object>("Asset");
}

void Content::Open(const std::filesystem::path& folder) {
    ContentFiles::Get().Open(folder);
}

void DeveloperFiles::Find() {
    ContentFiles::Get().FindDeveloperFiles();
}

const std::filesystem::path& Content::Folder() {
    return ContentFiles::Get().Folder();
}

std::vector<std::string> Content::Check() {
    return ContentFiles::Get().Check();
}

Object* Content::Load(std::string_view path) {
    return ContentFiles::Get().Load(WithForwardSlashes(path));
}

bool Content::Has(std::string_view path) {
    return ContentFiles::Get().Has(WithForwardSlashes(path));
}

std::vector<std::string> Content::Paths(std::string_view folder) {
    std::string start = WithForwardSlashes(folder);
    // The slash keeps "ui" from also matching "uikit/icon". An empty folder stays empty and so
    // limits nothing.
    if (!start.empty() && !start.ends_with('/')) start += '/';
    return ContentFiles::Get().PathsBelow(start);
}

const std::vector<SceneObject*>& Content::LoadScene(std::string_view name) {
    const auto* const roots = ContentFiles::Get().LoadScene(ScenePath(name));
    if (!roots) throw Error("there is no scene \"" + std::string(name) + "\"");
    return *roots;
}

bool Content::HasScene(std::string_view name) {
    return ContentFiles::Get().Has(ScenePath(name));
}

Object* Resources::LoadObject(std::string_view path) {
    return ContentFiles::Get().Load(ResourcePath(path));
}

std::vector<Object*> Resources::LoadFolder(std::string_view folder) {
    std::string path = ResourcePath(folder);
    // An empty folder already gives "resources/", which needs no second slash.
    if (!path.ends_with('/')) path += '/';
    return ContentFiles::Get().LoadBelow(path);
}

const std::vector<Object*>& Resources::Loaded() {
    return ContentFiles::Get().LoadedAssets();
}

std::shared_ptr<ResourceRequest> Resources::LoadAsync(std::string_view path) {
    auto load = std::make_shared<ResourceLoad>();
    // The path is copied, since the caller's text may be gone when this runs; the captured pointer
    // keeps the request alive until then. The file is loaded within the delivery, and a null
    // result completes the request too.
    Loop::Deliver([load, path = std::string(path)] { load->Complete(LoadObject(path)); });
    return load;
}

}  // namespace engine
