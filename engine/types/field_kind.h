#pragma once

#include <string_view>

#include "engine/types/value.h"

namespace engine {

class ContentNode;
class Loading;

// Where the copies of the objects of an instantiated tree are: references among them move with it.
class CopyMap {
public:
    virtual ~CopyMap() = default;
    // The copy of `original`, or `original` itself when it lies outside the tree.
    virtual Object* CopyOf(Object* original) const = 0;
};

// How a stored field of type M is read from content and copied. A library adds a kind of its own by specialising this
// next to the type:
//
//     template <> struct engine::FieldKind<LevelRange> : engine::PlainField<LevelRange> {
//         static void Load(const ContentNode& node, LevelRange& value, Loading& loading);
//     };
//
// Load reports faults to `loading` and then leaves the value alone. A kind that holds references has a Copy of its own.
//
// Present from the start: bool, integers, float, double, std::string, tabled enumerations, vectors, colours, rects,
// Fixed and its vectors, curves, gradients, described records, std::vector, std::optional, std::map<std::string, X>,
// Ref<X> (scene objects, components, assets, templates, interfaces), Event.
template <class M>
struct FieldKind;

// Base of the kinds that are copied as they are.
template <class M>
struct PlainField {
    static constexpr bool isPlain = true;
    static void Copy(const M& from, M& to, const CopyMap&) { to = from; }
};

}  // namespace engine
