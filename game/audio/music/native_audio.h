#pragma once

#include <string_view>

// Whether another application plays audio, for which ours would make room. No platform tells us yet.
class NativeAudio {
public:
    virtual ~NativeAudio() = default;
    static NativeAudio& Instance();

    virtual bool IsOtherAppAudioPlaying() const { return false; }
};

class NativeAudio_Android : public NativeAudio {
public:
    static constexpr std::string_view c_audioService = "audio";

    bool IsOtherAppAudioPlaying() const override { return false; }
};

inline NativeAudio& NativeAudio::Instance() {
    static NativeAudio_Android instance;
    return instance;
}
