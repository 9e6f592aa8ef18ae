#pragma once

#include <string>
#include <vector>

#include "engine/objects/transform.h"
#include "game/audio/playback/audio_id.h"
#include "game/audio/playback/audio_reference.h"

// One sound, played by an animation's event.
class AnimAudio : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AnimAudio>& type);
    void PlayAnimAudio(const std::string& overrideAudioID);  // empty: its own

private:
    engine::Ref<engine::Transform> m_transform;  // none: its own
    AudioID m_audioClipID;
    bool m_attachToTransform = false;
};

// Sounds that an animation's events play and stop by the names of entries.
class AnimAudioArray : public engine::Component {
public:
    struct TransformArrayEntry {
        static void Describe(engine::TypeBuilder<TransformArrayEntry>& type);

        std::string EntryID;
        ::AudioID AudioID;
        float VolumeModifier = 1;
        bool StopAudioObjectOnPlay = false;
        float FadeOutPrev = 1;
    };
    struct TransformArray {
        static void Describe(engine::TypeBuilder<TransformArray>& type);
        const TransformArrayEntry* Find(const std::string& entryID) const;
        void StopLast(const TransformArrayEntry& entry);  // if the entry says so

        engine::Ref<engine::Transform> ParentTransform;
        std::vector<TransformArrayEntry> Entries;
        PooledAudioObject last;
    };

    static void Describe(engine::TypeBuilder<AnimAudioArray>& type);
    void PlayAnimAudio(const std::string& entryID);
    void StopAnimAudio(const std::string& entryID);

    std::vector<TransformArray> Array;
};
