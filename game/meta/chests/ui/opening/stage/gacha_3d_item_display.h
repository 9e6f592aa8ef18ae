#pragma once

#include <string>

#include "engine/canvas/image.h"
#include "engine/objects/transform.h"
#include "game/ui/text/ui_text.h"

// A picture and a text that float over a model. Who shows them lets the billboard grow.
class Gacha3DItemDisplay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Gacha3DItemDisplay>& type);

    void Set(engine::Ref<engine::Sprite> sprite, const std::string& message);
    void Hide();

private:
    engine::Ref<engine::SceneObject> m_container;
    engine::Ref<engine::Image> m_image;
    engine::Ref<UIText> m_text;
    engine::Ref<engine::Transform> m_billboardTransform;
};
