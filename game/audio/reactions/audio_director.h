#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/audio/mix/audio_controller_loader.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/audio/music/music_mixer_volume_decayer.h"
#include "game/audio/music/music_store.h"
#include "game/audio/reactions/audio_parameters.h"
#include "game/audio/reactions/awaited_audio.h"
#include "game/audio/reactions/directed_battle_sound.h"
#include "game/core/messages/listening.h"
#include "game/player/catalogue/upgrade_method.h"

class LockstepEntityReference;
class Player;
class UnitDefinition;
enum class EntityFaction : std::int32_t;

// Decides what the game sounds like: which music and sounds each phase has loaded, and what is played when something
// happens. Its ids and numbers are in AudioParameters. No wait for audio lasts longer than 10 s.
class AudioDirector : public AudioDirector_QM {
public:
    static constexpr float c_maxGameplayAudioLoadTime = c_longestAudioWait;

    static void Describe(engine::TypeBuilder<AudioDirector>& type);
    static AudioDirector* Instance();  // makes it; none when the director is of another class
    const AudioParameters& Parameters() const { return *m_parameters; }

    // --- The front end: load, wait until it is ready, stage, wait until the music has played
    void LoadFrontendAudio(std::function<void()> onFrontendAudioControllerLoaded = {});
    bool IsFrontendAudioReady() const { return m_frontendMusic.IsOver() && m_frontendAudio.IsOver(); }
    bool IsFrontendAudioControllerLoaded() const { return m_frontendAudio.IsLoaded(); }
    void StageFrontendMusicSequence();
    bool HasFrontendMusicPlayed() const { return m_frontendMusicPlayed; }
    void UnloadFrontEndAudio();
    void UnloadAllMusicStores();

    // --- The arena, in this order, between "OnArenaLoadingStart" and "OnArenaLoadingComplete"
    bool IsLoadingMusicLoaded() const { return m_loadingMusic.IsOver(); }
    void LoadGameplayAudio(const std::string& sceneID, const std::string& groupID);
    void LoadGameplayMusicStore(const std::string& arenaId);
    bool IsGameplayAudioReady();  // answering yes resets the timer
    void ResetGameplayLoadTimer();
    // The local player's general first. Now and then the pair has lines of its own.
    std::vector<AudioControllerLoaderPtr> LoadGeneralEntranceVO(const std::vector<std::string>& generalIDs,
                                                                const std::string& groupID);
    void UnloadGameplayAudio();
    static std::string IsLoaded(bool loaded) { return loaded ? "Loaded" : "Not Loaded"; }

    // --- The mix
    void TransitionToLoadingSnapshot() { TransitionTo(m_parameters->LoadingSnapshot); }
    void TransitionToResultsSnapshot() { TransitionTo(m_parameters->ResultsSnapshot); }
    void UpdateFrontendSFXVolParameter(float volume);
    void RefreshReplayPitch(float replayRate);
    void PauseAudioOnFreezeGame(bool frozen);

    // --- Sounds
    void PlayGachaSequenceStepAudio(GachaRewardStepType rewardType, const std::string& unitId,
                                    std::optional<CurrencyType> currencyType);
    void PlayMatchmakingSearchAudio();
    void PlayMatchmakingCancelAudio();
    void PlayMatchmakingResultAudio(bool success);
    void PlayPurchaseCompleteAudio(const std::string& storeId, bool success);
    void PlayCardSelectAudio(bool selected);
    AudioObject* PlayCardPlacementAudioLoop();  // the caller stops it
    void PlayCardPlacementResultAudio(PlacementResult result);
    void PlayBaseImpactAudio(LockstepEntity& target);
    void DestroyVictoryCheerObject();

    void OnDestroyed() override;
    void OnCreated() override;
    void OnUpdate() override;

protected:
    void OnBootStart() override;
    void OnMusicLayersSetupComplete() override;
    void OnScreenShowStarted(BaseScreen* screen) override;
    void OnScreenHideCompleted(BaseScreen* screen) override;
    void OnDialogOpened(const DialogInstancePtr& dialog) override;
    void OnDialogClosed(const DialogInstancePtr& dialog) override;

private:
    using AwaitedStore = AwaitedAudio<MusicStoreLoader>;
    using AwaitedController = AwaitedAudio<AudioControllerLoader>;

    void Listen();

    // --- audio_director.cpp: the phases
    void Load(AwaitedStore& store, const std::string& prefix);
    void Load(AwaitedController& controller, const std::string& prefix, const std::string& groupID,
              AwaitedController::OnOver onOver = {});
    void Unload(AwaitedStore& store);
    void Unload(AwaitedController& controller);
    void StageBootLoop();
    void AwaitFrontendMusic();
    void OnFrontendMusicPlayed();
    void OnFEStart(bool firstTime) { m_frontEndPreviouslyEntered = !firstTime; }
    void OnArenaLoadingStart();
    void OnArenaLoadingComplete();
    void TransitionTo(const std::string& snapshot);
    void MoveMixers();

    // --- audio_director_match.cpp. These are told inside simulated frames
    std::string BattleLoopID(const std::string& layerID) const;
    void RaiseIntensity(float factor);
    void OnMatchStart();
    void OnUnitBeginSpawning(LockstepEntityReference* unit);
    void OnAbilityStart(const UnitDefinition* unit);
    void OnPointOwnershipChange(Player* owner);
    void OnResourceCountChange(bool resourceBarIsFull);
    void OnScoreChanged(EntityFaction faction, int newScore, LockstepEntityReference* entityDamaged);
    void OnOvertimeReached();
    void OnMatchEnded(Player* winner);
    void OnGeneralAbilityReady(bool isLocalPlayer);
    void OnGeneralAbilityUsed(bool isLocalPlayer);

    // --- audio_director_front_end.cpp
    void AimFrontendSFXByScreen();
    const GachaRewardAudioParameters* FindGachaAudio(GachaRewardStepType rewardType, const std::string& unitId,
                                                     std::optional<CurrencyType> currencyType) const;
    void StageGachaLoop(const std::string& musicID, float barSync);
    void OnPlayUpgradeAnimation(UpgradeMethod method);
    void OnGachaSequenceStarted(const Gacha3DOpeningSetup* setup);
    void OnGachaSequenceEnded();
    void OnCharacterStageLoaded(UnitContainerFrontEnd* unit);

    engine::Ref<AudioParameters> m_parameters;
    engine::Ref<MusicMixerVolumeDecayer> m_actionLayerVolumeDecayer;

    AwaitedStore m_bootMusic, m_frontendMusic, m_loadingMusic, m_arenaMusic, m_gameplayMusic, m_battleMusic;
    AwaitedController m_arenaAudio, m_gameplayAudio, m_frontendAudio;
    bool m_bootLoopWanted = false;  // until other music is asked for

    int m_currentFrontendVariant = 0;
    bool m_frontEndPreviouslyEntered = false;
    bool m_frontendMusicPlayed = false;
    // While the front end's music is staged. The music controller holds the token for as long as it means to call back.
    struct FrontendMusicWait {
        std::weak_ptr<void> token;
        float waited = 0;
    };
    std::optional<FrontendMusicWait> m_frontendMusicWait;
    float m_prevFrontendSFXVolume = 0;
    float m_targetFrontendSFXVolume = 0;
    bool m_fullScreenDialogActive = false;
    bool m_3dScreenActive = false;
    std::string m_frontendUnitAudioGachaReveal;  // waits for the unit's stage; empty: nothing does

    DirectedBattleSound m_battleSound{*this};
    int m_currentBattleVariant = 0;
    int m_currentEntranceVOCount = 0;  // matches until a pair's lines are loaded again
    std::string m_currentActionMusicClipID;
    bool m_isLoadingGameplayAudio = false;
    bool m_gameplayAudioGivenUp = false;
    float m_gameplayLoadTimer = c_maxGameplayAudioLoadTime;
    float m_scoreChangedTimer = 0;
    float m_targetReplayPitch = 1;
    engine::Ref<engine::SceneObject> m_victoryCheerObject;
    QM::Listening m_listening;
};
