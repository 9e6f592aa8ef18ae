#pragma once

#include <string>

#include "game/ui/dialogs/dialog.h"

class RarityColors;
class RewardItem;

// Shows one reward that the server still kept for the player.
class UIDialog_TrackedResponseRecovery : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_TrackedResponseRecovery>& type);

    void Setup(const DialogDefinition_Base<>& definition) override;

private:
    std::string Present(const RewardItem& reward);  // gives its name
    std::string PresentCard(const RewardItem& reward);

    engine::Ref<UIText> m_title, m_description;
    engine::Ref<engine::SceneObject> m_cardViewRoot;
    engine::Ref<engine::Image> m_cardPicture, m_cardFrame;
    engine::Ref<RarityColors> m_rarityColors;
    engine::Ref<UIText> m_cardAmountText;
    engine::Ref<engine::SceneObject> m_giftPicture;  // for all that is no card
};
