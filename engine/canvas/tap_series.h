#pragma once

#include <cstdint>
#include <string>

#include "engine/base/math.h"
#include "engine/device/input.h"
#include "engine/objects/scene_object.h"

namespace engine {

// Quick taps on one spot are meant for what the first of them hit, and for nothing that has come there since. A pause
// ends the series, and so does its length: whoever goes on tapping is held up for a moment only.
class TapSeries {
public:
    static TapSeries& Latest();

    // Whether a press there would count now for what it points at.
    bool IsMeantFor(SceneObject* pointed, Vec2 position) const;
    // One more press, and the same question. The next one belongs to it if it lies nearer than `reach`, in pixels.
    bool Add(SceneObject* pointed, Vec2 position, float reach, PressMoment press);
    // The latest press has become a drag. What began with it was no series: who flicks a list may tap at once.
    void TakeBack();

private:
    friend class TapMoment;

    // Who would hear the click. Where a list closes up, the same button of the next row counts as the same thing.
    struct Target {
        explicit Target(SceneObject* pointed = nullptr);
        bool IsSameAs(const Target& other) const;

        Ref<SceneObject> object;
        Ref<SceneObject> list;
        std::string wayFromList;
    };

    bool GoesOnAt(Vec2 position, PressMoment press) const;

    Target m_target;
    double m_began = -1e9;              // long ago: there was none yet
    PressMoment m_latest{-1e9, -1000};  // and its latest press,
    Vec2 m_place;                       // which was there
    float m_reach = 0;
    int m_presses = 0;  // so far,
    int m_first = 0;    // and the number of the series' first. A slow frame tells of several at the same time
};

// When something was opened or closed. A double click does so once: the rest of the quick taps must not undo it.
class TapMoment {
public:
    void Note();
    // In the same frame still, or by one more of the taps that went on then.
    bool IsStillTapped() const;

private:
    std::int64_t m_frame = -1;
    int m_press = -1;  // the number of the latest by then
};

}  // namespace engine
