#pragma once

#include <memory>
#include <string>

#include "game/ui/dialogs/dialog_definition.h"

class RewardItem;

using DialogInstance_TrackedResponseRecovery =
    DialogInstance<class UIDialog_TrackedResponseRecovery, class DialogDefinition_TrackedResponseRecovery>;

// Shows one reward that the server still kept for the player. Empty ids mean the usual texts.
class DialogDefinition_TrackedResponseRecovery : public DialogDefinition_Base<DialogInstance_TrackedResponseRecovery> {
public:
    explicit DialogDefinition_TrackedResponseRecovery(std::shared_ptr<RewardItem> reward, std::string titleId = {},
                                                      std::string descriptionId = {})
        : Reward(std::move(reward)),
          TitleId(titleId.empty() ? "STR_RECOVERED_REWARD_GENERIC_TITLE" : std::move(titleId)),
          DescriptionId(descriptionId.empty() ? "STR_RECOVERED_REWARD_GENERIC_BODY" : std::move(descriptionId)) {}

    std::shared_ptr<RewardItem> Reward;
    std::string TitleId;
    std::string DescriptionId;  // a format, which gets the reward's name
};
