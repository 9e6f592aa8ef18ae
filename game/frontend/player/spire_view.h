#pragma once

#include "engine/canvas/image.h"
#include "game/core/messages/listening.h"
#include "game/player/ui/stats/tower_figures.h"
#include "game/ui/text/data_binding.h"

// Offers a player's tower to bindings: its figures at a level, and its picture in a tier's arena.
class SpireView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<SpireView>& type);

    void SetSpire(int playerLevel, int tier);

    int SpireHealth() const { return m_figures.health; }
    int SpireDamage() const { return m_figures.damage; }
    engine::Sprite* SpireImage() const { return m_spireImage.Get(); }  // none for a tier without an arena

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnPlayerDataRefreshed() { RefreshBindings(); }

    bool m_showCurrentSpire = true;
    TowerFigures m_figures;
    engine::Ref<engine::Sprite> m_spireImage;
    QM::Listening m_listening;
};
