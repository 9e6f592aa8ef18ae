#pragma once

#include <cstddef>
#include <optional>
#include <unordered_map>

#include "engine/objects/component.h"

namespace engine {

// The component as one of the interfaces that some classes have, or null: a dynamic_cast that looks once a class. For
// where every component of many objects is asked.
template <class Interface>
Interface* InterfaceOf(const Component& component) {
    // Facts about classes: they outlast a process reset.
    static std::unordered_map<const TypeInfo*, std::optional<std::ptrdiff_t>> offsets;
    auto& object = const_cast<Component&>(component);
    auto* const start = reinterpret_cast<std::byte*>(&object);
    const auto [known, isNew] = offsets.try_emplace(&component.Type());
    if (isNew) {
        if (auto* const found = dynamic_cast<Interface*>(&object)) {
            known->second = reinterpret_cast<std::byte*>(found) - start;
        }
    }
    return known->second ? reinterpret_cast<Interface*>(start + *known->second) : nullptr;
}

}  // namespace engine
