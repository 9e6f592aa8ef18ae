/*
 * Turns the events of a match into music, sounds and mixer changes, with the ids and numbers taken
 * from `m_parameters`. Music is staged on named layers of the MusicController, while single sounds
 * go straight to the AudioController or, where they have a place in the arena, through
 * `m_battleSound`. OnMatchStart has to come before anything that raises the intensity, because it
 * names the action clip that RaiseIntensity hands to the decayer. Overtime and the end of the
 * match then replace the music that the start had staged.
 */
#include "game/audio/music/music_controller.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/reactions/audio_director.h"
#include "game/match/flow/game_manager.h"
#include "game/match/placement/view.h"
#include "game/match/players/player.h"
#include "game/units/kinds/general_unit.h"

namespace {

// Chosen when the scoring faction isn't the local player's, since it is then the ally general who
// was hurt.
constexpr const char* c_allyScoreChangedPrefix = "Sting_General_Ally_Threshold_";
constexpr const char* c_enemyScoreChangedPrefix = "Sting_General_Enemy_Threshold_";
// Passed where the music changes as a whole: the start, overtime and the end. The stings don't
// pass it.
constexpr auto c_stopOtherLayers = MusicController::LayerStageBehaviour::Stop;

}  // namespace

// --- Music

std::string AudioDirector::BattleLoopID(const std::string& layerID) const {
    // The same word, variant and layer name make up the id of each battle loop. With the word
    // "Battle", variant 2 and the layer "Base", the prefix is followed by "Battle_2_Base". A clip
    // under another name would not be found by this scheme.
    return std::string(c_musicLoopPrefix) + m_parameters->BattleThemeMusicStoreSuffix + "_" +
           std::to_string(m_currentBattleVariant) + "_" + layerID;
}

void AudioDirector::OnMatchStart() {
    Present([&] {
        const AudioParameters& with = *m_parameters;
        // Set before the decayer starts afresh, and kept for the whole match, so that later events
        // raise the clip of the variant now playing.
        m_currentActionMusicClipID = BattleLoopID(with.ActionMusicLayerID);
        if (m_actionLayerVolumeDecayer) m_actionLayerVolumeDecayer->StartAfresh();
        MusicController& music = *MusicController::Instance();
        // The loading music is unloaded from the callback and not right here, as it may still be
        // sounding when the base loop is only staged.
        music.StageLoop(with.BaseMusicLayerID, BattleLoopID(with.BaseMusicLayerID), 0.5f, true, c_stopOtherLayers, "",
                        [this] { Unload(m_loadingMusic); });
        music.StageOneShot(with.MotifMusicLayerID, with.ArenaSting, 0.5f);
        AudioController::PlayAmbienceSound(with.Ambience);
        TransitionTo(with.DefaultSnapshot);
    });
}

void AudioDirector::RaiseIntensity(float factor) {
    if (m_actionLayerVolumeDecayer) m_actionLayerVolumeDecayer->AddToVolumeFactor(factor, m_currentActionMusicClipID);
}

void AudioDirector::OnUnitBeginSpawning(LockstepEntityReference* unit) {
    Present([&] {
        // The card is null for a missing reference, an entity that is no longer valid or one
        // without a definition. All three leave the music and the sounds as they are.
        const UnitDefinition* const card = unit && unit->IsValid() ? unit->Entity()->GetUnitDefinition() : nullptr;
        if (!card || !(card->IsHero() || card->IsSummon() || card->IsSpell())) return;
        // Spells share the summon's amount. Units that are none of the three kinds have already
        // returned, so common troops don't drive the action layer.
        RaiseIntensity(card->IsHero() ? m_parameters->IntensityOnHeroSpawn : m_parameters->IntensityOnSummonSpawn);
        if (card->IsHero()) AudioController::Play(m_parameters->HeroPlayed);
    });
}

void AudioDirector::OnAbilityStart(const UnitDefinition* unit) {
    Present([&] {
        // A null unit counts as the general, and so adds the general's amount: 30 by default,
        // against 10 for a hero.
        const bool isHero = unit && unit->IsHero();
        RaiseIntensity(isHero ? m_parameters->IntensityOnHeroAbility : m_parameters->IntensityOnGeneralAbility);
    });
}

void AudioDirector::OnScoreChanged(EntityFaction faction, int newScore, LockstepEntityReference*) {
    Present([&] {
        const Player* const local =
            GameManager::IsInstanceValid() ? GameManager::Instance()->GetLocalPlayer() : nullptr;
        // A score that changes while the timer is above zero gets no sting, now or later. Without
        // a local player there is no side to judge by, and the timer isn't started.
        if (!local || m_scoreChangedTimer > 0) return;
        m_scoreChangedTimer = m_parameters->GeneralWoundCryInterval;
        // Named after the general who was wounded.
        const char* const prefix = faction == local->Faction() ? c_enemyScoreChangedPrefix : c_allyScoreChangedPrefix;
        // If the local faction scores and `newScore` is 3, the id is
        // "Sting_General_Enemy_Threshold_3". Each score that can be reached needs a clip of its
        // own for either side.
        MusicController::Instance()->StageOneShot(m_parameters->MotifMusicLayerID, prefix + std::to_string(newScore),
                                                  m_parameters->DefaultBarSync);
    });
}

void AudioDirector::OnOvertimeReached() {
    Present([&] {
        AudioController::Play(m_parameters->Overtime);
        const std::string& layer = m_parameters->OvertimeMusicLayerID;
        // The layer's name is used twice, for the layer itself and as the last part of the clip's
        // id.
        MusicController::Instance()->StageLoop(layer, BattleLoopID(layer), 0.25f, true, c_stopOtherLayers);
    });
}

void AudioDirector::OnMatchEnded(Player* winner) {
    Present([&] {
        const AudioParameters& with = *m_parameters;
        const auto end = [&](const std::string& sequence, const std::string& sound) {
            MusicController::Instance()->StageSequence(sequence, with.DefaultBarSync, true, c_stopOtherLayers);
            AudioController::Play(sound);
        };
        AudioController::StopAmbienceSound();
        // The tie has to be tested first, because the next line asks the winner whether it is
        // local.
        if (!winner) return end(with.MatchEndMusicSequenceTie, with.BattleTie);
        if (!winner->IsLocalPlayer()) return end(with.MatchEndMusicSequenceLoss, with.BattleLoss);
        end(with.MatchEndMusicSequenceWin, with.BattleWin);
        // Reached for a local win only, as a tie and a loss have returned above. The object is
        // kept for DestroyVictoryCheerObject.
        if (with.VictoryCheerTemplate) m_victoryCheerObject = engine::Instantiate(*with.VictoryCheerTemplate);
    });
}

void AudioDirector::DestroyVictoryCheerObject() {
    // The member is emptied before the object is destroyed, so it never refers to an object that
    // is gone.
    engine::Destroy(std::exchange(m_victoryCheerObject, nullptr).Get());
}

// --- Sounds

void AudioDirector::OnPointOwnershipChange(Player* owner) {
    // A point that falls to nobody makes no sound.
    if (!owner) return;
    Present([&] {
        AudioController::Play(owner->IsLocalPlayer() ? m_parameters->CapturePointCapture
                                                     : m_parameters->CapturePointLose);
        // The general of whichever player took the point speaks, not just the local one. The place
        // is the simulated one, which PlaySound converts.
        if (const GeneralUnit* const general = owner->GetGeneralUnit()) {
            m_battleSound.PlaySound(general->PortalCapturedVO(), general->Position.Interpolated());
        }
    });
}

void AudioDirector::OnResourceCountChange(bool resourceBarIsFull) {
    // Outside the running match the count may change without a sound.
    if (PlacementView::Get().CurrentState() != HUDState::InGame) return;
    AudioController::Play(resourceBarIsFull ? m_parameters->ResourceFull : m_parameters->ResourceTickUp);
}

void AudioDirector::OnGeneralAbilityReady(bool isLocalPlayer) {
    // The enemy's readiness is not given away by a sound.
    if (isLocalPlayer) Present([&] { AudioController::Play(m_parameters->GeneralAbilityReady); });
}

void AudioDirector::OnGeneralAbilityUsed(bool isLocalPlayer) {
    Present([&] {
        AudioController::Play(isLocalPlayer ? m_parameters->GeneralAbilityUsedAlly
                                            : m_parameters->GeneralAbilityUsedEnemy);
    });
}

void AudioDirector::PlayCardSelectAudio(bool selected) {
    AudioController::Play(selected ? m_parameters->CardSelected : m_parameters->CardDeselected);
}

AudioObject* AudioDirector::PlayCardPlacementAudioLoop() {
    // The sound is handed back because a loop needs a holder that can stop it.
    return AudioController::Play(m_parameters->CardPlayingLoop);
}

void AudioDirector::PlayCardPlacementResultAudio(PlacementResult result) {
    if (result == PlacementResult::Success) AudioController::Play(m_parameters->CardPlayedSuccess);
    if (result == PlacementResult::Cancelled) AudioController::Play(m_parameters->CardPlayedCancelled);
    if (result == PlacementResult::Failed) AudioController::Play(m_parameters->CardPlayedFailed);
}

void AudioDirector::PlayBaseImpactAudio(LockstepEntity& target) {
    m_battleSound.PlaySound(target.ImpactAudioID(), target.Position.Interpolated());
}

// --- The mix

void AudioDirector::PauseAudioOnFreezeGame(bool frozen) {
    if (m_parameters->FreezeGamePauseConfig) m_parameters->FreezeGamePauseConfig->Pause(frozen);
}

void AudioDirector::RefreshReplayPitch(float replayRate) {
    // Sets the target alone. With the default curve a rate of 1 gives a pitch of 1, a rate of 16.5
    // gives 2 and a rate of 32 gives 3.
    m_targetReplayPitch = m_parameters->PlaybackSpeedToPitchCurve.Evaluate(replayRate);
}
