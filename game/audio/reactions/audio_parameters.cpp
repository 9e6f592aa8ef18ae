/*
 * Tells the engine's type builder the name, the kind and the fields of each parameter type, so
 * that the engine can know them by name. The lists repeat the declarations in the header by hand,
 * and a field that is added, renamed or removed there has to be changed here as well. Three of the
 * types are assets of their own, while the reward entry is a plain record that lives inside one of
 * them.
 */
#include "game/audio/reactions/audio_parameters.h"

void GachaRewardAudioParameters::Describe(engine::TypeBuilder<GachaRewardAudioParameters>& type) {
    // A record and not an asset, since its values are held directly in the GachaRewardParams of
    // AudioParameters.
    type.Record("GachaRewardAudioParameters");
    // The rarity constant is missing here because it is static and belongs to no single entry.
    ENGINE_FIELDS(RewardType, CurrencyType, Rarity, MusicID, RevealSoundID);
}

void AudioParameters::Describe(engine::TypeBuilder<AudioParameters>& type) {
    type.Class<engine::Asset>("AudioParameters");
    // Follows the order of the header, which makes the two easy to compare. The fields that the
    // header marks as unread are listed too, so deleting one there without deleting it here would
    // not compile.
    ENGINE_FIELDS(IntensityOnHeroSpawn, IntensityOnSummonSpawn, IntensityOnHeroAbility, IntensityOnGeneralAbility,
                  ResourceTickUp, ResourceFull, Overtime, BattleWin, BattleLoss, BattleTie, Ambience, CardSelected,
                  CardDeselected, CardPlayingLoop, CardPlayedCancelled, CardPlayedSuccess, CardPlayedFailed,
                  GeneralAbilityReady, GeneralAbilityUsedAlly, GeneralAbilityUsedEnemy, CapturePointCapture,
                  CapturePointLose, HeroPlayed, MatchmakingSearch, MatchmakingCancel, MatchmakingSuccess,
                  MatchmakingFailure, GachaSequenceStartSound, GachaSummarySound, StorePurchaseDefault,
                  StoreUnsuccessful, GachaUnitRevealSuffix, StoreIDPrefix, GachaRewardParams, BaseMusicLayerID,
                  ActionMusicLayerID, OvertimeMusicLayerID, MotifMusicLayerID, DefaultBarSync, FEMusicBarSync_First,
                  FEMusicBarSync_Subsequent, BootMusicClipID, LoadingMusicClipID, ArenaSting, GachaMusicSting,
                  GachaSequenceStartMusic, FrontendFirstEnterSequence, FrontendMusicSequence, MatchEndMusicSequenceWin,
                  MatchEndMusicSequenceTie, MatchEndMusicSequenceLoss, GeneralWoundCryInterval, BattleThemeVariantCount,
                  FrontendThemeVariantCount, BootMusicStore, LoadingMusicStore, BattleThemeMusicStoreSuffix,
                  GameplayMusicStorePrefix, FrontendThemeMusicStorePrefix, FrontendAudioControllerPrefix,
                  GameplayAudioControllerPrefix, GeneralContextualEntranceVOCountRange, SFXMixer, FrontendSFXMixer,
                  GameplayPitchParameter, VOPitchParameter, FrontendSFXVolParameter, PlaybackSpeedToPitchCurve,
                  GameplayPitchLerpSmoothness, FrontendSFXDefaultVol, FrontendSFXLerpSmoothness, DefaultSnapshot,
                  LoadingSnapshot, CometScreenSnapshot, UnitDetailsScreenSnapshot, ResultsSnapshot,
                  SnapshotTransitionLength, FreezeGamePauseConfig, VictoryCheerTemplate, IntensityVolumeMixerParameter,
                  PortalCapturedPlayerClipID, PortalCapturedEnemyClipID, VictoryPointWon, VictoryPointLost,
                  VOPortalCapturedSuffix, GachaFrontendEntryPrefix, RiftdoorMusicLayerID);
}

void AudioParameters_DeckScreen::Describe(engine::TypeBuilder<AudioParameters_DeckScreen>& type) {
    type.Class<engine::Asset>("AudioParameters_DeckScreen");
    // All nine ids of the deck screen. None has a default in the header, so their values have to
    // come from the asset.
    ENGINE_FIELDS(AudioID_InspectingStart, AudioID_InspectingStop, AudioID_CardDetails, AudioID_CardEquipPrep,
                  AudioID_CycleDeck, AudioID_ClearDeck, AudioID_CardQuickDrag, AudioID_CardEquipConfirm,
                  AudioID_CardEquipCancel);
}

void AudioControllerParameters::Describe(engine::TypeBuilder<AudioControllerParameters>& type) {
    type.Class<engine::Asset>("AudioControllerParameters");
    // The suffix starts from a shared constant, whereas the controller starts as an empty
    // reference.
    ENGINE_FIELDS(AudioControllerSuffix, GameplayAudioController);
}
