/*
 * Holds the parts of the collection helpers that need no template: the random index and the text
 * of floating-point numbers.
 */
#include "game/core/utilities/common_extension_methods.h"

#include <charconv>

#include "engine/base/error.h"
#include "game/core/utilities/presentation_random.h"

namespace QM {

namespace {

// Keeps float and double apart, since to_chars writes the fewest digits that restore that type:
// 0.1f gives "0.1", not "0.10000000149011612".
template <class T>
std::string Shortest(T value) {
    char text[32];
    return {text, std::to_chars(std::begin(text), std::end(text), value).ptr};
}

}  // namespace

std::size_t CommonExtensionMethods::RandomIndex(std::size_t count) {
    if (count == 0) throw engine::Error("an empty collection has no random element");
    return static_cast<std::size_t>(PresentationRandom().Range(0, static_cast<int>(count)));
}

std::string CommonExtensionMethods::TextOf(double value) {
    return Shortest(value);
}

std::string CommonExtensionMethods::TextOf(float value) {
    return Shortest(value);
}

}  // namespace QM
