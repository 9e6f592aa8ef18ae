/*
 * Matches a chest's look with its model, sound and icon, and places the model in a scene.
 * FindDataForGacha picks the mapping by the name of its GachaVisualType, and SpawnComet then makes
 * a new object from that mapping's template.
 */
#include "game/meta/chests/records/gacha_reward_data.h"

#include <algorithm>

void GachaRewardData::Describe(engine::TypeBuilder<GachaRewardData>& type) {
    type.Class<engine::Asset>("GachaRewardData");
    ENGINE_FIELDS(m_rewardDataMappings);
}

void GachaRewardDataMapping::Describe(engine::TypeBuilder<GachaRewardDataMapping>& type) {
    type.Record("GachaRewardDataMapping");
    ENGINE_FIELDS(m_gachaType, m_cometTemplate, m_audioID, m_cometIcon);
}

engine::SceneObject* GachaRewardDataMapping::SpawnComet(engine::SceneObject& parent) const {
    if (!m_cometTemplate) return nullptr;
    engine::SceneObject& comet = engine::Instantiate(*m_cometTemplate, &parent);
    // The local position, rotation and scale are set anew after instantiating, so the comet sits
    // at its parent's origin whatever the template had stored.
    comet.transform().SetLocalPosition({});
    comet.transform().SetLocalRotation({});
    comet.transform().SetLocalScale({1, 1, 1});
    return &comet;
}

const GachaRewardDataMapping* GachaRewardData::FindDataForGacha(const std::string& gachaVisualTypeId,
                                                                const std::string& optionalDisplayOverride) const {
    // One pass tests both names, so the order of the list decides and not the id: if the
    // override's mapping stands before the id's, the override's is returned. An empty override
    // takes no part. The pointer leads into the list and isn't a copy.
    const auto found = std::ranges::find_if(m_rewardDataMappings, [&](const GachaRewardDataMapping& look) {
        return look.GachaBoxType() == gachaVisualTypeId ||
               (!optionalDisplayOverride.empty() && look.GachaBoxType() == optionalDisplayOverride);
    });
    return found != m_rewardDataMappings.end() ? &*found : nullptr;
}
