#pragma once

#include <string>

#include "game/meta/chests/ui/previews/comet_definition_view.h"
#include "game/meta/chests/ui/previews/gacha_rewards_preview.h"

std::string NameOfChestTier(int tier);  // "Realm 2", or the league's

// Shows what one kind of chest can contain at a tier.
class TierGachaContentsPreview : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TierGachaContentsPreview>& type);

    void SetType(const std::string& gachaType);
    void Refresh(int tier);  // nothing changes where the kind has no contents

private:
    engine::Ref<GachaRewardsPreview> m_gachaPreview;
    engine::Ref<CometDefinitionView> m_cometView;  // both may be missing
    engine::Ref<UIText> m_tierLabel;

    std::string m_gachaType;  // definitions come anew, so its own is looked up each time
};
