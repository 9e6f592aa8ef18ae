#include "game/ui/screens/scene_proxy.h"

#include "engine/content/loading.h"

void QM::SceneProxy::Describe(engine::TypeBuilder<SceneProxy>& type) {
    type.Record("QM.SceneProxy");
    ENGINE_FIELDS(m_scenePath);
}

std::string QM::SceneProxy::SceneName() const {
    const std::string file = m_scenePath.substr(m_scenePath.find_last_of("/\\") + 1);
    return file.substr(0, file.rfind('.'));
}

void QM::SceneProxy::LoadShort(const engine::ContentNode& node, engine::Loading& loading) {
    engine::FieldKind<std::string>::Load(node, m_scenePath, loading);
}
