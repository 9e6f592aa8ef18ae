#pragma once

#include <vector>

#include "engine/base/math.h"

namespace engine {

template <class T>
class TypeBuilder;

// A colour that changes from 0 to 1. Before the first and after the last key it stays at theirs; without keys it is
// white.
struct Gradient {
    struct Key {
        float time = 0;
        Color color;
        bool operator==(const Key&) const = default;
        static void Describe(TypeBuilder<Key>& type);
    };
    std::vector<Key> keys;  // by time

    Color Evaluate(float time) const;
    bool operator==(const Gradient&) const = default;
    static void Describe(TypeBuilder<Gradient>& type);
};

}  // namespace engine
