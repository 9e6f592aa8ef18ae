#pragma once

#include <string>
#include <vector>

#include "engine/canvas/text_label.h"
#include "engine/shown/motion/clip_player.h"
#include "engine/types/event.h"
#include "game/core/messages/listening.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/screens/show_request.h"
#include "game/widgets/currency/timers/front_end_timer.h"

class BaseScreen;

// One kind of thing that home advertises. It finds its content itself; HomeBillboardSelector decides when it is seen.
// Its clips call OnSlideIn and OnSlideOutFinish.
class HomeBillboard : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HomeBillboard>& type);
    static constexpr const char* c_slideInAnimation = "BillboardSlideIn";
    static constexpr const char* c_slideOutAnimation = "BillboardSlideOut";

    bool IsReady();  // its feature has had a first answer, good or bad
    virtual bool IsShowingSomething() const = 0;
    virtual bool TryDisplayContent() = 0;  // false: there is nothing to show
    virtual void RefreshCountdownTimer() = 0;
    virtual void ClearAppearance() { ToggleContentVisible(false); }
    virtual void OnClicked() = 0;

    bool Visible() const { return m_visible; }
    void SlideIn();
    void SlideOut(bool immediate);
    void ToggleContentVisible(bool contentVisible);
    void OnSlideIn();
    void OnSlideOutFinish();

    engine::Event<> OnRefreshRequired;

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    virtual bool HasFirstAnswer() const = 0;
    void RefreshDataAndDisplay() { OnRefreshRequired.Raise(); }
    void RefreshAfter(const std::string& /*what*/) { RefreshDataAndDisplay(); }
    void ShowBannerTitle(const std::string& text);  // an empty one hides it
    void ShowItemTitle(const std::string& text);
    void CountDownTo(std::optional<QM::DateTime> end, const std::string& description = {});  // none: no countdown
    static void ShowStore(const std::string& sectionId);

    QM::Listening m_listening;  // while it is enabled

    engine::Ref<engine::SceneObject> m_contentRoot;
    engine::Ref<engine::TextLabel> m_bannerTitleText;
    engine::Ref<engine::SceneObject> m_bannerTitleShadow;
    engine::Ref<engine::TextLabel> m_itemTitleText;
    engine::Ref<engine::SceneObject> m_itemTitleShadow;
    engine::Ref<FrontEndTimer> m_timer;
    engine::Ref<engine::TextLabel> m_timerDescription;

private:
    void HandleTierChange(int /*newTier*/) { RefreshDataAndDisplay(); }

    engine::Ref<engine::Graphic> m_raycastTarget;
    engine::Ref<UIButton_Cor> m_button;
    engine::Ref<engine::ClipPlayer> m_animation;

    bool m_visible = false;
    bool m_isReady = false;
    engine::Event<>::Token m_timerFinished = 0;
};

// Shows the billboard that goes before all others while it has something, and else the others in turn.
class HomeBillboardSelector : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HomeBillboardSelector>& type);

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;

private:
    void OnScreenShown(BaseScreen* screen);
    void OnScreenHidden(BaseScreen* screen);
    void OnBillboardStateChanged() { m_billboardSwapTimer = 0; }
    bool RefreshBillboards();  // false: none has anything to show
    bool ShowNextBillboard();
    void ClearCyclingBillboards(bool immediate);

    engine::Ref<HomeBillboard> m_priorityBillboard;
    std::vector<engine::Ref<HomeBillboard>> m_cyclableBillboards;
    float m_billboardCycleTime = 10;  // seconds

    int m_currentActiveBillboardIndex = -1;
    float m_billboardSwapTimer = 0;
    float m_roomEnds = 0;
    bool m_cycling = false;
};
