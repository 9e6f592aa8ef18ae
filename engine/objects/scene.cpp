#include "engine/objects/scene.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/content/content.h"
#include "engine/objects/object_life_inner.h"
#include "engine/time/clock.h"

namespace engine {

using Inner = ObjectLife::Inner;

namespace {

constexpr std::string_view persistingName = "PersistAcrossScenes";

// Something that was asked of a scene and is still to be done. An immediate load is done in the next frame; another
// first reads the content and then waits at 0.9 until it may go on.
class SceneRequest final : public AsyncOperation {
public:
    SceneRequest(std::string_view name, bool immediate, std::function<void()> finish)
        : m_name(name), m_immediate(immediate), m_finish(std::move(finish)) {}

    void Advance() {
        constexpr float read = 0.9f;
        if (!m_immediate && Progress() < read) {
            Content::LoadScene(m_name);
            SetProgress(read);
        } else if (m_immediate || AllowsActivation()) {
            m_finish();
            End();
        }
    }
    void End() { Finish(); }

    const std::string& Name() const { return m_name; }

private:
    std::string m_name;
    bool m_immediate;
    std::function<void()> m_finish;
};

struct Loaded {
    std::vector<std::unique_ptr<Scene>> scenes;
    std::vector<std::unique_ptr<Scene>> unloaded;  // until the objects that were in them are gone, too
    Scene* forNewObjects = nullptr;
    std::vector<std::shared_ptr<SceneRequest>> requests;
    std::vector<std::function<void()>> beforeFirstScene;
};

Loaded& TheLoaded() {
    return ProcessState<Loaded>();
}

std::shared_ptr<AsyncOperation> Request(std::string_view name, bool immediate, std::function<void()> finish) {
    return TheLoaded().requests.emplace_back(std::make_shared<SceneRequest>(name, immediate, std::move(finish)));
}

}  // namespace

std::vector<Ref<SceneObject>> Scene::Roots() const {
    return {m_roots.begin(), m_roots.end()};
}

// --- What is loaded

bool Scenes::Exists(std::string_view name) {
    return Content::HasScene(name);
}

Scene* Scenes::Find(std::string_view name) {
    for (const std::unique_ptr<Scene>& scene : All()) {
        if (scene->IsLoaded() && scene->Name() == name) return scene.get();
    }
    return nullptr;
}

std::vector<std::string> Scenes::LoadedNames() {
    std::vector<std::string> names;
    for (const std::unique_ptr<Scene>& scene : All()) {
        if (scene->IsLoaded() && scene->Name() != persistingName) names.push_back(scene->Name());
    }
    return names;
}

const std::vector<std::unique_ptr<Scene>>& Scenes::All() {
    return TheLoaded().scenes;
}

Scene& Scenes::Add(std::string_view name) {
    Scene& scene = *TheLoaded().scenes.emplace_back(std::make_unique<Scene>());
    scene.m_name = name;
    return scene;
}

Scene& Scenes::ForNewObjects() {
    Loaded& loaded = TheLoaded();
    if (loaded.forNewObjects) return *loaded.forNewObjects;
    // Before the first scene, or after the last single one was unloaded.
    for (const std::unique_ptr<Scene>& scene : loaded.scenes) {
        if (scene->IsLoaded() && scene->Name() != persistingName) return *(loaded.forNewObjects = scene.get());
    }
    loaded.forNewObjects = &Add("");
    loaded.forNewObjects->m_loaded = true;
    return *loaded.forNewObjects;
}

void Scenes::Persist(SceneObject& root) {
    if (root.Parent() || root.IsTemplate() || root.m_destroyed) return;
    Scene* persisting = Find(persistingName);
    if (!persisting) {
        persisting = &Add(persistingName);
        persisting->m_loaded = true;
    }
    if (root.m_scene == persisting) return;
    Inner::Detach(root);
    Inner::Attach(root, nullptr, persisting);
}

void Scenes::ForEachActive(const std::function<bool(Component&)>& visit) {
    for (const std::unique_ptr<Scene>& scene : All()) {
        for (const SceneObject* root : scene->m_roots) {
            if (root->IsActiveInHierarchy() && !root->VisitBelow(Inactive::Skip, visit)) return;
        }
    }
}

SceneObject* Scenes::FindObject(std::string_view name) {
    SceneObject* found = nullptr;
    ForEachActive([&](Component& component) {
        if (component.Name() == name) found = &component.sceneObject();
        return !found;
    });
    return found;
}

// --- Loading and unloading

void Scenes::BeforeFirstScene(std::function<void()> hook) {
    TheLoaded().beforeFirstScene.push_back(std::move(hook));
}

void Scenes::Load(std::string_view name, LoadSceneMode mode) {
    if (!Exists(name)) throw Error("there is no scene \"" + std::string(name) + "\"");
    Request(name, true, [name = std::string(name), mode] { Activate(name, mode); });
}

std::shared_ptr<AsyncOperation> Scenes::LoadAsync(std::string_view name, LoadSceneMode mode) {
    if (!Exists(name)) throw Error("there is no scene \"" + std::string(name) + "\"");
    return Request(name, false, [name = std::string(name), mode] { Activate(name, mode); });
}

std::shared_ptr<AsyncOperation> Scenes::UnloadAsync(std::string_view name) {
    if (!Find(name)) throw Error("the scene \"" + std::string(name) + "\" is not loaded");
    return Request(name, true, [name = std::string(name)] {
        if (Scene* const scene = Find(name)) Unload(*scene);
    });
}

void Scenes::Abandon(const std::shared_ptr<AsyncOperation>& load) {
    if (auto* const request = dynamic_cast<SceneRequest*>(load.get())) request->End();
}

void Scenes::FinishLoads() {
    Loaded& loaded = TheLoaded();
    loaded.unloaded.clear();
    const std::vector<std::shared_ptr<SceneRequest>> requests = loaded.requests;  // new ones wait for the next frame
    for (const std::shared_ptr<SceneRequest>& request : requests) {
        if (request->IsDone()) continue;
        // Whoever waits for one that raises an error goes on, too.
        if (!Guarded(nullptr, "scene \"" + request->Name() + "\"", [&] { request->Advance(); })) request->End();
    }
    std::erase_if(loaded.requests, [](const auto& request) { return request->IsDone(); });
}

void Scenes::Activate(const std::string& name, LoadSceneMode mode) {
    for (const std::function<void()>& hook : std::exchange(TheLoaded().beforeFirstScene, {})) {
        Guarded(nullptr, "before the first scene", hook);
    }
    const std::vector<SceneObject*> templates = Content::LoadScene(name);

    Scene& scene = Add(name);
    if (mode == LoadSceneMode::Single) {
        // Already the scene for new objects: whatever the old ones make in their last notices belongs here.
        TheLoaded().forNewObjects = &scene;
        UnloadAllBut(scene);
        Clock::MarkSceneLoaded();
    }

    Copies copies;
    const std::vector<SceneObject*> roots =
        Inner::CopyTrees(std::vector<const SceneObject*>(templates.begin(), templates.end()), copies);
    for (SceneObject* root : roots) Inner::Attach(*root, nullptr, &scene);
    Inner::RefreshActivity(roots);
    scene.m_loaded = true;
    Inner::Tell(Inner::AllActive(), "OnSceneLoaded", [&](Component& component) { component.OnSceneLoaded(scene); });
}

void Scenes::UnloadAllBut(const Scene& scene) {
    std::vector<Scene*> others;
    for (const std::unique_ptr<Scene>& other : All()) {
        if (other.get() != &scene && other->Name() != persistingName) others.push_back(other.get());
    }
    for (Scene* other : others) Unload(*other);
}

void Scenes::Unload(Scene& scene) {
    Loaded& loaded = TheLoaded();
    scene.m_loaded = false;
    if (loaded.forNewObjects == &scene) loaded.forNewObjects = nullptr;
    while (!scene.m_roots.empty()) DestroyNow(scene.m_roots.front());

    const auto place = std::ranges::find(loaded.scenes, &scene, &std::unique_ptr<Scene>::get);
    loaded.unloaded.push_back(std::move(*place));
    loaded.scenes.erase(place);
    Inner::Tell(Inner::AllActive(), "OnSceneUnloaded", [&](Component& component) { component.OnSceneUnloaded(scene); });
}

}  // namespace engine
