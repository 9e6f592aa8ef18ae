/*
 * Holds the data that drives a bar: the config has general timings and a list of scenarios, each
 * saying how the bar fades, which elements either side sees and how those grow or shrink. The bar
 * looks up its scenario by phase and takes these values from it.
 */
#pragma once

#include <vector>

#include "engine/content/content.h"
#include "engine/shown/motion/curve.h"

// What a bar shows in one phase of its unit's life.
struct UnitInfoBar_VisualScenarios {
    static void Describe(engine::TypeBuilder<UnitInfoBar_VisualScenarios>& type);

    enum class Scenarios { Spawn, Active, DamagedActive, Death, Count };
    friend const engine::EnumTable& EnumTableOf(Scenarios);
    enum class FadeType { FadeIn, FadeOut };
    friend const engine::EnumTable& EnumTableOf(FadeType);
    // Powers of two, as the Show fields hold several at once.
    enum class ShrinkGrowElements { None = 0, Bar = 1, LevelQuality = 2, Crown = 4 };
    friend const engine::EnumTable& EnumTableOf(ShrinkGrowElements);

    struct ShrinkGrowOptionsClass {
        static void Describe(engine::TypeBuilder<ShrinkGrowOptionsClass>& type);

        ShrinkGrowElements TargetElement = ShrinkGrowElements::None;
        float Duration = 0.5f;
        engine::Curve Curve = engine::Curve::Linear(0, 0, 1, 1);
    };

    Scenarios Scenario = Scenarios::Spawn;
    std::vector<ShrinkGrowOptionsClass> ShrinkGrowOptions;  // an element without an entry stays as it is
    // Applies only to bars of the local player; all others, neutral ones too, use ShowEnemy.
    ShrinkGrowElements ShowFriendly = ShrinkGrowElements::None;
    ShrinkGrowElements ShowEnemy = ShrinkGrowElements::None;
    FadeType VisualFadeType = FadeType::FadeIn;
    bool UseDelay = false;
    float FadeDuration = 1;
    engine::Curve FadeCurve = engine::Curve::Linear(0, 0, 1, 1);
};

// When the bars of a kind of unit are seen, and what of them.
class UnitInfoBarConfig : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<UnitInfoBarConfig>& type);

    enum class BarConfigType { Unit, GeneralOrTower, Summon };
    friend const engine::EnumTable& EnumTableOf(BarConfigType);

    const UnitInfoBar_VisualScenarios* GetCurrentScenario(
        UnitInfoBar_VisualScenarios::Scenarios scenario) const;  // or none

    BarConfigType m_configType = BarConfigType::Unit;
    // This delay and the duration below lose one fixed step per update; the duration starts only
    // after the fade-in.
    float m_delay = 0;
    float m_spawnDuration = 2.5f;
    bool m_disableAfterSpawn = false;
    // Takes effect once the crown is no longer due, and then overrules the scenario's flags.
    bool m_removeCrownAfterRiftdoor = true;
    float m_removeCrownDuration = 1;
    std::vector<UnitInfoBar_VisualScenarios> m_visualScenarios;
};
