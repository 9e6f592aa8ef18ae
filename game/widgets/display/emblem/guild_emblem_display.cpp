/*
 * Shows a guild's emblem as a shield, a sigil and an optional glow, or another shield where there
 * is no emblem, and animates the glow and the sheen. Refresh() chooses which parts are seen, makes
 * their materials when first needed and fills them in. OnUpdate() then moves the timers and writes
 * them to those materials, so it has nothing to animate until a first emblem has been shown. The
 * materials are kept from one emblem to the next.
 */
#include "game/widgets/display/emblem/guild_emblem_display.h"

#include "engine/time/clock.h"
#include "game/widgets/parts.h"

namespace {

constexpr float c_unitsOfAPixel = 1 / 256.0f;  // the shield's pictures are 256 wide and high
constexpr float c_glowSpeed = 0.01f;
// At 0.01 a second the glow's timer takes 1000 seconds to pass 10 and begin again.
constexpr float c_glowEnd = 10;
constexpr float c_sheenStart = 1, c_sheenEnd = -2;  // seconds. It crosses the shield from 1 to 0

engine::Material* DressIn(engine::Graphic& graphic, const engine::Ref<engine::Material>& material) {
    graphic.SetMaterial(material);
    return &graphic.OwnMaterial();
}

}  // namespace

void GuildEmblemDisplay::Describe(engine::TypeBuilder<GuildEmblemDisplay>& type) {
    type.Class<engine::Component>("GuildEmblemDisplay");
    ENGINE_FIELDS(m_shield, m_sigil, m_glow, m_guildlessShield, m_shieldMaterial, m_sigilMaterial, m_glowMaterial,
                  m_enableSheen, m_testMode);
    type.Member("EmblemConfig", &GuildEmblemDisplay::EmblemConfig, &GuildEmblemDisplay::SetEmblemConfig);
}

void GuildEmblemDisplay::Refresh(const GuildEmblemInstance& emblem) {
    m_emblemInstance = emblem;
    const bool hasEmblem = !emblem.IsEmpty() && emblem.HasShield();
    ShowParts(hasEmblem);
    if (!hasEmblem) return;

    engine::Material* const special = emblem.GetSpecialShieldMaterial();
    const engine::Ref<engine::Material> source = special ? engine::Ref(special) : m_shieldMaterial;
    // The shield is dressed anew only when its source differs, so two emblems in a row without a
    // special material share one instance. The source is remembered for this comparison.
    if (!m_shieldMaterialInstance || source != m_shieldMaterialSrc) {
        m_shieldMaterialInstance = DressIn(*m_shield, source);
        m_shieldMaterialSrc = source;
    }
    m_shield->SetTexture(emblem.GetShieldTexture());
    m_shieldMaterialInstance->SetTexture("_TrimTex", emblem.GetTrimTexture());
    m_shieldMaterialInstance->SetTexture("_MaskTex", emblem.GetPatternTexture());
    m_shieldMaterialInstance->SetFloat("_ShieldHue", emblem.ShieldHue());
    m_shieldMaterialInstance->SetFloat("_TrimHue", emblem.TrimHue());
    m_shieldMaterialInstance->SetFloat("_SheenTimer", 0);
    // An offset of 32 becomes 32 / 256 = 0.125 of the picture, the same shift the sigil gets below
    // in its own units. The scale is sent inverted, 2 as 0.5, and so must not be 0.
    m_shieldMaterialInstance->SetVector("_MaskOfsScale", {0, emblem.GetSigilYOfs() * c_unitsOfAPixel,
                                                          1 / emblem.GetPatternScale(), 1 / emblem.GetPatternScale()});

    // The sigil has no special material, so its instance is made once and kept.
    if (!m_sigilMaterialInstance) m_sigilMaterialInstance = DressIn(*m_sigil, m_sigilMaterial);
    m_sigil->SetSprite(emblem.GetSigilSprite());
    m_sigilMaterialInstance->SetFloat("_TrimHue", emblem.TrimHue());
    m_sigilMaterialInstance->SetFloat("_SheenTimer", 0);
    const float scale = emblem.GetSigilScale();
    m_sigil->transform().SetLocalScale({scale, scale, scale});
    m_sigil->rectTransform().SetAnchoredPosition({0, emblem.GetSigilYOfs()});

    if (m_glow) {
        if (!m_glowMaterialInstance) m_glowMaterialInstance = DressIn(*m_glow, m_glowMaterial);
        m_glow->SetTexture(emblem.GetGlowTexture());
        m_glowMaterialInstance->SetFloat("_TrimHue", emblem.TrimHue());
    }
    m_glowTimer = 0;
    // No time passes, but the materials get the sheen's place and timer at once. With the sheen on
    // and the shield laid out, this replaces the 0 written above.
    UpdateSheen(0);
}

void GuildEmblemDisplay::ShowParts(bool hasEmblem) const {
    ShowPart(m_shield, hasEmblem);
    ShowPart(m_sigil, hasEmblem);
    ShowPart(m_glow, hasEmblem);
    ShowPart(m_guildlessShield, !hasEmblem);
}

void GuildEmblemDisplay::OnUpdate() {
    const float seconds = engine::Clock::DeltaTime();
    // The timer runs down only in test mode, because the first condition guards the second.
    if (m_testMode && (m_testModeTimer -= seconds) < 0) {
        m_testModeTimer = 1;
        Refresh(GuildEmblemInstance());
    }
    if (m_glowMaterialInstance) {
        m_glowTimer += seconds * c_glowSpeed;
        if (m_glowTimer > c_glowEnd) m_glowTimer = 0;
        m_glowMaterialInstance->SetFloat("_GlowTimer", m_glowTimer);
    }
    UpdateSheen(seconds);
}

void GuildEmblemDisplay::UpdateSheen(float seconds) {
    if (!m_shieldMaterialInstance || !m_enableSheen) return;
    m_sheenTimer -= seconds;
    // A round lasts 3 seconds: one to cross the shield, then two of rest down to -2.
    if (m_sheenTimer < c_sheenEnd) m_sheenTimer = c_sheenStart;
    const std::array<engine::Vec3, 4> corners = m_shield->rectTransform().WorldCorners();
    const engine::Vec3 leftBottom = corners[0], size = corners[2] - corners[0];
    // Dividing by a size of 0 would give infinite scales. The timer has already moved on, so the
    // sheen keeps its pace meanwhile.
    if (size.x == 0 || size.y == 0) return;  // not laid out yet
    // Refresh() makes the sigil's material before the sheen is first updated, so the test of the
    // shield's covers both. Both get the shield's bounds, which lets one sheen pass over them
    // together. A shield 2 units wide gives a scale of 0.5.
    for (engine::Material* const material : {m_shieldMaterialInstance, m_sigilMaterialInstance}) {
        material->SetVector("_SheenOfsScale", {leftBottom.x, leftBottom.y, 1 / size.x, 1 / size.y});
        material->SetFloat("_SheenTimer", m_sheenTimer);
    }
}
