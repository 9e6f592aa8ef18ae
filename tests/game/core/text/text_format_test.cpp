/*
 * Checks how numbers become text and how text becomes numbers again, mostly by tables in which one
 * row holds an input and the exact result. Formatting is tried through FormatText with a chosen
 * culture and through Format and TryFormat, which differ in how they report a broken format: one
 * throws, the other returns false.
 */
#include "game/core/text/text_format.h"

#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "game/core/text/string_extension_methods.h"

namespace {

using QM::Culture;
using QM::DataValue;

// Hands over the address of its single value, so {0} is the only index a format may use here. The
// culture is used unchecked and must be one that Find knows.
std::string In(std::string_view culture, std::string_view format, DataValue value) {
    return QM::FormatText(*Culture::Find(culture), format, {&value, 1});
}

TEST(TextFormat, NumbersAsPlayersReadThem) {
    // Halves are rounded away from zero, so 2.5 gives 3. Rounding goes by the decimal digits:
    // 2.675 gives 2.68 although the nearest double lies a little below it. A result of zero loses
    // its minus, as with -0.4. D2 counts digits without the sign, hence "-07". The raw Fixed value
    // is in steps of 1/4096: 6144 / 4096 = 1.5.
    const struct {
        std::string_view culture, format;
        DataValue value;
        std::string_view text;
    } cases[] = {
        {"en-GB", "{0:N0}", 1234567, "1,234,567"},
        {"de-DE", "{0:n0}", -1234567, "-1.234.567"},
        {"fr-FR", "{0:#,0}", 1234, "1\u00A0234"},
        {"en-GB", "{0:#,0}", 0, "0"},
        {"de-DE", "{0:F1}MB", 15.5, "15,5MB"},
        {"en-GB", "{0:F0}", 2.5, "3"},
        {"en-GB", "{0:F2}", 2.675, "2.68"},
        {"en-GB", "{0:F1}", 9.96, "10.0"},
        {"en-GB", "{0:N0}", -0.4, "0"},
        {"en-GB", "{0:0.0}", 0.04f, "0.0"},
        {"en-GB", "{0:0.0}", Fixed::CreateRaw(6144), "1.5"},
        {"en-GB", "{0:D2}", 7, "07"},
        {"en-GB", "{0:D2}", -7, "-07"},
        {"en-GB", "{0:X2}", 10, "0A"},
        {"en-GB", "{0:x}", -1, "ffffffff"},
        {"de-DE", "{{{0}}}", 0.5, "{0,5}"},
        {"en-GB", "{0}", 1e16, "1E+16"},
        {"en-GB", "{0:N0} {0}", "text", "text text"},
    };
    for (const auto& [culture, format, value, text] : cases) EXPECT_EQ(In(culture, format, value), text) << format;
}

TEST(TextFormat, RefusesBrokenFormats) {
    std::string text = "before";
    // Only one value is passed, so "{1}" is out of range. A failure also empties the output, which
    // held "before" on the first round.
    for (const std::string_view format : {"{1}", "{", "}", "{}", "{x}", "{0:Q}", "{-1}", "{0,5}", "{0:N999}"}) {
        EXPECT_FALSE(QM::StringExtensionMethods::TryFormat(format, text, 5)) << format;
        EXPECT_EQ(text, "");
    }
    // D is for whole numbers only, and a fraction is refused rather than rounded.
    EXPECT_THROW(QM::Format("{0:D2}", 1.5), engine::Error);
    EXPECT_TRUE(QM::StringExtensionMethods::TryFormat("{1}:{0:D2}", text, 5, "a"));
    EXPECT_EQ(text, "a:05");
}

TEST(TextFormat, ReadsNumbersAsPeopleWriteThem) {
    // A minus may stand behind the number, and brackets also mean negative. A number too large for
    // a double is refused, but one too small, like 0.5e-400, becomes 0.
    const struct {
        std::string_view text;
        std::optional<double> number;
    } cases[] = {
        {" 1,234.5 ", 1234.5}, {"5-", -5.0},  {"(2)", -2.0}, {"+1e2", 100.0},   {".5", 0.5},
        {"\u00A43", 3.0},      {"", {}},      {"--1", {}},   {"1 2", {}},       {"nan", {}},
        {"0x10", {}},          {"1e999", {}}, {"-", {}},     {"0.5e-400", 0.0},
    };
    for (const auto& [text, number] : cases) EXPECT_EQ(QM::ParseNumber(text), number) << text;
}

TEST(StringExtensionMethods, CompareWithoutCase) {
    using namespace QM::StringExtensionMethods;
    // Case is ignored beyond ASCII too, here in Cyrillic and Polish letters.
    EXPECT_TRUE(Contains("ДРАКОН Łódź", "дракон łÓDŹ", QM::StringComparison::OrdinalIgnoreCase));
    EXPECT_FALSE(Contains("Dragon", "dragon", QM::StringComparison::Ordinal));
    EXPECT_EQ(RemoveEnd("Camera Track", " Track"), "Camera");
    EXPECT_EQ(RemoveEnd("Camera", " Track"), "Camera");
    EXPECT_EQ(RemoveStart("tier_12", "tier_"), "12");
}

}  // namespace
