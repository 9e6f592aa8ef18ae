/*
 * Declares the rows of a stat list: a base that keeps the stat, unit, level and upgrade method,
 * and two subclasses that draw them, one with a single value and one with the values before and
 * after an upgrade. The owner calls SetData, and the base calls RefreshUI whenever something
 * changes.
 */
#pragma once

#include <string>

#include "engine/canvas/image.h"
#include "game/core/messages/listening.h"
#include "game/player/catalogue/unit_container_front_end.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/player/catalogue/upgrade_method.h"
#include "game/ui/text/ui_text.h"

// One row of a unit's stats.
class BaseStatEntryDisplay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<BaseStatEntryDisplay>& type);

    virtual void SetData(const UnitStat_MetaData& statDataWithMetaData, int level, const UnitDefinition* unitDefinition,
                         const UnitContainerFrontEnd* unitContainerFrontend, UpgradeMethod displayedUpgradeMethod);
    // Can be called before SetData, so an override has to cope with an empty
    // m_statDataWithMetaData.
    virtual void RefreshUI() = 0;
    void SetDisplayedUpgradeMethod(UpgradeMethod method);

    // As the player reads it; empty for a row without a value.
    static std::string ValueText(const UnitStat_MetaData& row, const UnitDefinition* unit,
                                 const UnitContainerFrontEnd* container, int level);

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    std::string ValueText(int level) const;
    void ShowIcon(engine::Image* icon) const;

    UpgradeMethod m_displayedUpgradeMethod = UpgradeMethod::Unset;
    int m_currentLevel = 1;
    // A copy, so the row doesn't depend on the list it was built from; empty until SetData.
    std::optional<UnitStat_MetaData> m_statDataWithMetaData;
    // Not owned: the definition has to outlive the row or be replaced through SetData.
    const UnitDefinition* m_unitDefinition = nullptr;
    engine::Ref<const UnitContainerFrontEnd> m_unitContainerFrontend;

private:
    QM::Listening m_listening;
};

// Icon, name and the value at the card's level.
class StatEntryDisplay : public BaseStatEntryDisplay {
public:
    static void Describe(engine::TypeBuilder<StatEntryDisplay>& type);

    void RefreshUI() override;

private:
    engine::Ref<UIText> m_statNameLabel, m_statValueLabel;
    engine::Ref<engine::Image> m_icon;
};

// The value now, and that of the next level.
class StatUpgradeEntryDisplay : public BaseStatEntryDisplay {
public:
    static void Describe(engine::TypeBuilder<StatUpgradeEntryDisplay>& type);

    void RefreshUI() override;

private:
    engine::Ref<UIText> m_oldStatNameLabel, m_oldStatValueLabel, m_newStatNameLabel, m_newStatValueLabel;
    engine::Ref<engine::Image> m_icon;
};
