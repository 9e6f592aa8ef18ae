/*
 * Sets the front end's mix by what is on screen, and plays the sounds of chests, upgrades,
 * matchmaking and purchases. Screens and full-screen dialogs choose a mixer snapshot or a target
 * volume, and MoveMixers then brings the mixer to that volume. A chest sequence runs from its
 * start over the single steps to its end, where the front end's music is staged again. The reveal
 * of a new unit is held back until its stage has loaded.
 */
#include <algorithm>

#include "game/audio/music/music_controller.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/reactions/audio_director.h"
#include "game/player/catalogue/card_catalogue.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/screens/base_screen.h"

namespace {

constexpr const char* c_upgradePrefix = "UI_Upgrade_";

// The screens lie above this folder, so they are known by the names of their classes.
struct HeardScreen {
    std::string_view className;
    // A pointer to a member keeps the table constant, while the snapshot's name is read from the
    // parameters when the screen is shown.
    std::string AudioParameters::*snapshot = nullptr;  // only the three-dimensional ones have one
};

constexpr HeardScreen c_heardScreens[] = {
    {"HomeScreen", &AudioParameters::DefaultSnapshot},
    {"CometScreen", &AudioParameters::CometScreenSnapshot},
    {"UnitDetailsScreen", &AudioParameters::UnitDetailsScreenSnapshot},
    {"TierProgressionScreen"},
    {"OptionsMenuScreen"},
    {"GlobalLeaderboardScreen"},
    {"EventDetailsScreen"},
    {"DailyLoginRewardsScreen"},
    {"CreditsScreen"},
};

constexpr std::string_view c_fullScreenDialogs[] = {"DialogDefinition_WhatsNew", "DialogDefinition_FullScreenStorePack",
                                                    "DialogDefinition_EmbeddedWebView"};

// Tries the screen's own class first, then its bases, so a derived screen is heard like its
// nearest listed ancestor. Null means no screen or an unlisted one, and the callers then leave the
// mix as it is.
const HeardScreen* HowItIsHeard(const BaseScreen* screen) {
    for (const engine::TypeInfo* type = screen ? &screen->Type() : nullptr; type; type = type->Base()) {
        const auto found = std::ranges::find(c_heardScreens, type->ShortName(), &HeardScreen::className);
        if (found != std::end(c_heardScreens)) return found;
    }
    return nullptr;
}

// An instance keeps its definition as the class of its kind, also when it was made from one derived from that.
bool FillsTheScreen(const DialogInstancePtr& dialog) {
    const DialogDefinition_Base<>* const definition = dialog ? dialog->BaseDefinition() : nullptr;
    return definition && std::ranges::count(c_fullScreenDialogs, definition->ClassName()) > 0;
}

}  // namespace

// --- Screens and dialogs

void AudioDirector::UpdateFrontendSFXVolParameter(float volume) {
    // The inner exchange sets the new target and hands the old one to the previous value. With
    // target A and previous B, a call with C leaves C and A. Only one step back is remembered.
    m_prevFrontendSFXVolume = std::exchange(m_targetFrontendSFXVolume, volume);
}

void AudioDirector::AimFrontendSFXByScreen() {
    UpdateFrontendSFXVolParameter(m_3dScreenActive ? m_parameters->FrontendSFXDefaultVol : c_lowerVolumeLimit);
}

void AudioDirector::OnScreenShowStarted(BaseScreen* screen) {
    const HeardScreen* const heard = HowItIsHeard(screen);
    if (!heard) return;
    m_3dScreenActive = heard->snapshot != nullptr;
    if (m_3dScreenActive) TransitionTo(*m_parameters.*heard->snapshot);
    // Under a full-screen dialog the volume stays down. The flag above is still kept up to date,
    // as OnDialogClosed chooses the volume by it.
    if (!m_fullScreenDialogActive) AimFrontendSFXByScreen();
}

void AudioDirector::OnScreenHideCompleted(BaseScreen* screen) {
    const HeardScreen* const heard = HowItIsHeard(screen);
    if (!heard) return;
    // Returns to the target from before the last change. Under a full-screen dialog this would
    // undo the dialog's lowering, so it is left out.
    if (!m_fullScreenDialogActive) std::swap(m_targetFrontendSFXVolume, m_prevFrontendSFXVolume);
    // Flat screens set no snapshot when shown, so there is none to take back.
    if (!heard->snapshot) return;
    m_3dScreenActive = false;
    TransitionTo(m_parameters->DefaultSnapshot);
}

void AudioDirector::OnDialogOpened(const DialogInstancePtr& dialog) {
    if (!FillsTheScreen(dialog)) return;
    m_fullScreenDialogActive = true;
    UpdateFrontendSFXVolParameter(c_lowerVolumeLimit);
}

void AudioDirector::OnDialogClosed(const DialogInstancePtr& dialog) {
    if (!FillsTheScreen(dialog)) return;
    m_fullScreenDialogActive = false;
    // Worked out anew and not swapped back, because the screen underneath may have changed while
    // the dialog was open.
    AimFrontendSFXByScreen();
}

// --- Chests

void AudioDirector::StageGachaLoop(const std::string& musicID, float barSync) {
    MusicController::Instance()->StageLoop("Gacha", musicID, barSync, true, MusicController::LayerStageBehaviour::Stop,
                                           "Transition_Gacha");
}

void AudioDirector::OnGachaSequenceStarted(const Gacha3DOpeningSetup* setup) {
    // The same wait times both the change of music and the sound. Without a setup it is 0.
    const float wait = setup ? setup->OpeningWait : 0;
    StageGachaLoop(m_parameters->GachaSequenceStartMusic,
                   MusicController::Instance()->GetBarSyncFromTimeRemaining(wait));
    AudioController::Play(m_parameters->GachaSequenceStartSound, 1.0f, wait);
}

const GachaRewardAudioParameters* AudioDirector::FindGachaAudio(GachaRewardStepType rewardType,
                                                                const std::string& unitId,
                                                                std::optional<CurrencyType> currencyType) const {
    using enum GachaRewardStepType;
    const UnitDefinition* const unit = rewardType == Unit ? CardCatalogue::Get().FindDefinition(unitId) : nullptr;
    for (const GachaRewardAudioParameters& entry : m_parameters->GachaRewardParams) {
        if (entry.RewardType != rewardType) continue;
        if (rewardType == Currency && entry.CurrencyType != currencyType) continue;
        if (rewardType == Unit) {
            // No entry for units can match an unknown one, so the search ends here.
            if (!unit) return nullptr;
            // Generals are matched by a constant of their own, whatever rarity their definition
            // has.
            const int rarity = unit->IsGeneral() ? entry.c_generalRarity : unit->Rarity();
            if (entry.Rarity != rarity) continue;
        }
        // The first match wins, so the order of the entries matters where several fit.
        return &entry;
    }
    return nullptr;
}

void AudioDirector::PlayGachaSequenceStepAudio(GachaRewardStepType rewardType, const std::string& unitId,
                                               std::optional<CurrencyType> currencyType) {
    if (rewardType == GachaRewardStepType::None) return;
    if (const GachaRewardAudioParameters* const audio = FindGachaAudio(rewardType, unitId, currencyType)) {
        // A step without music of its own lets the present loop go on.
        if (!audio->MusicID.empty()) StageGachaLoop(audio->MusicID, 0.25f);
        AudioController::Play(audio->RevealSoundID);
    }
    if (rewardType == GachaRewardStepType::NewUnit) {
        // Kept even when no entry was found above. A second new unit before the stage has loaded
        // replaces the first.
        m_frontendUnitAudioGachaReveal = unitId + m_parameters->GachaUnitRevealSuffix;
    }
}

void AudioDirector::OnCharacterStageLoaded(UnitContainerFrontEnd*) {
    // Emptied as it is read, so a reveal is played for one loaded stage only.
    AudioController::Play(std::exchange(m_frontendUnitAudioGachaReveal, {}), 1.0f, 0.1f);
}

void AudioDirector::OnGachaSequenceEnded() {
    AudioController::Play(m_parameters->GachaSummarySound);
    MusicController& music = *MusicController::Instance();
    music.StageOneShot(m_parameters->MotifMusicLayerID, m_parameters->GachaMusicSting, 0.5f);
    // Staged without a callback, unlike in StageFrontendMusicSequence, so this neither starts a
    // wait nor unloads any music.
    music.StageSequence(m_parameters->FrontendMusicSequence, 0.5f, true, MusicController::LayerStageBehaviour::Stop);
}

// --- Cards, matchmaking, purchases

void AudioDirector::OnPlayUpgradeAnimation(UpgradeMethod method) {
    // The member's name completes the sound id, so renaming a member changes which sound is asked
    // for.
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
    // A product can have its own sound: for the store id "pack1", the prefix followed by "pack1"
    // is tried, and the default is used if that id isn't valid.
    AudioController::Play(AudioController::IsValidAudioID(own) ? own : m_parameters->StorePurchaseDefault);
}
