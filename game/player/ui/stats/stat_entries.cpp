/*
 * Turns one stat of a unit into the texts and icon of a row. SetData stores what the row is about
 * and then draws it through the subclass's RefreshUI, which gets its values from ValueText. While
 * enabled, a row also redraws itself when the inventory changes.
 */
#include "game/player/ui/stats/stat_entries.h"

#include "game/core/text/text.h"
#include "game/core/utilities/saturated.h"
#include "game/player/catalogue/stat_list.h"
#include "game/player/model/player_messages.h"
#include "game/widgets/parts.h"

void BaseStatEntryDisplay::Describe(engine::TypeBuilder<BaseStatEntryDisplay>& type) {
    type.Class<engine::Component>("BaseStatEntryDisplay");
}

void BaseStatEntryDisplay::OnEnabled() {
    // Such a redraw uses the level last handed to SetData; to show another level, SetData has to
    // be called again.
    m_listening.To(Messages::OnInventoryChanged, this, &BaseStatEntryDisplay::RefreshUI);
}

void BaseStatEntryDisplay::OnDisabled() {
    m_listening.Stop();
}

void BaseStatEntryDisplay::SetData(const UnitStat_MetaData& statDataWithMetaData, int level,
                                   const UnitDefinition* unitDefinition,
                                   const UnitContainerFrontEnd* unitContainerFrontend,
                                   UpgradeMethod displayedUpgradeMethod) {
    m_statDataWithMetaData = statDataWithMetaData;
    m_currentLevel = level;
    m_unitDefinition = unitDefinition;
    m_unitContainerFrontend = unitContainerFrontend;
    // Comes last because it redraws, and the redraw reads all the fields set above.
    SetDisplayedUpgradeMethod(displayedUpgradeMethod);
}

void BaseStatEntryDisplay::SetDisplayedUpgradeMethod(UpgradeMethod method) {
    m_displayedUpgradeMethod = method;
    RefreshUI();
}

std::string BaseStatEntryDisplay::ValueText(const UnitStat_MetaData& row, const UnitDefinition* unit,
                                            const UnitContainerFrontEnd* container, int level) {
    const QM::DataValue value = StatList::GetValueFromStatMetaData(row, unit, container, level, false, true);
    if (value.IsNull()) return {};
    const std::string text = QM::ToText(value);
    // Without an '@' in the format, or with a leading '_', the value is plain text and isn't
    // calculated. One leading '_' is dropped from it, so "_Fast" reads "Fast".
    if (row.DisplayFormat.starts_with('_') || row.DisplayFormat.find('@') == std::string::npos) {
        return text.starts_with('_') ? text.substr(1) : text;
    }
    const StatList* const list = StatList::Instance();
    // Percentages are written without decimals whatever their type, and so is everything when
    // there is no StatList. Otherwise the type decides: 1.5 becomes "1.50" under F2.
    const bool hasDecimals = list && !row.FormatAsPercentage && list->ShowDecimalPlaceForType(row.StatData.StatType);
    return StatList::EvaluateExpression(text, hasDecimals ? "F2" : "F0");
}

std::string BaseStatEntryDisplay::ValueText(int level) const {
    return ValueText(*m_statDataWithMetaData, m_unitDefinition, m_unitContainerFrontend.Get(), level);
}

void BaseStatEntryDisplay::ShowIcon(engine::Image* icon) const {
    // An asset that isn't a Sprite turns into null here.
    if (icon) icon->SetSprite(dynamic_cast<engine::Sprite*>(m_statDataWithMetaData->IconSprite.Get()));
}

void StatEntryDisplay::Describe(engine::TypeBuilder<StatEntryDisplay>& type) {
    type.Class<BaseStatEntryDisplay>("StatEntryDisplay");
    ENGINE_FIELDS(m_statNameLabel, m_statValueLabel, m_icon);
}

void StatEntryDisplay::RefreshUI() {
    // Enabling or an upgrade method can come before SetData, and then there is nothing to draw
    // yet.
    if (!m_statDataWithMetaData) return;
    ShowIcon(m_icon.Get());
    WriteLabel(m_statNameLabel, QM::Text::Get(m_statDataWithMetaData->LocalizationKey));
    WriteLabel(m_statValueLabel, ValueText(m_currentLevel));
}

void StatUpgradeEntryDisplay::Describe(engine::TypeBuilder<StatUpgradeEntryDisplay>& type) {
    type.Class<BaseStatEntryDisplay>("StatUpgradeEntryDisplay");
    ENGINE_FIELDS(m_oldStatNameLabel, m_oldStatValueLabel, m_newStatNameLabel, m_newStatValueLabel, m_icon);
}

void StatUpgradeEntryDisplay::RefreshUI() {
    if (!m_statDataWithMetaData) return;
    const UnitStat_MetaData& row = *m_statDataWithMetaData;
    ShowIcon(m_icon.Get());
    for (const auto& label : {m_oldStatNameLabel, m_newStatNameLabel})
        WriteLabel(label, QM::Text::Get(row.LocalizationKey));
    // A stat that doesn't grow with upgrades shows its base value from the definition on both
    // sides, whatever the card's level.
    if (row.StatData.UpgradeMode == StatUpgradeMode::None) {
        const StatList* const list = StatList::Instance();
        const std::string base = StatList::FormatValueObject(
            StatList::GetBaseValueByPath(m_unitDefinition, row.StatData.DefinitionMapping),
            list && !row.FormatAsPercentage && list->ShowDecimalPlaceForType(row.StatData.StatType));
        WriteLabel(m_oldStatValueLabel, base);
        return WriteLabel(m_newStatValueLabel, base);
    }
    WriteLabel(m_oldStatValueLabel, ValueText(m_currentLevel));
    // Only a level upgrade has a next value to show. For a card at level 4 the old label reads the
    // value at 4 and the new one that at 5; other methods leave the new label as it was.
    if (m_displayedUpgradeMethod != UpgradeMethod::Level) return;
    WriteLabel(m_newStatValueLabel, ValueText(QM::SaturatedSum(m_currentLevel, 1)));
}
