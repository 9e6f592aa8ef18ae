/*
 * Turns a rarity, a unit or the general case into one colour from m_rarityColors and passes it to
 * ApplyHueAndSaturation, through which the setters reach the listed graphics and particle systems.
 * m_rarityColors is used without a check, so it must be set before a setter is called.
 */
#pragma once

#include <vector>

#include "engine/base/hsv.h"
#include "engine/base/math.h"
#include "engine/canvas/graphic.h"
#include "engine/objects/component.h"
#include "engine/shown/models/particle_system.h"
#include "engine/types/gradient.h"
#include "engine/types/type_info.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/widgets/display/rarity/rarity_colors.h"

// Gives graphics and particles the hue and saturation of a rarity. Their brightness and alpha stay their own.
class RarityRecolor : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<RarityRecolor>& type);

    using HSV = engine::Hsv;

    void SetRarity(CardEnums::Rarity rarity) { ApplyHueAndSaturation(m_rarityColors->GetColorForRarity(rarity)); }
    void SetGeneralColor() { ApplyHueAndSaturation(m_rarityColors->GetGeneralColor()); }
    // A unit that doesn't use rarity gets the general colour, and its Rarity() isn't read.
    void SetColorOf(const UnitDefinition& unit) {
        unit.UsesRarity() ? SetRarity(static_cast<CardEnums::Rarity>(unit.Rarity())) : SetGeneralColor();
    }
    void ApplyHueAndSaturation(engine::Color hueAndSaturation);

    // Both arguments have the same type, so only their order tells which one gives brightness and
    // alpha.
    static engine::Color Blend(engine::Color luminanceAndAlpha, engine::Color hueAndSaturation);
    static void Recolor(engine::Gradient& gradient, engine::Color hueAndSaturation);

private:
    // The cast isn't checked: level must be the number of a CardEnums::Rarity value.
    void SetRarityLevel(int level) { SetRarity(static_cast<CardEnums::Rarity>(level)); }

    engine::Ref<RarityColors> m_rarityColors;
    std::vector<engine::Ref<engine::ParticleSystem>> m_particleSystemsToRecolor;
    std::vector<engine::Ref<engine::Graphic>> m_graphicsToRecolor;
};
