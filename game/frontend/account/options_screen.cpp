#include "game/frontend/account/options_screen.h"

#include <algorithm>

#include "engine/device/stored_settings.h"
#include "engine/text/letters.h"
#include "engine/window/clipboard.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/core/text/text.h"
#include "game/core/text/unicode.h"
#include "game/frontend/account/credits_screen.h"
#include "game/frontend/whats_new/whats_new_manager.h"
#include "game/online/providers/property_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/online/session/requests_handler.h"
#include "game/platform/performance/performance_manager.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/presence/platforms/social_manager.h"
#include "game/social/presence/presence.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/standard_dialogs/general.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/dialogs/page_dialogs.h"
#include "game/widgets/parts.h"

namespace {

constexpr const char* c_abilityCamerasKey = "GeneralAbilityCamerasEnabled";
constexpr std::size_t c_longestName = 32;
constexpr engine::Color c_copiedGrey{0.5f, 0.5f, 0.5f, 1};

bool AreAbilityCamerasOn() {
    return engine::StoredSettings::GetInt(c_abilityCamerasKey) == 1;
}

std::string WithoutOuterSpaces(const std::string& text) {
    const std::size_t first = text.find_first_not_of(' ');
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(' ') - first + 1);
}

bool IsValidName(const std::string& name) {
    const auto isAllowed = [](char32_t character) { return character == ' ' || engine::IsLetterOrDigit(character); };
    return !name.empty() && QM::Utf16Length(name) <= c_longestName &&
           std::ranges::all_of(engine::CharactersOf(name), isAllowed);
}

bool IsWhatsNewDue() {
    const KillSwitches* const switches = PropertyProvider::KillSwitches();
    return switches && switches->whatsNewEnabled && WhatsNewManager::GetDisplayNewFeatures();
}

bool IsLoggedInOn(SocialPlatform platform) {
    const SocialPlatformController* const controller = SocialManager::GetPlatformController(platform);
    return controller && controller->IsLoggedIn();
}

void Offer(engine::CanvasGroup& button, bool offered) {
    button.SetAlpha(offered ? 1 : 0);
    button.SetInteractable(offered);
    button.SetBlocksRaycasts(offered);
}

}  // namespace

void OptionsMenuScreen::Describe(engine::TypeBuilder<OptionsMenuScreen>& type) {
    using Self = OptionsMenuScreen;
    type.Class<BaseScreen>("OptionsMenuScreen");
    ENGINE_FIELDS(m_musicToggle, m_sfxToggle, m_playerID_UIText, m_batterySaverToggle, m_batterySaverTogglePanel,
                  m_batterySaverInfoText, m_graphicsQualityPanel, m_graphicsQualityInfoText, m_promoCodePanel,
                  m_promoCodeButtonRoot, m_generalAbilityCameraToggle, m_generalAbilityCameraInfoText,
                  m_logoutFacebookButton, m_logoutNativeButton, m_logoutBothButton, m_logoutFacebookCanvasGroup,
                  m_logoutNativeCanvasGroup, m_regionalStoreButton, m_whatsNewButton);
    type.Member("m_playerName", &Self::m_playerName);
    type.Member("m_playerID", &Self::m_playerID);
    type.Member("m_copyID", &Self::m_copyID);
    type.Operation("Trigger_ToggleMusic", &Self::Trigger_ToggleMusic);
    type.Operation("Trigger_ToggleSFX", &Self::Trigger_ToggleSFX);
    type.Operation("Trigger_ToggleBatterySaver", &Self::Trigger_ToggleBatterySaver);
    type.Operation("Trigger_ToggleGeneralAbilityCamera", &Self::Trigger_ToggleGeneralAbilityCamera);
    type.Operation("Trigger_IncGraphicsQuality", &Self::Trigger_IncGraphicsQuality);
    type.Operation("Trigger_DecGraphicsQuality", &Self::Trigger_DecGraphicsQuality);
    type.Operation("OnDisplayNameChanged", &Self::OnDisplayNameChanged);
    type.Operation("CopyPlayerID", &Self::CopyPlayerID);
    type.Operation("OnLogOutClicked", &Self::OnLogOutClicked);
    type.Operation("RequestShowPromoCodePanel", &Self::RequestShowPromoCodePanel);
    type.Operation("RequestHidePromoCodePanel", &Self::RequestHidePromoCodePanel);
    type.Operation("OpenCreditsScreen", &Self::OpenCreditsScreen);
    type.Operation("Trigger_WhatsNew", &Self::Trigger_WhatsNew);
}

// --- Coming and going

void OptionsMenuScreen::OnLoaded(ScreenManager& screenManager) {
    BaseScreen::OnLoaded(screenManager);
    m_fontColor = m_playerID_UIText->GetColor();
    RefreshDisplay();
}

void OptionsMenuScreen::OnEnabled() {
    BaseScreen::OnEnabled();
    m_listening.To(Messages::OnBackEndAccountDetailsUpdated, this, &OptionsMenuScreen::OnAccountDetailsUpdated);
}

void OptionsMenuScreen::OnDisabled() {
    m_listening.Stop();
    BaseScreen::OnDisabled();
}

void OptionsMenuScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowStarted(payload, stackInteraction);
    HidePromoCodePanelAtOnce();
    RefreshDisplay();
    MatchInviteLocks::Add(*this);
}

void OptionsMenuScreen::OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnHideStarted(payload, stackInteraction);
    RequestHidePromoCodePanel();
}

void OptionsMenuScreen::OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnHideCompleted(payload, stackInteraction);
    MatchInviteLocks::Remove(*this);
}

void OptionsMenuScreen::GoBack() {
    if (m_State == State::ShowingPromoCodeOverlay) {
        RequestHidePromoCodePanel();
    } else {
        BaseScreen::GoBack();
    }
    HidePromoCodePanelAtOnce();
    m_playerID_UIText->SetColor(m_fontColor);
    m_copyID = false;
    DataBinding::MarkChanged(*this);
    engine::StoredSettings::Save();
}

// --- The switches

void OptionsMenuScreen::Trigger_ToggleMusic() {
    AudioDirector_QM& audio = *AudioDirector_QM::Instance();
    audio.SetMusicEnabled(!audio.MusicEnabled());
    RefreshAudio();
}

void OptionsMenuScreen::Trigger_ToggleSFX() {
    AudioDirector_QM& audio = *AudioDirector_QM::Instance();
    audio.SetSFXEnabled(!audio.SFXEnabled());
    RefreshAudio();
}

void OptionsMenuScreen::Trigger_ToggleBatterySaver() {
    if (PerformanceManager* const graphics = PerformanceManager::Instance()) {
        graphics->EnableBatterySaver(!graphics->BatterySaverEnabled());
        graphics->ApplyConfigChanges();
    }
    RefreshGraphics();
}

void OptionsMenuScreen::Trigger_ToggleGeneralAbilityCamera() {
    engine::StoredSettings::SetInt(c_abilityCamerasKey, AreAbilityCamerasOn() ? 0 : 1);
    RefreshGeneralAbilityCamera();
}

void OptionsMenuScreen::StepGraphicsQuality(int steps) {
    if (PerformanceManager* const graphics = PerformanceManager::Instance()) {
        graphics->IncGraphicsQualityOverride(steps);
    }
    RefreshGraphics();
}

// --- The account

void OptionsMenuScreen::OnDisplayNameChanged(const std::string& newName) {
    const std::string name = WithoutOuterSpaces(newName);
    if (!IsValidName(name)) return RefreshPlayer();
    m_playerName = name;
    DataBinding::MarkChanged(*this);
    GSRequestsHandler::RenamePlayer(name, [](const services::BackendAnswer&) {
        GameServerBackend::Instance()->RefreshPlayerDetails();
        GuildsProvider::Instance()->RefreshMembers();
    });
}

void OptionsMenuScreen::CopyPlayerID() {
    m_playerID_UIText->SetColor(c_copiedGrey);
    m_copyID = true;
    DataBinding::MarkChanged(*this);
    engine::Clipboard::SetText(m_playerID);
}

void OptionsMenuScreen::OnLogOutClicked() {
    DialogDefinition_General(false, "STR_LOG_OUT_CONFIRM_TITLE", "", "STR_LOG_OUT_CONFIRM_BODY", "STR_NO", "STR_YES",
                             false)
        .EnqueueNow(&OnLogOutConfirmation);
}

void OptionsMenuScreen::OnLogOutConfirmation(const DialogChoice& choice) {
    if (choice != "button1") return;
    GameServerBackend::Instance()->LogOut();
    Messaging::Dispatch(Messages::OnRequestReloadGame, std::string("settings_logout"));
}

// --- What opens from here

void OptionsMenuScreen::RequestShowPromoCodePanel() {
    if (m_State != State::Normal || !m_promoCodePanel) return;
    m_promoCodePanel->TweenPanelIn();
    m_State = State::ShowingPromoCodeOverlay;
}

void OptionsMenuScreen::RequestHidePromoCodePanel() {
    if (m_State != State::ShowingPromoCodeOverlay) return;
    m_promoCodePanel->TweenPanelOut();
    m_State = State::Normal;
}

void OptionsMenuScreen::HidePromoCodePanelAtOnce() {
    if (m_promoCodePanel) m_promoCodePanel->HideAndReset(false);
    m_State = State::Normal;
}

void OptionsMenuScreen::OpenCreditsScreen() {
    if (m_screenManager) m_screenManager->Show<CreditsScreen>();
}

void OptionsMenuScreen::Trigger_WhatsNew() {
    if (!IsWhatsNewDue()) return;
    DialogDefinition_WhatsNew(false).EnqueueNow([self = engine::Ref(this)](const DialogChoice&) {
        if (self) self->RefreshDisplay();
    });
}

// --- What is shown

void OptionsMenuScreen::RefreshDisplay() {
    const PromoCodes* const promoCodes = PropertyProvider::PromoCodes();
    ShowPart(m_promoCodeButtonRoot, promoCodes && promoCodes->showButtonInUI);
    ShowPart(m_regionalStoreButton, QM::Languages::GetCurrentLanguage() == QM::Language::zh_CN);
    ShowPart(m_whatsNewButton, IsWhatsNewDue());
    RefreshPlayer();
    RefreshLogOutButtons();
    RefreshAudio();
    RefreshGraphics();
    RefreshGeneralAbilityCamera();
}

void OptionsMenuScreen::RefreshPlayer() {
    const bool signedIn = GameServerBackend::IsSignedIn();
    m_playerID = signedIn ? "PID: " + GameServerBackend::Instance()->UserId() : "";
    m_playerName = signedIn ? GameServerBackend::Instance()->DisplayName() : "";
    DataBinding::MarkChanged(*this);
}

void OptionsMenuScreen::RefreshLogOutButtons() {
    const bool facebook = IsLoggedInOn(SocialPlatform::FACEBOOK);
    const bool native = IsLoggedInOn(SocialPlatform::NATIVE);
    const bool both = facebook && native;
    ShowPart(m_logoutBothButton, both);
    ShowPart(m_logoutFacebookButton, !both);
    ShowPart(m_logoutNativeButton, !both);
    Offer(*m_logoutFacebookCanvasGroup, facebook);
    Offer(*m_logoutNativeCanvasGroup, native);
}

void OptionsMenuScreen::RefreshAudio() {
    if (!AudioDirector_QM::IsInstanceValid()) return;
    m_musicToggle->SetValue(AudioDirector_QM::Instance()->MusicEnabled());
    m_sfxToggle->SetValue(AudioDirector_QM::Instance()->SFXEnabled());
}

void OptionsMenuScreen::RefreshGraphics() {
    const PerformanceManager* const graphics = PerformanceManager::Instance();
    ShowPart(m_batterySaverTogglePanel, graphics && graphics->SupportsBatterySaver());
    ShowPart(m_graphicsQualityPanel, graphics && graphics->SupportsGraphicsQualityOverride());
    if (!graphics) return;
    m_graphicsQualityInfoText->SetText(graphics->GraphicsQualityOverrideName());
    if (!graphics->SupportsBatterySaver()) return;
    const bool saves = graphics->BatterySaverEnabled();
    m_batterySaverToggle->SetValue(saves);
    m_batterySaverInfoText->SetText(QM::Text::Get(saves ? "STR_BATTERY_SAVER_INFO_ON" : "STR_BATTERY_SAVER_INFO_OFF"));
}

void OptionsMenuScreen::RefreshGeneralAbilityCamera() {
    const bool on = AreAbilityCamerasOn();
    m_generalAbilityCameraToggle->SetValue(on);
    m_generalAbilityCameraInfoText->SetText(
        QM::Text::Get(on ? "STR_MISC_GENERAL_ABILITY_CAMERA_INFO_ON" : "STR_MISC_GENERAL_ABILITY_CAMERA_INFO_OFF"));
}
