/*
 * Loads "scenes/camp" through Content::LoadScene as "camp", and any other path, as it stands,
 * through Content::Load, whose result becomes the only element.
 */
#include "engine/content/objects_in_file.h"

#include "engine/content/content.h"

namespace engine {

std::vector<Object*> ObjectsInFile(std::string_view path) {
    constexpr std::string_view c_scenes = "scenes/";
    if (!path.starts_with(c_scenes)) return {Content::Load(path)};
    const std::vector<SceneObject*>& roots = Content::LoadScene(path.substr(c_scenes.size()));
    return {roots.begin(), roots.end()};
}

}  // namespace engine
