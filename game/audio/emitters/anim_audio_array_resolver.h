#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "engine/shown/motion/animator.h"
#include "game/audio/playback/audio_id.h"
#include "game/audio/playback/audio_reference.h"

struct AnimAudioArrayEntry {
    // What becomes of the sound that plays on the same parent.
    enum class StopOnPlay { Never, OnNewAudioID, Always };
    friend const engine::EnumTable& EnumTableOf(StopOnPlay);

    static void Describe(engine::TypeBuilder<AnimAudioArrayEntry>& type);

    std::string ParentTransform;  // the id of one of the resolver's bindings
    std::string EntryID;
    ::AudioID AudioID;
    float VolumeModifier = 1;
    StopOnPlay StopAudioObjectOnPlay = StopOnPlay::Never;
    float FadeOutPrev = 1;
};

// What the entries that animations name sound like, for all models of a kind.
class AnimAudioArrayData : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<AnimAudioArrayData>& type);

    std::vector<AnimAudioArrayEntry> Entries;
};

// Plays such entries on one model. Data and bindings are read once, when it is created.
class AnimAudioArrayResolver : public engine::Component {
public:
    struct ExposedReferenceBinding {
        static void Describe(engine::TypeBuilder<ExposedReferenceBinding>& type);

        std::string id;
        engine::Ref<engine::SceneObject> value;
    };

    static void Describe(engine::TypeBuilder<AnimAudioArrayResolver>& type);

    void PlayAnimAudio(const std::string& entryID);
    void StopAnimAudio(const std::string& entryID);  // whatever plays on that entry's parent
    void StopAudio();
    void FadeIn();
    void FadeOut();  // they go on unheard
    // The sound's pitch follows the animator's parameter entryID + "_pitch".
    void AddPitchCurveListener(const std::string& entryID);
    void RemovePitchCurveListener(const std::string& entryID);

    void SetSource(engine::Ref<AnimAudioArrayData> source) { dataSource = source; }
    virtual engine::SceneObject* GetReferenceValue(const std::string& id, bool& idValid) const;
    virtual void ClearReferenceValue(const std::string& id);
    virtual void SetReferenceValue(const std::string& id, engine::SceneObject* value);

    void OnCreated() override;
    void OnUpdate() override;

protected:
    struct ResolvedEntry final : IAttachableAudio {
        AudioReference* GetAudioReference() override { return reference; }

        AnimAudioArrayEntry entry;
        engine::Ref<engine::Transform> transform;
        AudioReference* reference = nullptr;  // one for all entries on that transform
    };

    virtual void SetupEntry(const AnimAudioArrayEntry& entry);
    virtual std::string SoundOf(const AnimAudioArrayEntry& entry) const { return entry.AudioID; }

    std::deque<ResolvedEntry> entries;

private:
    ResolvedEntry* Find(const std::string& entryID);

    engine::Ref<AnimAudioArrayData> dataSource;
    std::vector<ExposedReferenceBinding> bindings;

    std::vector<ResolvedEntry*> entriesUsingPitchCurves;
    engine::Ref<engine::Animator> m_animator;
    std::map<std::uint64_t, AudioReference> m_audioRefDict;  // by the transform's id
};
