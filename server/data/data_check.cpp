/*
 * Walks through a parsed data file and gathers faults, each with the path to its place. Every step
 * down makes a new DataCheck that points to a value inside the same Json and to the same list of
 * faults, so both must outlive all of them. Faults don't stop the walk, since the questions still
 * return a usable value.
 */
#include "server/data/data_check.h"

#include <algorithm>

#include "server/data/day.h"

namespace server {

void DataCheck::Require(bool holds, std::string_view fault) const {
    if (!holds) m_faults->push_back(m_place + ": " + std::string(fault));
}

DataCheck DataCheck::operator[](std::string_view member) const {
    return {m_value->Get(member), m_place + "/" + std::string(member), *m_faults};
}

std::vector<DataCheck> DataCheck::Items(size_t least, size_t most) const {
    const std::vector<Json>& values = m_value->Items();
    Require(m_value->IsArray(), "expected a list");
    const bool isShort = values.size() < least;
    // What isn't a list has had its fault above, so this one holds then and adds no second. With
    // exactly 2 wanted and 3 found, the text is "expected 2 entries"; with at least 1 wanted and
    // none found, "expected at least 1 entries".
    Require(!m_value->IsArray() || (!isShort && values.size() <= most), (least == most ? "expected "
                                                                         : isShort     ? "expected at least "
                                                                                       : "expected at most ") +
                                                                            std::to_string(isShort ? least : most) +
                                                                            " entries");
    std::vector<DataCheck> items;
    // The size before the insertion is the index of the new entry, so paths count from 0.
    for (const Json& value : values) items.emplace_back(value, m_place + "/" + std::to_string(items.size()), *m_faults);
    return items;
}

std::vector<std::pair<std::string, DataCheck>> DataCheck::Members() const {
    Require(m_value->IsObject(), "expected a record");
    std::vector<std::pair<std::string, DataCheck>> members;
    for (const auto& [name, value] : m_value->Members()) members.emplace_back(name, (*this)[name]);
    return members;
}

int64_t DataCheck::Int(int64_t least, int64_t most) const {
    const int64_t number = m_value->AsInt();
    const bool fits = m_value->IsInt() && number >= least && number <= most;
    Require(fits, "expected a whole number from " + std::to_string(least) +
                      (most == kLargest ? " on" : " to " + std::to_string(most)));
    return fits ? number : std::min(least, kLargest);
}

double DataCheck::Number(double least, double most) const {
    const double number = m_value->AsDouble();
    const bool fits = m_value->IsNumber() && number >= least && number <= most;
    // Json writes the bounds, as std::to_string would make 0.500000 of 0.5.
    Require(fits, "expected a number from " + Json(least).ToText() + " to " + Json(most).ToText());
    return fits ? number : least;
}

bool DataCheck::Bool() const {
    Require(m_value->IsBool(), "expected true or false");
    return m_value->AsBool();
}

const std::string& DataCheck::Text() const {
    Require(!m_value->AsString().empty(), "expected a text");
    return m_value->AsString();
}

int64_t DataCheck::Day() const {
    const std::optional<int64_t> midnight = MidnightOf(m_value->AsString());
    Require(midnight.has_value(), "expected a day such as \"2026-01-31\"");
    return midnight.value_or(0);
}

}  // namespace server
