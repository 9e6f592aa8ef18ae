#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/scene_object.h"
#include "engine/time/async_operation.h"

namespace engine {

enum class LoadSceneMode { Single, Additive };

// A set of root objects that were loaded together and go together.
class Scene {
public:
    const std::string& Name() const { return m_name; }
    bool IsLoaded() const { return m_loaded; }
    std::vector<Ref<SceneObject>> Roots() const;

private:
    friend class Scenes;
    friend class ObjectLife;
    friend class SceneObject;
    std::string m_name;
    bool m_loaded = false;
    std::vector<SceneObject*> m_roots;
};

// The loaded scenes. A scene's objects are all created before any of them is started.
class Scenes {
public:
    // Complete in the next frame. Raises an error when there is no such scene in the content.
    static void Load(std::string_view name, LoadSceneMode mode = LoadSceneMode::Single);
    // Spread over frames. With activation held back it stands at progress 0.9 until that is allowed.
    static std::shared_ptr<AsyncOperation> LoadAsync(std::string_view name, LoadSceneMode mode = LoadSceneMode::Single);
    static std::shared_ptr<AsyncOperation> UnloadAsync(std::string_view name);
    // Held or not: the scene won't come, and the load is done. Nothing for one that was done before.
    static void Abandon(const std::shared_ptr<AsyncOperation>& load);

    static std::vector<std::string> LoadedNames();            // in load order, without that of the persisting objects
    static bool Exists(std::string_view name);                // in the content
    static Scene* Find(std::string_view name);                // loaded, or none
    static Scene& ForNewObjects();                            // the one last loaded as a single one
    static const std::vector<std::unique_ptr<Scene>>& All();  // in load order

    // The object survives single loads, in the scene "PersistAcrossScenes". Ignored for an object with a parent.
    static void Persist(SceneObject& root);

    // Active components of a class or interface in the loaded scenes, persisting objects included, in load order and
    // depth first.
    template <class T>
    static T* FindFirst();
    template <class T>
    static std::vector<T*> FindAll();
    static SceneObject* FindObject(std::string_view name);  // the first active object of that name

    // Run once, before the first scene loads.
    static void BeforeFirstScene(std::function<void()> hook);

    static void ForEachActive(const std::function<bool(Component&)>& visit);  // until it answers false

private:
    friend class ObjectLife;
    static void FinishLoads();  // a step of each frame
    static void Activate(const std::string& name, LoadSceneMode mode);
    static void Unload(Scene& scene);
    static void UnloadAllBut(const Scene& scene);
    static Scene& Add(std::string_view name);
};

}  // namespace engine

#include "engine/objects/scene_impl.h"
