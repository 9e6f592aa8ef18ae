#include "game/meta/quests/ui/page/quest_comet_panel.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/core/text/text.h"
#include "game/core/utilities/extension_methods.h"
#include "game/frontend/shell/ui_scene.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/meta/quests/ui/progress/goal_bar.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/purchases/purchase_provider.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/player_manager.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/standard_dialogs/server.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/parts.h"

namespace {

struct Quests_AdvanceCometCycleRequest : BaseRequest {
    Quests_AdvanceCometCycleRequest() : BaseRequest("Quests_AdvanceCometCycle") {}
};

struct AdvancedCometCycle {
    void Fields(RecordFields& field) { field("cycledCometDetail", cycledCometDetail); }

    CycledCometDetail cycledCometDetail;
};

int PriceInQuestPoints(const StoreItem& comet) {
    const std::int64_t price = comet.GetOptionalShardCostAmount(CurrencyType::questPoints);
    return static_cast<int>(std::clamp<std::int64_t>(price, 0, 1'000'000'000));
}

int ShownRealm() {
    const PlayerData& player = PlayerManager::Player();
    const ProgressionSettings* const ladder = PropertyProvider::ProgressionSettings();
    return ladder ? ladder->GetTierForRankPoints(player.VisibleRankPoints(), player.Tier()) : player.Tier();
}

}  // namespace

void QuestCometPanel::Describe(engine::TypeBuilder<QuestCometPanel>& type) {
    type.Class<GoalPanelBase>("QuestCometPanel");
    ENGINE_FIELDS(m_inProgressPanel, m_cometPanel, m_detailPanel, m_claimablePanel, m_realmLabel, m_rewardLabel,
                  m_progressLabel, m_progressBarSlider, m_questClaimButton);
    ENGINE_FIELDS(m_shopComet1Template, m_shopComet3Template, m_shopComet5Template, m_questPointIcon,
                  m_progressBarUpdateDuration, m_audioOnClaim, m_audioOnFull);
    type.Operation("RequestClaimButtonPressed", &QuestCometPanel::RequestClaimButtonPressed);
    type.Operation("OnClickProgressBarForToolip", &QuestCometPanel::OnClickProgressBarForToolip);
    type.Operation("OnClickCometForTooltip", &QuestCometPanel::OnClickCometForTooltip);
}

void QuestCometPanel::OnCreated() {
    m_listening.To(Messages::OnDailyQuestsCometCycleReceived, this, &QuestCometPanel::UpdateState);
    m_listening.To(Messages::OnVirtualGoodsRecievedFromServer, this, &QuestCometPanel::Refresh);
    m_listening.To(Messages::OnDialogOpened, this, &QuestCometPanel::OnDialogOpenedOrClosed);
    m_listening.To(Messages::OnDialogClosed, this, &QuestCometPanel::OnDialogOpenedOrClosed);
}

// Quests may have come before there was this panel.
void QuestCometPanel::OnEnabled() {
    for (const auto& part : {m_inProgressPanel, m_cometPanel, m_detailPanel, m_claimablePanel}) ShowPart(part, false);
    if (m_cycledCometDetail.cometType.empty())
        m_cycledCometDetail = QuestsProvider::Instance()->CurrentCycledCometDetail();
    Refresh();
}

void QuestCometPanel::Refresh() {
    if (!m_cycledCometDetail.cometType.empty()) UpdateState(CycledCometDetail(m_cycledCometDetail));
}

int QuestCometPanel::HeldQuestPoints() const {
    const std::int64_t held = PlayerManager::Player().GetCurrencyCount(CurrencyType::questPoints);
    return static_cast<int>(std::clamp<std::int64_t>(held, 0, m_goalQuestPoints));
}

// --- What it shows

void QuestCometPanel::UpdateState(const CycledCometDetail& cycledCometDetail) {
    m_cycledCometDetail = cycledCometDetail;
    const StoreItemPtr comet = StoreManager::Instance()->GetStoreItem(m_cycledCometDetail.cometType);
    if (!comet) return;
    m_goalQuestPoints = PriceInQuestPoints(*comet);
    if (HeldQuestPoints() < m_goalQuestPoints) {
        m_currentState = ProgressState::InProgress;
    } else {
        m_animateProgressBar = false;
        m_currentlyDisplayedQuestPoints = 0;
        m_currentState = ProgressState::Claimable;
    }
    WriteLabel(m_rewardLabel, comet->GetLocalisedDisplayData().name);
    RefreshPanelUI();
}

void QuestCometPanel::RefreshPanelUI() {
    ShowPart(m_inProgressPanel, m_currentState == ProgressState::InProgress);
    ShowPart(m_claimablePanel, m_currentState == ProgressState::Claimable);
    ShowPart(m_cometPanel, true);
    ShowPart(m_detailPanel, true);
    if (m_currentState == ProgressState::InProgress) UpdateProgressBar();
    SetDisplayedComet();
    WriteLabel(m_realmLabel, QM::Text::GetFormatted("STR_PLAYER_PROFILE_REALM", ShownRealm()));
}

void QuestCometPanel::UpdateProgressBar() {
    const int held = HeldQuestPoints();
    m_animateProgressBar = m_currentlyDisplayedQuestPoints < held;
    m_progressBarAnimationTimer = 0;
    m_startingQuestPoints = m_currentlyDisplayedQuestPoints;
    m_targetDisplayedQuestPoints = held;
    ShowQuestPoints();
}

void QuestCometPanel::ShowQuestPoints() const {
    FillGoalBar(m_progressBarSlider, GoalFraction(m_currentlyDisplayedQuestPoints, m_goalQuestPoints));
    WriteLabel(m_progressLabel, QM::Format("{0} / {1}", m_currentlyDisplayedQuestPoints, m_goalQuestPoints));
}

void QuestCometPanel::OnUpdate() {
    ShowOrHideComet();
    if (!m_animateProgressBar) return;
    m_progressBarAnimationTimer += engine::Clock::DeltaTime();
    const float part = m_progressBarUpdateDuration > 0
                           ? std::min(m_progressBarAnimationTimer / m_progressBarUpdateDuration, 1.0f)
                           : 1.0f;
    m_currentlyDisplayedQuestPoints = static_cast<int>(std::lround(
        std::lerp(static_cast<float>(m_startingQuestPoints), static_cast<float>(m_targetDisplayedQuestPoints), part)));
    ShowQuestPoints();
    m_animateProgressBar = m_currentlyDisplayedQuestPoints < m_targetDisplayedQuestPoints;
}

void QuestCometPanel::SetDisplayedComet() {
    if (std::exchange(m_lastDisplayedCometType, m_cycledCometDetail.cometType) != m_cycledCometDetail.cometType)
        InstantiateComet();
    m_isCometShown = true;
    ShowOrHideComet();
}

void QuestCometPanel::InstantiateComet() {
    const std::string& kind = m_cycledCometDetail.cometType;
    const std::pair<const char*, QM::AssetResource*> models[] = {{"shopComet1", &m_shopComet1Template},
                                                                 {"shopComet3", &m_shopComet3Template},
                                                                 {"shopComet5", &m_shopComet5Template}};
    const auto found = std::ranges::find(models, kind, &std::pair<const char*, QM::AssetResource*>::first);
    const auto* const model = found == std::end(models) ? nullptr : found->second->Load<engine::SceneObject>();
    if (!model) return;
    QM::ExtensionMethods::DestroyChildren(m_cometPanel.Get());
    m_instantiatedComet = engine::Instantiate(*model, m_cometPanel.Get());
    QM::ExtensionMethods::SetLayerRecursively(m_instantiatedComet.Get(), m_cometPanel->Layer());
}

// It would lie over a dialog.
void QuestCometPanel::ShowOrHideComet() const {
    ShowPart(m_instantiatedComet, m_isCometShown && engine::Clock::SinceStartUnscaled() < m_coveredFrom);
}

// One that waits for the server is seen only when that takes long.
void QuestCometPanel::OnDialogOpenedOrClosed(const DialogInstancePtr& /*dialog*/) {
    const UIDialogManager& dialogs = *UIDialogManager::Instance();
    m_coveredFrom = std::numeric_limits<double>::infinity();
    if (dialogs.IsDialogActive()) {
        const auto* const wait =
            dynamic_cast<const DialogDefinition_Server*>(dialogs.CurrentDialog()->BaseDefinition());
        m_coveredFrom = engine::Clock::SinceStartUnscaled() + (wait ? wait->DelayBeforeTweenIn : 0);
    }
    ShowOrHideComet();
}

void QuestCometPanel::OnShowQuestsScreen() {
    Refresh();
    m_isCometShown = true;
    ShowOrHideComet();
}

void QuestCometPanel::OnHideQuestsScreen() {
    m_isCometShown = false;
    ShowOrHideComet();
}

void QuestCometPanel::RefreshProgressOnClaim() {
    if (m_cycledCometDetail.cometType.empty()) return;
    if (HeldQuestPoints() < m_goalQuestPoints) return UpdateProgressBar();
    if (m_currentState == ProgressState::InProgress) AudioController::Play(m_audioOnFull);
    Refresh();
}

// --- Buying it

void QuestCometPanel::RequestClaimButtonPressed() {
    AudioController::Play(m_audioOnClaim);
    RequestClaim(true, -1);
}

bool QuestCometPanel::RequestClaim(bool claimAllRewards, int specficRewardBeingClaimed) {
    if (!GoalPanelBase::RequestClaim(claimAllRewards, specficRewardBeingClaimed)) return false;
    const UICostPtr price = UICost::FromInGameCurrency(CurrencyType::questPoints, m_goalQuestPoints);
    if (!PurchaseProvider::Instance()->StartPurchase(m_cycledCometDetail.cometType, price, {},
                                                     WhileAlive(this, &QuestCometPanel::OnPurchaseCompleted)))
        return true;
    m_questClaimButton->SetInteractable(false);
    m_purchaseInProgressBlockingSpinner.Show("STR_CLAIMING",
                                             {.delay = 1, .backgroundMaxAlpha = 1, .backgroundFadeIn = 1});
    return true;
}

void QuestCometPanel::OnPurchaseCompleted(bool success) {
    m_purchaseInProgressBlockingSpinner.Clear();
    if (success)
        GSRequestTracker::Send(Quests_AdvanceCometCycleRequest(),
                               WhileAlive(this, &QuestCometPanel::OnAdvanceCometCycleResponse));
    QuestsProvider::Instance()->ForceRequestDailyQuests();
    m_questClaimButton->SetInteractable(true);
}

// The next comet itself comes with the quests.
void QuestCometPanel::OnAdvanceCometCycleResponse(const services::BackendAnswer& answer) {
    const auto cycle = answer.HasErrors() ? std::nullopt : ScriptDataOf<AdvancedCometCycle>(answer);
    if (cycle && !cycle->cycledCometDetail.cometType.empty()) Refresh();
}

// --- Explaining it

void QuestCometPanel::OnClickProgressBarForToolip() const {
    if (!CorvaneTooltip::Instance()) return;
    CorvaneTooltip::Instance()->ShowStandardMode(QM::Text::Get("STR_QUEST_POINT_PROGRESS_TOOLTIP_TITLE"),
                                                 QM::Text::Get("STR_TOOLTIP_QUESTPOINTS_2"), m_questPointIcon,
                                                 m_progressBarSlider->ParentRect(), {}, true);
}

void QuestCometPanel::OnClickCometForTooltip() const {
    const StoreItemPtr comet = StoreManager::Instance()->GetStoreItem(m_cycledCometDetail.cometType);
    if (comet) FrontEndUIScene::ShowPackDetailsDialog(comet, nullptr, false);
}
