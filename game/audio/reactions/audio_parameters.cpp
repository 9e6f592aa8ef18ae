#include "game/audio/reactions/audio_parameters.h"

void GachaRewardAudioParameters::Describe(engine::TypeBuilder<GachaRewardAudioParameters>& type) {
    type.Record("GachaRewardAudioParameters");
    type.Field("RewardType", &GachaRewardAudioParameters::RewardType);
    type.Field("CurrencyType", &GachaRewardAudioParameters::CurrencyType);
    type.Field("Rarity", &GachaRewardAudioParameters::Rarity);
    type.Field("MusicID", &GachaRewardAudioParameters::MusicID);
    type.Field("RevealSoundID", &GachaRewardAudioParameters::RevealSoundID);
}

void AudioParameters::Describe(engine::TypeBuilder<AudioParameters>& type) {
    using Self = AudioParameters;
    type.Class<engine::Asset>("AudioParameters");
    type.Field("IntensityOnHeroSpawn", &Self::IntensityOnHeroSpawn);
    type.Field("IntensityOnSummonSpawn", &Self::IntensityOnSummonSpawn);
    type.Field("IntensityOnHeroAbility", &Self::IntensityOnHeroAbility);
    type.Field("IntensityOnGeneralAbility", &Self::IntensityOnGeneralAbility);
    type.Field("ResourceTickUp", &Self::ResourceTickUp);
    type.Field("ResourceFull", &Self::ResourceFull);
    type.Field("Overtime", &Self::Overtime);
    type.Field("BattleWin", &Self::BattleWin);
    type.Field("BattleLoss", &Self::BattleLoss);
    type.Field("BattleTie", &Self::BattleTie);
    type.Field("Ambience", &Self::Ambience);
    type.Field("CardSelected", &Self::CardSelected);
    type.Field("CardDeselected", &Self::CardDeselected);
    type.Field("CardPlayingLoop", &Self::CardPlayingLoop);
    type.Field("CardPlayedCancelled", &Self::CardPlayedCancelled);
    type.Field("CardPlayedSuccess", &Self::CardPlayedSuccess);
    type.Field("CardPlayedFailed", &Self::CardPlayedFailed);
    type.Field("GeneralAbilityReady", &Self::GeneralAbilityReady);
    type.Field("GeneralAbilityUsedAlly", &Self::GeneralAbilityUsedAlly);
    type.Field("GeneralAbilityUsedEnemy", &Self::GeneralAbilityUsedEnemy);
    type.Field("CapturePointCapture", &Self::CapturePointCapture);
    type.Field("CapturePointLose", &Self::CapturePointLose);
    type.Field("HeroPlayed", &Self::HeroPlayed);
    type.Field("MatchmakingSearch", &Self::MatchmakingSearch);
    type.Field("MatchmakingCancel", &Self::MatchmakingCancel);
    type.Field("MatchmakingSuccess", &Self::MatchmakingSuccess);
    type.Field("MatchmakingFailure", &Self::MatchmakingFailure);
    type.Field("GachaSequenceStartSound", &Self::GachaSequenceStartSound);
    type.Field("GachaSummarySound", &Self::GachaSummarySound);
    type.Field("StorePurchaseDefault", &Self::StorePurchaseDefault);
    type.Field("StoreUnsuccessful", &Self::StoreUnsuccessful);
    type.Field("GachaUnitRevealSuffix", &Self::GachaUnitRevealSuffix);
    type.Field("StoreIDPrefix", &Self::StoreIDPrefix);
    type.Field("GachaRewardParams", &Self::GachaRewardParams);
    type.Field("BaseMusicLayerID", &Self::BaseMusicLayerID);
    type.Field("ActionMusicLayerID", &Self::ActionMusicLayerID);
    type.Field("OvertimeMusicLayerID", &Self::OvertimeMusicLayerID);
    type.Field("MotifMusicLayerID", &Self::MotifMusicLayerID);
    type.Field("DefaultBarSync", &Self::DefaultBarSync);
    type.Field("FEMusicBarSync_First", &Self::FEMusicBarSync_First);
    type.Field("FEMusicBarSync_Subsequent", &Self::FEMusicBarSync_Subsequent);
    type.Field("BootMusicClipID", &Self::BootMusicClipID);
    type.Field("LoadingMusicClipID", &Self::LoadingMusicClipID);
    type.Field("ArenaSting", &Self::ArenaSting);
    type.Field("GachaMusicSting", &Self::GachaMusicSting);
    type.Field("GachaSequenceStartMusic", &Self::GachaSequenceStartMusic);
    type.Field("FrontendFirstEnterSequence", &Self::FrontendFirstEnterSequence);
    type.Field("FrontendMusicSequence", &Self::FrontendMusicSequence);
    type.Field("MatchEndMusicSequenceWin", &Self::MatchEndMusicSequenceWin);
    type.Field("MatchEndMusicSequenceTie", &Self::MatchEndMusicSequenceTie);
    type.Field("MatchEndMusicSequenceLoss", &Self::MatchEndMusicSequenceLoss);
    type.Field("GeneralWoundCryInterval", &Self::GeneralWoundCryInterval);
    type.Field("BattleThemeVariantCount", &Self::BattleThemeVariantCount);
    type.Field("FrontendThemeVariantCount", &Self::FrontendThemeVariantCount);
    type.Field("BootMusicStore", &Self::BootMusicStore);
    type.Field("LoadingMusicStore", &Self::LoadingMusicStore);
    type.Field("BattleThemeMusicStoreSuffix", &Self::BattleThemeMusicStoreSuffix);
    type.Field("GameplayMusicStorePrefix", &Self::GameplayMusicStorePrefix);
    type.Field("FrontendThemeMusicStorePrefix", &Self::FrontendThemeMusicStorePrefix);
    type.Field("FrontendAudioControllerPrefix", &Self::FrontendAudioControllerPrefix);
    type.Field("GameplayAudioControllerPrefix", &Self::GameplayAudioControllerPrefix);
    type.Field("GeneralContextualEntranceVOCountRange", &Self::GeneralContextualEntranceVOCountRange);
    type.Field("SFXMixer", &Self::SFXMixer);
    type.Field("FrontendSFXMixer", &Self::FrontendSFXMixer);
    type.Field("GameplayPitchParameter", &Self::GameplayPitchParameter);
    type.Field("VOPitchParameter", &Self::VOPitchParameter);
    type.Field("FrontendSFXVolParameter", &Self::FrontendSFXVolParameter);
    type.Field("PlaybackSpeedToPitchCurve", &Self::PlaybackSpeedToPitchCurve);
    type.Field("GameplayPitchLerpSmoothness", &Self::GameplayPitchLerpSmoothness);
    type.Field("FrontendSFXDefaultVol", &Self::FrontendSFXDefaultVol);
    type.Field("FrontendSFXLerpSmoothness", &Self::FrontendSFXLerpSmoothness);
    type.Field("DefaultSnapshot", &Self::DefaultSnapshot);
    type.Field("LoadingSnapshot", &Self::LoadingSnapshot);
    type.Field("CometScreenSnapshot", &Self::CometScreenSnapshot);
    type.Field("UnitDetailsScreenSnapshot", &Self::UnitDetailsScreenSnapshot);
    type.Field("ResultsSnapshot", &Self::ResultsSnapshot);
    type.Field("SnapshotTransitionLength", &Self::SnapshotTransitionLength);
    type.Field("FreezeGamePauseConfig", &Self::FreezeGamePauseConfig);
    type.Field("VictoryCheerTemplate", &Self::VictoryCheerTemplate);
    type.Field("IntensityVolumeMixerParameter", &Self::IntensityVolumeMixerParameter);
    type.Field("PortalCapturedPlayerClipID", &Self::PortalCapturedPlayerClipID);
    type.Field("PortalCapturedEnemyClipID", &Self::PortalCapturedEnemyClipID);
    type.Field("VictoryPointWon", &Self::VictoryPointWon);
    type.Field("VictoryPointLost", &Self::VictoryPointLost);
    type.Field("VOPortalCapturedSuffix", &Self::VOPortalCapturedSuffix);
    type.Field("GachaFrontendEntryPrefix", &Self::GachaFrontendEntryPrefix);
    type.Field("RiftdoorMusicLayerID", &Self::RiftdoorMusicLayerID);
}

void AudioParameters_DeckScreen::Describe(engine::TypeBuilder<AudioParameters_DeckScreen>& type) {
    using Self = AudioParameters_DeckScreen;
    type.Class<engine::Asset>("AudioParameters_DeckScreen");
    type.Field("AudioID_InspectingStart", &Self::AudioID_InspectingStart);
    type.Field("AudioID_InspectingStop", &Self::AudioID_InspectingStop);
    type.Field("AudioID_CardDetails", &Self::AudioID_CardDetails);
    type.Field("AudioID_CardEquipPrep", &Self::AudioID_CardEquipPrep);
    type.Field("AudioID_CycleDeck", &Self::AudioID_CycleDeck);
    type.Field("AudioID_ClearDeck", &Self::AudioID_ClearDeck);
    type.Field("AudioID_CardQuickDrag", &Self::AudioID_CardQuickDrag);
    type.Field("AudioID_CardEquipConfirm", &Self::AudioID_CardEquipConfirm);
    type.Field("AudioID_CardEquipCancel", &Self::AudioID_CardEquipCancel);
}

void AudioControllerParameters::Describe(engine::TypeBuilder<AudioControllerParameters>& type) {
    type.Class<engine::Asset>("AudioControllerParameters");
    type.Field("AudioControllerSuffix", &AudioControllerParameters::AudioControllerSuffix);
    type.Field("GameplayAudioController", &AudioControllerParameters::GameplayAudioController);
}
