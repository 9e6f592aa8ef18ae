/*
 * Builds the objects of a template or a scene in three passes. Shaping walks the file's nodes, and
 * before them those of the templates it extends, making objects and noting in m_plans which
 * components they need and in m_parts which node speaks of which object or component.
 * MakeComponents makes the planned components and places the objects; Fill then loads the noted
 * parts in order, so an extending file overrides its base. References in fields are read that late
 * because they may name objects that come later. Each file has a Scope with its Loading and the
 * objects it names.
 */
#include "engine/content/template_builder.h"

#include <algorithm>
#include <utility>

#include "engine/content/content_files.h"
#include "engine/content/content_format.h"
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

bool FlagOf(const ContentNode& node, std::string_view member, Loading& loading) {
    bool set = false;
    if (const ContentNode* const flag = node.Find(member)) FieldKind<bool>::Load(*flag, set, loading);
    return set;
}

bool IsLeftOut(const ContentNode& entry) {
    const ContentNode* const condition = entry.Find("if");
    return condition && !TemplateParameters::IsSet(*condition);
}

// An object without a name of its own is called like the template that it extends.
std::string NameOf(const ContentNode& node, std::string_view otherwise) {
    std::string name = TextOf(node, "name");
    if (name.empty()) name = LastPart(TextOf(node, "extends"));
    if (name.empty()) name = otherwise;
    return name;
}

void LoadObject(SceneObject& object, const ContentNode& node, Loading& loading) {
    // The listed members are no fields of the object: shaping has used them, or the placement is
    // read into the transform below.
    loading.LoadFields(object.Type(), &object, node,
                       {"name", "extends", "with", "slot", "into", "if", "place", "components", "children", "position",
                        "rotation", "scale"});
    Object& transform = object.transform();
    for (const std::string_view placement : {"position", "rotation", "scale"}) {
        const ContentNode* const value = node.Find(placement);
        if (!value) continue;
        const Loading::Place place(loading, placement);
        transform.Type().FindField(placement)->Load(&transform, *value, loading);
    }
}

void AddWithDescendants(SceneObject& object, std::vector<SceneObject*>& all) {
    all.push_back(&object);
    for (int i = 0; i < object.ChildCount(); ++i) AddWithDescendants(object.Child(i), all);
}

SceneObject* TheOneCalled(std::string_view name, const std::vector<SceneObject*>& objects) {
    SceneObject* found = nullptr;
    for (SceneObject* object : objects) {
        if (object->Name() != name || object == found) continue;
        if (found) throw Error("several objects are called \"" + std::string(name) + "\"");
        found = object;
    }
    return found;
}

}  // namespace

void TemplateBuilder::BuildTemplate(const ContentNode& node, std::vector<SceneObject*>& made) {
    std::string name = TextOf(node, "name");
    if (name.empty()) name = LastPart(m_path);
    SceneObject& root = ObjectLife::NewTemplateObject(std::move(name));
    m_roots.push_back(&root);
    ShapeFile(root, node, m_path, {});
    const auto isAbstract = [](const ComponentPlan* plan) { return plan->type->IsAbstract(); };
    // A plan of the root that is still abstract means that the template can serve only as a base:
    // its objects go again and `made` stays untouched. One further down is reported by
    // MakeComponents.
    if (std::ranges::any_of(m_plans[&root].components, isAbstract)) return DestroyNow(&root);
    MakeComponents();
    // Set before Fill, whose references may load other content; the caller's list holds the roots
    // by then.
    made = m_roots;
    Fill();
}

void TemplateBuilder::BuildScene(const ContentNode& node, std::vector<SceneObject*>& made) {
    Scope& scope = NewScope(m_path, nullptr);
    Loading& loading = *scope.loading;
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
            m_roots.push_back(&root);
            scope.named.push_back(&root);
            Shape(root, objects.Items()[i], scope);
        }
    }
    MakeComponents();
    made = m_roots;
    Fill();
}

TemplateBuilder::Scope& TemplateBuilder::NewScope(std::string_view path, SceneObject* root) {
    Scope& scope = m_scopes.emplace_back();
    scope.root = root;
    // The function keeps the scope's address, so m_scopes must not move its elements as it grows.
    scope.loading.reset(
        new Loading(ContentFiles::Get().NameForPeople(path),
                    [this, &scope](std::string_view reference) { return Find(scope.root, &scope, reference); }));
    return scope;
}

// --- Objects

void TemplateBuilder::ShapeFile(SceneObject& object, const ContentNode& text, std::string_view path, Values given) {
    Scope& scope = NewScope(path, &object);
    m_extending.emplace_back(path);
    // Fill still reads from the node that Apply gives, so that has to live until then. What
    // `given` holds afterwards goes on to Extend.
    const ContentNode& node = m_parameters.Apply(text, given, *scope.loading);
    Shape(object, node, scope, std::move(given));
    m_extending.pop_back();
    // Added only once the extended templates are done: for Knight, which extends Soldier, which
    // extends Unit, the order is Unit, Soldier, Knight, as FindNamed expects.
    m_plans[&object].bases.push_back(&scope);
}

void TemplateBuilder::Shape(SceneObject& object, const ContentNode& node, Scope& scope, Values passedOn) {
    Loading& loading = *scope.loading;
    if (!ExpectObject(node, loading)) return;
    const auto forMember = [&](std::string_view member, const auto& shape) {
        const ContentNode* const part = node.Find(member);
        if (!part) return;
        const Loading::Place place(loading, member);
        shape(*part);
    };
    // First, so that the base's parts come before this file's in m_parts, and its children and
    // components are there to be changed.
    Extend(object, node, loading, std::move(passedOn));
    m_parts.push_back({&object, nullptr, Say(node, loading)});
    forMember("place", [&](const ContentNode& place) { m_plans[&object].placement = Say(place, loading); });
    forMember("components", [&](const ContentNode& entries) { ShapeComponents(object, entries, scope); });
    forMember("children", [&](const ContentNode& entries) { ShapeChildren(object, entries, scope); });
    // Last, since it may name a child made just above. The entries above have found their parents
    // by then, so this slot serves only entries that are read later, such as those of an extending
    // file.
    forMember("slot", [&](const ContentNode& slot) {
        SceneObject* const found = FindOrFault(object, &scope, slot, loading);
        if (found && !found->IsBelow(object)) return loading.Fault("a slot lies below its object");
        // Stored as its own slot, the object would keep SlotOf calling itself without end.
        m_plans[&object].slot = found == &object ? nullptr : found;
    });
}

// `passedOn`: what the file was given and has no parameter for. It wins over the file's own "with".
void TemplateBuilder::Extend(SceneObject& object, const ContentNode& node, Loading& loading, Values passedOn) {
    if (const ContentNode* const with = node.Find("with")) {
        const Loading::Place place(loading, "with");
        // Given {size: 3} and a "with" of {size: 2, speed: 1}, the template gets size 3 and speed
        // 1.
        for (ContentNode::Member& own : m_parameters.Given(*with, loading)) {
            const bool isGiven = std::ranges::count(passedOn, own.first, &ContentNode::Member::first) > 0;
            if (!isGiven) passedOn.push_back(std::move(own));
        }
    }
    const ContentNode* const path = node.Find("extends");
    if (!path) {
        // With no template to take them, the values left over here fit no parameter. Each is a
        // fault at the place where it was written.
        for (const ContentNode::Member& given : passedOn) {
            const std::string& name = given.first;
            loading.AtOrigin(given.second, [&](Loading& origin) { origin.Fault("no parameter \"" + name + "\""); });
        }
        return;
    }
    const Loading::Place place(loading, "extends");
    const ContentNode* base = nullptr;
    loading.AtOrigin(*path, [&](Loading& origin) {
        if (!path->IsText()) return origin.Fault("expected the path of a template");
        // m_extending holds the files being shaped right now, so this also stops a longer circle,
        // and a child that extends the template it stands in. Without it the recursion would have
        // no end.
        if (std::ranges::count(m_extending, path->Text()) > 0) {
            return origin.Fault("\"" + path->Text() + "\" extends itself");
        }
        base = ContentFiles::Get().Base(path->Text());
        if (!base) origin.Fault("no template \"" + path->Text() + "\"");
    });
    if (base) ShapeFile(object, *base, path->Text(), std::move(passedOn));
}

void TemplateBuilder::ShapeChildren(SceneObject& object, const ContentNode& entries, Scope& scope) {
    if (!ExpectList(entries, *scope.loading)) return;
    // Those of the extended template, each of which one entry may change.
    std::vector<SceneObject*> inherited;
    // Listed before any entry is read, so new children never match: with one inherited "Guard",
    // two entries "Guard" change it and make a second.
    for (int i = 0; i < object.ChildCount(); ++i) inherited.push_back(&object.Child(i));
    for (std::size_t i = 0; i < entries.Items().size(); ++i) {
        const Loading::Place place(*scope.loading, i);
        const ContentNode& entry = entries.Items()[i];
        SceneObject* const child = IsLeftOut(entry) ? nullptr : ChildFor(object, entry, inherited, scope);
        if (!child) continue;
        scope.named.push_back(child);
        Shape(*child, entry, scope);
    }
}

// The object that an entry changes, or a new one; none after a fault.
SceneObject* TemplateBuilder::ChildFor(SceneObject& object, const ContentNode& entry,
                                       std::vector<SceneObject*>& inherited, Scope& scope) {
    Loading& loading = *scope.loading;
    const std::string name = NameOf(entry, "Object");
    // Only "name" can bring such a text, as the last part of "extends" has no slash, so there is a
    // node to find here. With no scope, the search begins with the files that `object` extends.
    if (name.starts_with("*/")) return FindOrFault(object, nullptr, *entry.Find("name"), loading);
    const ContentNode* const into = entry.Find("into");
    const auto same = std::ranges::find(inherited, name, &SceneObject::Name);
    if (same != inherited.end() && !into) {
        SceneObject* const child = *same;
        inherited.erase(same);
        return child;
    }
    SceneObject* const named = into ? FindOrFault(object, nullptr, *into, loading) : &object;
    if (!named) return nullptr;
    SceneObject& child = ObjectLife::NewTemplateObject(name);
    // Given a panel whose slot is "./Frame/Body", a plain entry of the panel lands in Body, and so
    // does an entry of its parent that goes "into" the panel. The panel's own entry with "./"
    // passes the slot by and lands right under the panel.
    ObjectLife::SetTemplateParent(child, into && named == &object ? object : SlotOf(*named));
    return &child;
}

SceneObject& TemplateBuilder::SlotOf(SceneObject& object) {
    // A slot can have a slot itself. The chain ends because each one lies further down than the
    // one before.
    SceneObject* const slot = m_plans[&object].slot;
    return slot ? SlotOf(*slot) : object;
}

// --- Components

void TemplateBuilder::ShapeComponents(SceneObject& object, const ContentNode& entries, Scope& scope) {
    Loading& loading = *scope.loading;
    if (!ExpectList(entries, loading)) return;
    // Kept for one list of one file: two entries of a class over one inherited component change it
    // and add a second, instead of both changing the first.
    std::vector<ComponentPlan*> spokenOf;
    for (std::size_t i = 0; i < entries.Items().size(); ++i) {
        const Loading::Place place(loading, i);
        if (!IsLeftOut(entries.Items()[i])) ShapeComponent(object, entries.Items()[i], spokenOf, loading);
    }
}

// An entry changes the first component of its class that the file hasn't spoken of yet, else an open one that it is
// related to. An object has one transform, whatever its kind: making a second gives the first.
void TemplateBuilder::ShapeComponent(SceneObject& object, const ContentNode& entry,
                                     std::vector<ComponentPlan*>& spokenOf, Loading& loading) {
    const std::string className = TextOf(entry, "class");
    const TypeInfo* const type = TypeRegistry::Find(className);
    if (!type) return loading.Fault("no class \"" + className + "\"");

    std::vector<ComponentPlan*>& plans = m_plans[&object].components;
    const auto firstFree = [&](const auto& fits) -> ComponentPlan* {
        const auto found = std::ranges::find_if(
            plans, [&](ComponentPlan* plan) { return fits(*plan) && std::ranges::count(spokenOf, plan) == 0; });
        return found == plans.end() ? nullptr : *found;
    };
    ComponentPlan* plan = nullptr;
    if (!FlagOf(entry, "add", loading)) {
        plan = firstFree([&](const ComponentPlan& p) { return p.type == type; });
        const auto isRelated = [&](const ComponentPlan& p) { return type->IsA(*p.type) || p.type->IsA(*type); };
        if (!plan) plan = firstFree([&](const ComponentPlan& p) { return p.open && isRelated(p); });
    }
    const bool opens = FlagOf(entry, "open", loading);
    // An abstract class is allowed where the entry leaves it open for an extending file, or where
    // a plan exists that the entry only speaks of.
    if (!type->IsA(TypeInfo::Of<Component>()) || (type->IsAbstract() && !opens && !plan)) {
        return loading.Fault("an object can't have a \"" + className + "\"");
    }
    if (!plan) plan = plans.emplace_back(&m_components.emplace_back(ComponentPlan{&object, type}));
    // The class only ever narrows. If a base has an open abstract Motion and the next file says
    // Walk, derived from it, the plan becomes Walk; a further file that says Motion finds the same
    // plan by kinship and leaves it at Walk.
    if (type->IsA(*plan->type)) plan->type = type;
    plan->open |= opens;
    spokenOf.push_back(plan);
    m_parts.push_back({&object, plan, Say(entry, loading)});
}

void TemplateBuilder::MakeComponents() {
    for (ComponentPlan& plan : m_components) {
        if (!plan.type->IsAbstract()) {
            plan.made = &ObjectLife::AddTemplateComponent(*plan.object, *plan.type);
            continue;
        }
        // The first scope is that of the file being built. The plan stays without a component, and
        // Fill passes over its parts.
        Loading& ofTheFile = *m_scopes.front().loading;
        ofTheFile.Fault("\"" + plan.object->Name() + "\" needs a class in place of \"" + plan.type->FullName() + "\"");
    }
    for (SceneObject* root : m_roots) Place(*root);
    // Transforms may have given way to another kind.
    for (ComponentPlan& plan : m_components) {
        // Fill writes through `made`, so it has to point at the transform that the object has now.
        if (plan.type->IsA(TypeInfo::Of<Transform>())) plan.made = &plan.object->transform();
    }
}

void TemplateBuilder::Place(SceneObject& object) {
    if (const Said& said = m_plans[&object].placement; said.node) {
        // The Place objects of the shaping are gone, so the place noted then is set directly.
        said.loading->m_place = said.place;
        said.loading->AtOrigin(*said.node,
                               [&](Loading& origin) { ContentFormat::Get().place(object, *said.node, origin); });
    }
    for (int i = 0; i < object.ChildCount(); ++i) Place(object.Child(i));
}

// --- References

// Seen from `root`; without one, from the scene.
SceneObject* TemplateBuilder::Find(SceneObject* root, const Scope* scope, std::string_view reference) {
    const std::string_view path = reference.substr(2);
    if (reference.starts_with("./") && root) return path.empty() ? root : root->FindChild(path);
    const std::size_t slash = path.find('/');
    SceneObject* first = nullptr;
    if (reference.starts_with("*/")) {
        first = FindNamed(root, scope, path.substr(0, slash));
    } else if (const auto found = std::ranges::find(m_roots, path.substr(0, slash), &SceneObject::Name);
               found != m_roots.end()) {
        first = *found;
    }
    return !first || slash == path.npos ? first : first->FindChild(path.substr(slash + 1));
}

// A file's own objects hide those of what it extends, and these hide the insides of the pieces that they are made of:
// a screen's "Label" is not that of one of its buttons.
SceneObject* TemplateBuilder::FindNamed(SceneObject* root, const Scope* scope, std::string_view name) {
    if (SceneObject* const own = scope ? TheOneCalled(name, scope->named) : nullptr) return own;
    std::vector<SceneObject*> all;
    if (!root) {
        for (SceneObject* top : m_roots) AddWithDescendants(*top, all);
        return TheOneCalled(name, all);
    }
    const std::vector<const Scope*>& bases = m_plans[root].bases;
    // The bases run from the deepest file to the nearest, and a scope sees only those before its
    // own. One that isn't listed, being null or still in shaping, gives end(), so all are tried,
    // nearest first.
    for (auto base = std::ranges::find(bases, scope); base != bases.begin();) {
        if (SceneObject* const inherited = TheOneCalled(name, (*--base)->named)) return inherited;
    }
    for (int i = 0; i < root->ChildCount(); ++i) AddWithDescendants(root->Child(i), all);
    return TheOneCalled(name, all);
}

SceneObject* TemplateBuilder::FindOrFault(SceneObject& root, const Scope* scope, const ContentNode& reference,
                                          Loading& loading) {
    SceneObject* found = nullptr;
    loading.AtOrigin(reference, [&](Loading& origin) {
        const std::string text = reference.IsText() ? reference.Text() : std::string();
        if (!text.starts_with("./") && !text.starts_with("*/"))
            return origin.Fault("expected \"./Path\" or \"*/Name\"");
        found = Find(&root, scope, text);
        if (!found) origin.Fault("no \"" + text + "\"");
    });
    return found;
}

// --- Fields

void TemplateBuilder::Fill() {
    // A base's parts come first, so a field set in both files ends with the value of the extending
    // one.
    for (Part& part : m_parts) {
        Loading& loading = *part.said.loading;
        loading.m_place = std::move(part.said.place);
        if (!part.component) {
            LoadObject(*part.object, *part.said.node, loading);
        } else if (Object* const made = part.component->made) {
            loading.LoadFields(made->Type(), made, *part.said.node, {"class", "add", "open", "if"});
        }
    }
    // After the last part, so that no component runs this while another still has fields to be
    // read.
    for (const SceneObject* root : m_roots) RunAfterLoad(*root);
}

void TemplateBuilder::RunAfterLoad(const SceneObject& object) {
    Loading& ofTheFile = *m_scopes.front().loading;
    // Fill can leave the place of a part here, which would turn up in the faults of these
    // components.
    ofTheFile.m_place.clear();
    for (Component* component : object.Components()) ofTheFile.RunAfterLoad(*component);
    for (int i = 0; i < object.ChildCount(); ++i) RunAfterLoad(object.Child(i));
}

}  // namespace engine
