/*
 * Checks which kind of unit a definition reads from its JSON text, which kinds use a rarity, and
 * when a card counts as collectable.
 */
#include "game/player/catalogue/unit_definition.h"

#include <gtest/gtest.h>

namespace {

using Type = UnitDefinition::UnitType;

UnitDefinition UnitFrom(std::string_view json) {
    return UnitDefinition(std::make_shared<QM::QMDataObject>(json));
}

TEST(UnitDefinition, KindIsReadFromItsExactText) {
    const struct {
        const char* json;
        // kind follows the category alone, while shown lets catOverride win: a hero with the
        // override "summon" stays Hero in the first and is Summon in the second. The override
        // "none" changes nothing. Case matters, so "Hero" is no known kind.
        Type kind;
        Type shown;
        bool usesRarity;
    } cases[] = {
        {R"({"category": "hero"})", Type::Hero, Type::Hero, true},
        {R"({"category": "Hero"})", Type::None, Type::None, false},
        {R"({"category": "hero", "catOverride": "summon"})", Type::Hero, Type::Summon, true},
        {R"({"category": "general", "catOverride": "none"})", Type::General, Type::General, false},
        {R"({"category": "structure"})", Type::Structure, Type::Structure, false},
        {R"({"category": "group"})", Type::Group, Type::Group, true},
    };
    for (const auto& [json, kind, shown, usesRarity] : cases) {
        const UnitDefinition unit = UnitFrom(json);
        EXPECT_EQ(unit.GetUnitType(), kind) << json;
        EXPECT_EQ(unit.Type(), shown) << json;
        EXPECT_EQ(unit.UsesRarity(), usesRarity) << json;
    }
}

TEST(UnitDefinition, CardIsCollectableOnlyWhenItSaysHow) {
    // A missing state means the same as UNCOLLECTABLE, so a card without the entry stays out of
    // the collection.
    EXPECT_FALSE(UnitFrom("{}").IsCollectable());
    EXPECT_FALSE(UnitFrom(R"({"collectableState": "UNCOLLECTABLE"})").IsCollectable());
    EXPECT_TRUE(UnitFrom(R"({"collectableState": "GACHA_DROP"})").IsCollectable());
}

}  // namespace
