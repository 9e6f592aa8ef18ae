/*
 * Plays the entries of a shared data asset on one model. On creation, the parent id of an entry is
 * resolved through the bindings to a scene object, and entries on the same transform get the same
 * AudioReference, so that one entry can replace or stop what another started. Animation events
 * then find entries by EntryID, while StopAudio and the fades go through all of them. Source and
 * bindings have to be in place before OnCreated.
 */
#include "game/audio/emitters/anim_audio_array_resolver.h"

#include <algorithm>
#include <ranges>

#include "game/audio/playback/audio_object.h"

namespace {

// For fading the whole model; replacing a single sound uses the entry's FadeOutPrev instead.
constexpr float c_resolverFade = 0.2f;

}  // namespace

const engine::EnumTable& EnumTableOf(AnimAudioArrayEntry::StopOnPlay) {
    static constexpr engine::EnumMember members[] = {{"Never", 0}, {"OnNewAudioID", 1}, {"Always", 2}};
    static constexpr engine::EnumTable table{"StopOnPlay", members};
    return table;
}

void AnimAudioArrayEntry::Describe(engine::TypeBuilder<AnimAudioArrayEntry>& type) {
    type.Record("AnimAudioArrayEntry");
    ENGINE_FIELDS(ParentTransform, EntryID, AudioID, VolumeModifier, StopAudioObjectOnPlay, FadeOutPrev);
}

void AnimAudioArrayData::Describe(engine::TypeBuilder<AnimAudioArrayData>& type) {
    type.Class<engine::Asset>("AnimAudioArrayData");
    ENGINE_FIELDS(Entries);
}

void AnimAudioArrayResolver::ExposedReferenceBinding::Describe(engine::TypeBuilder<ExposedReferenceBinding>& type) {
    type.Record("AnimAudioArrayResolver.ExposedReferenceBinding");
    ENGINE_FIELDS(id, value);
}

void AnimAudioArrayResolver::Describe(engine::TypeBuilder<AnimAudioArrayResolver>& type) {
    type.Class<engine::Component>("AnimAudioArrayResolver");
    ENGINE_FIELDS(dataSource, bindings);
    type.Operation("PlayAnimAudio", &AnimAudioArrayResolver::PlayAnimAudio);
    type.Operation("StopAnimAudio", &AnimAudioArrayResolver::StopAnimAudio);
    type.Operation("AddPitchCurveListener", &AnimAudioArrayResolver::AddPitchCurveListener);
    type.Operation("RemovePitchCurveListener", &AnimAudioArrayResolver::RemovePitchCurveListener);
}

// --- Bindings

engine::SceneObject* AnimAudioArrayResolver::GetReferenceValue(const std::string& id, bool& idValid) const {
    const auto found = std::ranges::find(bindings, id, &ExposedReferenceBinding::id);
    // Tells an unknown id from a binding without an object: both return null, but the second
    // leaves idValid true.
    idValid = found != bindings.end();
    return idValid ? found->value.Get() : nullptr;
}

void AnimAudioArrayResolver::ClearReferenceValue(const std::string& id) {
    // Removes all bindings with the id, whereas the lookups stop at the first.
    std::erase_if(bindings, [&](const ExposedReferenceBinding& binding) { return binding.id == id; });
}

void AnimAudioArrayResolver::SetReferenceValue(const std::string& id, engine::SceneObject* value) {
    const auto found = std::ranges::find(bindings, id, &ExposedReferenceBinding::id);
    if (found == bindings.end()) return bindings.push_back({id, value});
    found->value = value;
}

void AnimAudioArrayResolver::OnCreated() {
    m_animator = GetComponent<engine::Animator>();
    if (!dataSource) return;
    for (const AnimAudioArrayEntry& entry : dataSource->Entries) SetupEntry(entry);
}

void AnimAudioArrayResolver::SetupEntry(const AnimAudioArrayEntry& entry) {
    bool isBound = false;
    const engine::SceneObject* const parent = GetReferenceValue(entry.ParentTransform, isBound);
    // An entry whose parent is not bound, or is bound to nothing, is left out, so playing its
    // EntryID later does nothing.
    if (!parent) return;
    // Adding at the end of a deque leaves its elements where they are, which matters because
    // entriesUsingPitchCurves holds pointers to them.
    ResolvedEntry& resolved = entries.emplace_back();
    resolved.entry = entry;
    resolved.transform = parent->transform();
    // The first entry on a transform creates the reference and later ones find it by the same id.
    // Elements of a map do not move, so the pointer stays good as more are added.
    resolved.reference = &m_audioRefDict[parent->transform().InstanceId()];
}

// --- Playing

AnimAudioArrayResolver::ResolvedEntry* AnimAudioArrayResolver::Find(const std::string& entryID) {
    const auto found = std::ranges::find_if(entries, [&](const auto& each) { return each.entry.EntryID == entryID; });
    return found == entries.end() ? nullptr : &*found;
}

void AnimAudioArrayResolver::PlayAnimAudio(const std::string& entryID) {
    using enum AnimAudioArrayEntry::StopOnPlay;
    const ResolvedEntry* const resolved = Find(entryID);
    if (!resolved || !resolved->transform) return;
    const AnimAudioArrayEntry& entry = resolved->entry;
    // Asked once, so that the comparison and the playing below use the same id even where a
    // subclass overrides SoundOf.
    const std::string audioID = SoundOf(entry);
    AudioReference& sound = *resolved->reference;
    // Set before StopAudio, so the outgoing sound fades by the new entry's value. It also takes
    // effect when the next line returns early: the sound that goes on then has this fade for its
    // end.
    sound.FadeOutLength = entry.FadeOutPrev;
    // With OnNewAudioID, asking for "walk" while "walk" plays changes nothing, but asking for
    // "run" stops "walk" and starts "run". Always restarts even the same sound, and Never starts
    // the new one without stopping the old one here.
    if (entry.StopAudioObjectOnPlay == OnNewAudioID && sound.IsPlayingAudioID(audioID)) return;
    if (entry.StopAudioObjectOnPlay != Never) sound.StopAudio();
    sound.Play(audioID, *resolved->transform, entry.VolumeModifier);
}

void AnimAudioArrayResolver::StopAnimAudio(const std::string& entryID) {
    if (ResolvedEntry* const resolved = Find(entryID)) resolved->StopAudio();
}

void AnimAudioArrayResolver::StopAudio() {
    for (ResolvedEntry& resolved : entries) resolved.StopAudio();
}

void AnimAudioArrayResolver::FadeIn() {
    for (ResolvedEntry& resolved : entries) resolved.FadeIn(c_resolverFade);
}

void AnimAudioArrayResolver::FadeOut() {
    for (ResolvedEntry& resolved : entries) resolved.FadeOut(c_resolverFade, false);
}

// --- Pitch

void AnimAudioArrayResolver::AddPitchCurveListener(const std::string& entryID) {
    // Duplicates are not filtered: an entry added twice is listed twice and has to be removed
    // twice. An unknown id adds nothing.
    if (ResolvedEntry* const resolved = Find(entryID)) entriesUsingPitchCurves.push_back(resolved);
}

void AnimAudioArrayResolver::RemovePitchCurveListener(const std::string& entryID) {
    // For an unknown id Find gives null, which is never in the list, so nothing is removed.
    const auto found = std::ranges::find(entriesUsingPitchCurves, Find(entryID));
    if (found != entriesUsingPitchCurves.end()) entriesUsingPitchCurves.erase(found);
}

void AnimAudioArrayResolver::OnUpdate() {
    // Where listed entries share a transform they set the pitch of the same sound; going
    // backwards, the one added first is applied last and prevails.
    for (const ResolvedEntry* resolved : entriesUsingPitchCurves | std::views::reverse) {
        AudioObject* const sound = resolved->reference->AudioObject();
        // An entry "engine" reads the parameter "engine_pitch". Without an animator, or with
        // nothing playing, the pitch is left alone.
        if (sound && m_animator) sound->SetPitch(m_animator->GetFloat(resolved->entry.EntryID + "_pitch"));
    }
}
