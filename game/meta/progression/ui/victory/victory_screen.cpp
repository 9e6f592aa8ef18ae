#include "game/meta/progression/ui/victory/victory_screen.h"

#include <memory>
#include <ranges>

#include "game/audio/playback/audio_controller.h"
#include "game/core/services/season_pass.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/model/victory/claims.h"
#include "game/meta/progression/ui/dialogs/definitions.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/purchases/purchase_provider.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/standard_dialogs/ask.h"
#include "game/widgets/parts.h"

void VictoryRewardProgressionScreen::Describe(engine::TypeBuilder<VictoryRewardProgressionScreen>& type) {
    type.Class<BaseScreen>("VictoryRewardProgressionScreen");
    ENGINE_FIELDS(m_seasonNameText, m_seasonTimer, m_progressCounter, m_vipLabel, m_nonVipLabel, m_vipLock,
                  m_purchaseButton, m_swimLanes, m_scrollRect, m_audioOnVIPComplete, m_audioOnClaimReward);
    type.Operation("DisplayHelpTooltip", &VictoryRewardProgressionScreen::DisplayHelpTooltip);
    type.Operation("OnBuyVipPassClicked", &VictoryRewardProgressionScreen::OnBuyVipPassClicked);
}

// --- Coming and going

void VictoryRewardProgressionScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowStarted(payload, stackInteraction);
    RefreshEntireScreen();
    StartRoutine(ScrollToFirstClaimable());
    const auto* const wanted = payload.As<VictoryRewardProgressionScreenPayload>();
    if (!wanted || !wanted->immediateClaim || !ClaimEarliestAvailableReward()) FadeInFromBlack();
    m_listening.To(Messages::OnGotNewActiveSeason, this, &VictoryRewardProgressionScreen::OnGotNewActiveSeason);
    m_listening.To(Messages::OnVirtualGoodsRecievedFromServer, this,
                   &VictoryRewardProgressionScreen::RefreshEntireScreen);
}

void VictoryRewardProgressionScreen::OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    m_listening.Stop();
    BaseScreen::OnHideStarted(payload, stackInteraction);
}

void VictoryRewardProgressionScreen::OnGotNewActiveSeason(const Season* /*season*/) {
    const auto showAgain = [self = engine::Ref(this)](bool) {
        ScreenManager& screens = *ScreenManager::Instance();
        if (self && screens.CurrentScreen() == self.Get())  // elsewhere nothing would lead back from it
            screens.Show<VictoryRewardProgressionScreen>({}, StackInteraction::Replace);
    };
    Ask({.title = "STR_SEASON_RESET", .body = "STR_SEASONS_NEW_SEASON_TRANSITION_TITLE", .buttons = {Yes("STR_OK")}},
        showAgain);
}

// --- What it shows

void VictoryRewardProgressionScreen::RefreshEntireScreen() {
    const Season* const season = SeasonsProvider::Instance()->GetActiveSeason();
    m_seasonNameText->SetText(season ? season->Name() : std::string());
    if (const std::optional<QM::DateTime> end = season ? season->EndDate() : std::nullopt)
        m_seasonTimer->SetEndTime(*end);
    m_progressCounter->RefreshUI();
    ShowPass();
    m_swimLanes->InitializeSwimLanes(
        PlayerManager::Player().VictoryRewardsSlots(), VictoryRewardsHelper::GetCountOfCompletedRewardsSlots(),
        [self = engine::Ref(this)](int slotIndex, bool vip) {
            if (self) self->OnClaimButtonClicked(slotIndex, vip);
        },
        [self = engine::Ref(this)] {
            if (self) self->RefreshEntireScreen();
        });
}

void VictoryRewardProgressionScreen::ShowPass() {
    const bool isVip = SeasonPass::IsVip();
    ShowPart(m_vipLabel, isVip);
    ShowPart(m_nonVipLabel, !isVip);
    ShowPart(m_vipLock, !isVip);
    m_seasonPassItem = isVip ? nullptr : StoreManager::Instance()->GetStoreItem("vipPass");
    const UICostPtr cost = m_seasonPassItem ? m_seasonPassItem->GetPrimaryCost() : nullptr;
    ShowPart(m_purchaseButton, cost != nullptr);
    if (cost) m_purchaseButton->SetTextManual(cost->PreferredPrice(), cost->FallbackPrice());
}

engine::Routine VictoryRewardProgressionScreen::ScrollToFirstClaimable() {
    co_await engine::NextFrame{};
    const std::vector<VictoryRewardsSlot>& slots = PlayerManager::Player().VictoryRewardsSlots();
    const auto ready = std::ranges::find_if(slots, [](const VictoryRewardsSlot& slot) {
        return slot.VipRewardReadyToClaim() || slot.FreeRewardReadyToClaim();
    });
    const auto place = ready == slots.end() ? 0 : ready - slots.begin();
    m_scrollRect->SetNormalizedPosition(
        engine::Axis::Horizontal, slots.empty() ? 0 : static_cast<float>(place) / static_cast<float>(slots.size()));
}

void VictoryRewardProgressionScreen::DisplayHelpTooltip() {
    DialogDefinition_VictoryRewardsVipPassInfo().EnqueueNow();
}

// --- Claims

bool VictoryRewardProgressionScreen::Claim(int slotIndex, bool vip) {
    const auto onEnded = [self = engine::Ref(this)](bool success, bool opensChest) {
        if (self) self->OnClaimAttachedRewardRequestComplete(success, opensChest);
    };
    return VictoryRewardsClaimAttachedRewardProvider::Instance()->Send(slotIndex, vip, onEnded);
}

void VictoryRewardProgressionScreen::OnClaimButtonClicked(int slotIndex, bool vip) {
    Claim(slotIndex, vip);
}

// The last one that is ready; free rewards go before those of the pass.
bool VictoryRewardProgressionScreen::ClaimEarliestAvailableReward() {
    const std::vector<VictoryRewardsSlot>& slots = PlayerManager::Player().VictoryRewardsSlots();
    for (const bool vip : {false, true}) {
        for (int place = static_cast<int>(slots.size()) - 1; place >= 0; --place) {
            const VictoryRewardsSlot& slot = slots[static_cast<std::size_t>(place)];
            if (vip ? slot.VipRewardReadyToClaim() : slot.FreeRewardReadyToClaim()) return Claim(place, vip);
        }
    }
    return false;
}

void VictoryRewardProgressionScreen::OnClaimAttachedRewardRequestComplete(bool success, bool opensChest) {
    FadeInFromBlack();
    if (!success) return;
    AudioController::Play(m_audioOnClaimReward);
    if (!opensChest) RefreshEntireScreen();  // else when it is shown again
}

// --- The pass

void VictoryRewardProgressionScreen::OnBuyVipPassClicked() {
    if (!m_seasonPassItem) return;
    PurchaseProvider::Instance()->StartPurchase(
        m_seasonPassItem->StoreId(), m_seasonPassItem->GetPrimaryCost(), {},
        WhileAlive(this, &VictoryRewardProgressionScreen::OnBuyVipPassComplete));
}

void VictoryRewardProgressionScreen::OnBuyVipPassComplete(bool success) {
    if (!success) return;
    AudioController::Play(m_audioOnVIPComplete);
    RefreshEntireScreen();
}
