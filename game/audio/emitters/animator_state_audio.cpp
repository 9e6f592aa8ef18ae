/*
 * Ties sounds to the states of an animator. One behaviour forwards named entries to the resolver
 * on the animator's object, one holds a single sound, and one holds a sound per data asset and
 * adjusts the volumes as the state is updated. The last two keep their references from entering to
 * leaving, where they stop the sounds; the first does just what its entries ask for. The helpers
 * at the end ask by tag which state is shown and whether it has run through.
 */
#include "game/audio/emitters/animator_state_audio.h"

#include "game/audio/emitters/anim_audio_array_resolver.h"
#include "game/audio/playback/audio_object.h"

namespace {

engine::AnimatorStateInfo StateInSight(const engine::Animator& animator) {
    return animator.IsInTransition() ? animator.NextState() : animator.CurrentState();
}

}  // namespace

const engine::EnumTable& EnumTableOf(AnimAudioArrayStateBehaviour::Type) {
    static constexpr engine::EnumMember members[] = {{"None", 0},       {"PlayOnEnter", 1}, {"StopOnEnter", 2},
                                                     {"PlayOnExit", 4}, {"StopOnExit", 8},  {"All", -1}};
    static constexpr engine::EnumTable table{"AnimAudioArrayStateBehaviour.Type", members};
    return table;
}

void AnimAudioArrayStateBehaviour::Entry::Describe(engine::TypeBuilder<Entry>& type) {
    type.Record("AnimAudioArrayStateBehaviour.Entry");
    ENGINE_FIELDS(Type, EntryID);
}

void AnimAudioArrayStateBehaviour::Describe(engine::TypeBuilder<AnimAudioArrayStateBehaviour>& type) {
    type.Class<engine::StateBehaviour>("AnimAudioArrayStateBehaviour");
    ENGINE_FIELDS(m_entries);
}

void AnimAudioArrayStateBehaviour::OnStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo&, int) {
    Act(animator, Type::StopOnEnter, Type::PlayOnEnter);
}

void AnimAudioArrayStateBehaviour::OnStateLeft(engine::Animator& animator, const engine::AnimatorStateInfo&, int) {
    Act(animator, Type::StopOnExit, Type::PlayOnExit);
}

void AnimAudioArrayStateBehaviour::Act(const engine::Animator& animator, Type stop, Type play) const {
    // Looked up anew for each call, on the animator's own object; without a resolver the entries
    // have no effect.
    auto* const resolver = animator.GetComponent<AnimAudioArrayResolver>();
    if (!resolver) return;
    // Entries act in the order of the list, so a stop placed after a play on the same parent ends
    // the sound that was just started.
    for (const Entry& entry : m_entries) {
        // Compares for equality and does not test bits: a combined value such as 5, PlayOnEnter
        // with PlayOnExit, matches neither, and nor does All with its -1.
        if (entry.Type == stop) resolver->StopAnimAudio(entry.EntryID);
        if (entry.Type == play) resolver->PlayAnimAudio(entry.EntryID);
    }
}

void AnimatorStateOnEnterAudio::Describe(engine::TypeBuilder<AnimatorStateOnEnterAudio>& type) {
    type.Class<engine::StateBehaviour>("AnimatorStateOnEnterAudio");
    ENGINE_FIELDS(m_audioOnEnter, m_useAnimatorTransform, m_fadeOutTimeOnExit);
}

void AnimatorStateOnEnterAudio::OnStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo&, int) {
    if (m_sound.IsLooping()) StopAudio();  // of a state that goes over into itself: nobody could end it later
    m_useAnimatorTransform ? m_sound.Play(m_audioOnEnter, animator.transform()) : m_sound.Play(m_audioOnEnter);
}

void AudioObjectVolumeOverTimeData::Describe(engine::TypeBuilder<AudioObjectVolumeOverTimeData>& type) {
    type.Class<engine::Asset>("AudioObjectVolumeOverTimeData");
    ENGINE_FIELDS(m_audioID, m_useAnimatorTransform, m_fadeOutTimeOnExit, m_volumeOverTimeCurve);
}

// The reference returned carries the asset's fade time, so the caller can simply stop it later.
// The volume is right from the start: with the default curve, a timeParam of 0 starts the sound at
// 0 and one of 1 at full volume.
AudioReference AudioObjectVolumeOverTimeData::PlayAudio(float timeParam, engine::Transform& t) const {
    AudioReference sound(m_fadeOutTimeOnExit);
    const float volume = GetVolume(timeParam);
    m_useAnimatorTransform ? sound.Play(m_audioID, t, volume) : sound.Play(m_audioID, volume);
    return sound;
}

void AnimatorStateBlendAudio::Describe(engine::TypeBuilder<AnimatorStateBlendAudio>& type) {
    type.Class<engine::StateBehaviour>("AnimatorStateBlendAudio");
    ENGINE_FIELDS(m_blendParameter, m_blendStateAudioData);
}

void AnimatorStateBlendAudio::OnStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo&, int) {
    // Entering again without having left would otherwise append a second set of references, and
    // their indexes would no longer match those of the data.
    StopSounds();
    const float blend = animator.GetFloat(m_blendParameter);
    for (const auto& data : m_blendStateAudioData) {
        // An empty slot gets an empty reference, which keeps both lists in step.
        m_audioReferences.push_back(data ? data->PlayAudio(blend, animator.transform()) : AudioReference());
    }
}

void AnimatorStateBlendAudio::OnStateUpdate(engine::Animator& animator, const engine::AnimatorStateInfo&, int) {
    const float blend = animator.GetFloat(m_blendParameter);
    for (std::size_t i = 0; i < m_audioReferences.size(); ++i) {
        AudioObject* const sound = m_audioReferences[i].AudioObject();
        // The data needs no test of its own: an empty slot's reference has never played anything,
        // so there is no sound and this is skipped.
        if (sound) sound->SetVolume(m_blendStateAudioData[i]->GetVolume(blend));
    }
}

void AnimatorStateBlendAudio::StopSounds() {
    for (AudioReference& sound : m_audioReferences) sound.StopAudio();
    // With the list empty, an update that follows finds nothing to adjust.
    m_audioReferences.clear();
}

bool AnimatorExtensionMethods::IsCurrentAnimation(const engine::Animator& animator, engine::NameHash tag) {
    return StateInSight(animator).tag == tag;
}

bool AnimatorExtensionMethods::AnimationComplete(const engine::Animator& animator, engine::NameHash tag) {
    // The end counts as reached slightly early, so a frame that falls just short of it is enough:
    // 0.98 is not complete, 0.995 is. A state with another tag is never complete here, however far
    // it has run.
    return IsCurrentAnimation(animator, tag) && StateInSight(animator).normalizedTime >= 0.99;
}
