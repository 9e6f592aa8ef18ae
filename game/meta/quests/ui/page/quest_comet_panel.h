#pragma once

#include <limits>
#include <string>

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/sprite.h"
#include "game/audio/playback/audio_id.h"
#include "game/core/messages/listening.h"
#include "game/core/messages/screen_messages.h"
#include "game/core/services/asset_resource.h"
#include "game/meta/quests/ui/progress/goal_panel_base.h"
#include "game/online/session/blocking_spinner.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/parts.h"
#include "services/backend/messages.h"

// The comet that quest points buy: how many are still missing and, once they are there, the button that opens it.
class QuestCometPanel : public GoalPanelBase {
public:
    static void Describe(engine::TypeBuilder<QuestCometPanel>& type);

    void UpdateState(const CycledCometDetail& cycledCometDetail);
    void RefreshProgressOnClaim();  // quest points have arrived
    void RequestClaimButtonPressed();
    bool RequestClaim(bool claimAllRewards, int specficRewardBeingClaimed) override;
    void OnClickProgressBarForToolip() const;
    void OnClickCometForTooltip() const;
    void OnShowQuestsScreen();
    void OnHideQuestsScreen();  // until the page or a comet's news shows the model again

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDestroyed() override { m_purchaseInProgressBlockingSpinner.Clear(); }

private:
    void OnDialogOpenedOrClosed(const DialogInstancePtr& dialog);
    void Refresh();
    void RefreshPanelUI();
    void UpdateProgressBar();
    void ShowQuestPoints() const;
    void SetDisplayedComet();
    void InstantiateComet();
    void ShowOrHideComet() const;
    int HeldQuestPoints() const;
    void OnPurchaseCompleted(bool success);
    void OnAdvanceCometCycleResponse(const services::BackendAnswer& answer);

    engine::Ref<engine::SceneObject> m_inProgressPanel, m_cometPanel, m_detailPanel, m_claimablePanel;
    engine::Ref<UIText> m_realmLabel, m_rewardLabel, m_progressLabel;
    engine::Ref<engine::RectTransform> m_progressBarSlider;
    engine::Ref<UIButton_Cor> m_questClaimButton;
    QM::AssetResource m_shopComet1Template, m_shopComet3Template, m_shopComet5Template;  // of the bundle of chests
    engine::Ref<engine::Sprite> m_questPointIcon;
    float m_progressBarUpdateDuration = 0.8f;  // seconds
    AudioID m_audioOnClaim, m_audioOnFull;

    CycledCometDetail m_cycledCometDetail;
    int m_startingQuestPoints = 0, m_currentlyDisplayedQuestPoints = 0, m_targetDisplayedQuestPoints = 0;
    int m_goalQuestPoints = 0;
    float m_progressBarAnimationTimer = 0;
    bool m_animateProgressBar = false;
    std::string m_lastDisplayedCometType;
    engine::Ref<engine::SceneObject> m_instantiatedComet;
    bool m_isCometShown = false;
    double m_coveredFrom = std::numeric_limits<double>::infinity();  // then a dialog is seen
    BlockingSpinner m_purchaseInProgressBlockingSpinner;
    QM::Listening m_listening;
};
