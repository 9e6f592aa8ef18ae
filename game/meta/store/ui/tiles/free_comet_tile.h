/*
 * Declares the list tile that wraps a free comet, made from a template, and counts the boxes
 * waiting for the player. The forecast is the one source for the comet's state, the extra timer
 * and the notification count.
 */
#pragma once

#include <string>

#include "game/core/messages/listening.h"
#include "game/meta/chests/model/claims/free_chests.h"
#include "game/meta/store/ui/tiles/free_comet.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/navigation/lists/jagged_list_tile.h"

// A tile for the free comet, until the next of which it counts down.
class JaggedListTile_FreeComet : public AbstractJaggedListTile {
public:
    static void Describe(engine::TypeBuilder<JaggedListTile_FreeComet>& type);

    using AbstractJaggedListTile::InitTile;
    void InitTile(const std::string& tileId) override;
    int GetNotificationCount() const override;

    void OnEnabled() override;
    void OnUpdate() override;
    // Undoes the listening begun in OnEnabled, so the pair may run many times. What changed
    // meanwhile is caught up with by the refresh there.
    void OnDisabled() override { m_listening.Stop(); }

private:
    void RefreshUI(bool hardUpdateFromInventory);
    void OnPeriodicGachaBoxesChanged() { RefreshUI(true); }
    std::string Title() const { return m_titleText ? m_titleText->Text() : std::string(); }

    engine::Ref<UIText> m_titleText;
    engine::Ref<engine::RectTransform> m_tileContainer;
    engine::Ref<FreeCometTile> m_freeCometTileTemplate;
    engine::Ref<FrontEndTimer> m_frontEndTimer;

    // Empty until the first InitTile.
    engine::Ref<FreeCometTile> m_cometTile;
    FreeChestForecast m_forecast;
    QM::Listening m_listening;
};
