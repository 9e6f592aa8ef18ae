#include "game/frontend/player/profile_dialog.h"

#include "game/audio/playback/audio_controller.h"
#include "game/core/messages/application_messages.h"
#include "game/frontend/rank/info_widget.h"
#include "game/meta/progression/model/tier_ladder.h"
#include "game/player/model/player_manager.h"

void UIDialog_PlayerProfile::Describe(engine::TypeBuilder<UIDialog_PlayerProfile>& type) {
    type.Class<UIDialog>("UIDialog_PlayerProfile");
    ENGINE_FIELDS(m_audioOnNextTierClicked);
    type.Operation("OnCloseClicked", &UIDialog_PlayerProfile::Close);
    type.Operation("OnNextTierDetailsClicked", &UIDialog_PlayerProfile::OnNextTierDetailsClicked);
}

// A battle may begin while it is open: it would lie over the arena.
void UIDialog_PlayerProfile::OnShow() {
    UIDialog::OnShow();
    m_listening.To(Messages::OnArenaLoadingStart, this, &UIDialog_PlayerProfile::Close);
}

void UIDialog_PlayerProfile::OnNextTierDetailsClicked() {
    Close();
    if (m_audioOnNextTierClicked) AudioController::Play(m_audioOnNextTierClicked->AudioID_Enabled);
    const int tier = RovorodInfoWidget::ShouldDisplayTutorialTier() ? 1 : PlayerManager::Player().ActualTier() + 1;
    TierLadder::Get().HighlightTier(tier, StackInteraction::PushOnto);
}
