#pragma once

#include "engine/time/loop.h"
#include "game/client/game_types.h"
#include "tests/game/camera/camera_content.h"

// Effects that the test writes itself, in frames of a tenth of a second.
class MadeEffects : public CameraContentTest {
protected:
    MadeEffects() { RegisterGameTypes(); }

    static void Run(float seconds) {
        for (long frames = std::lround(seconds * 10); frames > 0; --frames) engine::Loop::RunFrame(0.1);
    }
    template <class T>
    static T& Part(const engine::Component& of, std::string_view path) {
        return *of.sceneObject().FindChild(path)->GetComponent<T>();
    }
};
