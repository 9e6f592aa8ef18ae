#pragma once

#include "game/core/messages/listening.h"
#include "game/meta/store/ui/widgets/simple_virtual_good_display.h"
#include "game/player/ui/currencies/player_currency.h"

// A good that is bought with an event's own currency: what the player has of it, and what it takes.
class EventRewardCometPanel : public SimpleVirtualGoodDisplay {
public:
    static void Describe(engine::TypeBuilder<EventRewardCometPanel>& type);

    void SetVirtualGood(const StoreItemPtr& item) override;
    void RefreshButtonAppearance() override;

    void OnCreated() override;
    void OnDestroyed() override { m_listening.Stop(); }

private:
    void OnInventoryChanged();

    engine::Ref<UIPlayerCurrency> m_shardInventoryDisplay;
    bool m_greyButtonIfCantAfford = true;
    QM::Listening m_listening;
};
