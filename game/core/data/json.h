#pragma once

#include <string>
#include <string_view>

#include "game/core/data/data_value.h"

namespace QM::Json {

// The first value of the text; what follows it is ignored. Commas may be missing or doubled, and an object or list with
// any other fault reads as null. Raises an error for an empty text, one that breaks off, a number that is none, a
// broken \u escape, and values nested more than 512 deep. A text without data (a null one) gives null. Numbers with a
// point become doubles, or Fixed without a float in between.
DataValue Deserialize(std::string_view text, bool decimalsAsFixed);

// ASCII only. Decimals always have a point and never an exponent.
std::string Serialize(const DataValue& value, bool prettyPrint = false);
std::string Serialize(const DataMap& map, bool prettyPrint = false);

}  // namespace QM::Json

// Lays out foreign JSON text for reading, without understanding it.
namespace QM::JsonHelper {

inline constexpr std::string_view INDENT_STRING = "  ";

std::string FormatJson(std::string_view text);

// The nearest character before `index` that is no space; 0 when there is none.
char FirstCharBeforeIndex(std::string_view text, std::size_t index);

}  // namespace QM::JsonHelper
