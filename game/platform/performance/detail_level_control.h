/*
 * Declares a scene component whose data says which objects depend on the graphics level. One
 * setting picks the level to follow, another picks which of the two item lists is used, and
 * OnEnabled does the work. A level change while the component stays enabled is not followed here
 * until the next enabling.
 */
#pragma once

#include <vector>

#include "engine/objects/scene_object.h"
#include "game/core/services/asset_resource.h"
#include "game/platform/performance/performance_config.h"

// Each time it is enabled, it gives a piece of the scene as much detail as the graphics level allows.
class DetailLevelControl : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DetailLevelControl>& type);

    enum class DetailLevelSetting { Environment, VFX };
    enum class TypeOfDetailControl { Switching, Creating };

    struct DetailSwapItem {
        static void Describe(engine::TypeBuilder<DetailSwapItem>& type);
        // The default None is met by every level, so an item left as it is shows its high detail
        // object.
        PerformanceConfig::QualityLevel m_qualityThreshold = PerformanceConfig::QualityLevel::None;
        engine::Ref<engine::SceneObject> m_highDetailObject;  // from the threshold on
        engine::Ref<engine::SceneObject> m_lowDetailObject;   // below it
    };
    struct AddDetailItem {
        static void Describe(engine::TypeBuilder<AddDetailItem>& type);
        PerformanceConfig::QualityLevel m_qualityThreshold = PerformanceConfig::QualityLevel::None;
        QM::AssetResource m_resource;
    };

    void OnEnabled() override;

    DetailLevelSetting m_settingToUse = DetailLevelSetting::Environment;
    // Decides which list below is read: Switching uses m_swapItems, Creating uses m_itemsToCreate,
    // and the other is ignored.
    TypeOfDetailControl m_typeOfDetailControl = TypeOfDetailControl::Switching;
    std::vector<DetailSwapItem> m_swapItems;
    std::vector<AddDetailItem> m_itemsToCreate;

private:
    PerformanceConfig::QualityLevel Level() const;
};

// The argument's value is not used; its type alone picks the overload.
const engine::EnumTable& EnumTableOf(DetailLevelControl::DetailLevelSetting);
const engine::EnumTable& EnumTableOf(DetailLevelControl::TypeOfDetailControl);
