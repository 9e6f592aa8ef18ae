#pragma once

#include <cstdint>
#include <map>

#include "game/audio/playback/audio_reference.h"
#include "game/sim/host/battle_presentation.h"

class AudioDirector;

// What the match wants heard. Its units own no handles: those are kept here. A sound ends with the object that it
// plays on, so none reaches into the next life of a pooled entity.
class DirectedBattleSound final : public BattleSound {
public:
    explicit DirectedBattleSound(AudioDirector& director) : m_director(director) {}

    void SetAudioOn(bool on) override;
    void PlaySound(std::string_view soundId, engine::Vec3 position) override;
    void PlaySoundOn(std::string_view soundId, LockstepEntity& entity) override;
    void PlayBaseImpactAudio(LockstepEntity& target) override;
    void FadeOutSoundsOn(LockstepEntity& entity, float seconds) override;
    void SwitchSound(engine::Component& source, std::string_view soundId, LockstepEntity& heardOn,
                     float fadeOutSeconds) override;
    void StopSound(engine::Component& source, float fadeOutSeconds) override;
    void PauseAudioOnFreezeGame(bool paused) override;

    float PlayVoiceLine(LockstepEntity& unit, std::string_view soundId) override;
    void StopSoundsOn(LockstepEntity& unit) override;
    void MuteSoundsOn(LockstepEntity& unit, float seconds) override;
    void UnmuteSoundsOn(LockstepEntity& unit, float seconds) override;
    void SetChargeFootsteps(LockstepEntity& unit, bool charging) override;

    void OnCardSelected(bool selected) override;
    void PlayCardPlacementAudioLoop() override;
    void StopCardPlacementAudioLoop(float fadeOutSeconds) override;
    void PlayCardPlacementResultAudio(PlacementResult result) override;

private:
    using Handles = std::map<std::uint64_t, AudioReference>;  // by the id of whoever they belong to
    static AudioReference& HandleOf(Handles& handles, const engine::Object& owner);

    AudioDirector& m_director;
    Handles m_voices;
    Handles m_switched;
    AudioReference m_placementLoop;
};
