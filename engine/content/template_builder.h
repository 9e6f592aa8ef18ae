#pragma once

// For the files of this folder only.

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/content/content_node.h"
#include "engine/content/loading.h"
#include "engine/content/template_parameters.h"
#include "engine/objects/scene_object.h"

namespace engine {

// Makes the template objects of one file: first all objects, then their components, then the fields, so that every
// reference within the file finds its target. The fields of an extended template are filled before those of the one
// extending it.
class TemplateBuilder {
public:
    explicit TemplateBuilder(std::string path) : m_path(std::move(path)) {}

    // `made` is filled before any field is: other files may refer back to these objects. It stays empty for a template
    // whose root has an open component of an abstract class: that can only be extended.
    void BuildTemplate(const ContentNode& node, std::vector<SceneObject*>& made);
    void BuildScene(const ContentNode& node, std::vector<SceneObject*>& made);

private:
    // One use of one file: the file that is built, or one that an object extends.
    struct Scope {
        std::unique_ptr<Loading> loading;
        SceneObject* root = nullptr;      // none in a scene
        std::vector<SceneObject*> named;  // the objects that its text speaks of
    };
    struct Said {
        const ContentNode* node = nullptr;
        Loading* loading = nullptr;
        std::string place;
    };
    struct ComponentPlan {
        SceneObject* object;
        const TypeInfo* type;
        bool open = false;
        Component* made = nullptr;
    };
    struct ObjectPlan {
        std::vector<ComponentPlan*> components;
        std::vector<const Scope*> bases;  // the files that it extends, the nearest last
        SceneObject* slot = nullptr;
        Said placement;
    };
    // What one file says about one object, or about one of its components.
    struct Part {
        SceneObject* object;
        ComponentPlan* component;
        Said said;
    };
    using Values = TemplateParameters::Values;

    Scope& NewScope(std::string_view path, SceneObject* root);
    static Said Say(const ContentNode& node, Loading& loading) { return {&node, &loading, loading.m_place}; }

    void ShapeFile(SceneObject& object, const ContentNode& text, std::string_view path, Values given);
    void Shape(SceneObject& object, const ContentNode& node, Scope& scope, Values passedOn = {});
    void Extend(SceneObject& object, const ContentNode& node, Loading& loading, Values passedOn);
    void ShapeComponents(SceneObject& object, const ContentNode& entries, Scope& scope);
    void ShapeComponent(SceneObject& object, const ContentNode& entry, std::vector<ComponentPlan*>& spokenOf,
                        Loading& loading);
    void ShapeChildren(SceneObject& object, const ContentNode& entries, Scope& scope);
    SceneObject* ChildFor(SceneObject& object, const ContentNode& entry, std::vector<SceneObject*>& inherited,
                          Scope& scope);
    SceneObject& SlotOf(SceneObject& object);

    SceneObject* Find(SceneObject* root, const Scope* scope, std::string_view reference);
    SceneObject* FindNamed(SceneObject* root, const Scope* scope, std::string_view name);
    SceneObject* FindOrFault(SceneObject& root, const Scope* scope, const ContentNode& reference, Loading& loading);

    void MakeComponents();
    void Place(SceneObject& object);
    void Fill();
    void RunAfterLoad(const SceneObject& object);

    std::string m_path;
    std::vector<SceneObject*> m_roots;
    std::vector<std::string> m_extending;  // the files whose text is being followed, to notice one that extends itself
    TemplateParameters m_parameters;
    std::deque<Scope> m_scopes;
    std::deque<ComponentPlan> m_components;
    std::unordered_map<const SceneObject*, ObjectPlan> m_plans;
    std::vector<Part> m_parts;
};

}  // namespace engine
