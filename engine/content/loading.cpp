/*
 * Turns content nodes into field values and references, and reports faults under the file and
 * place where the text was written. LoadFields hands each known member to its field's loader;
 * references written as text go through AtOrigin into ResolveText, which finds the target and
 * offers it to `assign`. All of this shares m_place, the path inside the file: Place objects
 * lengthen it and cut it back, so they must end in the reverse order of their making.
 */
#include "engine/content/loading.h"

#include <algorithm>
#include <utility>

#include "engine/content/content_files.h"
#include "engine/objects/scene_object.h"

namespace engine {

// With m_place at "/components", Place(loading, 2) keeps the length 11 and makes it
// "/components/2"; the destructor cuts it back to 11.
Loading::Place::Place(Loading& loading, std::string_view member)
    : m_loading(loading), m_length(loading.m_place.size()) {
    m_loading.m_place += '/';
    m_loading.m_place += member;
}

// The temporary string lives until the other constructor has copied its text into m_place.
Loading::Place::Place(Loading& loading, std::size_t index) : Place(loading, std::string_view(std::to_string(index))) {}

Loading::Place::~Place() {
    m_loading.m_place.resize(m_length);
}

void Loading::Fault(std::string_view what) {
    ContentFiles::Get().Report(Where() + ": " + std::string(what));
}

void Loading::LoadFields(const TypeInfo& type, void* owner, const ContentNode& node,
                         const std::vector<std::string_view>& otherMembers) {
    for (const auto& [name, value] : node.Members()) {
        const FieldInfo* const field = type.FindField(name);
        if (!field) {
            if (std::ranges::find(otherMembers, name) == otherMembers.end()) {
                Fault(type.FullName() + " has no field \"" + name + "\"");
            }
            continue;
        }
        const Place place(*this, name);
        AtOrigin(value, [&, &value = value](Loading& origin) { field->Load(owner, value, origin); });
    }
}

// The origin's Loading may be in the middle of another value, or be this very one, so its place is
// set aside, replaced by the origin's, and put back at the end.
void Loading::AtOrigin(const ContentNode& node, const std::function<void(Loading&)>& read) {
    const ContentOrigin* const origin = node.Origin();
    Loading& loading = origin ? *origin->loading : *this;
    std::string before = origin ? std::exchange(loading.m_place, origin->place) : std::string();
    try {
        read(loading);
    } catch (const std::exception& error) {
        // The Places made within `read` are gone by now, so the fault names the value as a whole.
        // Caught here, the error doesn't keep the next field from being read.
        loading.Fault(error.what());
    }
    if (origin) loading.m_place = std::move(before);
}

void Loading::RunAfterLoad(Object& object) {
    try {
        object.Type().RunAfterLoad(object);
    } catch (const std::exception& error) {
        Fault(object.Type().FullName() + ": " + error.what());
    }
}

Object* Loading::FindTarget(std::string_view path) const {
    return path.starts_with("./") || path.starts_with("*/") ? m_findInside(path) : Content::Load(path);
}

void Loading::Resolve(const ContentNode& node, std::string_view wanted, const std::function<bool(Object&)>& assign) {
    AtOrigin(node, [&](Loading& origin) {
        if (node.Find("asset")) {
            Object* const asset = ContentFiles::Get().MakeAssetInPlace(node, origin);
            if (asset && !assign(*asset)) origin.Fault("this is no " + std::string(wanted));
            return;
        }
        if (!node.IsText()) return origin.Fault("expected a reference");
        origin.ResolveText(node.Text(), wanted, assign);
    });
}

void Loading::ResolveMember(const ContentNode& node, Ref<Object>& owner, std::string& member) {
    AtOrigin(node, [&](Loading& origin) {
        const std::size_t dot = node.IsText() ? node.Text().rfind('.') : 0;
        if (dot == 0 || dot == std::string::npos)
            return origin.Fault("expected an object and its member: \"*/Name.text\"");
        const std::string name = node.Text().substr(dot + 1);
        origin.ResolveText(node.Text().substr(0, dot), "member \"" + name + "\"", [&](Object& object) {
            // Refusing here makes ResolveText go on to the object's components.
            if (!object.Type().FindMember(name)) return false;
            owner = object;
            member = name;
            return true;
        });
    });
}

void Loading::ResolveText(const std::string& reference, std::string_view wanted,
                          const std::function<bool(Object&)>& assign) {
    const std::size_t colon = reference.rfind(':');
    Object* const target = FindTarget(std::string_view(reference).substr(0, colon));
    if (!target) return Fault("no \"" + reference + "\"");

    const TypeInfo* named = nullptr;
    if (colon != std::string::npos) {
        const std::string className = reference.substr(colon + 1);
        named = TypeRegistry::Find(className);
        if (!named) return Fault("no class \"" + className + "\"");
    }
    // The class is checked first, because `assign` may already store what it accepts.
    const auto accepts = [&](Object& object) { return (!named || object.Type().IsA(*named)) && assign(object); };
    if (accepts(*target)) return;
    if (const auto* const object = dynamic_cast<const SceneObject*>(target)) {
        // One of the very class that is named goes before those derived from it.
        for (Component* component : object->Components()) {
            // Without a class in the reference `named` is null and this never holds; the next loop
            // decides.
            if (&component->Type() == named && assign(*component)) return;
        }
        for (Component* component : object->Components()) {
            if (accepts(*component)) return;
        }
    }
    const auto* const asset = dynamic_cast<const Asset*>(target);
    if (asset && asset->Contained() && accepts(*asset->Contained())) return;
    Fault("no " + std::string(wanted) + " at \"" + reference + "\"");
}

}  // namespace engine
