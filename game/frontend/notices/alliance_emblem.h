/*
 * Declares a component that holds one alliance value, None at first, and paints an image to match.
 */
#pragma once

#include "engine/canvas/image.h"
#include "engine/objects/component.h"
#include "game/player/catalogue/unit_definition.h"

// The emblem of a unit's alliance; nothing for a unit of none.
class UIAllianceEmblemDisplay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIAllianceEmblemDisplay>& type);

    UnitDefinition::Alliance Alliance() const { return m_alliance; }
    void SetAlliance(UnitDefinition::Alliance alliance);

private:
    // Null outside the four named alliances, and also when the matching sprite field is unset;
    // SetAlliance then hides the image.
    engine::Ref<engine::Sprite> SpriteOf(UnitDefinition::Alliance alliance) const;

    engine::Ref<engine::Sprite> m_spriteDawn, m_spriteStorm, m_spriteGrave, m_spriteRuin;
    engine::Ref<engine::Image> m_targetImage;
    UnitDefinition::Alliance m_alliance = UnitDefinition::Alliance::None;
};
