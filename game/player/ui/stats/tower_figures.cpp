#include "game/player/ui/stats/tower_figures.h"

#include "game/player/catalogue/stat_list.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/player/catalogue/unit_container_front_end.h"

namespace {

constexpr const char* c_towerUnitId = "structureTower";

int TowerFigure(UnitStatType type, int level) {
    const UnitContainerFrontEnd* const container = UnitContainerFrontEnd::Find(c_towerUnitId);
    if (!container || !container->IsStatSupported(type)) return 0;
    const UnitStatsHolder* const row = container->GetStatForDefinitionByStatType(type, false);
    const UnitDefinition* const tower = UnitCatalogue::Current().Find(c_towerUnitId);
    return StatList::GetCurrentValue(row->MetaData()->StatData, tower, level).value_or(Fixed::Zero).IntValue();
}

}  // namespace

TowerFigures TowerFigures::AtLevel(int playerLevel) {
    return {.health = TowerFigure(UnitStatType::Health, playerLevel),
            .damage = TowerFigure(UnitStatType::AttackDamage, playerLevel)};
}
