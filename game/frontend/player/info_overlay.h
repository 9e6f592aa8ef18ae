#pragma once

#include <functional>
#include <string>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/raycaster.h"
#include "engine/types/event.h"
#include "game/core/messages/listening.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/catalogue/upgrade_method.h"
#include "game/ui/overlays/base_overlay.h"

// The player's level and experience, over the pages. A gain counts up, and the level rises with the count.
class PlayerInfoOverlay : public BaseOverlay {
public:
    static void Describe(engine::TypeBuilder<PlayerInfoOverlay>& type);

    static PlayerInfoOverlay* GetActiveOverlay();  // the earliest enabled one, or none

    bool IsReady() const { return m_isReady; }
    bool IsXPUpToDate() const { return CurrentCumulativeXP() == m_displayedCumulativeXP; }
    bool IsCounting() const { return !m_countUp.IsDone(); }
    int DisplayedLevel() const { return m_displayedLevel; }
    float ProgressToNextLevel() const { return m_progressToNextLevel; }
    engine::Event<>& OnLevelIncreased() { return m_levelIncreasedEvent; }

    // Runs once, when the next count-up ends. It replaces one that still waits.
    void SetNextAnimationCompleteCallback(std::function<void()> action) {
        m_onNextAnimationComplete = std::move(action);
    }

    void OnWidgetClicked();
    void GoToSocialScreen();

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    void Listen();

    static int CurrentCumulativeXP();
    int XPInCurrentLevel() const;
    int XPSpanOfLevel() const;
    float GetTargetProgress() const;

    void RefreshUI();
    void RefreshGuild();
    void RefreshGuildButton();
    engine::Routine AnimateXP(int targetXP);
    void MoveBar();
    void MarkChanged();

    void OnGuildProfileUpdate(const std::string& guildId);
    void OnBackEndStateChange(BackEndState state);
    void OnUpgradeComplete(UpgradeMethod method);

    engine::Ref<engine::SceneObject> m_panelRoot;
    float m_xpIncreaseAnimationTime = 1;
    engine::Event<> m_levelIncreasedEvent;
    engine::Ref<engine::SceneObject> m_showOnlyIfGuilded, m_showOnlyIfGuildless;
    engine::Ref<engine::CanvasGroup> m_guildButton;

    float m_progressToNextLevel = 0;
    int m_displayedLevel = 0;
    int m_displayedCumulativeXP = 0;
    std::string m_guildEmblemConfig;
    bool m_isReady = false;
    bool m_isInitialised = false;
    float m_xpRate = 0;  // a second
    engine::RoutineHandle m_countUp;
    std::function<void()> m_onNextAnimationComplete;
    engine::Ref<engine::CanvasRaycaster> m_raycaster;
    QM::Listening m_listening;
};

// What the overlay and the rank widget beside it do alike.
namespace PlayerWidget {
bool CanShowOffline();  // no backend, but an inventory
void OpenProfile(const engine::Ref<engine::SceneObject>& panelRoot);
void GoToSocialScreen();
void TakeNoInputUnderDialogs(const engine::Ref<engine::CanvasRaycaster>& raycaster);
}  // namespace PlayerWidget
