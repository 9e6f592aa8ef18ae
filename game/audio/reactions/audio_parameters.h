/*
 * Holds the tunable data of the game's audio: ids of sounds and music, layer names, bar grids,
 * mixer settings and references to assets. The code that reacts to events reads its values from
 * here, so sounds can be exchanged without touching that code. Defaults stand beside most fields,
 * while references to assets and the ids of the deck screen start out unset. Several strings are
 * only parts of a longer id, and changing one of them changes every id that is built from it.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/shown/motion/curve.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/audio/music/music_ids.h"
#include "game/core/utilities/ranges.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/player/catalogue/currency_type.h"

// The music and the sound of one kind of step in the opening of a chest.
struct GachaRewardAudioParameters {
    // Shared by all entries and fixed in code, so it can't be set in the asset.
    static constexpr int c_generalRarity = 4;

    static void Describe(engine::TypeBuilder<GachaRewardAudioParameters>& type);

    // Says which step the entry is for. Two of the members below bear the name of their own type,
    // and the leading `::` is what still reaches the type there.
    GachaRewardStepType RewardType = GachaRewardStepType::None;
    ::CurrencyType CurrencyType = ::CurrencyType::softCurrency;  // counts for currencies
    int Rarity = 0;                                              // counts for units
    ::MusicID MusicID;
    // Separate from the music, so one step can have both.
    AudioID RevealSoundID;
};

// Every id that the AudioDirector plays, stages or loads, and its few numbers.
class AudioParameters : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<AudioParameters>& type);

    // --- What each event adds to the volume of the action layer
    float IntensityOnHeroSpawn = 20;
    // Also what a spell adds when it is played.
    float IntensityOnSummonSpawn = 20;
    // The smallest of the four. With the defaults it takes two hero abilities to add as much as
    // one hero's arrival.
    float IntensityOnHeroAbility = 10;
    // Also used when an ability starts without a unit being given.
    float IntensityOnGeneralAbility = 30;

    // --- Sounds of the battle
    AudioID ResourceTickUp = "Resource_TickUp";
    // Takes the place of the tick in the moment the bar is full; the two are not played together.
    AudioID ResourceFull = "Resource_Full";
    // Played at once, next to the overtime loop that is staged on the music's own grid.
    AudioID Overtime = "Gameplay_Overtime";
    AudioID BattleWin = "Gameplay_BattleWin";
    AudioID BattleLoss = "Gameplay_BattleLoss";
    AudioID BattleTie = "Gameplay_BattleTie";
    // Started with the match and stopped before the closing music is staged.
    AudioID Ambience = "Ambience";
    AudioID CardSelected = "Gameplay_CardSelected";
    AudioID CardDeselected = "Gameplay_CardDeselected";
    // A loop, so whoever starts it must keep the sound and stop it. DirectedBattleSound does so
    // for card placement.
    AudioID CardPlayingLoop = "Gameplay_CardPlaying_Loop";
    AudioID CardPlayedCancelled = "Gameplay_CardPlayed_Cancelled";
    AudioID CardPlayedSuccess = "Gameplay_CardPlayed_Success";
    AudioID CardPlayedFailed = "Gameplay_CardPlayed_Failed";
    AudioID GeneralAbilityReady = "General_Ability_Ready";
    AudioID GeneralAbilityUsedAlly = "General_Ability_Used_Ally";
    AudioID GeneralAbilityUsedEnemy = "General_Ability_Used_Enemy";
    // Heard when the local player becomes the owner. The next id is for any other owner, and a
    // point without an owner uses neither.
    AudioID CapturePointCapture = "Gameplay_Riftdoor_Capture_Ally";
    AudioID CapturePointLose = "Gameplay_Riftdoor_Capture_Enemy";
    // Comes on top of the intensity that a hero's arrival adds. Summons and spells raise the music
    // without a sound of this kind.
    AudioID HeroPlayed = "Gameplay_Hero_Played";

    // --- Sounds of the front end
    AudioID MatchmakingSearch = "UI_BattleSearch";
    AudioID MatchmakingCancel = "UI_Back";
    AudioID MatchmakingSuccess = "UI_BattleStart";
    AudioID MatchmakingFailure = "UI_Error";
    AudioID GachaSequenceStartSound = "Meta_Comet_Ready";
    AudioID GachaSummarySound = "Meta_Comet_Summary";
    AudioID StorePurchaseDefault = "Purchase_Default";
    AudioID StoreUnsuccessful = "Purchase_Unsuccessful";
    std::string GachaUnitRevealSuffix = "_GachaReveal";
    std::string StoreIDPrefix = "Purchase_";
    std::vector<GachaRewardAudioParameters> GachaRewardParams;  // of two for the same step the first counts

    // --- Music. The grids are in bars
    MusicLayerID BaseMusicLayerID = "Base";
    // Names the layer and also ends the id of its battle loop, as do the base and overtime names.
    // Renaming one of them calls for clips that are renamed alike.
    MusicLayerID ActionMusicLayerID = "Action";
    MusicLayerID OvertimeMusicLayerID = "Overtime";
    // For stings over the loops. These bring a full id of their own, so this name is never part of
    // a clip's id.
    MusicLayerID MotifMusicLayerID = "Motif";
    // Half a bar. Score stings and the closing sequences use it, while the start of the match and
    // overtime state their grids in code.
    float DefaultBarSync = 0.5f;
    float FEMusicBarSync_First = 1;
    float FEMusicBarSync_Subsequent = 0.5f;
    MusicID BootMusicClipID = "Loop_Boot";
    MusicID LoadingMusicClipID = "Loading";
    // Staged once together with the base loop as the match starts.
    MusicID ArenaSting = "Arena_Sting";
    MusicID GachaMusicSting = "Sting_Gacha";
    MusicID GachaSequenceStartMusic = "Loop_Gacha_Seq1";
    MusicSequenceID FrontendFirstEnterSequence = "Frontend_Intro";
    MusicSequenceID FrontendMusicSequence = "MusicSequence_Frontend_1";
    // Which of the three is staged depends on the winner: none means the tie, the local player the
    // win and anyone else the loss.
    MusicSequenceID MatchEndMusicSequenceWin = "Win";
    MusicSequenceID MatchEndMusicSequenceTie = "Tie";
    MusicSequenceID MatchEndMusicSequenceLoss = "Loss";
    // Changes within this time are dropped and not saved up. If the score changes twice within 0.1
    // seconds, only the first is heard.
    float GeneralWoundCryInterval = 0.2f;  // seconds between two stingers

    // --- Stores and controllers. A theme's store is its word, "_" and the variant
    int BattleThemeVariantCount = 2;
    int FrontendThemeVariantCount = 2;
    QM::AssetResource BootMusicStore;
    QM::AssetResource LoadingMusicStore;
    // Also the word inside each battle loop's id, so stores and clips must agree on it.
    std::string BattleThemeMusicStoreSuffix = "Battle";
    std::string GameplayMusicStorePrefix = "Gameplay";
    std::string FrontendThemeMusicStorePrefix = "Frontend";
    std::string FrontendAudioControllerPrefix = "frontend";
    std::string GameplayAudioControllerPrefix = "gameplay";
    QM::IntRange GeneralContextualEntranceVOCountRange;  // matches between two with a pair's own lines

    // --- Mixers and snapshots
    engine::Ref<engine::AudioMixer> SFXMixer;
    engine::Ref<engine::AudioMixer> FrontendSFXMixer;
    std::string GameplayPitchParameter = "GameplayPitch";
    std::string VOPitchParameter = "VOPitch";
    std::string FrontendSFXVolParameter = "FrontendSFXVol";
    // Runs from a pitch of 1 at normal speed to 3 at 32 times the speed. It rises far more slowly
    // than the speed, so fast replays stay bearable to hear.
    engine::Curve PlaybackSpeedToPitchCurve = engine::Curve::Linear(1, 1, 32, 3);
    float GameplayPitchLerpSmoothness = 3;
    float FrontendSFXDefaultVol = 0;
    float FrontendSFXLerpSmoothness = 5;
    // The mix that the start of a match goes back to.
    std::string DefaultSnapshot = "Default";
    std::string LoadingSnapshot = "Loading";
    std::string CometScreenSnapshot = "CometScreen";
    std::string UnitDetailsScreenSnapshot = "UnitDetailsScreen";
    std::string ResultsSnapshot = "Results";
    float SnapshotTransitionLength = 1;
    // May be left empty; freezing the game then pauses no audio through it.
    engine::Ref<AudioCategoryPauseConfig> FreezeGamePauseConfig;
    // May be left empty as well. A copy is made only when the local player wins, and the director
    // keeps that copy until it is destroyed.
    engine::Ref<engine::SceneObject> VictoryCheerTemplate;

    // --- Nothing reads these
    std::string IntensityVolumeMixerParameter;
    // These are still named in Describe, so a field can only be removed in both places together.
    std::string PortalCapturedPlayerClipID;
    std::string PortalCapturedEnemyClipID;
    std::string VictoryPointWon = "Gameplay_VictoryPoint_Won";
    std::string VictoryPointLost = "Gameplay_VictoryPoint_Lost";
    std::string VOPortalCapturedSuffix = "_VO_PortalCaptured";
    std::string GachaFrontendEntryPrefix = "Meta_Comet_Entry_";
    std::string RiftdoorMusicLayerID = "Riftdoor";
};

// The sounds of the deck screen, apart from the rest so that they form an asset of their own. No
// id has a default in code.
class AudioParameters_DeckScreen : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<AudioParameters_DeckScreen>& type);

    AudioID AudioID_InspectingStart;
    AudioID AudioID_InspectingStop;
    AudioID AudioID_CardDetails;
    AudioID AudioID_CardEquipPrep;
    AudioID AudioID_CycleDeck;
    AudioID AudioID_ClearDeck;
    AudioID AudioID_CardQuickDrag;
    AudioID AudioID_CardEquipConfirm;
    AudioID AudioID_CardEquipCancel;
};

class AudioControllerParameters : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<AudioControllerParameters>& type);

    // Begins with the constant that the code shares, and can be changed for each asset.
    std::string AudioControllerSuffix{c_audioControllerSuffix};
    engine::Ref<engine::SceneObject> GameplayAudioController;
};
