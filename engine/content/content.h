#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/object.h"
#include "engine/time/async_operation.h"
#include "engine/types/type_info.h"

namespace engine {

class SceneObject;

// A data file's object: settings, curves, collections, and whatever is shown and heard (textures, materials, clips).
// Described like a component; shared by all who refer to it.
class Asset : public Object {
public:
    static void Describe(TypeBuilder<Asset>& type);
    // What its file stands for as well, where this class is not the one asked for: a picture's texture.
    virtual Asset* Contained() const { return nullptr; }
};

// The project's content: text files under one folder, found by path without extension.
//   resources/...   what code asks for by path        scenes/NAME   scenes        anything else: reached by reference
class Content {
public:
    // Where the programs find content/: the setting CORVANE_CONTENT, where `cmake --install` puts it, beside the
    // program or above it, or the source tree.
    static std::filesystem::path DefaultFolder();
    static void Open(const std::filesystem::path& folder = DefaultFolder());  // forgets what was loaded before
    static const std::filesystem::path& Folder();

    // Loads every file and returns the faults, each with file, place and name. Empty: all is well.
    static std::vector<std::string> Check();

    // The template or asset in that file, loaded on first use and then kept; none when missing. `path` is relative to
    // the content folder. A file with faults loads as far as it can; its faults go to the log.
    static Object* Load(std::string_view path);
    static bool Has(std::string_view path);
    // The paths of all files in a folder and below, in the order of their names; "" is the whole content.
    static std::vector<std::string> Paths(std::string_view folder);

    // scenes/NAME: its root objects as templates. Raises an error when there is no such scene.
    static const std::vector<SceneObject*>& LoadScene(std::string_view name);
    static bool HasScene(std::string_view name);
};

class ResourceRequest : public AsyncOperation {
public:
    Ref<Object> Asset() const { return m_asset; }

protected:
    Ref<Object> m_asset;
};

// The resources folder: what code loads by path. "/" and "\" are the same.
class Resources {
public:
    // None when missing or of another class. For a component class: that component on the template's root.
    template <class T>
    static T* Load(std::string_view path);
    // Every resource of the class in the folder and below, by path.
    template <class T>
    static std::vector<T*> LoadAll(std::string_view folder);
    static std::shared_ptr<ResourceRequest> LoadAsync(std::string_view path);
    // An asset that is already loaded, by class and name.
    template <class T>
    static T* FindLoaded(std::string_view name);
    // Every loaded asset of the class.
    template <class T>
    static std::vector<T*> AllLoaded();

private:
    static Object* LoadObject(std::string_view path);
    static std::vector<Object*> LoadFolder(std::string_view folder);
    static const std::vector<Object*>& Loaded();
};

}  // namespace engine

#include "engine/content/content_impl.h"
