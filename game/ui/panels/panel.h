#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/components/cached_component.h"
#include "game/core/messages/messaging.h"
#include "game/ui/tweens/tweener.h"

namespace Messages {
// Each with the panel's id.
inline constexpr QM::Message<std::string> OnFEPanelShown{"OnFEPanelShown"};  // it begins to come in
inline constexpr QM::Message<std::string> OnPanelTransitionInFinish{"OnPanelTransitionInFinish"};
// It has gone, by its tweens or without them. Each panel that was shown tells it once.
inline constexpr QM::Message<std::string> OnPanelTransitionOutFinish{"OnPanelTransitionOutFinish"};
inline constexpr QM::Message<std::string> OnFEPanelClosed{"OnFEPanelClosed"};
}  // namespace Messages

// An object with an id that comes in by playing its tweens, and goes by playing them backwards. A tween that can't play
// counts as finished.
class UIPanel : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<UIPanel>& type);

    enum class PanelState { TweeningIn, Shown, TweeningOut, Hidden };

    const std::string& GetPanelId() const { return m_panelId; }
    PanelState State() const { return m_panelState; }
    const std::vector<engine::Ref<Tweener>>& Tweeners() const { return m_tweeners; }

    virtual void TweenPanelIn();
    virtual void TweenPanelOut();
    virtual void ShowAndSkip();
    virtual void HideAndReset(bool doBroadcast);
    virtual void Skip(Tweener::Direction dir);
    virtual void SetTweeners(std::vector<engine::Ref<Tweener>> tweeners) { m_tweeners = std::move(tweeners); }

    void OnCreated() override;
    void OnDestroyed() override;

    std::function<void()> OnTweenInFinish;
    std::function<void()> OnTweenOutFinish;

protected:
    virtual void OnSubTweenInFinished();
    virtual void OnSubTweenOutFinished();
    virtual void OnPanelTransitionOutFinished() {}

    void SetTweenDelay(float seconds);  // of all of them

private:
    void TellShown();
    void TellGone();
    int Begin(PanelState state);
    void PlayTweens(Tweener::Direction dir);
    static engine::Routine WatchTweens(engine::Ref<UIPanel> panel, int transition);
    void CountFinished(int transition, std::size_t tween);

    std::string m_panelId;
    std::vector<engine::Ref<Tweener>> m_tweeners;

    PanelState m_panelState = PanelState::Hidden;
    bool m_hasToldShown = false;
    int m_transition = 0;  // counts them: a listener may begin the next while one is being started
    std::vector<engine::Ref<Tweener>> m_playing;
    std::vector<bool> m_finished;  // of those
    int m_tweensToFinish = 0;
};
