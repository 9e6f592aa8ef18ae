#pragma once

// What lies behind content.h: for the files of this folder only.

#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "engine/content/content.h"
#include "engine/content/content_node.h"
#include "engine/content/file_source.h"
#include "engine/objects/scene_object.h"

namespace engine {

class Loading;

// Every file of the content folder, with what was made of it so far, and what is wrong with them.
class ContentFiles {
public:
    static ContentFiles& Get();

    void Open(const std::filesystem::path& folder);
    void FindDeveloperFiles() { m_findsDeveloperFiles = true; }
    void Close();
    const std::filesystem::path& Folder() const { return m_folder; }

    Object* Load(std::string_view path);
    const std::vector<SceneObject*>* LoadScene(std::string_view path);  // null when there is no such file
    std::vector<Object*> LoadBelow(std::string_view folder);
    enum class Which { All, AtHand };  // all but the developers', which are always built in
    std::vector<std::string> PathsBelow(std::string_view folder, Which which = Which::AtHand) const;
    bool Has(std::string_view path) const;              // at hand: built in, or held by its bundle
    std::string FileName(std::string_view path) const;  // below the content folder, with its extension
    static bool IsContent(std::string_view extension);
    const std::vector<Object*>& LoadedAssets() const { return m_assets; }
    std::vector<SceneObject*> LoadedTemplates() const;  // and the roots of scenes

    // For bundles.
    void Reserve(std::string_view path);
    void Hold(std::string_view path);
    void Hold(const std::string& path, std::string extension, std::string bytes);
    void Release(std::string_view path);
    const std::map<std::string, std::set<std::string>>& References() const { return m_references; }
    bool IsChecking() const { return m_checking; }

    // The text of a template (or asset) that another one extends; null when there is none. Kept: others will extend it,
    // too.
    const ContentNode* Base(std::string_view path, bool isAsset = false);

    // An asset that is written where it is used, in place of a reference. None after a fault.
    Object* MakeAssetInPlace(const ContentNode& node, Loading& loading);

    void Report(std::string fault);  // each fault once, however many templates extend the file
    std::vector<std::string> Check();

    std::string NameForPeople(std::string_view path) const;  // "content/units/footman.json"

private:
    struct File {
        std::string extension;
        std::string otherExtension;                // of a second file with this path, which can't be reached
        bool isDevelopers = false;                 // it lies below devtools/
        bool reserved = false;                     // for a bundle
        bool held = false;                         // by its bundle, which is loaded
        std::shared_ptr<const std::string> bytes;  // from an archive; none: they lie in the folder
        bool begun = false;
        std::unique_ptr<Object> asset;
        std::vector<SceneObject*> templates;  // one, or the roots of a scene
        std::vector<std::unique_ptr<Object>> assetsInPlace;
        std::unique_ptr<ContentNode> base;

        bool IsAtHand() const { return held || !reserved; }
    };
    class Building;

    File* Find(std::string_view path);  // one that is at hand; notes that the file being built refers to it
    FileSource SourceOf(std::string_view path) const;
    std::unique_ptr<ContentNode> Read(std::string_view path);
    void MakeAsset(const std::string& path, const ContentNode& node, File& file);
    void LoadAssetFields(Object& asset, const ContentNode& node, Loading& loading, int depth = 0);
    void MakeTextAsset(const std::string& path, File& file);
    void MakePicture(const std::string& path, File& file);
    void MakeFileAsset(const std::string& path, File& file);
    void Keep(const std::string& path, std::unique_ptr<Object> asset, File& file);

    void Add(std::string path, std::string extension);

    std::filesystem::path m_folder;
    bool m_findsDeveloperFiles = false;
    std::map<std::string, File, std::less<>> m_files;      // by path below the folder, without extension
    std::vector<Object*> m_assets;                         // in the order of loading
    std::vector<std::unique_ptr<Object>> m_assetsInPlace;  // made while no file was being built
    std::vector<std::string> m_building;                   // each is loaded for the one before it
    std::map<std::string, std::set<std::string>> m_references;
    std::vector<std::string> m_faults;
    std::unordered_set<std::string> m_knownFaults;
    bool m_checking = false;  // the faults are asked for, so they don't go to the log as well
};

}  // namespace engine
