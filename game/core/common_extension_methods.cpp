/*
 * Picks random indices and writes floating-point numbers as the shortest text that reads back as
 * the same value.
 */
#include "game/core/common_extension_methods.h"

#include <charconv>
#include <random>

#include "engine/base/error.h"

namespace QM {

namespace {

template <class T>
std::string Shortest(T value) {
    // Enough for any double: the longest shortest form, such as -2.2250738585072014e-308, takes 24
    // characters.
    char text[32];
    return {text, std::to_chars(std::begin(text), std::end(text), value).ptr};
}

}  // namespace

std::size_t CommonExtensionMethods::RandomIndex(std::size_t count) {
    // Without this, count - 1 would wrap round to the largest size_t.
    if (count == 0) throw engine::Error("an empty collection has no random element");
    static std::mt19937 random{std::random_device()()};
    return std::uniform_int_distribution<std::size_t>(0, count - 1)(random);
}

std::string CommonExtensionMethods::TextOf(double value) {
    return Shortest(value);
}

std::string CommonExtensionMethods::TextOf(float value) {
    return Shortest(value);
}

}  // namespace QM
