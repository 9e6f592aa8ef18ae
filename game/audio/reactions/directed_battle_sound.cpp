/*
 * Carries out what the simulation wants heard, and keeps the handles of the sounds that have to be
 * stopped or faded later. Voice lines are filed by unit and switched sounds by the component that
 * asked for them, both under the owner's instance id. HandleOf is the single way to either map and
 * clears out spent handles on each call. Card sounds and base impacts are passed on to the
 * director, which knows their ids.
 */
#include "game/audio/reactions/directed_battle_sound.h"

#include "game/audio/emitters/anim_audio_array_resolver.h"
#include "game/audio/emitters/footstep_audio.h"
#include "game/audio/playback/audio_object.h"
#include "game/audio/playback/audio_object_pool.h"
#include "game/audio/reactions/audio_director.h"
#include "game/match/flow/game_manager.h"
#include "game/sim/entities/entity.h"

namespace {

// Given to every new handle, for switched sounds too, until StopSound sets another length.
constexpr float c_voiceLineFadeOut = 0.2f;

template <class Sounding>
std::vector<Sounding*> SoundingBelow(LockstepEntity& unit) {
    // Inactive children are included, since a part that is hidden just now would otherwise miss a
    // stop or a mute.
    return unit.sceneObject().GetComponentsBelow<Sounding>(engine::Inactive::Include);
}

}  // namespace

// A sound that has lost its parent belongs to an earlier life, and is no longer its owner's.
AudioReference& DirectedBattleSound::HandleOf(Handles& handles, const engine::Object& owner) {
    // Sweeps the whole map and not just this owner's entry, so handles of owners that are long
    // gone don't pile up.
    std::erase_if(handles, [](const auto& entry) {
        const AudioObject* const sound = entry.second.AudioObject();
        return !sound || !sound->Parent();
    });
    // Makes an empty handle if there is none, so callers can stop or fade without asking first.
    // The next call may erase it again, so a reference should not be kept across calls.
    return handles.try_emplace(owner.InstanceId(), c_voiceLineFadeOut).first->second;
}

void DirectedBattleSound::SetAudioOn(bool on) {
    AudioController::SetSoundOn(on);
}

void DirectedBattleSound::PlaySound(std::string_view soundId, engine::Vec3 position) {
    // All hand over the simulated place: the second player sees, and hears, a mirrored arena.
    AudioController::Play(soundId, GameManager::GameplayToWorldMatrix().Point(position));
}

void DirectedBattleSound::PlaySoundOn(std::string_view soundId, LockstepEntity& entity) {
    // The entity's transform already stands in the world, so the matrix is not applied here.
    AudioController::Play(soundId, entity.transform());
}

void DirectedBattleSound::PlayBaseImpactAudio(LockstepEntity& target) {
    // The director picks the id from the target and comes back through PlaySound.
    m_director.PlayBaseImpactAudio(target);
}

void DirectedBattleSound::FadeOutSoundsOn(LockstepEntity& entity, float seconds) {
    for (const auto& sound : AudioObjectPool::InUse()) {
        // Only sounds directly on the entity count; those on its children are passed over.
        if (sound->Parent() != &entity.transform()) continue;
        // Let go before it fades, so the sound can ring out without the entity. A handle that
        // still holds it is dropped at the next sweep.
        sound->Detach();
        sound->Stop(seconds);
    }
}

void DirectedBattleSound::SwitchSound(engine::Component& source, std::string_view soundId, LockstepEntity& heardOn,
                                      float fadeOutSeconds) {
    // Asking again for the sound that already plays lets it run on instead of starting it over.
    if (HandleOf(m_switched, source).IsPlayingAudioID(soundId)) return;
    StopSound(source, fadeOutSeconds);
    // Fetched anew because StopSound has called HandleOf in between, which may have erased the old
    // entry.
    HandleOf(m_switched, source).Play(soundId, heardOn.transform());
}

void DirectedBattleSound::StopSound(engine::Component& source, float fadeOutSeconds) {
    AudioReference& sound = HandleOf(m_switched, source);
    sound.FadeOutLength = fadeOutSeconds;
    sound.StopAudio();
}

void DirectedBattleSound::PauseAudioOnFreezeGame(bool paused) {
    m_director.PauseAudioOnFreezeGame(paused);
}

// --- Units

float DirectedBattleSound::PlayVoiceLine(LockstepEntity& unit, std::string_view soundId) {
    AudioReference& voice = HandleOf(m_voices, unit);
    // A unit has one voice: a new line cuts off the one before.
    voice.StopAudio();
    voice.Play(soundId, unit.transform());
    // The length lets the caller wait for the line to end. It is 0 if no sound came of it.
    return voice.AudioObject() ? voice.AudioObject()->ClipLength() : 0;
}

void DirectedBattleSound::StopSoundsOn(LockstepEntity& unit) {
    // Switched sounds are not stopped here, as they are filed under their source and not under the
    // unit.
    HandleOf(m_voices, unit).StopAudio();
    for (auto* resolver : SoundingBelow<AnimAudioArrayResolver>(unit)) resolver->StopAudio();
    for (auto* attached : SoundingBelow<IAttachableAudio>(unit)) attached->StopAudio();
}

void DirectedBattleSound::MuteSoundsOn(LockstepEntity& unit, float seconds) {
    HandleOf(m_voices, unit).FadeOut(seconds, false);
    // Resolvers take no length, so `seconds` governs only the voice and the attached sounds.
    for (auto* resolver : SoundingBelow<AnimAudioArrayResolver>(unit)) resolver->FadeOut();
    for (auto* attached : SoundingBelow<IAttachableAudio>(unit)) attached->FadeOut(seconds, false);
}

void DirectedBattleSound::UnmuteSoundsOn(LockstepEntity& unit, float seconds) {
    // Reaches the same three groups as MuteSoundsOn, so nothing that was muted there is left out.
    HandleOf(m_voices, unit).FadeIn(seconds);
    for (auto* resolver : SoundingBelow<AnimAudioArrayResolver>(unit)) resolver->FadeIn();
    for (auto* attached : SoundingBelow<IAttachableAudio>(unit)) attached->FadeIn(seconds);
}

void DirectedBattleSound::SetChargeFootsteps(LockstepEntity& unit, bool charging) {
    for (auto* steps : SoundingBelow<ChargeFootstepAudio>(unit)) steps->SetCharge(charging);
}

// --- The player's cards

void DirectedBattleSound::OnCardSelected(bool selected) {
    m_director.PlayCardSelectAudio(selected);
}

void DirectedBattleSound::PlayCardPlacementAudioLoop() {
    // May be called again while a card is dragged; without the check each call would start another
    // loop.
    if (!m_placementLoop.IsPlaying()) m_placementLoop.SetAudioObject(m_director.PlayCardPlacementAudioLoop());
}

void DirectedBattleSound::StopCardPlacementAudioLoop(float fadeOutSeconds) {
    // The length has to be set before the stop that uses it.
    m_placementLoop.FadeOutLength = fadeOutSeconds;
    m_placementLoop.StopAudio();
}

void DirectedBattleSound::PlayCardPlacementResultAudio(PlacementResult result) {
    m_director.PlayCardPlacementResultAudio(result);
}
