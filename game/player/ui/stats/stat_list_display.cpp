/*
 * Builds the list of stat rows for a card. SetCurrentUnit clears the old rows, RowsOf gathers the
 * candidates from the card's front-end container, and Shows drops those without a definition or
 * value before a copy of the template is made for each of the others. A row may be about the card
 * itself, the unit it spawns, an ability, a passive spawn or another card altogether, and
 * CalculateDefs finds the definition for it.
 */
#include "game/player/ui/stats/stat_list_display.h"

#include "game/player/catalogue/stat_list.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/player/model/player_manager.h"

namespace {

// The definitions that the rows of one card can be about. Each may be missing.
struct CardDefinitions {
    const UnitDefinition* Of(StatSource source) const {
        // Any source other than Unit and Ability ends at the passive spawn.
        return source == StatSource::Unit ? unit : source == StatSource::Ability ? ability : passiveSpawn;
    }

    const UnitDefinition* unit = nullptr;
    const UnitDefinition* group = nullptr;
    const UnitDefinition* ability = nullptr;
    const UnitDefinition* passiveSpawn = nullptr;
};

const UnitDefinition* UnitNamedIn(const QM::QMDataObjectPtr& data, std::string_view key) {
    return data ? UnitCatalogue::Current().Find(data->GetValue<std::string>(key)) : nullptr;
}

CardDefinitions CalculateDefs(const UnitDefinition* card) {
    const bool isGroup = card && card->IsGroup();
    // For a group card, "unit" is the one it spawns and the card itself goes into "group"; for
    // other cards "group" stays null. A null card leaves all four null.
    CardDefinitions about{.unit = isGroup ? UnitNamedIn(card->UnitData(), "unitIdToSpawn") : card,
                          .group = isGroup ? card : nullptr};
    if (!about.unit) return about;
    about.ability = UnitNamedIn(about.unit->HeroAbilityDef(), "unitId");
    about.passiveSpawn = UnitNamedIn(about.unit->UnitData(), "distanceBasedSpawner_entityToSpawnUnitID");
    return about;
}

bool IsOnTab(FrontendStatDisplayPanel panel, StatSource filter) {
    if (panel == FrontendStatDisplayPanel::Hidden) return false;
    // A Unit panel is refused only by the Ability filter, and the other visible panels only by the
    // Unit filter. A filter that is neither lets both kinds through.
    return filter != (panel == FrontendStatDisplayPanel::Unit ? StatSource::Ability : StatSource::Unit);
}

}  // namespace

void StatListDisplay::Describe(engine::TypeBuilder<StatListDisplay>& type) {
    type.Class<engine::Component>("StatListDisplay");
    ENGINE_FIELDS(m_statRowListParent, m_statRowTemplate, m_statTypeFilter);
}

std::vector<StatListDisplay::StatDisplayData> StatListDisplay::RowsOf(const UnitDefinition& unit,
                                                                      const UnitContainerFrontEnd& container,
                                                                      StatSource filter) {
    std::vector<StatDisplayData> rows;
    for (const UnitStatsHolder& holder : container.GetDisplayStatTypes()) {
        const UnitStat_Reference* const borrowed = holder.RefData();
        // A holder either borrows its row from another card or brings its own MetaData. A borrowed
        // one may yield none and is then skipped.
        const std::optional<UnitStat_MetaData> row = borrowed ? borrowed->GetMetaStats() : *holder.MetaData();
        if (!row) continue;
        // A borrowed row is about the card it was borrowed from, so its definition and container
        // are that card's and not those of the unit shown.
        const CardDefinitions about = CalculateDefs(borrowed ? UnitCatalogue::Current().Find(borrowed->UnitId) : &unit);
        const auto* const owner =
            borrowed ? dynamic_cast<const UnitContainerFrontEnd*>(borrowed->FrontEndContainer.Get()) : &container;
        const UnitStatType type = row->StatData.StatType;
        // These two belong to the group as a whole, not to the unit it spawns. They are tested
        // before the tab, so they appear under every filter, even when marked Hidden.
        if (about.group && (type == UnitStatType::UnitCount || type == UnitStatType::StunDuration)) {
            rows.push_back({about.group, *row, owner});
        } else if (IsOnTab(row->VisibilityInFrontend, filter)) {
            // The definition may be null here, for instance for an ability row of a unit without
            // one; Shows leaves such rows out.
            rows.push_back({about.Of(row->StatSource), *row, owner});
        }
    }
    return rows;
}

void StatListDisplay::SetCurrentUnit(const UnitDefinition* unit, const UnitContainerFrontEnd* container,
                                     UpgradeMethod method, const std::optional<CardAtLevel>& card) {
    // Set before the rows are built, since Shows and AddNewStat both read it.
    m_displayedUpgradeMethod = method;
    DisplayStats(unit, container, card);
}

void StatListDisplay::DisplayStats(const UnitDefinition* unit, const UnitContainerFrontEnd* container,
                                   const std::optional<CardAtLevel>& card) {
    Clear();
    if (!unit || !container) return;
    // A card passed in decides the level; otherwise it is that of the player's own card. Borrowed
    // rows are shown at this same level.
    const int level = card ? card->level : PlayerManager::Player().GetUnitOrDefault(unit->UnitId()).level;
    for (const StatDisplayData& row : RowsOf(*unit, *container, m_statTypeFilter)) {
        if (Shows(row, level)) AddNewStat(row, level);
    }
}

void StatListDisplay::AddNewStat(const StatDisplayData& row, int level) {
    BaseStatEntryDisplay& entry = engine::Instantiate(*m_statRowTemplate, m_statRowListParent.Get());
    // The template was switched off in Clear, so its copy has to be switched on.
    entry.sceneObject().SetActive(true);
    entry.SetData(row.MetaData, level, row.Definition, row.FrontEndContainer, m_displayedUpgradeMethod);
    m_statEntries.emplace_back(entry);
}

bool StatListDisplay::Shows(const StatDisplayData& row, int level) const {
    if (!row.Definition) return false;
    const UnitStatData& stat = row.MetaData.StatData;
    // With an upgrade method set, the list keeps to stats that grow and have a value at this
    // level. Without one, every row whose text isn't empty is shown.
    if (m_displayedUpgradeMethod != UpgradeMethod::Unset) {
        return stat.UpgradeMode != StatUpgradeMode::None && StatList::GetCurrentValue(stat, row.Definition, level);
    }
    return !BaseStatEntryDisplay::ValueText(row.MetaData, row.Definition, row.FrontEndContainer, level).empty();
}

void StatListDisplay::Clear() {
    // Must come before the loop, which passes over inactive children: a template kept under the
    // same parent would otherwise be destroyed with the rows.
    m_statRowTemplate->sceneObject().SetActive(false);
    for (const engine::Ref<engine::SceneObject>& row : m_statRowListParent->Children()) {
        // This also skips rows from an earlier Clear in the same frame, which are switched off but
        // not yet gone.
        if (!row->IsActive()) continue;
        row->SetActive(false);  // or it would take room until the frame ends
        engine::Destroy(row.Get());
    }
    m_statEntries.clear();
}
