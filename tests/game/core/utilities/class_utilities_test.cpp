/*
 * Checks the helpers that find things at run time by name or type: classes in the type registry,
 * enum members, identifiers, callback arguments and static fields. C++ keeps no such names itself,
 * so the small types declared here carry their own descriptions, as a Describe function, an enum
 * table or a tuple of pairs, and the helpers read those. Tests that register types or create scene
 * objects change state of the whole process and finish with engine::ResetProcess.
 */
#include <gmock/gmock.h>

#include <set>

#include "engine/base/reset.h"
#include "engine/objects/scene_object.h"
#include "game/core/core_types.h"
#include "game/core/data/identifier.h"
#include "game/core/messages/custom_callback.h"
#include "game/core/pools/pool.h"
#include "game/core/utilities/common_extension_methods.h"
#include "game/core/utilities/reflection_helper.h"

namespace {

using QM::ReflectionHelper;
using QM::ScriptAssemblyType;
using testing::ElementsAre;

// Declared in order of neither value nor name and with a negative member, so that GetNames shows
// its own order: by value, from -1 to 2.
enum class Rarity { Epic = 2, Common = 0, Rare = 1, None = -1 };
// The unnamed argument only selects the overload for this enum. The table is static because the
// function returns a reference to it.
const engine::EnumTable& EnumTableOf(Rarity) {
    static constexpr engine::EnumMember members[] = {{"Epic", 2}, {"Common", 0}, {"Rare", 1}, {"None", -1}};
    static constexpr engine::EnumTable table{"Rarity", members};
    return table;
}

// The registered name "Crate.Lid" is what ties the inner class to the outer one; the registry is
// told of the nesting in no other way here.
struct Crate : engine::Component {
    static void Describe(engine::TypeBuilder<Crate>& type) { type.Class<engine::Component>("Crate"); }
    struct Lid : engine::Component {
        static void Describe(engine::TypeBuilder<Lid>& type) { type.Class<engine::Component>("Crate.Lid"); }
    };
};

TEST(ReflectionHelper, AClassInsideAnotherIsFoundThroughThatOne) {
    const auto game = ScriptAssemblyType::Assembly_Game;
    // Has to come before Add: types belong to the module begun last, and the lookups below search
    // only the module they are given.
    engine::TypeRegistry::BeginModule(ReflectionHelper::GetAssemblyName(game));
    engine::TypeRegistry::Add<Crate, Crate::Lid>();
    EXPECT_EQ(ReflectionHelper::GetNestedTypeFromName("crate", "Lid", game), &engine::TypeInfo::Of<Crate::Lid>());
    // An unknown inner class and an unknown outer one both give null rather than an error.
    EXPECT_EQ(ReflectionHelper::GetNestedTypeFromName("Crate", "Nail", game), nullptr);
    EXPECT_EQ(ReflectionHelper::GetNestedTypeFromName("Barrel", "Lid", game), nullptr);
    engine::ResetProcess();
}

TEST(ReflectionHelper, ClassesAreFoundInTheirModuleWhateverTheCase) {
    QM::RegisterCoreTypes();
    const auto framework = ScriptAssemblyType::Assembly_Framework;
    // Case is ignored, but the namespace is part of the name: "Poolable" alone finds nothing, nor
    // does the full name in another module.
    EXPECT_EQ(ReflectionHelper::GetTypeFromName("qm.poolABLE", framework), &engine::TypeInfo::Of<QM::Poolable>());
    EXPECT_EQ(ReflectionHelper::GetTypeFromName("Poolable", framework), nullptr);
    EXPECT_EQ(ReflectionHelper::GetTypeFromName("QM.Poolable", ScriptAssemblyType::Assembly_Game), nullptr);
    engine::ResetProcess();
}

TEST(EnumUtils, MembersAreReadByNameOrNumber) {
    using Rarities = QM::EnumUtils<Rarity>;
    EXPECT_THAT(Rarities::GetNames(), ElementsAre("None", "Common", "Rare", "Epic"));
    // A failed read sets the value to Common, the member with the number 0. A number has to fill
    // the whole text, which rules out "1st". 4294967297 is 2^32 + 1 and would turn into 1, Rare,
    // if it were cut to 32 bits.
    const struct {
        const char* text;
        bool ignoreCase, isRead;
        Rarity value;
    } cases[] = {
        {"Epic", false, true, Rarity::Epic},          {"epic", false, false, Rarity::Common},
        {"epic", true, true, Rarity::Epic},           {"1", false, true, Rarity::Rare},
        {"1st", false, false, Rarity::Common},        {"", true, false, Rarity::Common},
        {"4294967297", false, false, Rarity::Common},
    };
    for (const auto& test : cases) {
        // Starts at a member other than Common, so a failed read that left the value alone would
        // be noticed.
        Rarity value = Rarity::Rare;
        EXPECT_EQ(Rarities::TryParse(test.text, value, test.ignoreCase), test.isRead) << test.text;
        EXPECT_EQ(value, test.value) << test.text;
    }
    // Parse raises an error for an unknown name, while StringToEnumValue falls back to the member
    // with the number 0.
    EXPECT_THROW(Rarities::Parse("Legendary"), engine::Error);
    EXPECT_EQ(QM::CommonExtensionMethods::StringToEnumValue<Rarity>("Legendary"), Rarity::Common);
}

TEST(Identifier, TwoAssetsOfOneNameMeanTheSame) {
    QM::Identifier fire, alsoFire, ice;
    fire.SetName("Fire");
    alsoFire.SetName("Fire");
    ice.SetName("Ice");
    EXPECT_EQ(fire, alsoFire);
    // Equal identifiers need equal hashes, or an unordered container would miss one when asked
    // with the other.
    EXPECT_EQ(std::hash<QM::Identifier>()(fire), std::hash<QM::Identifier>()(alsoFire));
    EXPECT_FALSE(fire == ice);
    // The references point to two different objects, so they have to compare the identifiers
    // behind them and not the addresses.
    EXPECT_TRUE(QM::IdentifierRef(&fire) == QM::IdentifierRef(&alsoFire));
    EXPECT_TRUE(QM::SameIdentifier(nullptr, nullptr));
    EXPECT_FALSE(QM::SameIdentifier(&fire, nullptr));
}

TEST(CustomCallback, AnArgumentOfAnotherTypeIsRefused) {
    int heard = 0;
    QM::CustomCallback<int> callback([&](int value) { heard = value; });
    // Through CustomCallback<> the caller no longer sees the argument's type, so Invoke has to
    // compare it at run time.
    QM::CustomCallback<>& unknown = callback;
    unknown.Invoke(QM::CallbackArgument(7));
    EXPECT_EQ(heard, 7);
    // No conversion takes place: a double is refused even though 7.0 would fit an int, and so is
    // an empty argument.
    EXPECT_THROW(unknown.Invoke(QM::CallbackArgument(7.0)), engine::Error);
    EXPECT_THROW(unknown.Invoke(QM::CallbackArgument()), engine::Error);

    const engine::SceneObject* called = nullptr;
    QM::CustomEngineObjectCallback<engine::SceneObject> onObject([&](engine::SceneObject* object) { called = object; });
    engine::SceneObject& object = engine::SceneObject::New();
    onObject.Invoke(&object);
    EXPECT_EQ(called, &object);
    int sides = 0;
    struct Shape {
        int sides;
    };
    struct Square : Shape {};
    QM::CustomCallback<Shape> onShape([&](Shape shape) { sides = shape.sides; });
    // A derived value is accepted where its base is expected; the listener gets the Shape part.
    // The inner braces fill that base.
    onShape.Invoke(QM::CallbackArgument(Square{{4}}));
    EXPECT_EQ(sides, 4);
    // Held as a plain engine::Object, so that the call compiles and the wrong class is refused
    // only when it runs. Null is refused too.
    engine::Object* const component = &object.transform();
    EXPECT_THROW(onObject.Invoke(component), engine::Error);
    EXPECT_THROW(onObject.Invoke(static_cast<engine::Object*>(nullptr)), engine::Error);
    engine::ResetProcess();
}

// Fields of mixed types, declared out of alphabetical order, to show both how GetStaticFieldValues
// filters and how it sorts.
struct BundleNames {
    static constexpr std::tuple StaticFields{std::pair{"Units", "units"}, std::pair{"Count", 2},
                                             std::pair{"Arenas", "arenas"}};
};

TEST(CommonExtensionMethods, Collections) {
    using Methods = QM::CommonExtensionMethods;
    EXPECT_EQ(Methods::Stringify(std::vector{1, 2, 3}), "[1, 2, 3]");
    EXPECT_EQ(Methods::Stringify(std::vector<std::string>{}), "[]");
    // Enum values are written by name. An empty string still takes its place in the list, and a
    // float keeps its short form instead of showing the digits it gains as a double.
    EXPECT_EQ(Methods::Stringify(std::vector{Rarity::Epic}), "[Epic]");
    EXPECT_EQ(Methods::Stringify(std::vector{"", "b"}), "[, b]");
    EXPECT_EQ(Methods::Stringify(std::vector{0.1, 2.0}) + Methods::Stringify(std::vector{0.1f}), "[0.1, 2][0.1]");
    std::set<int> picked;
    // With 200 draws the chance of never seeing one of the three is practically nil, so a draw
    // that left out the first or last element would fail.
    for (int i = 0; i < 200; ++i) picked.insert(Methods::Random(std::vector{5, 6, 7}));
    EXPECT_THAT(picked, ElementsAre(5, 6, 7));
    EXPECT_THROW(Methods::Random(std::vector<int>()), engine::Error);

    // Count is dropped because it is an int, and the others come by name, Arenas before Units.
    // StrEq compares the characters; plain equality of const char* would compare addresses.
    EXPECT_THAT((Methods::GetStaticFieldValues<const char*, BundleNames>()),
                ElementsAre(testing::Pair("Arenas", testing::StrEq("arenas")), testing::Pair("Units", testing::_)));
}

}  // namespace
