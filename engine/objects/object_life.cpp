#include "engine/objects/object_life.h"

#include <algorithm>

#include "engine/base/reset.h"
#include "engine/objects/object_life_inner.h"
#include "engine/objects/scene.h"
#include "engine/time/clock.h"

namespace engine {
namespace {

// Everybody who overrides one of the notices of a frame, in the order of their turns. Who has none any more is passed
// over until the next frame sorts the list out, so that it never changes while it is walked.
struct Turns {
    bool NoticeSet::*wanted;
    std::vector<Component*> components;
};

struct Life {
    std::vector<Component*> waiting;  // enabled since the last started notices
    Turns updates{&NoticeSet::update, {}};
    Turns animations{&NoticeSet::animate, {}};
    Turns lateUpdates{&NoticeSet::lateUpdate, {}};

    std::vector<Ref<Object>> leaving;
    std::vector<std::unique_ptr<Object>> ended;
    std::unordered_map<const Object*, std::unique_ptr<Object>> ownAssets;
    std::vector<Ref<SceneObject>> ownTemplates;
    std::uint32_t componentsMade = 0;
};

// Never destroyed: components that are left at the end of the process may need what went before them.
Life& TheLife() {
    static Life* const life = [] {
        Scenes::All();  // there first, so reset last: objects go before their scenes
        OnReset(ObjectLife::Inner::Reset);
        return new Life;
    }();
    return *life;
}

}  // namespace

// --- Making

SceneObject& ObjectLife::Inner::MakeObject(std::string name) {
    auto& object = static_cast<SceneObject&>(*TypeInfo::Of<SceneObject>().Create().release());
    object.SetName(std::move(name));
    return object;
}

void ObjectLife::Inner::ExpectPresent(const SceneObject* object) {
    if (object && !Ref<const SceneObject>(object)) throw AbsentReference("\"" + object->Name() + "\" was destroyed");
}

Component& ObjectLife::Inner::MakeComponent(SceneObject& object, const TypeInfo& type) {
    ExpectPresent(&object);
    const bool isTransform = type.IsA(TypeInfo::Of<Transform>()) && !object.m_components.empty();
    if (isTransform && object.transform().Type().IsA(type)) return object.transform();

    std::unique_ptr<Object> made = type.Create();
    auto* const component = dynamic_cast<Component*>(made.get());
    if (!component) throw Error(type.FullName() + " is no component");
    made.release();
    component->m_sceneObject = &object;
    const std::uint32_t priority = static_cast<std::uint32_t>(type.UpdatePriority()) ^ 0x80000000u;  // negative first
    component->m_turn = std::uint64_t{priority} << 32 | ++TheLife().componentsMade;

    if (!isTransform) {
        object.m_components.push_back(component);
        return *component;
    }
    Transform& before = object.transform();
    static_cast<Transform*>(component)->TakeLocalValues(before);
    object.m_components.front() = component;
    EndComponent(before);
    return *component;
}

SceneObject& ObjectLife::NewTemplateObject(std::string name) {
    SceneObject& object = Inner::MakeObject(std::move(name));
    Inner::MakeComponent(object, TypeInfo::Of<Transform>());
    return object;
}

SceneObject& ObjectLife::NewOwnTemplate(std::string name) {
    SceneObject& object = NewTemplateObject(std::move(name));
    TheLife().ownTemplates.emplace_back(object);
    return object;
}

Component& ObjectLife::AddTemplateComponent(SceneObject& object, const TypeInfo& type) {
    return Inner::MakeComponent(object, type);
}

void ObjectLife::SetTemplateParent(SceneObject& child, SceneObject& parent) {
    Inner::Detach(child);
    Inner::Attach(child, &parent, nullptr);
}

Object& ObjectLife::Own(std::unique_ptr<Object> asset) {
    Object& owned = *asset;
    TheLife().ownAssets.emplace(&owned, std::move(asset));
    return owned;
}

// --- Place in the hierarchy

void ObjectLife::Inner::Attach(SceneObject& object, SceneObject* parent, Scene* scene) {
    object.m_parent = parent;
    object.m_scene = scene;
    if (std::vector<SceneObject*>* const siblings = object.Siblings()) siblings->push_back(&object);
    object.transform().ForgetWorld();
    const bool leaving = parent && parent->m_leaving;
    if (leaving != object.m_leaving) SetLeaving(object, leaving);
}

void ObjectLife::Inner::Detach(SceneObject& object) {
    std::vector<SceneObject*>* const siblings = object.Siblings();
    if (!siblings) return;
    const auto place = std::ranges::find(*siblings, &object);
    if (place != siblings->end()) siblings->erase(place);
}

void ObjectLife::Inner::CollectComponents(const SceneObject& object, ComponentList& found) {
    found.insert(found.end(), object.m_components.begin(), object.m_components.end());
    for (const SceneObject* child : object.m_children) CollectComponents(*child, found);
}

// --- Activity

void ObjectLife::Inner::RefreshActivity(SceneObject& object) {
    SceneObject* const one = &object;
    RefreshActivity({&one, 1});
}

void ObjectLife::Inner::RefreshActivity(std::span<SceneObject* const> objects) {
    ComponentList activated, deactivated;
    for (SceneObject* object : objects) {
        const bool underActive = object->m_parent ? object->m_parent->m_activeInHierarchy : object->m_scene != nullptr;
        const bool active = object->m_active && underActive;
        if (active == object->m_activeInHierarchy) continue;
        SetActiveInHierarchy(*object, active, active ? activated : deactivated);
    }
    Wake(activated);
    Sleep(deactivated);
}

void ObjectLife::Inner::SetActiveInHierarchy(SceneObject& object, bool active, ComponentList& changed) {
    object.m_activeInHierarchy = active;
    changed.insert(changed.end(), object.m_components.begin(), object.m_components.end());
    for (SceneObject* child : object.m_children) {
        if (child->m_active) SetActiveInHierarchy(*child, active, changed);
    }
}

void ObjectLife::Inner::Wake(std::span<Component* const> components) {
    if (components.empty()) return;
    // Any of these notices may switch off, move or destroy those that come after it. What is made under an object that
    // was being destroyed already still works until the end of the frame.
    const bool wereLeaving = components.front()->m_sceneObject->m_leaving;
    const auto isAwake = [&](const Component& component) {
        const SceneObject& object = *component.m_sceneObject;
        return object.m_activeInHierarchy && object.m_leaving == wereLeaving && !component.m_destroyed;
    };
    for (Component* component : components) {
        if (!component->m_created && isAwake(*component)) {
            component->m_created = true;
            Guarded(component, "OnCreated", [&] { component->OnCreated(); });
        }
        if (!component->m_running && component->m_enabled && isAwake(*component)) {
            component->m_running = true;
            TheLife().waiting.push_back(component);
            Guarded(component, "OnEnabled", [&] { component->OnEnabled(); });
        }
    }
}

void ObjectLife::Inner::Sleep(std::span<Component* const> components) {
    for (Component* component : components) {
        if (component->m_sceneObject->m_activeInHierarchy) continue;  // switched on again by an earlier notice
        component->StopAllRoutines();
        Disable(*component);
    }
}

void ObjectLife::Inner::Disable(Component& component) {
    if (!component.m_running) return;
    component.m_running = false;
    component.m_hasTurns = false;
    Guarded(&component, "OnDisabled", [&] { component.OnDisabled(); });
}

// --- Notices apart from activity

std::vector<Component*> ObjectLife::Inner::AllActive() {
    std::vector<Component*> all;
    Scenes::ForEachActive(AllInto(all));
    return all;
}

void ObjectLife::Inner::TellParentChanged(const SceneObject& object) {
    ComponentList components;
    CollectComponents(object, components);
    Tell(components, "OnParentChanged", [](Component& component) { component.OnParentChanged(); });
}

void ObjectLife::Inner::TellChildrenChanged(const SceneObject* parent) {
    if (!parent) return;
    ComponentList components;
    components.assign(parent->m_components.begin(), parent->m_components.end());
    Tell(components, "OnChildrenChanged", [](Component& component) { component.OnChildrenChanged(); });
}

void ObjectLife::NotifyPaused(bool paused) {
    Inner::Tell(Inner::AllActive(), "OnApplicationPaused", [=](Component& c) { c.OnApplicationPaused(paused); });
}

void ObjectLife::NotifyFocused(bool focused) {
    Inner::Tell(Inner::AllActive(), "OnApplicationFocused", [=](Component& c) { c.OnApplicationFocused(focused); });
}

// From the last scene to the first: a screen that hears of it still finds the services that last for the whole run.
void ObjectLife::NotifyQuit() {
    std::vector<Component*> all = Inner::AllActive();
    std::ranges::reverse(all);
    Inner::Tell(all, "OnApplicationQuit", [](Component& c) { c.OnApplicationQuit(); });
}

void ObjectLife::NotifyLowMemory() {
    Inner::Tell(Inner::AllActive(), "OnLowMemory", [](Component& c) { c.OnLowMemory(); });
}

// --- The steps of a frame

bool ObjectLife::GetsSteps(const Component& component) {
    const SceneObject& object = *component.m_sceneObject;
    return object.m_activeInHierarchy && !object.m_leaving && !component.m_destroyed;
}

void ObjectLife::FinishSceneLoads() {
    Scenes::FinishLoads();
}

void ObjectLife::RunStarted() {
    Life& life = TheLife();
    const auto byTurn = [](const Component* a, const Component* b) { return a->m_turn < b->m_turn; };
    std::vector<Component*> joining;
    while (!life.waiting.empty()) {
        std::vector<Component*> starting = std::exchange(life.waiting, {});
        std::ranges::sort(starting, byTurn);
        for (Component* component : starting) {
            const auto isRunning = [&] { return component->m_running && GetsSteps(*component); };
            if (component->m_hasTurns || !isRunning()) continue;
            if (!component->m_started) {
                component->m_started = true;
                Guarded(component, "OnStarted", [&] { component->OnStarted(); });
                if (!isRunning()) continue;
            }
            component->m_hasTurns = true;
            joining.push_back(component);
        }
    }
    if (joining.empty()) return;

    Inner::DropStoppedTurns();
    std::ranges::sort(joining, byTurn);
    for (Turns* turns : {&life.updates, &life.animations, &life.lateUpdates}) {
        std::vector<Component*>& all = turns->components;
        const auto before = static_cast<std::ptrdiff_t>(all.size());
        std::ranges::copy_if(joining, std::back_inserter(all),
                             [&](const Component* component) { return component->Type().Notices().*turns->wanted; });
        std::inplace_merge(all.begin(), all.begin() + before, all.end(), byTurn);
        // Whoever was switched off and on again is here already.
        all.erase(std::unique(all.begin(), all.end()), all.end());
    }
}

// The catch stands outside the inner loop, which so costs what the bare calls cost.
template <class Notice>
void ObjectLife::Inner::RunTurns(std::span<Component* const> components, std::string_view doing, const Notice& notice) {
    std::size_t next = 0;
    while (next < components.size()) {
        try {
            for (; next < components.size(); ++next) {
                if (components[next]->m_hasTurns) notice(*components[next]);
            }
        } catch (const std::exception& error) {
            LogCaught(components[next], doing, error);
            ++next;
        }
    }
}

void ObjectLife::RunUpdates() {
    Inner::RunTurns(TheLife().updates.components, "OnUpdate", [](Component& c) { c.OnUpdate(); });
}

void ObjectLife::RunAnimations() {
    Life& life = TheLife();
    Inner::RunTurns(life.animations.components, "OnAnimate", [](Component& c) { c.OnAnimate(); });

    // What came in this frame is drawn in it, too: without its first pose it would flash. Its time is yet to begin.
    const Clock::Standstill standstill;
    for (std::size_t i = 0; i < life.waiting.size(); ++i) {  // it grows
        Component* const component = life.waiting[i];
        if (!component->Type().Notices().animate || !component->m_running || component->m_hasTurns) continue;
        if (GetsSteps(*component)) Guarded(component, "OnAnimate", [&] { component->OnAnimate(); });
    }
}

void ObjectLife::RunLateUpdates() {
    Inner::RunTurns(TheLife().lateUpdates.components, "OnLateUpdate", [](Component& c) { c.OnLateUpdate(); });
}

void ObjectLife::Inner::DropStoppedTurns() {
    Life& life = TheLife();
    for (Turns* turns : {&life.updates, &life.animations, &life.lateUpdates}) {
        std::erase_if(turns->components, [](const Component* component) { return !component->m_hasTurns; });
    }
}

void ObjectLife::RunDestructions() {
    Life& life = TheLife();
    while (!life.leaving.empty()) {
        for (const Ref<Object>& target : std::exchange(life.leaving, {})) {
            if (target) Inner::End(*target);
        }
    }
    if (life.ended.empty()) return;
    Inner::DropStoppedTurns();
    std::erase_if(life.waiting, [](const Component* component) { return !component->m_running; });
    std::exchange(life.ended, {}).clear();
}

// --- The end

void ObjectLife::Inner::SetLeaving(SceneObject& object, bool leaving) {
    object.m_leaving = leaving;
    for (Component* component : object.m_components) {
        component->m_hasTurns = false;
        if (!leaving && component->m_running) TheLife().waiting.push_back(component);
    }
    for (SceneObject* child : object.m_children) SetLeaving(*child, leaving);
}

void ObjectLife::Inner::Leave(Object& target) {
    Life& life = TheLife();
    if (auto* const object = dynamic_cast<SceneObject*>(&target)) {
        if (object->m_destroyed) return;
        object->m_destroyed = true;
        Detach(*object);
        SetLeaving(*object, true);
        life.leaving.emplace_back(target);
        TellChildrenChanged(object->m_parent);
    } else if (auto* const component = dynamic_cast<Component*>(&target)) {
        if (component->m_destroyed) return;
        std::vector<Component*>& components = component->m_sceneObject->m_components;
        if (component == components.front()) throw Error("\"" + target.Name() + "\" can't lose its transform");
        component->m_destroyed = true;
        component->m_hasTurns = false;
        std::erase(components, component);
        life.leaving.emplace_back(target);
    } else {
        if (!life.ownAssets.contains(&target)) {
            throw Error("\"" + target.Name() + "\" belongs to the content and can't be destroyed");
        }
        life.leaving.emplace_back(target);
    }
}

void ObjectLife::Inner::End(Object& target) {
    Leave(target);
    if (auto* const object = dynamic_cast<SceneObject*>(&target)) {
        EndTree(*object);
    } else if (auto* const component = dynamic_cast<Component*>(&target)) {
        EndComponent(*component);
    } else {
        TheLife().ownAssets.erase(&target);
    }
}

// Any notice may end the object itself at once; whatever is moved out before its turn lives on.
void ObjectLife::Inner::EndTree(SceneObject& root) {
    const Ref<SceneObject> self(root);
    if (root.m_activeInHierarchy) {
        ComponentList deactivated;
        SetActiveInHierarchy(root, false, deactivated);
        Sleep(deactivated);
        if (!self) return;
    }
    ComponentList components;
    CollectComponents(root, components);
    for (Component* component : components) {
        if (!component->m_created || !component->m_sceneObject->m_leaving) continue;
        component->m_created = false;
        Guarded(component, "OnDestroyed", [&] { component->OnDestroyed(); });
    }
    if (self) Bury(root);
}

void ObjectLife::Inner::EndComponent(Component& component) {
    const Ref<Component> self(component);
    Disable(component);
    if (std::exchange(component.m_created, false)) {
        Guarded(&component, "OnDestroyed", [&] { component.OnDestroyed(); });
    }
    if (self) Bury(component);
}

void ObjectLife::Inner::Bury(SceneObject& object) {
    for (SceneObject* child : object.m_children) Bury(*child);
    for (Component* component : object.m_components) Bury(*component);
    object.m_activeInHierarchy = false;
    object.m_destroyed = true;
    object.EndLife();
    TheLife().ended.emplace_back(&object);
}

void ObjectLife::Inner::Bury(Component& component) {
    component.StopAllRoutines();
    component.CancelCalls();
    component.m_created = component.m_running = component.m_hasTurns = false;
    component.m_destroyed = true;
    component.EndLife();
    TheLife().ended.emplace_back(&component);
}

void ObjectLife::Inner::Reset() {
    Life& life = TheLife();
    for (const std::unique_ptr<Scene>& scene : Scenes::All()) {
        for (SceneObject* root : scene->m_roots) Bury(*root);
    }
    for (const Ref<Object>& target : life.leaving) {
        if (!target) continue;
        if (auto* const object = dynamic_cast<SceneObject*>(target.Get())) Bury(*object);
        if (auto* const component = dynamic_cast<Component*>(target.Get())) Bury(*component);
    }
    for (const Ref<SceneObject>& object : life.ownTemplates) {
        if (object && !object->Parent()) Bury(*object);
    }
    life = Life();
}

}  // namespace engine
