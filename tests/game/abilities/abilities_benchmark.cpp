/*
 * Measures the processor time of a simulated frame in a large melee, first plain and then under
 * spells and status effects, and reports the second with its ratio to the first. The templates are
 * written to disk once. Each measurement builds its own battle from them, runs it and resets the
 * process, so that neither starts from what the other left.
 */
#include <benchmark/benchmark.h>

#include <ctime>

#include "tests/game/abilities/ability_battle.h"
#include "tests/game/units/melee.h"

// What spells and status effects add to a simulated frame of a large battle.

namespace {

// Whole templates, not parts of a hero. The four that are cast extend "area" and so share its
// radius of 30.
constexpr Part c_spells[] = {
    {"area", R"({"components": [{"class": "SpellAOEWithTransitions"}, {"class": "AttackComponentBase"},
        {"class": "TargetingComponent", "m_targetingPriority": "enemies"},
        {"class": "TargetZone_Circle", "m_targetingComponent": "./", "m_transitionType": "None", "m_radius": 30}]})"},
    {"fire", R"({"extends": "area", "components": [{"class": "SpellEffect_DamageOverTime"}]})"},
    {"leeches", R"({"extends": "area", "components": [{"class": "SpellEffect_LifedrainOverTime"}]})"},
    {"mud", R"({"extends": "area", "components": [{"class": "SpellEffect_SlowDown"}]})"},
    {"madness",
     R"({"extends": "area", "components": [{"class": "SpellEffect_Confuse", "m_confuseLingerDuration": 1}]})"},
};

// Those that let their unit fight on.
constexpr StatusEffectType c_effects[] = {
    StatusEffectType::Poison,  StatusEffectType::Slow,   StatusEffectType::Burn,    StatusEffectType::Heal,
    StatusEffectType::DmgBuff, StatusEffectType::Rooted, StatusEffectType::Confuse, StatusEffectType::BrugnarrBuff};

class EnchantedMelee : public Melee {
public:
    EnchantedMelee(int count, const HeroContent& content) : Melee(count, content.folder) {}
    StatusEffectCollection* GetStatusEffectCollection() const override { return &m_effects; }

    void AfflictAll() {
        constexpr Fixed c_forLong = Fixed::CreateFromInt(5000);
        // Added once for the whole run, so the length has to outlast its 300 frames.
        for (UnitBase* unit : units) {
            for (const StatusEffectType type : c_effects) {
                unit->GetStatusEffectManager()->AddStatusEffect(*m_effects.GetEffectDataForType(type), Fixed::One,
                                                                c_forLong, Fixed::One, true, nullptr);
            }
        }
    }
    // Each lasts for a second, and reaches all enemies.
    void CastAll() {
        int spell = 0;
        for (const char* name : {"fire", "leeches", "mud", "madness"}) {
            // Alternates the sides: near casts fire and mud, far casts leeches and madness.
            TestCommander& caster = spell++ % 2 == 0 ? near : far;
            SpawnUnit(name, caster.deck, {}, EntitySpawnType::Default, -1, nullptr, nullptr);
        }
    }

private:
    StatusEffectCollection& m_effects = NewStatusEffects();
};

// Processor time in seconds.
double TimeOfFrame(int units, const HeroContent& content, bool enchanted) {
    RegisterAbilitiesTypes();
    double seconds = 0;
    {
        constexpr int c_frames = 300;
        EnchantedMelee melee(units, content);
        if (enchanted) melee.AfflictAll();
        const std::clock_t start = std::clock();
        for (int frame = 0; frame < c_frames; ++frame) {
            // Frames 0, 30 and so on to 270: ten rounds of four spells, whose spawning counts
            // towards the time.
            if (enchanted && frame % 30 == 0) melee.CastAll();
            melee.Step();
        }
        seconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC / c_frames;
    }
    // The battle's block has ended, so the process is reset only after the battle is gone.
    engine::ResetProcess();
    return seconds;
}

// The time is that of a frame under four area spells, with eight status effects on each unit.
void EnchantedFrame(benchmark::State& state) {
    const HeroContent content(c_spells);
    const int units = static_cast<int>(state.range(0));
    double plain = 0;
    double enchanted = 0;
    for (auto _ : state) {
        plain += TimeOfFrame(units, content, false);
        // Only this run is reported as the iteration's time; the plain one serves the ratio.
        const double seconds = TimeOfFrame(units, content, true);
        enchanted += seconds;
        state.SetIterationTime(seconds);
    }
    state.counters["times as long as without"] = enchanted / plain;
}
// An iteration simulates 600 frames but reports the time of one. The count is fixed because the
// library would otherwise repeat until those tiny times added up.
BENCHMARK(EnchantedFrame)->Arg(200)->UseManualTime()->Iterations(5)->Unit(benchmark::kMicrosecond);

}  // namespace
