#include "game/frontend/player/spire_view.h"

#include "game/frontend/rank/tier_views.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"

void SpireView::Describe(engine::TypeBuilder<SpireView>& type) {
    type.Class<DataBindingView>("SpireView");
    ENGINE_FIELDS(m_showCurrentSpire);
    type.Member("SpireHealth", &SpireView::SpireHealth);
    type.Member("SpireDamage", &SpireView::SpireDamage);
    type.Member("SpireImage", &SpireView::SpireImage);
    type.Member("HasHealth", [](const SpireView& view) { return view.SpireHealth() > 0; });
    type.Member("HasDamage", [](const SpireView& view) { return view.SpireDamage() > 0; });
    type.Member("HasImage", [](const SpireView& view) { return view.SpireImage() != nullptr; });
}

void SpireView::SetSpire(int playerLevel, int tier) {
    m_figures = TowerFigures::AtLevel(playerLevel);
    const TieredArenaDefinition* const arena = ArenaOfTier(tier);
    m_spireImage = arena ? arena->SpireImage() : nullptr;
    RefreshBindings();
}

void SpireView::OnEnabled() {
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &SpireView::OnPlayerDataRefreshed);
    if (m_showCurrentSpire) SetSpire(PlayerManager::Player().Level(), PlayerManager::Player().Tier());
}

void SpireView::OnDisabled() {
    m_listening.Stop();
}
