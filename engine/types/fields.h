#pragma once

// Part of type_info.h: a class names the members that are stored.

#include <type_traits>
#include <utility>

namespace engine {

template <class T>
class TypeBuilder;

template <class T>
std::type_identity<T> DescribedByThe(const TypeBuilder<T>&);
template <class Builder>  // as decltype names it
using DescribedBy = typename decltype(DescribedByThe(std::declval<Builder>()))::type;

}  // namespace engine

// In a Describe, in place of a Field for each member that is stored under its own name:
//
//     type.Class<engine::Component>("Guard");
//     ENGINE_FIELDS(m_speed, m_muzzle, m_prices);
#define ENGINE_FIELDS(...) ENGINE_EXPAND_256(ENGINE_EACH_FIELD(__VA_ARGS__)) static_assert(true)

#define ENGINE_EACH_FIELD(member, ...)                                 \
    type.Field(#member, &engine::DescribedBy<decltype(type)>::member); \
    __VA_OPT__(ENGINE_NEXT_FIELD ENGINE_PARENTHESES(__VA_ARGS__))
// A macro can't call itself; but each time that its result is read again, it takes the next member.
#define ENGINE_NEXT_FIELD() ENGINE_EACH_FIELD
#define ENGINE_PARENTHESES ()
#define ENGINE_EXPAND_256(...) ENGINE_EXPAND_64(ENGINE_EXPAND_64(ENGINE_EXPAND_64(ENGINE_EXPAND_64(__VA_ARGS__))))
#define ENGINE_EXPAND_64(...) ENGINE_EXPAND_16(ENGINE_EXPAND_16(ENGINE_EXPAND_16(ENGINE_EXPAND_16(__VA_ARGS__))))
#define ENGINE_EXPAND_16(...) ENGINE_EXPAND_4(ENGINE_EXPAND_4(ENGINE_EXPAND_4(ENGINE_EXPAND_4(__VA_ARGS__))))
#define ENGINE_EXPAND_4(...) ENGINE_EXPAND(ENGINE_EXPAND(ENGINE_EXPAND(ENGINE_EXPAND(__VA_ARGS__))))
#define ENGINE_EXPAND(...) __VA_ARGS__
