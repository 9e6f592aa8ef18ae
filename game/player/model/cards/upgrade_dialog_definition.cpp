/*
 * Queues the dialog that shows a level-up and awards its reward when the dialog ends.
 */
#include "game/player/model/cards/upgrade_dialog_definition.h"

void DialogDefinition_UpgradeUnit::Describe(engine::TypeBuilder<DialogDefinition_UpgradeUnit>& type) {
    type.Record<DialogDefinition_Base<>>("DialogDefinition_UpgradeUnit");
}

void DialogDefinition_UpgradeUnit::EnqueueLevelUp(const std::shared_ptr<::LevelUpInfo>& levelUpInfo,
                                                  PlayerData& player) {
    // Comes before queueing, so the reward is already owed when the dialog's callback awards it.
    levelUpInfo->OweTo(player);
    DialogDefinition_UpgradeUnit({}, levelUpInfo).EnqueueNow([levelUpInfo](const DialogChoice&) {
        levelUpInfo->AwardCurrencyIfNotYetAwarded();
    });
}
