#pragma once

#include <array>
#include <vector>

#include "game/match/players/unit_ai_data.h"

// How appeal of one category adds up where several units and gates spread it.
class AICategoryConfig : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<AICategoryConfig>& type);

    struct CategorySettings {
        static void Describe(engine::TypeBuilder<CategorySettings>& type);
        float m_overlapAmplification = 0;
    };
    struct CategorySettingsMapping {
        static void Describe(engine::TypeBuilder<CategorySettingsMapping>& type);
        AICategory m_category = AICategory::Melee;
        CategorySettings m_settings;
    };

    // The share by which each further contribution raises what is there already.
    float GetAppealOverlapAmplification(AICategory category) const;

private:
    void FillSettings();

    std::vector<CategorySettingsMapping> m_settingsEditorMappings;
    std::array<float, c_aiCategoryCount> m_overlapAmplifications{};
};
