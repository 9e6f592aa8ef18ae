#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/content.h"

namespace engine {

class AudioMixer;

// One group of a mixer, or none. In content: "audio/mixers/SFX#Interface".
struct AudioMixerGroup {
    Ref<AudioMixer> mixer;
    int index = 0;

    const std::string& Name() const;
    // With those of all the groups that it feeds; 1 for none.
    float Gain() const;
    float Pitch() const;
};

template <>
struct FieldKind<AudioMixerGroup> : PlainField<AudioMixerGroup> {
    static void Load(const ContentNode& node, AudioMixerGroup& value, Loading& loading);
};

// A tree of groups, each with a volume in decibels and a pitch. The first is the root; it feeds the output, or a group
// of another mixer.
class AudioMixer : public Asset {
public:
    static constexpr float c_silent = -80;  // decibels

    struct Group {
        static void Describe(TypeBuilder<Group>& type);

        std::string name;
        std::string parent;  // an earlier group; empty: the root
        float volume = 0;
        float pitch = 1;
        std::string exposedVolume;  // the names under which code sets them
        std::string exposedPitch;
        std::map<std::string, float> snapshots;  // its volume in those in which that differs
    };

    static void Describe(TypeBuilder<AudioMixer>& type);

    std::optional<AudioMixerGroup> FindGroup(std::string_view name);

    // An exposed value. Once it is set, snapshots leave it alone. False, or none: nothing is exposed by that name.
    bool SetFloat(std::string_view name, float value);
    std::optional<float> GetFloat(std::string_view name) const;

    bool TransitionToSnapshot(std::string_view name, float seconds);  // of real time. False: it has no such one

private:
    friend struct AudioMixerGroup;

    struct Live {
        int parent = -1;
        float from = 0, to = 0;
        std::optional<float> volume, pitch;  // as set by code
    };

    void Connect();
    float VolumeOf(int index) const;
    float PitchOf(int index) const { return m_live[index].pitch.value_or(m_groups[index].pitch); }
    AudioMixerGroup FedBy(int index);

    std::vector<Group> m_groups;
    std::vector<std::string> m_snapshots;
    AudioMixerGroup m_output;

    std::vector<Live> m_live;  // one for each group
    double m_blendBegin = 0;
    double m_blendEnd = 0;
};

}  // namespace engine
