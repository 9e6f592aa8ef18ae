#include "game/battleview/emotes/panels.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/hud_parts.h"
#include "game/core/messages/messaging.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_services.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/units/kinds/general_unit.h"
#include "game/widgets/parts.h"

void HUDEmotesActivePanel::Describe(engine::TypeBuilder<HUDEmotesActivePanel>& type) {
    type.Class<engine::Component>("HUDEmotesActivePanel");
    ENGINE_FIELDS(m_templateEmoteLocal, m_templateEmoteRemote);
}

void HUDEmotesActivePanel::Init() {
    ShowPart(m_templateEmoteLocal, false);
    ShowPart(m_templateEmoteRemote, false);
    m_emoteAudioObjects.clear();
    m_playerSpamStates.clear();
}

void HUDEmotesActivePanel::ShowEmote(const EmoteData& emote, Player& player) {
    SpamState& spam = m_playerSpamStates[player.PeerId()];
    if (spam.m_isOnCooldown) return;
    spam.m_decayingUsageTimer += SpamState::c_addedTimePerEmote;
    spam.m_isOnCooldown = spam.m_decayingUsageTimer > SpamState::c_overuseThreshold;

    HUDEmoteActive& bubble = player.IsLocalPlayer() ? *m_templateEmoteLocal : *m_templateEmoteRemote;
    bubble.Init(emote, player);
    bubble.BeginShow();
    AudioReference& voice = m_emoteAudioObjects[player.PeerId()];
    const GeneralUnit* const general = player.GetGeneralUnit();
    if (general && !voice.IsPlaying())
        voice.Play(general->UnitId() + "_VO_Emote_" + emote.emoteId, general->EmotePosition());
    Messaging::Dispatch(Messages::OnPlayerTriggeredEmote, &player);
}

bool HUDEmotesActivePanel::IsPlayerOnCooldown(const Player& player) const {
    const auto found = m_playerSpamStates.find(player.PeerId());
    return found != m_playerSpamStates.end() && found->second.m_isOnCooldown;
}

void HUDEmotesActivePanel::OnUpdate() {
    const float seconds = engine::Clock::UnscaledDeltaTime() * GameManager::Instance()->ReplaySpeed();
    for (auto& [peerId, spam] : m_playerSpamStates) {
        spam.m_decayingUsageTimer = std::max(0.0f, spam.m_decayingUsageTimer - seconds);
        if (spam.m_decayingUsageTimer <= 0) spam.m_isOnCooldown = false;
    }
}

void HUDEmotesPickerPanel::Describe(engine::TypeBuilder<HUDEmotesPickerPanel>& type) {
    type.Class<engine::Component>("HUDEmotesPickerPanel");
    type.Operation("OnToggleButtonClicked", &HUDEmotesPickerPanel::OnToggleButtonClicked);
    ENGINE_FIELDS(m_pickableTemplate, m_pickerRoot, m_activePanel, m_toggleButtonImage, m_toggleButtonSpriteOpenSprite,
                  m_toggleButtonSpriteCloseSprite, m_toggleButtonSpriteSpammedSprite,
                  m_toggleButtonSpriteDisabledSprite);
}

void HUDEmotesPickerPanel::Init(std::vector<EmoteData> emotes) {
    std::ranges::stable_sort(emotes, {}, &EmoteData::emoteType);
    for (const EmoteData& emote : emotes) {
        HUDEmotePickable& entry = engine::Instantiate(*m_pickableTemplate, m_pickerRoot.Get());
        entry.Init(emote, *SidePlayer(true));
        entry.SetParentPicker(this);
        entry.BeginShow();
    }
}

bool HUDEmotesPickerPanel::IsOnCooldown() const {
    return SidePlayer(true) && m_activePanel->IsPlayerOnCooldown(*SidePlayer(true));
}

void HUDEmotesPickerPanel::OnToggleButtonClicked() {
    SidePlayer(true)->Deck()->DeselectAll();  // or a selected card would be played here
    if (IsOnCooldown() || LockstepManager::Instance()->PlayerKickedOut() || m_toggled.IsStillTapped()) return;
    m_toggled.Note();
    SetPickerMenuVisibility(!IsOpen());
}

void HUDEmotesPickerPanel::SetPickerMenuVisibility(bool visible) {
    m_pickerRoot->SetActive(visible);
    if (GameManager::Instance()->IsInGameFinishedState() || !HUD::Instance()) return;
    HUD::Instance()->Show(visible ? HUDState::EmotePick : HUDState::InGame);
}

void HUDEmotesPickerPanel::RequestSendEmote(const std::string& emoteId) {
    SidePlayer(true)->Deck()->RequestEmote(emoteId);
    SetPickerMenuVisibility(false);
}

void HUDEmotesPickerPanel::OnUpdate() {
    if (LockstepManager::Instance()->PlayerKickedOut()) {
        if (IsOpen()) SetPickerMenuVisibility(false);  // its button is dead now, and the results lie below it
        return m_toggleButtonImage->SetSprite(m_toggleButtonSpriteDisabledSprite);
    }
    if (IsOpen()) return m_toggleButtonImage->SetSprite(m_toggleButtonSpriteOpenSprite);
    m_toggleButtonImage->SetSprite(IsOnCooldown() ? m_toggleButtonSpriteSpammedSprite
                                                  : m_toggleButtonSpriteCloseSprite);
}
