#pragma once

#include "engine/canvas/image.h"
#include "game/ui/text/ui_text.h"

// For developers: how bright and how warm the device finds the room.
class ARModeLightingDebug : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARModeLightingDebug>& type);
    void OnUpdate() override;

private:
    engine::Ref<engine::SceneObject> m_panel;
    engine::Ref<UIText> m_estIntensity, m_estColorTemp;
    engine::Ref<engine::Image> m_estColor;
    engine::Ref<engine::SceneObject> m_batterySaverWarning;
};
