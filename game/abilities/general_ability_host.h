#pragma once

#include <optional>

#include "engine/content/content.h"
#include "game/sim/fixed/fixed.h"

class GeneralUnit;

// What the abilities of generals ask of the match's settings and of the battle's HUD. The match flow hands one in;
// without one nothing is overridden and nothing shown.
class GeneralAbilityHost {
public:
    virtual ~GeneralAbilityHost() = default;

    // The one in force; never absent.
    static GeneralAbilityHost& Get();
    static void Set(GeneralAbilityHost* host);  // null: back to the one that does nothing

    virtual bool GeneralAbilityEnabled() const { return true; }
    virtual Fixed LocalGeneralAbilityDamage() const { return Fixed(); }  // 0: by the stats

    // Only shown.
    virtual std::optional<float> AbilityButtonHeight(const GeneralUnit& /*general*/) const { return {}; }  // it pulses
    virtual void ShowLevelBar(GeneralUnit& /*general*/, engine::Asset& /*config*/) {}
};
