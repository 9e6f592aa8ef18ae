/*
 * Pins down how a data object converts what it stores. The main test is a table with a stored
 * value per row and an expected answer per getter; the getters are wrapped to answer in text, so
 * that results of different types, and errors too, can be compared alike. The other tests cover
 * typed values and lists, nested objects shared with their parent, construction from JSON, and the
 * conversion to the fixed-point number, which counts in steps of 1/4096.
 */
#include "game/core/data/data_object.h"

#include <gtest/gtest.h>

#include <functional>

#include "engine/base/error.h"
#include "game/core/data/json.h"
#include "game/core/text/culture.h"
#include "game/core/text/text_format.h"

namespace {

using QM::DataValue;
using QM::QMDataObject;

enum class Metal { Common = 0, Epic = 3 };
// The argument is not read; its type alone picks this overload.
const engine::EnumTable& EnumTableOf(Metal) {
    // Static, because the table refers to these members and is itself returned by reference.
    static constexpr engine::EnumMember members[] = {{"Common", 0}, {"Epic", 3}};
    static constexpr engine::EnumTable table{"Rarity", members};
    return table;
}

// What a getter answers, as text; "fails" when it raises an error. Each has a default that no row stores.
struct Getter {
    std::string_view name;
    std::function<std::string(QMDataObject&)> get;
};

// The order here is the order of the columns in each row and in the list of answers for an absent
// key, so all of them have to change together.
const Getter kGetters[] = {
    {"String", [](QMDataObject& o) { return o.GetString("k", "default"); }},
    {"Int", [](QMDataObject& o) { return std::to_string(o.GetInt("k", 77)); }},
    {"Long", [](QMDataObject& o) { return std::to_string(o.GetLong("k", 77)); }},
    {"Float", [](QMDataObject& o) { return QM::ToText(o.GetFloat("k", 77)); }},
    {"Double", [](QMDataObject& o) { return QM::ToText(o.GetDouble("k", 77)); }},
    {"Fixed", [](QMDataObject& o) { return std::to_string(o.GetFixed("k", Fixed(77)).RawValue / 4096.0); }},
    {"Bool", [](QMDataObject& o) { return std::string(o.GetBool("k", true) ? "true" : "false"); }},
    {"Enum", [](QMDataObject& o) { return std::string(engine::EnumName(o.GetEnum("k", Metal::Common))); }},
    {"Dict", [](QMDataObject& o) { return std::string(o.GetDict("k") ? "map" : "null"); }},
    {"DataObject", [](QMDataObject& o) { return std::string(o.GetQMDataObject("k") ? "map" : "null"); }},
    {"List", [](QMDataObject& o) { return std::string(o.GetList<std::string>("k") ? "list" : "null"); }},
    {"ObjectList", [](QMDataObject& o) { return std::string(o.GetQMDataObjectList("k") ? "list" : "null"); }},
};

// The array takes its length from kGetters. A row with too many answers does not compile, but one
// with too few does, and its last answers are then empty.
struct Row {
    DataValue stored;
    std::array<std::string_view, std::size(kGetters)> answers;
};

// Getters round differently. For 3.5, Int goes to the nearest whole number, with halves to the
// even one, and gives 4, while Long cuts off the fraction and gives 3; 2.5 gives 2 either way. For
// -2.7 they give -3 and -2, and Fixed holds -11059 / 4096, printed as -2.699951.
TEST(DataObject, EachGetterReadsEachKindInItsOwnWay) {
    const auto map = std::make_shared<QM::DataMap>();
    const auto object = std::make_shared<QMDataObject>();
    // The list holds an object and nothing else, so it can be read as a list of objects.
    const auto list = std::make_shared<QM::DataList>(QM::DataList{object});
    const std::string_view x = "fails";
    // Marks the kinds that Fixed does not read, such as text or a float: it answers with the
    // default instead of raising an error.
    constexpr std::string_view kDefaultFixed = "77.000000";
    const Row rows[] = {
        // String, Int, Long, Float, Double, Fixed, Bool, Enum, Dict, DataObject, List, ObjectList
        {nullptr, {"", "0", "0", "0", "0", kDefaultFixed, x, "Common", "null", "null", x, "null"}},
        {true, {x, "1", "1", "1", "1", kDefaultFixed, "true", "Common", "null", "null", x, "null"}},
        {3, {x, "3", "3", "3", "3", "3.000000", x, "Common", "null", "null", x, "null"}},
        {std::int64_t{2}, {x, "2", "2", "2", "2", "2.000000", "true", "Common", "null", "null", x, "null"}},
        {std::int64_t{1} << 40,
         {x, x, "1099511627776", "1099511600000", "1099511627776", x, "true", "Common", "null", "null", x, "null"}},
        {1.5f, {x, "2", "2", "1.5", "1.5", kDefaultFixed, x, "Common", "null", "null", x, "null"}},
        {2.5, {x, "2", "2", "2.5", "2.5", "2.500000", x, "Common", "null", "null", x, "null"}},
        {3.5, {x, "4", "3", "3.5", "3.5", "3.500000", x, "Common", "null", "null", x, "null"}},
        {-2.7, {x, "-3", "-2", "-2.7", "-2.7", "-2.699951", x, "Common", "null", "null", x, "null"}},
        {1e-5, {x, "0", "0", "1E-05", "1E-05", "0.000000", x, "Common", "null", "null", x, "null"}},
        {1e300, {x, x, x, "Infinity", "1E+300", "0.000000", x, "Common", "null", "null", x, "null"}},
        {Fixed::CreateRaw(-2048), {x, "-1", x, "-0.5", x, "-0.500000", "true", "Common", "null", "null", x, "null"}},
        {"Epic", {"Epic", x, x, x, x, kDefaultFixed, "false", "Epic", "null", "null", x, "null"}},
        {"epic", {"epic", x, x, x, x, kDefaultFixed, "false", "Common", "null", "null", x, "null"}},
        {" 3 ", {" 3 ", "3", "3", "3", "3", kDefaultFixed, "false", "Common", "null", "null", x, "null"}},
        {"1.5", {"1.5", x, x, "1.5", "1.5", kDefaultFixed, "false", "Common", "null", "null", x, "null"}},
        {"TRUE", {"TRUE", x, x, x, x, kDefaultFixed, "true", "Common", "null", "null", x, "null"}},
        {map, {x, "77", x, x, x, kDefaultFixed, x, "Common", "map", "map", x, "null"}},
        {object, {x, "77", x, x, x, kDefaultFixed, x, "Common", "map", "map", x, "null"}},
        {list, {x, "77", x, x, x, kDefaultFixed, x, "Common", "null", "null", x, "list"}},
    };
    // Players' decimal comma must not change what data means.
    QM::Culture::SetCurrent(*QM::Culture::Find("de-DE"));
    for (const Row& row : rows) {
        for (std::size_t i = 0; i < std::size(kGetters); ++i) {
            // Fresh for each getter, so none sees what an earlier one may have left in the object.
            QMDataObject data("k", row.stored);
            // Stays as it is when the getter throws. Only the engine's own errors count as an
            // answer; another exception fails the test.
            std::string answer = "fails";
            try {
                answer = kGetters[i].get(data);
            } catch (const engine::Error&) {
            }
            // The kind is printed too, because an int and a 64-bit integer look the same as text.
            EXPECT_EQ(answer, row.answers[i])
                << kGetters[i].name << " of " << QM::ToText(row.stored) << " (kind " << row.stored.index() << ")";
        }
    }
    // The culture outlives this test, so it has to be put back.
    QM::Culture::SetCurrent(QM::Culture::Invariant());

    // An absent key is not the same as a stored null: Int answers 77 here but 0 for null, and List
    // answers null here but fails on a stored null.
    QMDataObject empty;
    const std::string_view absent[] = {"default", "77",     "77",   "77",   "77",   "77.000000",
                                       "true",    "Common", "null", "null", "null", "null"};
    for (std::size_t i = 0; i < std::size(kGetters); ++i) EXPECT_EQ(kGetters[i].get(empty), absent[i]);
}

TEST(DataObject, TypedValuesAndListsConvertNothingOrEverything) {
    QMDataObject data(R"({"numbers":[1,2.5,"7"],"texts":["a",2,null],"objects":[{},3]})");
    data.SetValue("count", 5);
    EXPECT_EQ(data.GetInt("count"), 5);
    data.SetValue("rarity", Metal::Epic);
    EXPECT_EQ(data.GetEnum("rarity", Metal::Common), Metal::Epic);
    // GetValue wants the exact type. The number was set as an int, yet it answers as a 64-bit
    // integer and refuses the 32-bit one.
    EXPECT_EQ(data.GetValue<std::int64_t>("count"), 5);
    EXPECT_THROW(data.GetValue<std::int32_t>("count"), engine::Error);
    // Lists convert item by item: 2.5 becomes 2 and the text "7" becomes 7.
    EXPECT_EQ(data.GetList<std::int32_t>("numbers"), (std::vector<std::int32_t>{1, 2, 7}));
    EXPECT_EQ(data.GetList<double>("numbers"), (std::vector<double>{1, 2.5, 7}));
    // One item that cannot be converted, here "a", fails the whole list. Read as texts the same
    // list works, with 2 as "2" and null as an empty text.
    EXPECT_THROW(data.GetList<double>("texts"), engine::Error);
    EXPECT_EQ(data.GetList<std::string>("texts"), (std::vector<std::string>{"a", "2", ""}));
    EXPECT_THROW(data.GetList<std::int32_t>("texts"), engine::Error);
    // The 3 among the objects spoils the list: the answer is no list at all, neither a shorter one
    // nor an error.
    EXPECT_EQ(data.GetQMDataObjectList("objects"), std::nullopt);
}

TEST(DataObject, ANestedObjectIsSharedWithItsParent) {
    QMDataObject data(R"({"deck":{"level":1}})");
    const auto deck = data.GetQMDataObject("deck");
    // The getter hands out the parent's own object, so this write shows in the parent's JSON, and
    // asking again gives the same pointer.
    deck->SetValue("level", 2);
    EXPECT_EQ(data.GetQMDataObject("deck"), deck);
    EXPECT_EQ(QM::Json::Serialize(data), R"({"deck":{"level":2}})");
    EXPECT_EQ(data.CachedRawJson(), R"({"deck":{"level":1}})");  // the text it was made from
}

TEST(DataObject, OnlyAJsonObjectFillsIt) {
    // Valid JSON of another kind leaves the object empty but keeps the text, whereas text that
    // breaks off raises an error.
    const QMDataObject list("[1]");
    EXPECT_TRUE(list.IsEmpty());
    EXPECT_TRUE(list.HasRawJson());
    EXPECT_THROW(QMDataObject("{\"a\":"), engine::Error);
    EXPECT_EQ(QM::QMDataObjectArray(R"([{"a":1},{}])").DataArray()[0]->GetInt("a"), 1);
    // The array is stricter than the object: it refuses anything but a list, and also a list with
    // an item that is no object.
    for (const std::string_view text : {"{}", "null", "[1]"}) EXPECT_THROW(QM::QMDataObjectArray{text}, engine::Error);
}

// The expected numbers are raw, so 3 is 3 * 4096 = 12288 and 1.5 is 6144. The safe way gives 0 for
// a double and for text with a fraction, which the lenient way converts. Both read " 1,000 " past
// its blanks and comma as 1000, and both give 0 for a plain int.
TEST(DataObject, BecomesASimulatedNumber) {
    const struct {
        DataValue value;
        std::int32_t safe, lenient;
    } cases[] = {
        {nullptr, 0, 0},           {std::int64_t{3}, 12288, 12288}, {3, 0, 0},        {1.5, 0, 6144},
        {Fixed::Half, 2048, 2048}, {" 1,000 ", 4096000, 4096000},   {"1.5", 0, 6144}, {true, 0, 0},
    };
    for (const auto& [value, safe, lenient] : cases) {
        EXPECT_EQ(QM::CreateFromObject(value, true).RawValue, safe) << QM::ToText(value);
        EXPECT_EQ(QM::CreateFromObject(value, false).RawValue, lenient) << QM::ToText(value);
    }
}

}  // namespace
