/*
 * Switches one picture between coloured and locked, setting saturation, tint and lock on every
 * call, so that nothing of the former state stays behind.
 */
#include "game/social/ui/chest/guild_chest_2d.h"

void GuildChest2D::Describe(engine::TypeBuilder<GuildChest2D>& type) {
    type.Class<engine::Component>("GuildChest2D");
    ENGINE_FIELDS(m_chestImage, m_lockImage, m_lockedChestColor);
}

void GuildChest2D::Refresh(int /*level*/, bool locked) const {
    m_chestImage->OwnMaterial().SetFloat("_Saturation", locked ? 0.0f : 1.0f);
    m_chestImage->SetColor(locked ? m_lockedChestColor : engine::Color());
    m_lockImage->SetActive(locked);
}
