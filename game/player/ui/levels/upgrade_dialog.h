#pragma once

#include <memory>

#include "engine/canvas/canvas_group.h"
#include "game/player/model/cards/upgrade_dialog_definition.h"
#include "game/player/ui/levels/card_upgrade.h"
#include "game/player/ui/levels/level_up_panel.h"
#include "game/player/ui/stats/stat_list_display.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/input/buttons/button_new.h"
#include "game/ui/tweens/tweener_group.h"

namespace Messages {
inline constexpr QM::Message<> OnUpgradeProcessed{"OnUpgradeProcessed"};  // the card has its new level
// Whoever opens the dialog hears at least one of these two.
inline constexpr QM::Message<UpgradeMethod> OnUpgradeComplete{"OnUpgradeComplete"};
inline constexpr QM::Message<UpgradeMethod> OnUpgradeDialogClosed{"OnUpgradeDialogClosed"};
}  // namespace Messages

// The overlay that counts the player's XP up. The front end hands it in.
class PlayerXpCounter : public QM::Installed<PlayerXpCounter> {
public:
    virtual ~PlayerXpCounter() = default;

    virtual bool IsCounting() const { return false; }  // and shown
};

// Shows what a card's next level brings and costs, buys it, and celebrates when the player's own level rises with it.
class UIDialog_UpgradeUnit : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_UpgradeUnit>& type);
    enum class RequestState { Viewing, Waiting, AnimatingXP, LevelUp };

    RequestState GetRequestState() const { return m_state; }

    void Setup(const DialogDefinition_Base<>& definition) override;
    void OnUpgradeClicked();
    void OnDismiss() override;
    void OnDestroyed() override;

private:
    void ShowOffer(const DialogDefinition_UpgradeUnit& offer);
    void SetUIState(RequestState state);
    void CloseInternally();
    // These two go on when the dialog has ended meanwhile.
    static void OnAnswer(engine::Ref<UIDialog_UpgradeUnit> dialog, UpgradeMethod method,
                         const std::shared_ptr<CardUpgrade>& upgrade);
    static void FinishWithoutLevelUp(UpgradeMethod method, const std::shared_ptr<CardUpgrade>& upgrade);
    void BeginLevelUp(std::shared_ptr<CardUpgrade> upgrade);
    engine::Routine LeadToLevelUp();
    void ShowLevelUpPanel(bool instant);
    engine::Routine RevealLevelUpAfterPause();
    void RevealLevelUp(bool instant);
    void StepAside(bool aside);
    void GiveBack(bool tells);

    engine::Ref<UIText> m_title, m_description, m_xpText;
    engine::Ref<engine::SceneObject> m_closeButton, m_requestInProgressPanel, m_clickthroughBlocker;
    engine::Ref<engine::CanvasGroup> m_viewingPanel;
    float m_viewingPanelAlphaDuringPurchase = 0.4f;
    engine::Ref<LevelUpPanel> m_levelUpPanel;
    engine::Ref<StatListDisplay> m_upgradeStats;
    engine::Ref<UIButton_Cor_New> m_upgradeButton;
    engine::Ref<engine::Image> m_cardArt;
    engine::Ref<TweenerGroup> m_panelTransition;

    RequestState m_state = RequestState::Viewing;
    std::string m_unitId;
    int m_offeredFromLevel = 0;  // whose price is shown
    UpgradeMethod m_upgradeMethod = UpgradeMethod::Unset;
    std::shared_ptr<CardUpgrade> m_upgrade;  // one with a level-up, until the dialog ends
    std::shared_ptr<LevelUpInfo> m_levelUpInfo;
    bool m_didUpgrade = false;
    bool m_dialogClosedInternally = false;
    bool m_hasEnded = false;
    bool m_disallowsButtons = false;
    bool m_isAside = false;
};
