#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/player/catalogue/currency_type.h"
#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"

// Dialogs about what the player buys and gets. Their panels belong to the features that open them.

using DialogInstance_MiniStore = DialogInstance<class UIDialog_MiniStore, class DialogDefinition_MiniStore>;

// Offers more of a currency to a player who is short of it.
class DialogDefinition_MiniStore : public DialogDefinition_Base<DialogInstance_MiniStore> {
public:
    DialogDefinition_MiniStore(CurrencyType currency, std::int64_t requiredAmount, bool showGetMoreTitle)
        : DialogDefinition_MiniStore({}, currency, requiredAmount, showGetMoreTitle) {}
    DialogDefinition_MiniStore(engine::Ref<UIStyle_Dialog> skin, CurrencyType currency, std::int64_t requiredAmount,
                               bool showGetMoreTitle)
        : DialogDefinition_Base(true, skin),
          CurrencyMode(currency),
          RequiredCurrencyAmount(requiredAmount),
          ShowGetMoreTitle(showGetMoreTitle) {}

    CurrencyType CurrencyMode;
    std::int64_t RequiredCurrencyAmount;
    bool ShowGetMoreTitle;
};

class DialogDefinition_RewardSuccess;
class RewardItem;
class UIDialog_RewardSuccess;

// Once it is closed the player has seen the reward, and the server need not show it again.
class DialogInstance_RewardSuccess : public DialogInstance<UIDialog_RewardSuccess, DialogDefinition_RewardSuccess> {
public:
    DialogInstance_RewardSuccess(DialogResultCallback callback, const DialogDefinition_RewardSuccess& definition);

protected:
    void OnClose() override;
};

class DialogDefinition_RewardSuccess : public DialogDefinition_Base<DialogInstance_RewardSuccess> {
public:
    DialogDefinition_RewardSuccess(std::string title, std::string subtitle, std::vector<std::string> subtitleParameters,
                                   std::string buttonLabel, std::shared_ptr<RewardItem> reward,
                                   std::string trackedResponseId);
    DialogDefinition_RewardSuccess(engine::Ref<UIStyle_Dialog> skin, std::string title, std::string subtitle,
                                   std::vector<std::string> subtitleParameters, std::string buttonLabel,
                                   std::shared_ptr<RewardItem> reward, std::string trackedResponseId);

    std::string Title, Subtitle;
    std::vector<std::string> SubtitleParameters;
    std::string ButtonLabel;
    std::shared_ptr<RewardItem> Reward;
    std::string TrackedResponseId;  // may be empty
};
