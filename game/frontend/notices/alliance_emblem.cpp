/*
 * Turns an alliance value into one of four sprites and puts it on the target image. The "Alliance"
 * member registered here writes through SetAlliance, so setting it by that name also repaints the
 * image.
 */
#include "game/frontend/notices/alliance_emblem.h"

void UIAllianceEmblemDisplay::Describe(engine::TypeBuilder<UIAllianceEmblemDisplay>& type) {
    type.Class<engine::Component>("UIAllianceEmblemDisplay");
    ENGINE_FIELDS(m_spriteDawn, m_spriteStorm, m_spriteGrave, m_spriteRuin, m_targetImage);
    type.Member("Alliance", &UIAllianceEmblemDisplay::Alliance, &UIAllianceEmblemDisplay::SetAlliance);
}

engine::Ref<engine::Sprite> UIAllianceEmblemDisplay::SpriteOf(UnitDefinition::Alliance alliance) const {
    switch (alliance) {
        case UnitDefinition::Alliance::Dawn:
            return m_spriteDawn;
        case UnitDefinition::Alliance::Storm:
            return m_spriteStorm;
        case UnitDefinition::Alliance::Grave:
            return m_spriteGrave;
        case UnitDefinition::Alliance::Ruin:
            return m_spriteRuin;
        default:
            return nullptr;
    }
}

// The value is kept even without an image. A null sprite turns the image off, so no earlier emblem
// stays on screen.
void UIAllianceEmblemDisplay::SetAlliance(UnitDefinition::Alliance alliance) {
    m_alliance = alliance;
    if (!m_targetImage) return;
    m_targetImage->SetSprite(SpriteOf(alliance));
    m_targetImage->SetEnabled(SpriteOf(alliance) != nullptr);
}
