/*
 * Keeps one entry per content path and builds its template, scene or asset when it is first asked
 * for. Open lists the files without reading them; Load and LoadScene then mark the entry as begun,
 * put its path on m_building and build. While that stack isn't empty, a successful Find notes that
 * the file on top refers to the one found. Bundles hide and show entries through Reserve, Hold and
 * Release. An entry owns its assets but holds its templates as plain pointers, so Release and
 * Close destroy those by hand.
 */
#include "engine/content/content_files.h"

#include <algorithm>
#include <fstream>
#include <tuple>
#include <utility>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/content/content_format.h"
#include "engine/content/developer_files.h"
#include "engine/content/file_asset.h"
#include "engine/content/loading.h"
#include "engine/content/template_builder.h"
#include "engine/content/text_asset.h"

namespace engine {
namespace {

constexpr std::string_view sceneFolder = "scenes/";

bool IsScene(std::string_view path) {
    return path.starts_with(sceneFolder);
}

bool IsTextFile(std::string_view extension) {
    return extension == ".xml" || extension == ".txt" || extension == ".glsl";
}

bool IsPictureFile(std::string_view extension) {
    return extension == ".svg" || extension == ".png";
}

// The class that reads files with this extension itself; empty for the others.
std::string_view FileAssetClass(std::string_view extension) {
    constexpr std::pair<std::string_view, std::string_view> c_classes[] = {{".score", "AudioClip"},
                                                                           {".wav", "AudioClip"}};
    for (const auto& [known, className] : c_classes) {
        if (known == extension) return className;
    }
    return {};
}

// A file that doesn't open gets size 0, and the read then fails on the bad stream, so it ends in
// the error too. An empty file reads as empty text.
std::string TextOfFile(const FileSource& source) {
    if (source.bytes) return *source.bytes;
    std::ifstream file(source.path, std::ios::binary | std::ios::ate);
    std::string text(file ? static_cast<std::size_t>(file.tellg()) : 0, '\0');
    file.seekg(0);
    if (!file.read(text.data(), static_cast<std::streamsize>(text.size()))) throw Error("can't be read");
    return text;
}

const TypeInfo* ClassOfAsset(const ContentNode& node, Loading& loading) {
    const ContentNode& className = *node.Find("asset");
    const TypeInfo* const type = className.IsText() ? TypeRegistry::Find(className.Text()) : nullptr;
    if (type && type->IsA(TypeInfo::Of<Asset>()) && !type->IsAbstract()) return type;
    loading.Fault("no class of assets" + (className.IsText() ? " \"" + className.Text() + "\"" : ""));
    return nullptr;
}

}  // namespace

// Says which file is being built, while it lives.
class ContentFiles::Building {
public:
    explicit Building(std::string_view path) { Get().m_building.emplace_back(path); }
    ~Building() { Get().m_building.pop_back(); }
};

ContentFiles& ContentFiles::Get() {
    // Never destroyed: objects that end later may still refer to its assets.
    static ContentFiles& files = [&]() -> ContentFiles& {
        auto& made = *new ContentFiles;
        // A reset empties this one object instead of replacing it, so references from Get stay
        // good.
        OnReset([&made] {
            made.Close();
            made.m_findsDeveloperFiles = false;
        });
        return made;
    }();
    return files;
}

void ContentFiles::Open(const std::filesystem::path& folder) {
    Close();
    if (!std::filesystem::is_directory(folder)) throw Error("there is no content folder " + folder.string());
    // In canonical form the folder has no slash at its end, so size + 1 cuts exactly: from
    // "/game/content/units/footman.json" it takes 14 characters and leaves "units/footman.json";
    // then the extension goes.
    m_folder = std::filesystem::weakly_canonical(folder);
    constexpr auto c_withLinks = std::filesystem::directory_options::follow_directory_symlink;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(m_folder, c_withLinks)) {
        const std::string extension = entry.path().extension();
        if (!IsContent(extension)) continue;
        std::string path = entry.path().string().substr(m_folder.string().size() + 1);
        path.resize(path.size() - extension.size());
        Add(std::move(path), extension);
    }
}

// Two files may share a path. An ordinary one beats a developers' one, then the lesser extension
// wins: of "hero.png" and "hero.json" the second is kept and ".png" ends in otherExtension,
// whichever comes first.
void ContentFiles::Add(std::string path, std::string extension) {
    bool isDevelopers = path.starts_with(DeveloperFiles::c_folder);
    if (isDevelopers && !m_findsDeveloperFiles) return;
    if (isDevelopers) path.erase(0, DeveloperFiles::c_folder.size());
    File& file = m_files[std::move(path)];
    // The same one wins in whatever order the folder lists them.
    if (file.extension.empty() || std::tie(isDevelopers, extension) < std::tie(file.isDevelopers, file.extension)) {
        file.extension.swap(extension);
        std::swap(file.isDevelopers, isDevelopers);
    }
    if (!extension.empty()) file.otherExtension = std::move(extension);
}

// Templates go first, while the assets they may use still exist. m_findsDeveloperFiles stays as it
// is, since Open closes before Add reads it.
void ContentFiles::Close() {
    for (auto& [path, file] : m_files) {
        for (SceneObject* root : file.templates) DestroyNow(root);
    }
    m_folder.clear();
    m_files.clear();
    m_assets.clear();
    m_assetsInPlace.clear();
    m_references.clear();
    m_faults.clear();
    m_knownFaults.clear();
}

ContentFiles::File* ContentFiles::Find(std::string_view path) {
    const auto found = m_files.find(path);
    if (found == m_files.end() || !found->second.IsAtHand()) return nullptr;
    // Load gets here before it puts its own path on the stack, so the top is still the file that
    // refers: while "a" is built and loads "b", "b" goes into the set of "a", even if "b" was
    // loaded long before.
    if (!m_building.empty()) m_references[m_building.back()].insert(found->first);
    return &found->second;
}

bool ContentFiles::IsContent(std::string_view extension) {
    return extension == ".json" || IsTextFile(extension) || IsPictureFile(extension) ||
           !FileAssetClass(extension).empty();
}

bool ContentFiles::Has(std::string_view path) const {
    const auto found = m_files.find(path);
    return found != m_files.end() && found->second.IsAtHand();
}

std::string ContentFiles::FileName(std::string_view path) const {
    const auto found = m_files.find(path);
    if (found == m_files.end()) return std::string(path);
    const std::string_view above = found->second.isDevelopers ? DeveloperFiles::c_folder : "";
    return std::string(above).append(path).append(found->second.extension);
}

FileSource ContentFiles::SourceOf(std::string_view path) const {
    return {m_folder / FileName(path), m_files.find(path)->second.bytes};
}

void ContentFiles::Reserve(std::string_view path) {
    if (const auto found = m_files.find(path); found != m_files.end()) found->second.reserved = true;
}

void ContentFiles::Hold(std::string_view path) {
    if (const auto found = m_files.find(path); found != m_files.end()) found->second.held = true;
}

void ContentFiles::Hold(const std::string& path, std::string extension, std::string bytes) {
    Release(path);
    File& file = m_files[path];
    file.extension = std::move(extension);
    file.bytes = std::make_shared<const std::string>(std::move(bytes));
    file.reserved = file.held = true;
}

void ContentFiles::Release(std::string_view path) {
    const auto found = m_files.find(path);
    if (found == m_files.end()) return;
    File& file = found->second;
    for (SceneObject* root : std::exchange(file.templates, {})) DestroyNow(root);
    // m_assets holds plain pointers, so this one must leave before its asset is freed.
    if (file.asset) std::erase(m_assets, file.asset.get());
    file.asset = nullptr;
    file.assetsInPlace.clear();
    file.base = nullptr;
    // With begun cleared, the next Load builds the file anew.
    file.begun = file.held = false;
    // An entry with bytes from an archive exists only while it is held. Erasing it ends the life
    // of what file refers to, so this must come last.
    if (file.bytes) m_files.erase(found);
}

std::string ContentFiles::NameForPeople(std::string_view path) const {
    return (m_folder.filename() / (m_files.contains(path) ? FileName(path) : std::string(path) + ".json")).string();
}

void ContentFiles::Report(std::string fault) {
    // Known faults are forgotten only by Close, so building a released file again doesn't repeat
    // them.
    if (!m_knownFaults.insert(fault).second) return;
    if (!m_checking) Log(LogLevel::Error, fault);
    // Kept even when logged, so Check also returns the faults of earlier loads.
    m_faults.push_back(std::move(fault));
}

std::unique_ptr<ContentNode> ContentFiles::Read(std::string_view path) {
    try {
        auto node = std::make_unique<ContentNode>(ContentNode::Parse(TextOfFile(SourceOf(path))));
        if (!node->IsObject()) throw Error("expected an object: { ... }");
        return node;
    } catch (const std::exception& error) {
        Report(NameForPeople(path) + ": " + error.what());
        return nullptr;
    }
}

// Gives the parsed text without building the file, so begun is untouched. The node belongs to the
// entry and lasts until Release or Close. Scenes, files other than .json, and a template where an
// asset is wanted or the reverse give null.
const ContentNode* ContentFiles::Base(std::string_view path, bool isAsset) {
    File* const file = Find(path);
    if (!file || IsScene(path) || file->extension != ".json") return nullptr;
    if (!file->base) file->base = Read(path);
    return file->base && (file->base->Find("asset") != nullptr) == isAsset ? file->base.get() : nullptr;
}

Object* ContentFiles::Load(std::string_view path) {
    if (!Find(path) || IsScene(path)) return nullptr;
    const auto found = m_files.find(path);
    File& file = found->second;
    // Set before anything is read: files that refer to each other find what there is so far.
    if (!std::exchange(file.begun, true)) {
        const Building building(path);
        if (!file.otherExtension.empty()) {
            Report(NameForPeople(path) + ": a " + file.otherExtension + " file has the same path");
        }
        if (!FileAssetClass(file.extension).empty()) {
            MakeFileAsset(found->first, file);
        } else if (IsTextFile(file.extension)) {
            MakeTextAsset(found->first, file);
        } else if (IsPictureFile(file.extension)) {
            MakePicture(found->first, file);
        } else if (const auto node = Read(path)) {
            if (node->Find("asset")) {
                MakeAsset(found->first, *node, file);
            } else {
                TemplateBuilder(found->first).BuildTemplate(*node, file.templates);
            }
        }
    }
    // A failed file stays begun: it gives null, or what there is of it, without another read until
    // Release or Close.
    if (file.asset) return file.asset.get();
    return file.templates.empty() ? nullptr : file.templates.front();
}

void ContentFiles::MakeAsset(const std::string& path, const ContentNode& node, File& file) {
    // "./" means the asset itself. It is looked up when asked for, so it works once Keep has run.
    Loading loading(NameForPeople(path), [&file](std::string_view inside) -> Object* {
        return inside == "./" ? file.asset.get() : nullptr;
    });
    const TypeInfo* const type = ClassOfAsset(node, loading);
    if (!type) return;
    // Kept before its fields are read, since they may refer to "./" or to files that refer back to
    // this one.
    Keep(path, type->Create(), file);
    LoadAssetFields(*file.asset, node, loading);
    loading.RunAfterLoad(*file.asset);
}

Object* ContentFiles::MakeAssetInPlace(const ContentNode& node, Loading& loading) {
    const TypeInfo* const type = ClassOfAsset(node, loading);
    if (!type) return nullptr;
    // An asset made during a build goes with that file on Release; otherwise it lasts until Close.
    // Neither kind is put in m_assets.
    auto& owner = m_building.empty() ? m_assetsInPlace : m_files.at(m_building.back()).assetsInPlace;
    Object& asset = *owner.emplace_back(type->Create());
    LoadAssetFields(asset, node, loading);
    loading.RunAfterLoad(asset);
    return &asset;
}

// The base is applied first, so nearer values win: if C extends B and B extends A, the fields are
// set from A, then B, then C. Depth counts the steps up; at 16 another "extends" is a fault, and
// the node's own fields are still loaded.
void ContentFiles::LoadAssetFields(Object& asset, const ContentNode& node, Loading& loading, int depth) {
    constexpr int c_deepest = 16;  // deeper only in a circle
    if (const ContentNode* const path = node.Find("extends")) {
        const Loading::Place place(loading, "extends");
        const ContentNode* const base = path->IsText() ? Base(path->Text(), true) : nullptr;
        if (!base || depth == c_deepest) {
            loading.Fault(base ? "\"" + path->Text() + "\" extends itself" : "expected the path of an asset");
        } else {
            // With a Loading of its own, faults in the base name the base's file, while
            // m_findInside stays that of the asset being made.
            Loading ofBase(NameForPeople(path->Text()), loading.m_findInside);
            LoadAssetFields(asset, *base, ofBase, depth + 1);
        }
    }
    loading.LoadFields(asset.Type(), &asset, node, {"asset", "extends"});
}

void ContentFiles::MakeTextAsset(const std::string& path, File& file) {
    auto asset = TypeInfo::Of<TextAsset>().Create();
    static_cast<TextAsset&>(*asset).text = TextOfFile(SourceOf(path));
    Keep(path, std::move(asset), file);
}

void ContentFiles::MakePicture(const std::string& path, File& file) {
    Loading loading(NameForPeople(path), {});
    try {
        const PictureFile picture{SourceOf(path), m_checking};
        Keep(path, ContentFormat::Get().makeSprite(picture, loading), file);
    } catch (const std::exception& error) {
        loading.Fault(error.what());
    }
}

void ContentFiles::MakeFileAsset(const std::string& path, File& file) {
    try {
        const TypeInfo* const type = TypeRegistry::Find(FileAssetClass(file.extension));
        if (!type) throw Error("no class reads such a file");
        // Kept before reading, so a file that fails partway still gives its asset, with the fault
        // reported.
        Keep(path, type->Create(), file);
        // The cast isn't checked: each class named in FileAssetClass must derive from FileAsset.
        static_cast<FileAsset&>(*file.asset).ReadFile(SourceOf(path));
    } catch (const std::exception& error) {
        Report(NameForPeople(path) + ": " + error.what());
    }
}

void ContentFiles::Keep(const std::string& path, std::unique_ptr<Object> asset, File& file) {
    file.asset = std::move(asset);
    // "units/footman" gives "footman". Without a slash rfind gives npos, and npos + 1 is 0, so the
    // whole path is the name.
    file.asset->SetName(path.substr(path.rfind('/') + 1));
    m_assets.push_back(file.asset.get());
}

// An unreadable scene gives an empty list; null is only for a path that isn't at hand.
const std::vector<SceneObject*>* ContentFiles::LoadScene(std::string_view path) {
    File* const file = Find(path);
    if (!file) return nullptr;
    if (!std::exchange(file->begun, true)) {
        const Building building(path);
        if (const auto node = Read(path)) TemplateBuilder(std::string(path)).BuildScene(*node, file->templates);
    }
    return &file->templates;
}

std::vector<SceneObject*> ContentFiles::LoadedTemplates() const {
    std::vector<SceneObject*> all;
    for (const auto& [path, file] : m_files) all.insert(all.end(), file.templates.begin(), file.templates.end());
    return all;
}

std::vector<Object*> ContentFiles::LoadBelow(std::string_view folder) {
    std::vector<Object*> found;
    for (const std::string& path : PathsBelow(folder)) {
        if (Object* const object = Load(path)) found.push_back(object);
    }
    return found;
}

std::vector<std::string> ContentFiles::PathsBelow(std::string_view folder, Which which) const {
    std::vector<std::string> paths;
    // The map is sorted, so the paths that start with folder lie side by side from lower_bound on.
    // It is a plain prefix: "units" also matches "units2/tank", "units/" doesn't.
    for (auto file = m_files.lower_bound(folder); file != m_files.end() && file->first.starts_with(folder); ++file) {
        const File& one = file->second;
        // All includes files reserved for a bundle, held or not, but no developers' files; AtHand
        // takes those in and leaves out reserved ones that aren't held.
        const bool isWanted = which == Which::All ? !one.isDevelopers : one.IsAtHand();
        if (isWanted) paths.push_back(file->first);
    }
    return paths;
}

// Files begun earlier aren't built again; their faults are in m_faults already. Those reserved and
// not held are passed over, since Find doesn't give them.
std::vector<std::string> ContentFiles::Check() {
    m_checking = true;
    for (const auto& [path, file] : m_files) IsScene(path) ? void(LoadScene(path)) : void(Load(path));
    m_checking = false;
    return m_faults;
}

}  // namespace engine
