/*
 * Holds what the upgrade dialog shows, in one of two forms chosen by the constructor. An offer has
 * the unit's definition, its container and the upgrade method, but no LevelUpInfo; a reached level
 * has LevelUpInfo alone, and its method stays Unset. Code that uses the getters therefore has to
 * expect null from those of the other form.
 */
#pragma once

#include <memory>

#include "game/player/catalogue/unit_container_front_end.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/player/catalogue/upgrade_method.h"
#include "game/player/model/rewards/level_up_info.h"
#include "game/ui/dialogs/dialog_definition.h"

using DialogInstance_UpgradeUnit = DialogInstance<class UIDialog_UpgradeUnit, class DialogDefinition_UpgradeUnit>;

// Offers a card's upgrade, or shows a level that the player has reached.
class DialogDefinition_UpgradeUnit : public DialogDefinition_Base<DialogInstance_UpgradeUnit> {
public:
    static void Describe(engine::TypeBuilder<DialogDefinition_UpgradeUnit>& type);

    DialogDefinition_UpgradeUnit() = default;
    DialogDefinition_UpgradeUnit(const ::UnitDefinition* unitDefinition, engine::Ref<UnitContainerFrontEnd> container,
                                 ::UpgradeMethod upgradeMethod)
        : m_unitDefinition(unitDefinition), m_unitContainerFrontend(container), m_upgradeMethod(upgradeMethod) {}
    DialogDefinition_UpgradeUnit(engine::Ref<UIStyle_Dialog> skin, std::shared_ptr<::LevelUpInfo> levelUpInfo)
        : DialogDefinition_Base(false, skin), m_levelUpInfo(std::move(levelUpInfo)) {}

    // It is shown next. The player gets the reward when it is closed, shown or not; after a reload, with the profile.
    static void EnqueueLevelUp(const std::shared_ptr<::LevelUpInfo>& levelUpInfo, PlayerData& player);

    const ::UnitDefinition* UnitDefinition() const { return m_unitDefinition; }
    UnitContainerFrontEnd* UnitContainerFrontend() const { return m_unitContainerFrontend.Get(); }
    ::UpgradeMethod UpgradeMethod() const { return m_upgradeMethod; }
    const std::shared_ptr<::LevelUpInfo>& LevelUpInfo() const { return m_levelUpInfo; }

private:
    // Not owned: the definition has to live at least as long as this object uses it.
    const ::UnitDefinition* m_unitDefinition = nullptr;
    engine::Ref<UnitContainerFrontEnd> m_unitContainerFrontend;
    ::UpgradeMethod m_upgradeMethod = ::UpgradeMethod::Unset;
    // Shared with the callback that EnqueueLevelUp queues, so what is shown and what is awarded
    // are the same object.
    std::shared_ptr<::LevelUpInfo> m_levelUpInfo;
};
