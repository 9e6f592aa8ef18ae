/*
 * Checks the run-time description of classes: members and operations reached by name, classes
 * looked up in the registry, and events that call them. Chest describes itself in Describe, and
 * GoldenChest adds nothing but an update, to show what is inherited. The fixture creates a
 * GoldenChest by its type and uses it only through the base and the TypeInfo.
 */
#include "engine/types/type_info.h"

#include <gtest/gtest.h>

#include "engine/objects/scene_object.h"

using namespace engine;

namespace {

enum class Lid { Closed, Open };
// The parameter only selects the overload for this enum. The tables are static because a reference
// to them is returned.
const EnumTable& EnumTableOf(Lid) {
    static constexpr EnumMember members[] = {{"Closed", 0}, {"Open", 1}};
    static constexpr EnumTable table{"Lid", members};
    return table;
}

class Chest : public Component {
public:
    static void Describe(TypeBuilder<Chest>& type) {
        type.Class<Component>("QM.Chest");
        ENGINE_FIELDS(m_coins, m_lid, m_key);
        // Without a setter a member is read-only, and its write is empty. Coins has both and
        // reaches the same number as the field m_coins.
        type.Member("Weight", &Chest::Weight);
        type.Member("Coins", &Chest::Coins, &Chest::SetCoins);
        type.Operation("Turn", &Chest::Turn);
        type.Operation("Empty", &Chest::Empty);
    }

    Fixed Weight() const { return Fixed(m_coins) / 2; }
    int Coins() const { return m_coins; }
    void SetCoins(int coins) { m_coins = coins; }
    void Turn(Lid lid) { m_lid = lid; }
    int Empty() { return std::exchange(m_coins, 0); }

    int m_coins = 3;
    Lid m_lid = Lid::Closed;
    Ref<Transform> m_key;

private:
    void OnLateUpdate() override {}
};

class GoldenChest : public Chest {
public:
    static void Describe(TypeBuilder<GoldenChest>& type) { type.Class<Chest>("GoldenChest"); }
    void OnUpdate() override {}
};

class TypesTest : public testing::Test {
protected:
    // Must stay the first member: the two references below are initialised from it, in the order
    // of declaration.
    const std::unique_ptr<Object> object = TypeInfo::Of<GoldenChest>().Create();
    Chest& chest = static_cast<Chest&>(*object);
    const TypeInfo& type = object->Type();
};

TEST_F(TypesTest, MembersAreReadAndWrittenByName) {
    const MemberInfo& coins = *type.FindMember("Coins");
    // A float is accepted for an int. The 12 coins then give a weight of 12 / 2 = 6.
    EXPECT_TRUE(coins.write(chest, 12.0f));
    EXPECT_EQ(coins.read(chest), Value(std::int32_t{12}));
    EXPECT_EQ(type.FindMember("Weight")->read(chest), Value(Fixed(6)));
    EXPECT_FALSE(type.FindMember("Weight")->write);

    EXPECT_TRUE(type.FindMember("m_lid")->write(chest, std::string("Open")));
    EXPECT_EQ(std::get<EnumValue>(type.FindMember("m_lid")->read(chest)).Name(), "Open");

    // Values that don't fit change nothing.
    EXPECT_FALSE(coins.write(chest, std::string("13")));
    // 2 to the power of 40 is beyond an int and is refused, not cut off.
    EXPECT_FALSE(coins.write(chest, std::int64_t{1} << 40));
    EXPECT_FALSE(type.FindMember("m_lid")->write(chest, std::string("Ajar")));
    // A chest is an Object but no Transform, so the reference doesn't fit the field.
    EXPECT_FALSE(type.FindMember("m_key")->write(chest, Ref<Object>(chest)));
    EXPECT_EQ(chest.m_coins, 12);
    EXPECT_EQ(chest.m_lid, Lid::Open);
}

TEST_F(TypesTest, OperationsAreCalledByName) {
    // A plain number will do for an enum: 1 is Open.
    type.FindOperation("Turn")->call(chest, std::int32_t{1});
    EXPECT_EQ(chest.m_lid, Lid::Open);
    // Empty takes no argument, so the one passed along is dropped.
    type.FindOperation("Empty")->call(chest, std::string("ignored"));
    EXPECT_EQ(chest.m_coins, 0);
    EXPECT_THROW(type.FindOperation("Turn")->call(chest, Vec2()), Error);
    EXPECT_EQ(type.FindOperation("Burn"), nullptr);
}

TEST_F(TypesTest, FrameStepsAreFoundInTheClassAndItsBases) {
    EXPECT_TRUE(type.Notices().update);
    EXPECT_FALSE(type.Notices().animate);
    EXPECT_TRUE(type.Notices().lateUpdate);  // private in the base
    // What a derived class overrides doesn't show in the type of its base.
    EXPECT_FALSE(TypeInfo::Of<Chest>().Notices().update);
}

TEST_F(TypesTest, ClassesAreFoundByFullAndShortNameInAnyCase) {
    // Registered with the prefix "QM.", but also found without it.
    TypeRegistry::Add<Chest>();
    for (const char* name : {"QM.Chest", "Chest", "qm.chest", "CHEST"}) {
        EXPECT_EQ(TypeRegistry::Find(name), &TypeInfo::Of<Chest>()) << name;
    }
    EXPECT_EQ(TypeRegistry::Find("Ches"), nullptr);
}

TEST_F(TypesTest, ListenersMayComeAndGoWhileAnEventIsRaised) {
    Event<int> event;
    std::string heard;
    Event<int>::Token last = 0;
    event.Add([&](int number) {
        heard += "first " + std::to_string(number) + ";";
        // The change counts at once for a removal, so the third listener is silent, but an added
        // one waits for the next Raise. The error thrown afterwards keeps neither the second
        // listener nor the authored call from its turn.
        event.Remove(last);
        event.Add([&](int) { heard += "new;"; });
        throw Error("on purpose");
    });
    event.Add([&](int) { heard += "second;"; });
    last = event.Add([&](int) { heard += "removed;"; });
    event.authored.push_back({Ref<Object>(chest), "Turn", std::int32_t{0}});

    event.Raise(1);
    EXPECT_EQ(heard, "first 1;second;");
    EXPECT_EQ(chest.m_lid, Lid::Open);  // the event's number, not the authored one
}

}  // namespace
