#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "services/json.h"

namespace server {

using services::Json;

// What a request's attribute must be before its rule sees it.
struct Attribute {
    enum class Kind { Int, Text, Texts, Object };
    static constexpr int64_t kIdBytes = 128;

    static Attribute Int(std::string_view name, int64_t least, int64_t most) { return {name, Kind::Int, least, most}; }
    static Attribute Flag(std::string_view name) { return Int(name, 0, 1); }
    static Attribute Text(std::string_view name, int64_t leastBytes = 0, int64_t mostBytes = kIdBytes) {
        return {name, Kind::Text, leastBytes, mostBytes};
    }
    static Attribute Texts(std::string_view name, int64_t mostIds) { return {name, Kind::Texts, 0, mostIds}; }
    static Attribute Object(std::string_view name, int64_t mostBytes) { return {name, Kind::Object, 0, mostBytes}; }
    Attribute Optional() const { return {name, kind, least, most, true}; }

    std::string_view name;
    Kind kind;
    int64_t least;
    int64_t most;
    bool optional = false;
};

// The listed attributes of what was sent, and no others. Raises a Refusal that names the first that doesn't fit.
Json CheckedAttributes(std::span<const Attribute> listed, const Json& sent);

}  // namespace server
