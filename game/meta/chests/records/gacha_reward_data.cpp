#include "game/meta/chests/records/gacha_reward_data.h"

#include <algorithm>

void GachaRewardData::Describe(engine::TypeBuilder<GachaRewardData>& type) {
    type.Class<engine::Asset>("GachaRewardData");
    type.Field("m_mappings", &GachaRewardData::m_mappings);
}

void GachaRewardData::Mapping::Describe(engine::TypeBuilder<Mapping>& type) {
    type.Record("Mapping");
    type.Field("VisualTypeId", &Mapping::VisualTypeId);
    type.Field("Comet", &Mapping::Comet);
    type.Field("CometIcon", &Mapping::CometIcon);
    type.Field("AudioID", &Mapping::AudioID);
}

const GachaRewardData::Mapping* GachaRewardData::FindDataForGacha(const std::string& gachaVisualTypeId,
                                                                  const std::string& optionalDisplayOverride) const {
    const auto found = std::ranges::find_if(m_mappings, [&](const Mapping& look) {
        return look.VisualTypeId == gachaVisualTypeId ||
               (!optionalDisplayOverride.empty() && look.VisualTypeId == optionalDisplayOverride);
    });
    return found != m_mappings.end() ? &*found : nullptr;
}
