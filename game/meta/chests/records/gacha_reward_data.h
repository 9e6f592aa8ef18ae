#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/sprite.h"
#include "engine/content/content.h"
#include "engine/objects/scene_object.h"
#include "engine/types/type_info.h"
#include "game/meta/chests/records/gacha_types.h"

// The model, picture and sound of one look.
class GachaRewardDataMapping {
public:
    static void Describe(engine::TypeBuilder<GachaRewardDataMapping>& type);

    std::string_view GachaBoxType() const { return engine::EnumName(m_gachaType); }
    const std::string& AudioID() const { return m_audioID; }
    engine::Sprite* CometIcon() const { return m_cometIcon.Get(); }
    engine::SceneObject* SpawnComet(engine::SceneObject& parent) const;  // none without a model

private:
    GachaVisualType m_gachaType = GachaVisualType::Unknown;
    engine::Ref<engine::SceneObject> m_cometTemplate;
    std::string m_audioID;
    engine::Ref<engine::Sprite> m_cometIcon;
};

// How each kind of chest looks and sounds.
class GachaRewardData : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<GachaRewardData>& type);

    // The first that is for either; or none. The override is a definition's `gachaBoxDisplayOverride`.
    const GachaRewardDataMapping* FindDataForGacha(const std::string& gachaVisualTypeId,
                                                   const std::string& optionalDisplayOverride = {}) const;

private:
    std::vector<GachaRewardDataMapping> m_rewardDataMappings;
};
