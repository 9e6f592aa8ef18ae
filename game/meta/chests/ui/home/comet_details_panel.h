#pragma once

#include <string>
#include <vector>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/tap_series.h"
#include "engine/time/routine.h"
#include "game/core/components/cached_component.h"
#include "game/frontend/home/home_popup.h"
#include "game/meta/chests/records/chest_slots.h"
#include "game/meta/chests/ui/previews/gacha_rewards_preview.h"
#include "game/online/session/blocking_spinner.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweener_group.h"
#include "game/widgets/currency/timers/front_end_timer.h"

enum class SlotAnswer;

// Opens over the slots for the comet that was tapped: what it can contain, and what the player can do with it now.
class CometDetailsPanel : public QM::CachedComponent, public HomePopup {
public:
    static void Describe(engine::TypeBuilder<CometDetailsPanel>& type);

    // What a tap on the main button does now.
    enum class GachaClaimAction {
        None,
        StartCountdownTimer,
        ClaimNowUsingCurrency,  // without ever having started it
        ClaimNowTimerAtZero,
        CantAffordInstantClaim,
        RushUsingCurrency
    };

    // The panel keeps its place, and points at the slot.
    void Show(int slotIndex, engine::Vec3 position);
    void Hide(bool instant);
    bool IsStillTapped() const { return m_changed.IsStillTapped(); }  // by what has opened or closed it
    int ShownSlotIndex() const { return m_shownSlotIndex; }           // -1 until the first
    bool IsShowing() const { return m_isShowing; }
    bool CloseIfOpen() override;
    void RefreshUI(bool showNewBoxes);
    void SetPanelPosition(engine::Vec2 position);

    // --- Its buttons
    void OnClicked();
    void OnQueueClicked();
    void OnGoToVIPScreenClicked();

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override { m_claimInProgressBlockingSpinner.Clear(); }
    void OnUpdate() override;

private:
    const MatchWinGachaBox* GachaBox() const;
    engine::Routine DeactivateOnceHidden();
    bool IgnoresClicks() const;
    static GachaClaimAction NextAction(const MatchWinGachaBox& chest);

    void RefreshQueue(const MatchWinGachaBox& chest);
    void ShowActions(const MatchWinGachaBox& chest);

    void StartUnlock();
    void OnUnlockStarted(int slotIndex, SlotAnswer answer);
    void Rush(int price);
    void OnRushed(int slotIndex, SlotAnswer answer);
    void Claim(int slotIndex);
    void SetActionPending(bool pending, bool spinner = false);

    std::string CometName() const;
    std::string CometFullDuration() const;
    std::string CometTimeToOpen() const;  // what is left of it after adverts, shorter
    int CometTier() const;
    std::string GetNowLabel() const;

    engine::Ref<TweenerGroup> m_tweenerGroup;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<FrontEndTimer> m_frontEndTimer;
    engine::Ref<engine::SceneObject> m_liveTimerDisplay, m_staticSkipTimeDisplay;
    engine::Ref<engine::SceneObject> m_pendingUnlockState, m_pendingUnlockRequireSkipState;  // start it; open it now
    engine::Ref<engine::SceneObject> m_alreadyUnlockingDisplay, m_unlockingState;            // only ever switched off
    engine::Ref<GachaRewardsPreview> m_rewardsPreview;
    std::vector<engine::Ref<engine::SceneObject>> m_arrows;  // one for each slot
    engine::Ref<engine::SceneObject> m_shortBackgroundObject, m_defaultBackgroundObject;
    engine::Ref<engine::SceneObject> m_queueState;
    engine::Ref<UIButton_Cor> m_queueButton;
    engine::Ref<UIText> m_queueStateText;
    engine::Ref<engine::SceneObject> m_goToVIPObject;
    std::vector<engine::Ref<UIButton_Cor>> m_buttons;  // none acts while a request runs
    engine::Vec2 m_worldAttachOfs;

    int m_shownSlotIndex = -1;
    bool m_gachaActionPending = false;
    bool m_isShowing = false;
    engine::TapMoment m_changed;
    BlockingSpinner m_claimInProgressBlockingSpinner;
    engine::Event<>::Token m_onRefresh = 0;
};
