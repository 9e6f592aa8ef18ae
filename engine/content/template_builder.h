#pragma once

// For the files of this folder only.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/content_node.h"
#include "engine/content/loading.h"
#include "engine/objects/scene_object.h"

namespace engine {

// Makes the template objects of one file: first all objects and components, then their fields, so that every reference
// within the file finds its target. The fields of an extended template are filled before those of the one extending it.
class TemplateBuilder {
public:
    explicit TemplateBuilder(std::string path) : m_path(std::move(path)) {}

    // `made` is filled before any field is: other files may refer back to these objects.
    void BuildTemplate(const ContentNode& node, std::vector<SceneObject*>& made);
    void BuildScene(const ContentNode& node, std::vector<SceneObject*>& made);

private:
    // What one file says about one object or component.
    struct Part {
        Ref<Object> object;
        const ContentNode* node;
        Loading* loading;
        std::string place;
    };

    Loading& NewLoading(std::string_view path, Loading::FindInside findInside);
    void Shape(SceneObject& object, const ContentNode& node, Loading& loading);
    void Extend(SceneObject& object, const ContentNode& path, Loading& loading);
    void ShapeComponents(SceneObject& object, const ContentNode& entries, Loading& loading);
    void ShapeChildren(SceneObject& object, const ContentNode& entries, Loading& loading);
    void Remember(Object& object, const ContentNode& node, Loading& loading);
    void Fill(const std::vector<SceneObject*>& roots);
    void RunAfterLoad(const SceneObject& object);

    std::string m_path;
    std::vector<std::string> m_extending;  // the files whose text is being followed, to notice one that extends itself
    std::vector<std::unique_ptr<Loading>> m_loadings;
    std::vector<Part> m_parts;
};

}  // namespace engine
