/*
 * Typed lookups by integer key in message data, where a missing key gives the type's default value
 * instead of an error.
 */
#include "game/sim/sync/net_message.h"

namespace {

template <class T>
T ValueAt(const NetData& data, int key) {
    const auto found = data.Values().find(key);
    if (found == data.Values().end()) return T();
    // Nothing is converted: GetInt on a key that holds a float gives 0.
    const T* value = std::get_if<T>(&found->second);
    return value ? *value : T();
}

}  // namespace

std::int32_t NetData::GetInt(int key) const {
    return ValueAt<std::int32_t>(*this, key);
}
float NetData::GetFloat(int key) const {
    return ValueAt<float>(*this, key);
}
std::string NetData::GetText(int key) const {
    return ValueAt<std::string>(*this, key);
}
