#pragma once

#include <string_view>

#include "engine/base/process_state.h"

// Whether another application plays audio, for which ours would make room. No platform tells us yet.
class NativeAudio {
public:
    virtual ~NativeAudio() = default;
    static NativeAudio& Instance();
    static void Set(NativeAudio* other) { engine::ProcessState<Replacement>().audio = other; }  // null: the platform's

    virtual bool IsOtherAppAudioPlaying() const { return false; }

private:
    struct Replacement {
        NativeAudio* audio = nullptr;
    };
};

class NativeAudio_Android : public NativeAudio {
public:
    static constexpr std::string_view c_audioService = "audio";

    bool IsOtherAppAudioPlaying() const override { return false; }
};

inline NativeAudio& NativeAudio::Instance() {
    static NativeAudio_Android instance;
    NativeAudio* const other = engine::ProcessState<Replacement>().audio;
    return other ? *other : instance;
}
