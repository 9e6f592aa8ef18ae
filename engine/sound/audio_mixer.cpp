#include "engine/sound/audio_mixer.h"

#include <algorithm>
#include <cmath>

#include "engine/sound/audio_clock.h"

namespace engine {

const std::string& AudioMixerGroup::Name() const {
    return mixer->m_groups[index].name;
}

float AudioMixerGroup::Gain() const {
    float decibels = 0;
    for (AudioMixerGroup group = *this; group.mixer; group = group.mixer->FedBy(group.index)) {
        const float volume = group.mixer->VolumeOf(group.index);
        if (volume <= AudioMixer::c_silent) return 0;
        decibels += volume;
    }
    return std::pow(10.0f, decibels / 20);
}

float AudioMixerGroup::Pitch() const {
    float pitch = 1;
    for (AudioMixerGroup group = *this; group.mixer; group = group.mixer->FedBy(group.index)) {
        pitch *= group.mixer->PitchOf(group.index);
    }
    return pitch;
}

void FieldKind<AudioMixerGroup>::Load(const ContentNode& node, AudioMixerGroup& value, Loading& loading) {
    const std::size_t mark = node.IsText() ? node.Text().find('#') : std::string::npos;
    if (mark == std::string::npos) return loading.Fault("expected a group, such as \"audio/mixers/SFX#Interface\"");
    auto* const mixer = dynamic_cast<AudioMixer*>(Content::Load(node.Text().substr(0, mark)));
    // A mixer that is still being read has no groups yet, so mixers can't feed each other in a circle.
    const auto group = mixer ? mixer->FindGroup(node.Text().substr(mark + 1)) : std::nullopt;
    if (!group) return loading.Fault("no mixer group \"" + node.Text() + "\"");
    value = *group;
}

void AudioMixer::Group::Describe(TypeBuilder<Group>& type) {
    type.Record("AudioMixer.Group");
    ENGINE_FIELDS(name, parent, volume, pitch, exposedVolume, exposedPitch, snapshots);
}

void AudioMixer::Describe(TypeBuilder<AudioMixer>& type) {
    type.Class<Asset>("AudioMixer");
    type.Field("groups", &AudioMixer::m_groups);
    type.Field("snapshots", &AudioMixer::m_snapshots);
    type.Field("output", &AudioMixer::m_output);
    type.AfterLoad(&AudioMixer::Connect);
}

void AudioMixer::Connect() {
    m_live.clear();
    for (const Group& group : m_groups) {
        int parent = m_live.empty() ? -1 : 0;
        if (!group.parent.empty()) {
            const auto found = FindGroup(group.parent);
            if (!found) throw Error("no group \"" + group.parent + "\" before \"" + group.name + "\"");
            parent = found->index;
        }
        for (const auto& [snapshot, volume] : group.snapshots) {
            if (std::ranges::count(m_snapshots, snapshot) == 0) throw Error("no snapshot \"" + snapshot + "\"");
            if (!group.exposedVolume.empty()) throw Error("the volume of \"" + group.name + "\" is exposed already");
        }
        m_live.push_back({parent, group.volume, group.volume, std::nullopt, std::nullopt});
    }
}

std::optional<AudioMixerGroup> AudioMixer::FindGroup(std::string_view name) {
    for (int i = 0; i < std::ssize(m_live); ++i) {
        if (m_groups[i].name == name) return AudioMixerGroup{this, i};
    }
    return std::nullopt;
}

AudioMixerGroup AudioMixer::FedBy(int index) {
    return m_live[index].parent < 0 ? m_output : AudioMixerGroup{this, m_live[index].parent};
}

float AudioMixer::VolumeOf(int index) const {
    const Live& live = m_live[index];
    if (live.volume) return *live.volume;
    const double now = AudioClock::Now();
    if (now >= m_blendEnd) return live.to;
    return Lerp(live.from, live.to, static_cast<float>((now - m_blendBegin) / (m_blendEnd - m_blendBegin)));
}

bool AudioMixer::SetFloat(std::string_view name, float value) {
    if (!GetFloat(name) || !std::isfinite(value)) return false;
    for (int i = 0; i < std::ssize(m_live); ++i) {
        if (m_groups[i].exposedVolume == name) m_live[i].volume = value;
        if (m_groups[i].exposedPitch == name) m_live[i].pitch = value;
    }
    return true;
}

std::optional<float> AudioMixer::GetFloat(std::string_view name) const {
    for (int i = 0; !name.empty() && i < std::ssize(m_live); ++i) {
        if (m_groups[i].exposedVolume == name) return VolumeOf(i);
        if (m_groups[i].exposedPitch == name) return PitchOf(i);
    }
    return std::nullopt;
}

bool AudioMixer::TransitionToSnapshot(std::string_view name, float seconds) {
    if (std::ranges::find(m_snapshots, name) == m_snapshots.end()) return false;
    for (int i = 0; i < std::ssize(m_live); ++i) {
        const auto own = m_groups[i].snapshots.find(std::string(name));
        m_live[i].from = VolumeOf(i);
        m_live[i].to = own == m_groups[i].snapshots.end() ? m_groups[i].volume : own->second;
    }
    m_blendBegin = AudioClock::Now();
    m_blendEnd = m_blendBegin + (seconds > 0 ? seconds : 0);
    return true;
}

}  // namespace engine
