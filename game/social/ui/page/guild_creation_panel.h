#pragma once

#include <optional>
#include <string>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "game/core/messages/listening.h"
#include "game/player/catalogue/currency_type.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/display/emblem/guild_emblem_display.h"

struct FoundingPrice {
    CurrencyType currency;
    int amount;
};
std::optional<FoundingPrice> PriceOfFounding();   // none while it isn't known: then nobody founds a guild
std::string LabelOf(const FoundingPrice& price);  // for a button

// Leads a player without a guild to the form that founds one, or tells what is still missing.
class GuildCreationPanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildCreationPanel>& type);

    void UpdateState();

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    void TellLevel(int minimum) const;
    void TellPrice(const FoundingPrice& price) const;

    engine::Ref<engine::SceneObject> m_lockedSubpanel, m_unlockedSubpanel;
    engine::Ref<UIText> m_lockedLabelTitle, m_lockedLabelSubtitle;
    engine::Ref<UIText> m_priceLabel;
    engine::Ref<GuildEmblemDisplay> m_exampleEmblem;  // another one each time it is seen
    QM::Listening m_listening;
};
