#include <algorithm>

#include "game/audio/music/music_controller.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/reactions/audio_director.h"
#include "game/player/catalogue/card_catalogue.h"
#include "game/player/catalogue/unit_definition.h"

namespace {

constexpr const char* c_upgradePrefix = "UI_Upgrade_";

}  // namespace

// --- Screens and dialogs

void AudioDirector::UpdateFrontendSFXVolParameter(float volume) {
    m_prevFrontendSFXVolume = std::exchange(m_targetFrontendSFXVolume, volume);
}

void AudioDirector::AimFrontendSFXByScreen() {
    UpdateFrontendSFXVolParameter(m_3dScreenActive ? m_parameters->FrontendSFXDefaultVol : c_lowerVolumeLimit);
}

// --- Chests

void AudioDirector::StageGachaLoop(const std::string& musicID, float barSync) {
    MusicController::Instance()->StageLoop("Gacha", musicID, barSync, true, MusicController::LayerStageBehaviour::Stop,
                                           "Transition_Gacha");
}

void AudioDirector::OnGachaSequenceStarted(const Gacha3DOpeningSetup* setup) {
    const float wait = setup ? setup->OpeningWait : 0;
    StageGachaLoop(m_parameters->GachaSequenceStartMusic,
                   MusicController::Instance()->GetBarSyncFromTimeRemaining(wait));
    AudioController::Play(m_parameters->GachaSequenceStartSound, 1.0f, wait);
}

const GachaRewardAudioParameters* AudioDirector::FindGachaAudio(GachaTapSequence::RewardType rewardType,
                                                                const std::string& unitId,
                                                                std::optional<CurrencyType> currencyType) const {
    using enum GachaTapSequence::RewardType;
    const UnitDefinition* const unit = rewardType == Unit ? CardCatalogue::Get().FindDefinition(unitId) : nullptr;
    for (const GachaRewardAudioParameters& entry : m_parameters->GachaRewardParams) {
        if (entry.RewardType != rewardType) continue;
        if (rewardType == Currency && entry.CurrencyType != currencyType) continue;
        if (rewardType == Unit) {
            if (!unit) return nullptr;
            const int rarity = unit->IsGeneral() ? entry.c_generalRarity : unit->Rarity();
            if (entry.Rarity != rarity) continue;
        }
        return &entry;
    }
    return nullptr;
}

void AudioDirector::PlayGachaSequenceStepAudio(GachaTapSequence::RewardType rewardType, const std::string& unitId,
                                               std::optional<CurrencyType> currencyType) {
    if (rewardType == GachaTapSequence::RewardType::None) return;
    if (const GachaRewardAudioParameters* const audio = FindGachaAudio(rewardType, unitId, currencyType)) {
        if (!audio->MusicID.empty()) StageGachaLoop(audio->MusicID, 0.25f);
        AudioController::Play(audio->RevealSoundID);
    }
    if (rewardType == GachaTapSequence::RewardType::NewUnit) {
        m_frontendUnitAudioGachaReveal = unitId + m_parameters->GachaUnitRevealSuffix;
    }
}

void AudioDirector::OnCharacterStageLoaded(UnitContainerFrontEnd*) {
    AudioController::Play(std::exchange(m_frontendUnitAudioGachaReveal, {}), 1.0f, 0.1f);
}

void AudioDirector::OnGachaSequenceEnded() {
    AudioController::Play(m_parameters->GachaSummarySound);
    MusicController& music = *MusicController::Instance();
    music.StageOneShot(m_parameters->MotifMusicLayerID, m_parameters->GachaMusicSting, 0.5f);
    music.StageSequence(m_parameters->FrontendMusicSequence, 0.5f, true, MusicController::LayerStageBehaviour::Stop);
}

// --- Cards, matchmaking, purchases

void AudioDirector::OnPlayUpgradeAnimation(UpgradeMethod method) {
    if (method != UpgradeMethod::Unset) AudioController::Play(c_upgradePrefix + std::string(engine::EnumName(method)));
}

void AudioDirector::PlayMatchmakingSearchAudio() {
    AudioController::Play(m_parameters->MatchmakingSearch);
}

void AudioDirector::PlayMatchmakingCancelAudio() {
    AudioController::Play(m_parameters->MatchmakingCancel);
}

void AudioDirector::PlayMatchmakingResultAudio(bool success) {
    AudioController::Play(success ? m_parameters->MatchmakingSuccess : m_parameters->MatchmakingFailure);
}

void AudioDirector::PlayPurchaseCompleteAudio(const std::string& storeId, bool success) {
    if (!success) return void(AudioController::Play(m_parameters->StoreUnsuccessful));
    const std::string own = m_parameters->StoreIDPrefix + storeId;
    AudioController::Play(AudioController::IsValidAudioID(own) ? own : m_parameters->StorePurchaseDefault);
}
