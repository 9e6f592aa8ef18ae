/*
 * Describes gradients for content and finds the colour at a time by a linear search through the
 * sorted keys.
 */
#include "engine/types/gradient.h"

#include "engine/types/type_info.h"

namespace engine {

void Gradient::Key::Describe(TypeBuilder<Key>& type) {
    type.Record("GradientKey");
    ENGINE_FIELDS(time, color);
}

void Gradient::Describe(TypeBuilder<Gradient>& type) {
    type.Record("Gradient");
    ENGINE_FIELDS(keys);
}

Color Gradient::Evaluate(float time) const {
    if (keys.empty()) return {};
    if (time <= keys.front().time) return keys.front().color;
    for (std::size_t i = 1; i < keys.size(); ++i) {
        // Going on at equality makes the last of several keys with the same time win, and leaves a
        // length above zero for the division below.
        if (time >= keys[i].time) continue;
        const float length = keys[i].time - keys[i - 1].time;
        return Lerp(keys[i - 1].color, keys[i].color, (time - keys[i - 1].time) / length);
    }
    return keys.back().color;
}

}  // namespace engine
