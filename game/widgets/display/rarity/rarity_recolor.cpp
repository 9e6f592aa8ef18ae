#include "game/widgets/display/rarity/rarity_recolor.h"

void RarityRecolor::Describe(engine::TypeBuilder<RarityRecolor>& type) {
    type.Class<engine::Component>("RarityRecolor");
    ENGINE_FIELDS(m_rarityColors, m_particleSystemsToRecolor, m_graphicsToRecolor);
    type.Operation("SetRarity", &RarityRecolor::SetRarityLevel);
    type.Operation("SetGeneralColor", &RarityRecolor::SetGeneralColor);
}

engine::Color RarityRecolor::Blend(engine::Color luminanceAndAlpha, engine::Color hueAndSaturation) {
    HSV blended = engine::ToHsv(hueAndSaturation);
    blended.v = engine::ToHsv(luminanceAndAlpha).v;
    return engine::FromHsv(blended, luminanceAndAlpha.a);
}

void RarityRecolor::Recolor(engine::Gradient& gradient, engine::Color hueAndSaturation) {
    for (engine::Gradient::Key& key : gradient.keys) key.color = Blend(key.color, hueAndSaturation);
}

void RarityRecolor::ApplyHueAndSaturation(engine::Color hueAndSaturation) {
    for (const engine::Ref<engine::ParticleSystem>& system : m_particleSystemsToRecolor) {
        if (system) system->startColor = Blend(system->startColor, hueAndSaturation);
    }
    for (const engine::Ref<engine::Graphic>& graphic : m_graphicsToRecolor) {
        if (graphic) graphic->SetColor(Blend(graphic->GetColor(), hueAndSaturation));
    }
}
