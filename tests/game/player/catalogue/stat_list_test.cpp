/*
 * Checks how the stats shown for a unit are computed, formatted and listed. A stat names its value
 * by a path, which is looked up in a unit definition, in animation values or in targeting
 * priorities; a number found there then grows with the card's level in the way its upgrade mode
 * says. Unit, Stat and Row build these pieces in memory, while the last test reads rows and a ramp
 * from content files. The fixture resets the process after each test, because level rules and
 * content are set for the whole process.
 */
#include "game/player/catalogue/stat_list.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/engine.h"
#include "game/core/data/json.h"
#include "game/core/text/text.h"
#include "game/player/catalogue/catalogue_types.h"

namespace {

using Mode = StatUpgradeMode;

// As the catalogue reads it: decimals are kept exactly.
UnitDefinition Unit(std::string_view json) {
    return UnitDefinition(std::make_shared<QM::QMDataObject>(*QM::Json::Deserialize(json, true).Map()));
}

// ramp remains the caller's and has to live as long as the stat is used. Without one, a stat in
// StatRamp mode keeps its base value.
UnitStatData Stat(const char* path, Mode mode = Mode::None, StatRamp* ramp = nullptr) {
    UnitStatData stat;
    stat.DefinitionMapping = StatPath(path);
    stat.UpgradeMode = mode;
    stat.StatRamp = ramp;
    return stat;
}

// An empty format means that the value is shown as it is.
UnitStat_MetaData Row(UnitStatType type, std::string name = {}, std::string format = {}) {
    UnitStat_MetaData row;
    row.StatData.StatType = type;
    row.LocalizationKey = std::move(name);
    row.DisplayFormat = std::move(format);
    return row;
}

class StatListTest : public testing::Test {
protected:
    ~StatListTest() override { engine::ResetProcess(); }
};

TEST_F(StatListTest, ExpressionsAreWorkedOutFromLeftToRight) {
    const UnitDefinition unit = Unit(R"({"a": {"x": 2, "half": 0.5, "deep": {"er": 7}}, "b": {"y": 3}, "c": {"z": 4},
                                         "zero": 0, "nothing": null, "name": "Footman", "written": "12"})");
    // Operators have no precedence: a.x + b.y * c.z is (2 + 3) * 4 = 20, not 14, and c.z / a.half
    // - b.y is 4 / 0.5 - 3 = 5. A term without an operator before it adds nothing, so a.x b.y *
    // c.z is 2 * 4 = 8, but it still has to exist, as "a.x missing" shows.
    const struct {
        const char* path;
        // No value and the value 0 are different outcomes. A text that isn't a number counts as 0
        // and "12" as 12, while a missing or null entry, a path that goes on below a number, a
        // division by zero, an unknown operator, a doubled space or an empty path gives no value.
        std::optional<Fixed> value;
    } cases[] = {
        {"a.deep.er", Fixed(7)},
        {"a.half", Fixed::Half},
        {"a.x + b.y * c.z", Fixed(20)},
        {"c.z / a.half - b.y", Fixed(5)},
        {"a.x b.y", Fixed(2)},
        {"a.x b.y * c.z", Fixed(8)},
        {"written", Fixed(12)},
        {"name", Fixed(0)},
        {"zero", Fixed(0)},
        {"a.x missing", std::nullopt},
        {"a.x / zero", std::nullopt},
        {"a.x ** b.y", std::nullopt},
        {"a.x  b.y", std::nullopt},
        {"a.x.deeper", std::nullopt},
        {"nothing", std::nullopt},
        {"", std::nullopt},
    };
    for (const auto& [path, value] : cases) {
        EXPECT_EQ(StatList::GetCurrentValue(Stat(path), &unit, 1), value) << path;
    }
}

TEST_F(StatListTest, EverySpeedHasAWord) {
    // The words stand for ranges and not for single speeds: 2.0 is still slow, and 2.9 is already
    // medium.
    for (const auto& [speed, word] :
         {std::pair(1.0f, "VERY_SLOW"), {2.0f, "SLOW"}, {2.9f, "MEDIUM"}, {4.0f, "VERY_FAST"}})
        EXPECT_EQ(StatList::MovementSpeedFormatting(speed), QM::Text::Get(std::string("STR_UNIT_TYPE_") + word));
}

TEST_F(StatListTest, AFormatNamesTextsRowsAndProducts) {
    // "[value]" comes back unchanged, a text key gives its text, and a product comes back as text
    // without decimals: 2 * 3 * 1.1 is 6.6 but reads "6". A single factor, a missing bracket,
    // another function's name and a row that can't be found all give null. No content is open
    // here, so even @Health has no row.
    const struct {
        const char* key;
        QM::DataValue found;
    } cases[] = {
        {"[value]", std::string("[value]")},
        {"STR_STAT_AIR", QM::Text::Get("STR_STAT_AIR")},
        {"#Multiply(2,3.5)", std::string("7")},
        {"#Multiply(2,3,1.1)", std::string("6")},
        {"#Multiply(2)", {}},
        {"#Multiply(2,3", {}},
        {"#Divide(6,3)", {}},
        {"@Health", {}},
        {"@NoSuchStat", {}},
    };
    for (const auto& [key, found] : cases) EXPECT_EQ(StatList::FindValue(nullptr, nullptr, 1, key, true), found) << key;

    // Passes no unit and no other source, so only the value and the row's format can contribute to
    // the text.
    const auto shown = [](const char* value, const UnitStat_MetaData& row) {
        return StatList::ApplyStatFormatting(value, row, nullptr, nullptr, 1);
    };
    EXPECT_EQ(shown("12", Row(UnitStatType::Health)), "12");
    // Both parts are replaced inside one format: [value] by 12 and the product by 6.
    EXPECT_EQ(shown("12", Row(UnitStatType::Health, "", "[value] of #Multiply(2,3)")), "12 of 6");
    EXPECT_EQ(shown("", Row(UnitStatType::Health, "", "@Aggro none")), "none") << "a row that isn't there adds nothing";
}

TEST_F(StatListTest, StatsGrowWithTheCardsLevel) {
    const UnitDefinition unit = Unit(R"({"damage": 100, "odd": 12.5})");
    StatRamp ramp;
    ramp.m_upgradeAmounts = {Fixed(0), Fixed(10), Fixed(10)};
    // StandardPercentage adds 5% of the base for each level above the first, without compounding:
    // 100 at level 3 is 100 + 2 * 5 = 110. For 12.5, raw 51200, one step is 2560, so level 5 adds
    // four of them.
    const struct {
        const char* path;
        Mode mode;
        // A ramp does compound, and level n takes the n-th amount: 100 stays 100 at level 1,
        // becomes 110 at level 2 and 121 at level 3. Levels outside the list, here 0 and 4, give
        // 0, whereas a missing ramp leaves 100.
        StatRamp* ramp;
        int level;
        Fixed value;
    } cases[] = {
        {"damage", Mode::StandardPercentage, nullptr, 1, Fixed(100)},
        {"damage", Mode::StandardPercentage, nullptr, 3, Fixed(110)},
        {"odd", Mode::StandardPercentage, nullptr, 5, Fixed::CreateRaw(51200 + 4 * 2560)},
        {"damage", Mode::None, nullptr, 3, Fixed(100)},
        {"damage", Mode::ShowOnly, nullptr, 3, Fixed(100)},
        {"damage", Mode::StatRamp, nullptr, 3, Fixed(100)},
        {"damage", Mode::StatRamp, &ramp, 1, Fixed(100)},
        {"damage", Mode::StatRamp, &ramp, 2, Fixed(110)},
        {"damage", Mode::StatRamp, &ramp, 3, Fixed(121)},
        {"damage", Mode::StatRamp, &ramp, 4, Fixed(0)},
        {"damage", Mode::StatRamp, &ramp, 0, Fixed(0)},
    };
    for (const auto& [path, mode, growth, level, value] : cases) {
        EXPECT_EQ(StatList::GetCurrentValue(Stat(path, mode, growth), &unit, level), value)
            << path << ", mode " << engine::EnumName(mode) << ", level " << level;
    }

    class Generous : public CardLevelRules {
        int LevelUpgradeIncrementHundredths() const override { return 25; }
    } generous;
    // Replaces the rules for the whole process, so the cases above, which count on 5%, have to run
    // before it. With 25 hundredths a step, 100 at level 3 is 100 + 2 * 25 = 150.
    CardLevelRules::Set(&generous);
    EXPECT_EQ(StatList::GetCurrentValue(Stat("damage", Mode::StandardPercentage), &unit, 3), Fixed(150));
    EXPECT_EQ(StatList::GetLevelIncreasePerUpgrade(std::int64_t{100}), Fixed(25));
    EXPECT_EQ(StatList::GetLevelIncreasePerUpgrade(std::string("100")), Fixed(0)) << "a text doesn't grow";
}

TEST_F(StatListTest, AnimationsAnswerByTheNameOfTheirSet) {
    class Animations : public AnimationValues {
        // Knows a single set. Duration is a number there, and any other member is the text "3".
        QM::DataValue GetValue(std::string_view set, std::string_view member) const override {
            if (set != "Exit Idle Alternative") return {};
            return member == "Duration" ? QM::DataValue(Fixed(2)) : QM::DataValue(std::string("3"));
        }
    } const animations;
    const auto valueOf = [&](const char* path) {
        return StatList::GetCurrentValue(Stat(path, Mode::StandardPercentage), &animations, 2);
    };
    // The spaces belong to the set's name and don't split the path into terms as they do for a
    // unit. Level 2 adds one step of 5% to 2; the expected value is computed in Fixed as well, so
    // that both sides round alike.
    EXPECT_EQ(valueOf("Exit Idle Alternative.Duration"), Fixed(2) + Fixed(2) * 5 / 100);
    // Stricter than for a unit's data, where the text "12" was read as the number 12.
    EXPECT_EQ(valueOf("Exit Idle Alternative.ImpactParamS"), std::nullopt) << "a text is no number";
    EXPECT_EQ(valueOf("Attack.Duration"), std::nullopt);
}

TEST_F(StatListTest, TargetsAreNamedInWords) {
    struct Aims : TargetingPriority {
        Aims(bool air, bool ground) : air(air), ground(ground) {}
        bool TargetsAir() const override { return air; }
        bool TargetsGround() const override { return ground; }
        bool air, ground;
    } const both{true, true}, groundOnly{false, true}, nobody{false, false};
    // The position in this list is the index passed below: 0 to 2 are real priorities, 3 is a null
    // pointer and 4 lies past the end.
    const TargetingPriorities unit{&both, &groundOnly, &nobody, nullptr};
    const std::string air = QM::Text::Get("STR_STAT_AIR"), ground = QM::Text::Get("STR_STAT_GROUND");

    EXPECT_EQ(StatList::GetBaseValueByPath(unit, 0), QM::DataValue(air + ", " + ground));
    EXPECT_EQ(StatList::GetBaseValueByPath(unit, 1), QM::DataValue(ground));
    // A priority that targets nothing gives an empty text, while an absent one gives null, so the
    // two can be told apart.
    EXPECT_EQ(StatList::GetBaseValueByPath(unit, 2), QM::DataValue(std::string()));
    EXPECT_TRUE(StatList::GetBaseValueByPath(unit, 3).IsNull());
    EXPECT_TRUE(StatList::GetBaseValueByPath(unit, 4).IsNull());
    EXPECT_EQ(StatList::GetCurrentValue(UnitStatData(), unit, 1), std::nullopt) << "a word is no number";
}

TEST_F(StatListTest, BorrowedRowReplacesOnlyWhatItNames) {
    class OtherUnit : public engine::Asset, public DisplayedStats {
    public:
        const StatsContainer* DisplayedStatData() const override { return &rows; }
        StatsContainer rows;
    } other;
    // This row is itself only a reference with no container, so the lookup has to pass over it to
    // reach the Health row added next.
    other.rows.AddStat(UnitStatsHolder(UnitStat_Reference()));
    other.rows.AddStat(UnitStatsHolder(Row(UnitStatType::Health, "STR_HEALTH", "[value]")));

    UnitStat_Reference borrowed;
    borrowed.FrontEndContainer = &other;
    // All three fields differ from the borrowed row, but Overrides names only the key. The format
    // "none" and the type None must therefore have no effect.
    borrowed.RefOverrides = Row(UnitStatType::None, "STR_WALL", "none");
    borrowed.Overrides = UnitStat_Reference::StatOverrides::LocalizationKey;
    const auto row = borrowed.GetMetaStats();
    ASSERT_TRUE(row);
    EXPECT_EQ(row->LocalizationKey, "STR_WALL");
    EXPECT_EQ(row->DisplayFormat, "[value]");
    EXPECT_EQ(row->StatData.StatType, UnitStatType::Health);

    // Asking for a certain type limits the search. The other unit has no Aggro row, so nothing is
    // borrowed and the overrides alone don't make a row.
    borrowed.StatType = UnitStatType::Aggro;
    EXPECT_FALSE(borrowed.GetMetaStats());
}

TEST_F(StatListTest, RowsMoveOnlyInsideTheirList) {
    using enum UnitStatType;
    StatsContainer rows;
    for (const UnitStatType type : {Health, AttackDamage, Aggro, Lifesteal}) rows.AddStat(UnitStatsHolder(Row(type)));

    // The row moves by an offset and the ones between close up: Health goes from place 0 to 2, and
    // AttackDamage and Aggro each move one forward.
    EXPECT_TRUE(rows.MoveStatInList(rows.UnitStatsList[0], 2));
    EXPECT_EQ(rows.GetUnitStatTypeList(), (std::vector{AttackDamage, Aggro, Health, Lifesteal}));
    EXPECT_TRUE(rows.MoveStatInList(rows.UnitStatsList[3], -3));
    EXPECT_EQ(rows.GetUnitStatTypeList(), (std::vector{Lifesteal, AttackDamage, Aggro, Health}));
    // The last row can't go further down, so the move is refused and the order stays as it was.
    EXPECT_FALSE(rows.MoveStatInList(rows.UnitStatsList[3], 1));
    // The offset would fit for the first row, but this is a copy of it. Rows are found by identity
    // and not by equal content.
    EXPECT_FALSE(rows.MoveStatInList(UnitStatsHolder(rows.UnitStatsList[0]), 1));
    rows.DeleteStatAt(1);
    EXPECT_EQ(rows.GetUnitStatTypeList(), (std::vector{Lifesteal, Aggro, Health}));
}

TEST_F(StatListTest, OwnAndBorrowedRowsAreListedApart) {
    using enum UnitStatType;
    StatsContainer rows;
    UnitStat_Reference borrowed;
    borrowed.StatType = Aggro;
    rows.AddStat(UnitStatsHolder(Row(Health)));
    rows.AddStat(UnitStatsHolder(borrowed));
    rows.AddStat(UnitStatsHolder(Row(Lifesteal)));

    // The borrowed row between the two is left out, so the second result is the third row of the
    // list.
    const auto own = rows.GetUnitStatsOfTypeMeta();
    ASSERT_EQ(own.size(), 2u);
    EXPECT_EQ(own[0]->StatData.StatType, Health);
    EXPECT_EQ(own[1], rows.UnitStatsList[2].MetaData()) << "the rows themselves, in their order";
    EXPECT_EQ(rows.GetUnitStatsOfTypeRef(), std::vector{rows.UnitStatsList[1].RefData()});
}

TEST_F(StatListTest, RowsComeFromContent) {
    RegisterCatalogueTypes();
    const auto folder = engine::DataFolder::Path() / "stats";
    // The files have to exist before the folder is opened. The ramp lies outside resources and is
    // reached through the name "ramps/rare" in the first row.
    engine::WriteFileSafely(folder / "ramps/rare.json", R"({"asset": "StatRamp", "m_upgradeAmounts": [0, 50]})");
    engine::WriteFileSafely(folder / "resources/UnitStatList.json", R"({
        "asset": "StatList", "m_displayDecimalValues": ["AttackSpeed"], "m_statRows": [
            {"StatData": {"StatType": "HealPerSecond", "DefinitionMapping": "heal.amount / heal.rate",
                          "UpgradeMode": "StatRamp", "StatRamp": "ramps/rare"}, "StatSource": "PassiveAbility"},
            {"StatData": {"StatType": "DeployTime", "DefinitionMapping": "Spawn.Duration",
                          "StatDataSource": "AnimationMetaData"}}]})");
    engine::Content::Open(folder);
    EXPECT_EQ(engine::Content::Check(), std::vector<std::string>());

    const UnitStat_MetaData* healing = StatList::FindStatDataForStatType(UnitStatType::HealPerSecond);
    ASSERT_TRUE(healing);
    const UnitDefinition unit = Unit(R"({"heal": {"amount": 12, "rate": 1.5}})");
    // 12 / 1.5 is 8, and the ramp's second amount adds 50% of it, which gives 12 at level 2.
    EXPECT_EQ(StatList::GetCurrentValue(healing->StatData, &unit, 2), Fixed(12));
    EXPECT_TRUE(StatList::GetStatSource(UnitStatType::HealPerSecond).isUnitStat);
    // A passive ability's stat counts as both a unit's and an ability's. DeployTime names no
    // StatSource and isn't an ability's.
    EXPECT_TRUE(StatList::GetStatSource(UnitStatType::HealPerSecond).isAbilityStat);
    EXPECT_FALSE(StatList::GetStatSource(UnitStatType::DeployTime).isAbilityStat);
    // The source is found by the text of the row's mapping, without a stat type.
    EXPECT_EQ(StatList::GetStatDataSourceByStatPath("Spawn.Duration"), StatDataSource::AnimationMetaData);
    EXPECT_TRUE(StatList::Instance()->ShowDecimalPlaceForType(UnitStatType::AttackSpeed));
    EXPECT_FALSE(StatList::Instance()->ShowDecimalPlaceForType(UnitStatType::Health));
}

}  // namespace
