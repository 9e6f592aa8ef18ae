#pragma once

#include <string>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/rect_transform.h"
#include "game/meta/chests/model/slots/slot_requests.h"
#include "game/meta/chests/records/chest_slots.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweener_group.h"
#include "game/widgets/currency/timers/front_end_timer.h"

// How far the chest of one match-win slot is, beside its comet on the stage: here it is hurried with gems or an advert.
class CometOverviewPanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometOverviewPanel>& type);

    void Set(int slotIndex);
    void OnGetNowClicked();
    bool AttemptShowAdvertDialog();  // once for each chest; whether it was offered

    std::string StatusStringID() const;
    std::string GetNowLabel() const;

    void OnEnabled() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

private:
    static constexpr int c_minimumAdvertUnlockTime = MatchWinGachaBox::c_minimumAdvertUnlockTime;

    const MatchWinGachaBox* GachaBox() const;      // none for an empty slot
    const MatchWinGachaBox* UnlockingBox() const;  // none unless it unlocks now
    const MatchWinGachaBox* ReducibleBox() const;  // none unless an advert still pays
    void SetInteractive(bool interactive);
    void Refresh();
    void OnTimerRequestsRefresh();
    void OnRushed(SlotAnswer answer);
    void PlayTimeDifferenceEffect();
    void ShowTimeDifference(bool shown);

    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<FrontEndTimer> m_frontEndTimer;
    engine::Ref<engine::Transform> m_worldAttachPoint;
    engine::Vec3 m_worldAttachOffset;
    engine::Ref<engine::SceneObject> m_getNowButton;
    engine::Ref<TweenerGroup> m_timeReducedTween;
    engine::Ref<UIText> m_timeOldText, m_timeDifferenceText;
    engine::Ref<Tweener> m_timeDifferenceTweener;

    int m_slotIndex = -1;
    bool m_requestPending = false;
    bool m_hasShownAdvertDialog = false;
    bool m_advertWasSuccessful = false;  // the last answer is to one
    engine::Event<>::Token m_onRefresh = 0;
};
