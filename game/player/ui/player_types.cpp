/*
 * Registers the component classes of the player's stats, currencies and levels with the type
 * registry, after the model's own types, and adds the check of the card displays to the content
 * checks. A new component of this kind needs its line here.
 */
#include "game/player/ui/player_types.h"

#include "engine/content/content_checks.h"
#include "game/player/model/model_types.h"
#include "game/player/ui/currencies/currency_overlay.h"
#include "game/player/ui/currencies/player_currency.h"
#include "game/player/ui/currencies/reward_lines.h"
#include "game/player/ui/levels/level_displays.h"
#include "game/player/ui/levels/upgrade_dialog.h"
#include "game/player/ui/stats/stats_check.h"

void RegisterPlayerTypes() {
    RegisterPlayerModelTypes();
    using engine::TypeRegistry;
    // BaseStatEntryDisplay has no line, as it is abstract: its RefreshUI is pure virtual, so just
    // its two subclasses can be created.
    TypeRegistry::Add<StatEntryDisplay>();
    TypeRegistry::Add<StatUpgradeEntryDisplay>();
    TypeRegistry::Add<StatListDisplay>();

    TypeRegistry::Add<UIPlayerCurrency>();
    TypeRegistry::Add<CurrencyOverlay>();
    TypeRegistry::Add<CurrencyOverlayButtonDisabler>();
    TypeRegistry::Add<CurrencyUI>();
    TypeRegistry::Add<RewardSubpanel>();

    TypeRegistry::Add<CardLevelBar>();
    TypeRegistry::Add<LevelProgressDisplay>();
    TypeRegistry::Add<PlayerView>();
    TypeRegistry::Add<LevelProgressView>();
    TypeRegistry::Add<LevelUpPanel>();
    TypeRegistry::Add<UIDialog_UpgradeUnit>();
    engine::ContentChecks::Add(CheckCardDisplays);
}
