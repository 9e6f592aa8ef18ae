#pragma once

#include <string>

#include "engine/types/type_info.h"

namespace QM {

// Names a scene in content: as one text, or as a record with "m_scenePath".
class SceneProxy {
public:
    static void Describe(engine::TypeBuilder<SceneProxy>& type);
    void LoadShort(const engine::ContentNode& node, engine::Loading& loading);

    const std::string& ScenePath() const { return m_scenePath; }
    void SetScenePath(std::string path) { m_scenePath = std::move(path); }
    std::string SceneName() const;  // the file's name without folders and extension

private:
    std::string m_scenePath;
};

}  // namespace QM
