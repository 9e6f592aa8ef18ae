#include "engine/content/template_builder.h"

#include <algorithm>
#include <utility>

#include "engine/content/content_files.h"
#include "engine/objects/object_life.h"
#include "engine/types/type_info.h"

namespace engine {
namespace {

std::string_view LastPart(std::string_view path) {
    return path.substr(path.rfind('/') + 1);
}

std::string TextOf(const ContentNode& node, std::string_view member) {
    const ContentNode* const text = node.Find(member);
    return text && text->IsText() ? text->Text() : std::string();
}

// An object without a name of its own is called like the template that it extends.
std::string NameOf(const ContentNode& node, std::string_view otherwise) {
    std::string name = TextOf(node, "name");
    if (name.empty()) name = LastPart(TextOf(node, "extends"));
    if (name.empty()) name = otherwise;
    return name;
}

void LoadObject(SceneObject& object, const ContentNode& node, Loading& loading) {
    loading.LoadFields(object.Type(), &object, node,
                       {"name", "extends", "components", "children", "position", "rotation", "scale"});
    Object& transform = object.transform();
    for (const std::string_view placement : {"position", "rotation", "scale"}) {
        const ContentNode* const value = node.Find(placement);
        if (!value) continue;
        const Loading::Place place(loading, placement);
        transform.Type().FindField(placement)->Load(&transform, *value, loading);
    }
}

// The component that an entry changes: the first of its class that the file hasn't spoken of yet. An object has one
// transform, whatever its kind.
Component* FindToChange(const SceneObject& object, const TypeInfo& type, const std::vector<Component*>& spokenOf) {
    if (type.IsA(TypeInfo::Of<Transform>()) && object.transform().Type().IsA(type)) return &object.transform();
    for (Component* component : object.Components()) {
        if (&component->Type() == &type && std::ranges::find(spokenOf, component) == spokenOf.end()) return component;
    }
    return nullptr;
}

}  // namespace

void TemplateBuilder::BuildTemplate(const ContentNode& node, std::vector<SceneObject*>& made) {
    std::string name = TextOf(node, "name");
    if (name.empty()) name = LastPart(m_path);
    SceneObject& root = ObjectLife::NewTemplateObject(std::move(name));
    Loading& loading =
        NewLoading(m_path, [&root](std::string_view path) { return path.empty() ? &root : root.FindChild(path); });
    m_extending.push_back(m_path);
    Shape(root, node, loading);
    made.push_back(&root);
    Fill(made);
}

void TemplateBuilder::BuildScene(const ContentNode& node, std::vector<SceneObject*>& made) {
    Loading& loading = NewLoading(m_path, [&made](std::string_view path) -> SceneObject* {
        const std::size_t slash = path.find('/');
        const auto root = std::ranges::find(made, path.substr(0, slash), &SceneObject::Name);
        if (root == made.end()) return nullptr;
        return slash == path.npos ? *root : (*root)->FindChild(path.substr(slash + 1));
    });
    m_extending.push_back(m_path);
    for (const auto& [name, objects] : node.Members()) {
        if (name != "objects") {
            loading.Fault("a scene has no member \"" + name + "\"");
            continue;
        }
        const Loading::Place place(loading, name);
        if (!ExpectList(objects, loading)) continue;
        for (std::size_t i = 0; i < objects.Items().size(); ++i) {
            const Loading::Place itemPlace(loading, i);
            SceneObject& root = ObjectLife::NewTemplateObject(NameOf(objects.Items()[i], "Object"));
            Shape(root, objects.Items()[i], loading);
            made.push_back(&root);
        }
    }
    Fill(made);
}

Loading& TemplateBuilder::NewLoading(std::string_view path, Loading::FindInside findInside) {
    std::string file = ContentFiles::Get().NameForPeople(path);
    m_loadings.push_back(std::unique_ptr<Loading>(new Loading(std::move(file), std::move(findInside))));
    return *m_loadings.back();
}

void TemplateBuilder::Shape(SceneObject& object, const ContentNode& node, Loading& loading) {
    if (!ExpectObject(node, loading)) return;
    const auto shapeBy = [&](std::string_view member, auto shape) {
        const ContentNode* const part = node.Find(member);
        if (!part) return;
        const Loading::Place place(loading, member);
        (this->*shape)(object, *part, loading);
    };
    shapeBy("extends", &TemplateBuilder::Extend);
    Remember(object, node, loading);
    shapeBy("components", &TemplateBuilder::ShapeComponents);
    shapeBy("children", &TemplateBuilder::ShapeChildren);
}

void TemplateBuilder::Extend(SceneObject& object, const ContentNode& path, Loading& loading) {
    if (!path.IsText()) return loading.Fault("expected the path of a template");
    if (std::ranges::find(m_extending, path.Text()) != m_extending.end()) {
        return loading.Fault("\"" + path.Text() + "\" extends itself");
    }
    const ContentNode* const base = ContentFiles::Get().Base(path.Text());
    if (!base) return loading.Fault("no template \"" + path.Text() + "\"");

    m_extending.push_back(path.Text());
    Shape(object, *base, NewLoading(path.Text(), [&object](std::string_view inside) {
              return inside.empty() ? &object : object.FindChild(inside);
          }));
    m_extending.pop_back();
}

void TemplateBuilder::ShapeComponents(SceneObject& object, const ContentNode& entries, Loading& loading) {
    if (!ExpectList(entries, loading)) return;
    std::vector<Component*> spokenOf;
    for (std::size_t i = 0; i < entries.Items().size(); ++i) {
        const Loading::Place place(loading, i);
        const ContentNode& entry = entries.Items()[i];
        const std::string className = TextOf(entry, "class");
        const TypeInfo* const type = TypeRegistry::Find(className);
        if (!type) {
            loading.Fault("no class \"" + className + "\"");
            continue;
        }
        if (!type->IsA(TypeInfo::Of<Component>()) || type->IsAbstract()) {
            loading.Fault("an object can't have a \"" + className + "\"");
            continue;
        }
        bool add = false;
        if (const ContentNode* const flag = entry.Find("add")) FieldKind<bool>::Load(*flag, add, loading);
        Component* component = add ? nullptr : FindToChange(object, *type, spokenOf);
        if (!component) component = &ObjectLife::AddTemplateComponent(object, *type);
        spokenOf.push_back(component);
        Remember(*component, entry, loading);
    }
}

void TemplateBuilder::ShapeChildren(SceneObject& object, const ContentNode& entries, Loading& loading) {
    if (!ExpectList(entries, loading)) return;
    // Those of the extended template, each of which one entry may change.
    std::vector<SceneObject*> inherited;
    for (int i = 0; i < object.ChildCount(); ++i) inherited.push_back(&object.Child(i));
    for (std::size_t i = 0; i < entries.Items().size(); ++i) {
        const Loading::Place place(loading, i);
        const ContentNode& entry = entries.Items()[i];
        const std::string name = NameOf(entry, "Object");
        const auto same = std::ranges::find(inherited, name, &SceneObject::Name);
        if (same != inherited.end()) {
            SceneObject& child = **same;
            inherited.erase(same);
            Shape(child, entry, loading);
        } else {
            SceneObject& child = ObjectLife::NewTemplateObject(name);
            ObjectLife::SetTemplateParent(child, object);
            Shape(child, entry, loading);
        }
    }
}

void TemplateBuilder::Remember(Object& object, const ContentNode& node, Loading& loading) {
    m_parts.push_back({Ref<Object>(object), &node, &loading, loading.m_place});
}

void TemplateBuilder::Fill(const std::vector<SceneObject*>& roots) {
    for (Part& part : m_parts) {
        if (!part.object) continue;  // a transform that gave way to another kind of transform
        part.loading->m_place = std::move(part.place);
        if (auto* const object = dynamic_cast<SceneObject*>(part.object.Get())) {
            LoadObject(*object, *part.node, *part.loading);
        } else {
            part.loading->LoadFields(part.object->Type(), part.object.Get(), *part.node, {"class", "add"});
        }
    }
    for (const SceneObject* root : roots) RunAfterLoad(*root);
}

void TemplateBuilder::RunAfterLoad(const SceneObject& object) {
    Loading& ofTheFile = *m_loadings.front();
    ofTheFile.m_place.clear();
    for (Component* component : object.Components()) ofTheFile.RunAfterLoad(*component);
    for (int i = 0; i < object.ChildCount(); ++i) RunAfterLoad(object.Child(i));
}

}  // namespace engine
