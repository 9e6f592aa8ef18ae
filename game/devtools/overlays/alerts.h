#pragma once

#include <queue>
#include <string>

#include "game/core/services/singleton.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweener.h"

namespace QM {

// Short notes for a developer, below the top bar: one after the other, each for a few seconds.
class OnScreenDebugAlerts : public Singleton<OnScreenDebugAlerts> {
public:
    static void Describe(engine::TypeBuilder<OnScreenDebugAlerts>& type);

    void DisplayAlert(const std::string& message);
    void ShowNextPendingAlert();
    void HideOrBeginHidingAlert();
    void Reset();  // on to the next

    void OnCreated() override;
    void OnUpdate() override;

private:
    static constexpr double c_secondsShown = 5;

    engine::Ref<engine::SceneObject> m_debugCanvas;
    engine::Ref<UIText> m_serverMessageText;
    engine::Ref<Tweener> m_tweener;

    std::queue<std::string> m_queuedMessages;
    double m_shownSince = 0;
    bool m_isHiding = false;
};

}  // namespace QM
