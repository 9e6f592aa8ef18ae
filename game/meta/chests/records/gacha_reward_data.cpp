#include "game/meta/chests/records/gacha_reward_data.h"

#include <algorithm>

void GachaRewardData::Describe(engine::TypeBuilder<GachaRewardData>& type) {
    type.Class<engine::Asset>("GachaRewardData");
    type.Field("m_rewardDataMappings", &GachaRewardData::m_rewardDataMappings);
}

void GachaRewardDataMapping::Describe(engine::TypeBuilder<GachaRewardDataMapping>& type) {
    type.Record("GachaRewardDataMapping");
    type.Field("m_gachaType", &GachaRewardDataMapping::m_gachaType);
    type.Field("m_cometTemplate", &GachaRewardDataMapping::m_cometTemplate);
    type.Field("m_audioID", &GachaRewardDataMapping::m_audioID);
    type.Field("m_cometIcon", &GachaRewardDataMapping::m_cometIcon);
}

engine::SceneObject* GachaRewardDataMapping::SpawnComet(engine::SceneObject& parent) const {
    if (!m_cometTemplate) return nullptr;
    engine::SceneObject& comet = engine::Instantiate(*m_cometTemplate, &parent);
    comet.transform().SetLocalPosition({});
    comet.transform().SetLocalRotation({});
    comet.transform().SetLocalScale({1, 1, 1});
    return &comet;
}

const GachaRewardDataMapping* GachaRewardData::FindDataForGacha(const std::string& gachaVisualTypeId,
                                                                const std::string& optionalDisplayOverride) const {
    const auto found = std::ranges::find_if(m_rewardDataMappings, [&](const GachaRewardDataMapping& look) {
        return look.GachaBoxType() == gachaVisualTypeId ||
               (!optionalDisplayOverride.empty() && look.GachaBoxType() == optionalDisplayOverride);
    });
    return found != m_rewardDataMappings.end() ? &*found : nullptr;
}
