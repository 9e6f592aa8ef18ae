/*
 * Fills and shows a floating picture with its text, or hides it.
 */
#include "game/meta/chests/ui/opening/stage/gacha_3d_item_display.h"

#include "engine/objects/scene_object.h"
#include "game/widgets/parts.h"

void Gacha3DItemDisplay::Describe(engine::TypeBuilder<Gacha3DItemDisplay>& type) {
    type.Class<engine::Component>("Gacha3DItemDisplay");
    ENGINE_FIELDS(m_container, m_image, m_text, m_billboardTransform);
    type.Operation("Hide", &Gacha3DItemDisplay::Hide);
}

void Gacha3DItemDisplay::Set(engine::Ref<engine::Sprite> sprite, const std::string& message) {
    ShowPart(m_container, true);
    m_image->SetSprite(sprite);
    m_text->SetText(message);
    // Each new item starts from the reset scale, as does a hidden one, so whoever shows it has to
    // scale the billboard up before it is seen.
    m_billboardTransform->SetLocalScale({});
}

void Gacha3DItemDisplay::Hide() {
    ShowPart(m_container, false);
    m_billboardTransform->SetLocalScale({});
}
