#pragma once

#include <functional>

#include "engine/canvas/button.h"
#include "game/frontend/cards/card_view.h"
#include "game/player/model/rewards/reward_item.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/text/ui_text.h"

// One of several cards, of which the player may choose one.
class UIRewardChoicePanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIRewardChoicePanel>& type);

    bool Setup(const RewardItem* rewardItem, std::function<void()> callbackIfSelected);  // false: it is no known card

private:
    engine::Ref<SimpleFrontEndCardView> m_cardView;
    engine::Ref<UIText> m_amountText;
    engine::Ref<engine::Button> m_button;
};

// Confirms a reward that was claimed: cards, or an amount of a currency.
class UIDialog_RewardSuccess : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_RewardSuccess>& type);

    void Setup(const DialogDefinition_Base<>& definition) override;

private:
    void ShowReward(const RewardItem& reward);
    void Close() { OnCloseClicked(CloseType::UIDialogManager); }

    engine::Ref<UIText> m_title, m_subtitle, m_buttonLabel, m_unitNameText, m_cardAmountText, m_currencyAmountLabel;
    engine::Ref<SimpleFrontEndCardView> m_cardView;
    engine::Ref<engine::SceneObject> m_cardRoot, m_currencyRoot;
    engine::Ref<engine::Image> m_currencyArt;
};
