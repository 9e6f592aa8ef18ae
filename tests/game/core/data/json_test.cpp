/*
 * Fixes what the JSON reader makes of sound, sloppy and broken text, and how the writer puts
 * values down. Many cases go through Deserialize and back through Serialize, so the compact result
 * shows both what was understood and how it is written. Some faults turn the list or object around
 * them into null, others raise an error, and separate tests hold the two apart.
 */
#include "game/core/data/json.h"

#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "game/core/data/data_object.h"

namespace {

using QM::DataValue;
using QM::Json::Deserialize;
using QM::Json::Serialize;

// The false asks for decimals as ordinary floating-point numbers; the simulation's reading is
// tested on its own.
std::string Rewritten(std::string_view text) {
    return Serialize(Deserialize(text, false));
}

// Keys stay in the order of their first appearance, so a repeated "a" keeps its place and takes
// the new value. Characters outside ASCII are written as escapes, with a pair of them for U+1F600.
// 9223372036854775808 is one too large for a 64-bit integer, so it becomes a double and loses its
// last digits.
TEST(Json, ReadsWhatServersSendAndWritesItCompact) {
    const struct {
        std::string_view text, written;
    } cases[] = {
        {R"({"b": [1, 2.5, "x"], "a": {"t": true, "f": false, "n": null}})",
         R"({"b":[1,2.5,"x"],"a":{"t":true,"f":false,"n":null}})"},
        {"[1,2] more", "[1,2]"},
        {"  ", "null"},
        {"\u00A0\u2003[\u30001]", "[1]"},
        // Commas may be missing or doubled; a repeated key keeps the last value.
        {R"({"a":1 "b":2,,"a":3,})", R"({"a":3,"b":2})"},
        {"[1,,2,]", "[1,2]"},
        // A fault makes null of its object or list only.
        {"[1,word]", "null"},
        {"[1,}]", "[1,null]"},
        {"[1:2]", "null"},
        {R"({"a" 1})", "null"},
        {R"({"a":[1:2],"b":2})", "null"},
        {R"({"a":word,"b":2})", R"({"a":null,"b":2})"},
        {"[1 ", "null"},
        {R"("open)", R"("open")"},
        {R"("a\qb\/\"\\\b\f\n\r\t")", R"("ab/\"\\\b\f\n\r\t")"},
        {"\"\u00e9\\u00e9\u007f\"", R"("\u00e9\u00e9\u007f")"},
        {R"("\ud83d\ude00 \ud83d \ude00")", R"("\ud83d\ude00 \ud83d \ude00")"},
        {"\"\U0001F600\"", R"("\ud83d\ude00")"},
        {"\"\xff\"", R"("\ufffd")"},
        {"[-0,5-,9223372036854775807,9223372036854775808]", "[0,-5.0,9223372036854775807,9223372036854776000.0]"},
        {"[1e3,1.0,0.1,-2.5e-3,1e22]", "[1000.0,1.0,0.1,-0.0025,10000000000000000000000.0]"},
        {"[1.23456789e-15,1e-25,1e-999]", "[0.0000000000000012346,0.0,0.0]"},
    };
    for (const auto& [text, written] : cases) EXPECT_EQ(Rewritten(text), written) << text;
}

TEST(Json, RefusesTextThatBreaksOffOrHoldsNoNumber) {
    // The line to the nulls above is fine: "[1 " with a blank gives null, but "[1" ends inside the
    // number and raises an error.
    for (const std::string_view text :
         {"", "[1", R"({"a":1)", R"("\u12")", R"("\u12g4")", "1.2.3", "-", "1x", "[1e999]", "-inf"}) {
        EXPECT_THROW(Deserialize(text, false), engine::Error) << text;
    }
    // A view without data reads as null instead of raising an error.
    EXPECT_TRUE(Deserialize({}, false).IsNull());
}

TEST(Json, RefusesEndlessNesting) {
    // A depth of 2 gives "[[]]".
    const auto nested = [](std::size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    // 512 levels are the most that can be read; one more is refused.
    EXPECT_EQ(Rewritten(nested(512)), nested(512));
    EXPECT_THROW(Deserialize(nested(513), false), engine::Error);
    // Nesting this deep has to be stopped at the limit, before it can use up the stack.
    EXPECT_THROW(Deserialize(std::string(10'000'000, '['), false), engine::Error);
}

// With the flag set, 1.25 becomes a fixed-point number with the raw value 1.25 * 4096 = 5120, and
// 12 stays an integer. A number with an exponent still comes as a double.
TEST(Json, SimulationDataNeverPassesThroughFloats) {
    const DataValue value = Deserialize("[1.25,12,1e3]", true);
    const auto& list = *std::get<QM::DataListPtr>(value);
    EXPECT_EQ(list[0], DataValue(Fixed::CreateRaw(5120)));
    EXPECT_EQ(list[1], DataValue(std::int64_t{12}));
    EXPECT_EQ(list[2], DataValue(1000.0));
}

// A double keeps its ".0", which tells it from an integer. A fixed-point number is written as
// quoted text, 6144 / 4096 = 1.5, and infinity becomes null because JSON has no form for it.
TEST(Json, WritesEveryKind) {
    const std::pair<DataValue, std::string_view> cases[] = {
        {0.1f, "0.1"},
        {1.0, "1.0"},
        {Fixed::CreateRaw(6144), "\"1.5\""},
        {5, "5"},
        {sizeof(1), "4"},
        {'x', "\"x\""},
        {std::numeric_limits<double>::infinity(), "null"},
    };
    for (const auto& [value, written] : cases) EXPECT_EQ(Serialize(value), written);
}

// An object's brace goes on a line of its own below the key, while a list's bracket stays beside
// it. An empty object still gets an indented blank line, an empty list does not.
TEST(Json, PrettyPrints) {
    const auto pretty = [](std::string_view text) { return Serialize(Deserialize(text, false), true); };
    EXPECT_EQ(pretty(R"({"a":{"b":1},"c":[1,2]})"),
              "{\n  \"a\":\n  {\n    \"b\":1\n  },\n  \"c\":[\n    1,\n    2\n  ]\n}");
    EXPECT_EQ(pretty("{}"), "{\n  \n}");
    EXPECT_EQ(pretty("[]"), "[\n]");
}

// The brace and the escaped quote inside the string must not count as structure, and blanks are
// dropped only outside strings.
TEST(JsonHelper, LaysOutForeignText) {
    EXPECT_EQ(QM::JsonHelper::FormatJson(R"({"a b" : {"c":"x, \"} y"}, "d":[1,2]})"),
              "{\n  \"a b\":\n  {\n    \"c\":\"x, \\\"} y\"\n  },\n  \"d\":[\n    1,\n    2\n  ]\n}");
}

}  // namespace
