#pragma once

// Part of scene.h: searches by class.

#include "engine/objects/scene.h"

namespace engine {

template <class T>
T* Scenes::FindFirst() {
    T* first = nullptr;
    ForEachActive(FirstInto(first));
    return first;
}

template <class T>
std::vector<T*> Scenes::FindAll() {
    std::vector<T*> all;
    ForEachActive(AllInto(all));
    return all;
}

}  // namespace engine
