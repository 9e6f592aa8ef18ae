#pragma once

#include <random>

#include "services/json.h"

// A copy in which about one in so many values is swapped for a hostile one.
inline services::Json Spoiled(const services::Json& value, std::mt19937& random, unsigned oneIn) {
    using services::Json;
    static const Json hostile = *Json::Parse(
        R"([null, true, 0, -1, 3, 2147483647, -2147483648, 9223372036854775807, 1e300, 0.5, "", "uFootman", [], [null], {}])");
    if (random() % oneIn == 0) return hostile.At(random() % hostile.Size());
    Json copy = value.IsArray() ? Json::Array() : value;
    for (const Json& item : value.Items()) copy.Add(Spoiled(item, random, oneIn));
    for (const auto& [name, member] : value.Members()) copy[name] = Spoiled(member, random, oneIn);
    return copy;
}
