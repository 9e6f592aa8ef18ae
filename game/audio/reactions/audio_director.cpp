/*
 * Takes the game's audio through boot, front end and arena, loading what each phase needs and
 * releasing what it no longer does. Loads sit in awaited slots that OnUpdate polls, and their
 * callbacks stage the music. The front end runs from LoadFrontendAudio over IsFrontendAudioReady
 * to StageFrontendMusicSequence, whose end unloads the other phases' music. Both the front end and
 * the gameplay audio have a time limit, after which the game goes on without them. Mixer values
 * move a step per update towards targets that are set elsewhere in the class.
 */
#include "game/audio/reactions/audio_director.h"

#include "engine/shown/new_asset.h"
#include "game/audio/mix/audio_controller_assistant.h"
#include "game/audio/mix/audio_mixer_manager.h"
#include "game/audio/music/music_controller.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/playback/sound_random.h"
#include "game/core/messages/screen_messages.h"
#include "game/match/arena/capture_point.h"
#include "game/match/flow/match_messages.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/states/fighting/general_ability.h"

namespace {

constexpr const char* c_frontendAudioControllerGroup = "Frontend";

// Goes round the variants: with a count of 3, 0 gives 1 and 2 gives 0. A count of zero or less
// gives 0, which also avoids the division by zero.
int NextVariant(int variant, int count) {
    return count > 0 ? (variant + 1) % count : 0;
}

}  // namespace

void AudioDirector::Describe(engine::TypeBuilder<AudioDirector>& type) {
    type.Class<AudioDirector_QM>("AudioDirector");
    ENGINE_FIELDS(m_parameters, m_actionLayerVolumeDecayer);
}

AudioDirector* AudioDirector::Instance() {
    return dynamic_cast<AudioDirector*>(AudioDirector_QM::Instance().Get());
}

// The handlers are bound to this object, so the listening has to be stopped in OnDestroyed.
void AudioDirector::Listen() {
    m_listening.To(Messages::OnFEStart, this, &AudioDirector::OnFEStart);
    m_listening.To(Messages::OnPlayUpgradeAnimation, this, &AudioDirector::OnPlayUpgradeAnimation);
    m_listening.To(Messages::OnArenaLoadingStart, this, &AudioDirector::OnArenaLoadingStart);
    m_listening.To(Messages::OnArenaLoadingComplete, this, &AudioDirector::OnArenaLoadingComplete);
    m_listening.To(Messages::OnGachaSequenceStarted, this, &AudioDirector::OnGachaSequenceStarted);
    m_listening.To(Messages::OnGachaSequenceEnded, this, &AudioDirector::OnGachaSequenceEnded);
    m_listening.To(Messages::OnCharacterStageLoaded, this, &AudioDirector::OnCharacterStageLoaded);
    m_listening.To(Messages::OnMatchStart, this, &AudioDirector::OnMatchStart);
    m_listening.To(Messages::OnUnitBeginSpawning, this, &AudioDirector::OnUnitBeginSpawning);
    m_listening.To(Messages::OnAbilityStart, this, &AudioDirector::OnAbilityStart);
    m_listening.To(Messages::OnPointOwnershipChange, this, &AudioDirector::OnPointOwnershipChange);
    m_listening.To(Messages::OnResourceCountChange, this, &AudioDirector::OnResourceCountChange);
    m_listening.To(Messages::OnScoreChanged, this, &AudioDirector::OnScoreChanged);
    m_listening.To(Messages::OnOvertimeReached, this, &AudioDirector::OnOvertimeReached);
    m_listening.To(Messages::OnMatchEnded, this, &AudioDirector::OnMatchEnded);
    m_listening.To(Messages::OnGeneralAbilityReady, this, &AudioDirector::OnGeneralAbilityReady);
    m_listening.To(Messages::OnGeneralAbilityUsed, this, &AudioDirector::OnGeneralAbilityUsed);
}

void AudioDirector::OnCreated() {
    AudioDirector_QM::OnCreated();
    // The other methods dereference m_parameters without a check, so there must be one before
    // anything listens.
    if (!m_parameters) m_parameters = engine::NewAsset<AudioParameters>();
    // The bound is at least 1 even without variants. The draw is only a starting point:
    // NextVariant moves on from it before a store is named.
    m_currentBattleVariant = SoundRandom().Range(0, std::max(m_parameters->BattleThemeVariantCount, 1));
    m_currentFrontendVariant = SoundRandom().Range(0, std::max(m_parameters->FrontendThemeVariantCount, 1));
    Listen();
    BattleSound::Set(&m_battleSound);
}

void AudioDirector::OnDestroyed() {
    AudioDirector_QM::OnDestroyed();
    m_listening.Stop();
    // Cleared only if it is still this director's, so that a battle sound set by another stays in
    // place.
    if (&BattleSound::Get() == &m_battleSound) BattleSound::Set(nullptr);
}

void AudioDirector::OnUpdate() {
    AudioDirector_QM::OnUpdate();
    // A store or controller added to the class has to join these lists to be updated.
    for (AwaitedStore* store :
         {&m_bootMusic, &m_frontendMusic, &m_loadingMusic, &m_arenaMusic, &m_gameplayMusic, &m_battleMusic}) {
        store->Update();
    }
    for (AwaitedController* controller : {&m_arenaAudio, &m_gameplayAudio, &m_frontendAudio}) controller->Update();
    AwaitFrontendMusic();

    if (m_scoreChangedTimer > 0) m_scoreChangedTimer -= engine::Clock::DeltaTime();
    // Runs only between LoadGameplayAudio and the answer of IsGameplayAudioReady. At zero that
    // method gives up waiting.
    if (m_isLoadingGameplayAudio && m_gameplayLoadTimer > 0) m_gameplayLoadTimer -= engine::Clock::DeltaTime();
    MoveMixers();
}

// --- The mix

void AudioDirector::MoveMixers() {
    const AudioParameters& with = *m_parameters;
    // The front end comes first: while its audio is ready, the gameplay pitch is left alone.
    // Otherwise IsGameplayAudioReady is asked each frame, and a yes there also resets the load
    // timer.
    if (IsFrontendAudioReady()) {
        if (!with.FrontendSFXMixer) return;
        const float volume = with.FrontendSFXMixer->GetFloat(with.FrontendSFXVolParameter).value_or(0);
        // Approach may return nothing, and then the mixer isn't written to.
        if (const auto next = Approach(volume, m_targetFrontendSFXVolume, with.FrontendSFXLerpSmoothness)) {
            with.FrontendSFXMixer->SetFloat(with.FrontendSFXVolParameter, *next);
        }
    } else if (IsGameplayAudioReady() && with.SFXMixer) {
        const float pitch = with.SFXMixer->GetFloat(with.GameplayPitchParameter).value_or(1);
        if (const auto next = Approach(pitch, m_targetReplayPitch, with.GameplayPitchLerpSmoothness)) {
            with.SFXMixer->SetFloat(with.GameplayPitchParameter, *next);
            // Follows the pitch computed for the effects. Its own present value isn't read.
            with.SFXMixer->SetFloat(with.VOPitchParameter, *next);
        }
    }
}

void AudioDirector::TransitionTo(const std::string& snapshot) {
    AudioMixerManager::Instance()->TransitionToSnapshot(snapshot, m_parameters->SnapshotTransitionLength);
}

// --- What is held loaded

void AudioDirector::Load(AwaitedStore& store, const std::string& prefix) {
    // The earlier store is given back before the new one is requested, even when both have the
    // same prefix.
    Unload(store);
    store.Begin(prefix, MusicController::Instance()->LoadBundledMusicStore(prefix));
}

void AudioDirector::Load(AwaitedController& controller, const std::string& prefix, const std::string& groupID,
                         AwaitedController::OnOver onOver) {
    // Requested before the earlier loader is let go, so that the two can be compared. If the
    // assistant hands out the same loader again, unloading it would take away what was just asked
    // for.
    const auto loader = AudioControllerAssistant::Instance()->LoadBundledAudioController(prefix, groupID);
    AudioControllerLoaderPtr earlier = controller.Clear();
    if (earlier != loader) AudioControllerAssistant::Instance()->UnloadAudioController(earlier);
    controller.Begin(prefix, loader, std::move(onOver));
}

void AudioDirector::Unload(AwaitedStore& store) {
    MusicStoreLoaderPtr loader = store.Clear();
    // The slot is cleared in any case, but the music controller is only called while it exists, as
    // this may run when it is already gone.
    if (loader && MusicController::IsInstanceValid()) MusicController::Instance()->UnloadMusicStore(loader);
}

void AudioDirector::Unload(AwaitedController& controller) {
    AudioControllerLoaderPtr loader = controller.Clear();
    if (AudioControllerAssistant::IsInstanceValid())
        AudioControllerAssistant::Instance()->UnloadAudioController(loader);
}

void AudioDirector::UnloadAllMusicStores() {
    MusicController::Instance()->UnloadAllMusicStores();
    // The controller has dropped the stores itself, so the slots are just emptied and not unloaded
    // one by one.
    m_bootMusic = m_frontendMusic = m_loadingMusic = m_arenaMusic = m_gameplayMusic = m_battleMusic = {};
    // With no wait left, a late callback of the staged sequence does nothing.
    m_frontendMusicWait.reset();
}

// --- Boot

void AudioDirector::OnBootStart() {
    AudioDirector_QM::OnBootStart();
    m_bootLoopWanted = true;
    m_frontendMusicWait.reset();
    const QM::AssetResource& store = m_parameters->BootMusicStore;
    m_bootMusic.Begin(store.AssetName(), MusicController::Instance()->LoadMusicStore(store), [this](bool loaded) {
        // A failed load withdraws the wish. A successful one doesn't renew it, so a loop that
        // other music has overtaken in the meantime stays unstaged.
        m_bootLoopWanted &= loaded;
        StageBootLoop();
    });
    TransitionTo(m_parameters->DefaultSnapshot);
    // Sets the target only. MoveMixers brings the mixer there once the front end's audio is ready.
    UpdateFrontendSFXVolParameter(c_lowerVolumeLimit);
}

void AudioDirector::OnMusicLayersSetupComplete() {
    AudioDirector_QM::OnMusicLayersSetupComplete();
    StageBootLoop();
}

// When the later of the two is there, the layers and the store.
void AudioDirector::StageBootLoop() {
    // The exchange comes last, so the wish is used up only when both are there. If the store is
    // loaded first, this returns with the wish intact and OnMusicLayersSetupComplete tries again.
    // Later calls find it false, so the loop is staged once.
    if (!m_musicLayersSetupComplete || !m_bootMusic.IsLoaded() || !std::exchange(m_bootLoopWanted, false)) return;
    MusicController::Instance()->StageLoop(m_parameters->BaseMusicLayerID, m_parameters->BootMusicClipID,
                                           m_parameters->DefaultBarSync, true,
                                           MusicController::LayerStageBehaviour::Stop);
}

// --- The front end

void AudioDirector::LoadFrontendAudio(std::function<void()> onFrontendAudioControllerLoaded) {
    // Moves on before loading, so successive visits differ where there are several variants: with
    // 3 of them, variant 2 is followed by the store ending in "_0".
    m_currentFrontendVariant = NextVariant(m_currentFrontendVariant, m_parameters->FrontendThemeVariantCount);
    Load(m_frontendMusic, m_parameters->FrontendThemeMusicStorePrefix + "_" + std::to_string(m_currentFrontendVariant));
    Load(m_frontendAudio, m_parameters->FrontendAudioControllerPrefix, c_frontendAudioControllerGroup,
         [this, tell = std::move(onFrontendAudioControllerLoaded)](bool loaded) {
             // Told on failure as well, so a caller that waits for this isn't left hanging.
             if (tell) tell();
             // Else the arena's, which has the same id, might go on in the front end.
             loaded ? void(AudioController::PlayAmbienceSound(m_parameters->Ambience))
                    : AudioController::StopAmbienceSound();
         });
    // HasFrontendMusicPlayed has to answer no until the music of this visit has been staged and
    // played. A wait left from before would turn it to yes by running out, so that goes too.
    m_frontendMusicPlayed = false;
    m_frontendMusicWait.reset();
}

void AudioDirector::StageFrontendMusicSequence() {
    const AudioParameters& with = *m_parameters;
    const bool first = !m_frontEndPreviouslyEntered;
    // After this method returns, the callback holds the only strong reference. When the music
    // controller discards the callback, the token expires and AwaitFrontendMusic notices.
    const auto token = std::make_shared<bool>();
    m_bootLoopWanted = false;
    // Set before staging, so that a callback made during StageSequence would already find its
    // wait.
    m_frontendMusicWait = FrontendMusicWait{token};
    MusicController::Instance()->StageSequence(
        first ? with.FrontendFirstEnterSequence : with.FrontendMusicSequence,
        first ? with.FEMusicBarSync_First : with.FEMusicBarSync_Subsequent, true,
        MusicController::LayerStageBehaviour::Stop, [this, token] {
            // If the sequence is staged twice, the wait holds the second token, and the callback
            // of the first is ignored.
            if (m_frontendMusicWait && m_frontendMusicWait->token.lock() == token) OnFrontendMusicPlayed();
        });
}

void AudioDirector::AwaitFrontendMusic() {
    if (!m_frontendMusicWait) return;
    m_frontendMusicWait->waited += engine::Clock::UnscaledDeltaTime();
    // Goes on waiting only while the callback can still come and the limit isn't reached. Either
    // one failing ends the wait.
    if (!m_frontendMusicWait->token.expired() && m_frontendMusicWait->waited < c_longestAudioWait) return;
    QM::ModuleLog::Get("QM.AudioDirector").Warning("The game goes on without the front end's music");
    // Giving up is handled like success, so whoever polls HasFrontendMusicPlayed can continue.
    OnFrontendMusicPlayed();
}

void AudioDirector::OnFrontendMusicPlayed() {
    m_frontendMusicWait.reset();
    m_frontendMusicPlayed = true;
    // The loading music is still there when its match never began.
    for (AwaitedStore* store : {&m_bootMusic, &m_loadingMusic, &m_arenaMusic, &m_gameplayMusic, &m_battleMusic}) {
        // m_frontendMusic isn't in the list, as it belongs to the phase now beginning. It goes
        // when an arena has finished loading.
        Unload(*store);
    }
    TransitionTo(m_parameters->DefaultSnapshot);
}

void AudioDirector::UnloadFrontEndAudio() {
    Unload(m_frontendAudio);
}

// --- The arena

void AudioDirector::OnArenaLoadingStart() {
    m_frontendMusicWait.reset();  // its end would unload the music for which the match is about to wait
    // A boot store that arrives late must not stage its loop over the loading music.
    m_bootLoopWanted = false;
    const QM::AssetResource& store = m_parameters->LoadingMusicStore;
    m_loadingMusic.Begin(store.AssetName(), MusicController::Instance()->LoadMusicStore(store), [this](bool loaded) {
        // Without the loading music nothing is staged, and the boot music isn't released from
        // here, since that happens in the callback of StageLoop.
        if (!loaded) return;
        MusicController::Instance()->StageLoop(m_parameters->BaseMusicLayerID, m_parameters->LoadingMusicClipID, 0.5f,
                                               true, MusicController::LayerStageBehaviour::Stop, "",
                                               [this] { Unload(m_bootMusic); });
    });
    TransitionToLoadingSnapshot();
    AudioController::StopAmbienceSound();
}

void AudioDirector::LoadGameplayAudio(const std::string& sceneID, const std::string& groupID) {
    // Has to come before the flag is set, because the reset clears it. It also forgets that an
    // earlier match gave up.
    ResetGameplayLoadTimer();
    m_isLoadingGameplayAudio = true;
    m_targetReplayPitch = 1;
    Load(m_arenaAudio, sceneID, groupID);
    Load(m_gameplayAudio, m_parameters->GameplayAudioControllerPrefix, groupID);
}

void AudioDirector::LoadGameplayMusicStore(const std::string& arenaId) {
    // These stores have no timer of their own. The one started by LoadGameplayAudio covers them,
    // as IsGameplayAudioReady asks for all five loads together.
    Load(m_gameplayMusic, m_parameters->GameplayMusicStorePrefix);
    Load(m_arenaMusic, arenaId);
    m_currentBattleVariant = NextVariant(m_currentBattleVariant, m_parameters->BattleThemeVariantCount);
    Load(m_battleMusic, m_parameters->BattleThemeMusicStoreSuffix + "_" + std::to_string(m_currentBattleVariant));
}

// Having given up is remembered: the director asks too, each frame, and must not take the answer from the loader.
bool AudioDirector::IsGameplayAudioReady() {
    const bool loaded = m_arenaAudio.IsLoaded() && m_gameplayAudio.IsLoaded() && m_arenaMusic.IsLoaded() &&
                        m_gameplayMusic.IsLoaded() && m_battleMusic.IsLoaded();
    // Time counts only during a load. Without one, a timer at zero doesn't amount to giving up.
    const bool givenUp = m_gameplayAudioGivenUp || (m_isLoadingGameplayAudio && m_gameplayLoadTimer <= 0);
    if (!loaded && !givenUp) return false;
    ResetGameplayLoadTimer();
    // Written after the reset, which clears it. Say one store is missing when the timer reaches
    // zero: the answer is yes, the timer returns to its full length and loading ends, and only
    // this flag makes the next call say yes again.
    m_gameplayAudioGivenUp = givenUp;
    return true;
}

// Calling this during a load also ends the countdown, so the wait can then end only by everything
// being loaded.
void AudioDirector::ResetGameplayLoadTimer() {
    m_gameplayLoadTimer = c_maxGameplayAudioLoadTime;
    m_isLoadingGameplayAudio = false;
    m_gameplayAudioGivenUp = false;
}

void AudioDirector::OnArenaLoadingComplete() {
    // The front end's audio is held throughout the arena's loading and let go only here.
    Unload(m_frontendAudio);
    Unload(m_frontendMusic);
}

std::vector<AudioControllerLoaderPtr> AudioDirector::LoadGeneralEntranceVO(const std::vector<std::string>& generalIDs,
                                                                           const std::string& groupID) {
    std::vector<AudioControllerLoaderPtr> loaders;
    const auto load = [&](const std::string& prefix) {
        auto loader = AudioControllerAssistant::Instance()->LoadBundledAudioController(prefix, groupID);
        // A prefix without a loader is left out, so the result can be shorter than the list of
        // generals, or empty.
        if (loader) loaders.push_back(std::move(loader));
    };
    if (generalIDs.empty()) return loaders;
    const std::string own = generalIDs[0] + "_" + groupID;
    if (generalIDs.size() == 1) {
        load(own);
    } else if (m_currentEntranceVOCount <= 0) {
        // The pair's lines replace the single ones. If 2 is drawn, the next two matches with a
        // pair load single lines and count down to 0, and the third loads lines for its pair
        // again. A list with one general leaves the count alone.
        load(own + "_" + generalIDs[1]);
        m_currentEntranceVOCount = DrawForSound(m_parameters->GeneralContextualEntranceVOCountRange);
    } else {
        load(own);
        // Two equal generals share one loader. Entries after the second are not looked at.
        if (generalIDs[1] != generalIDs[0]) load(generalIDs[1] + "_" + groupID);
        --m_currentEntranceVOCount;
    }
    // No member keeps these loaders, so unloading them falls to the caller.
    return loaders;
}

void AudioDirector::UnloadGameplayAudio() {
    Unload(m_arenaAudio);
    Unload(m_gameplayAudio);
    // Otherwise the next arena would count as ready before anything had been loaded for it. The
    // music stores are not touched here.
    m_gameplayAudioGivenUp = false;
}
