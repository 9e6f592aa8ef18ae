/*
 * Turns a list of per-category settings, as edited in content, into an array indexed by category.
 * FillSettings runs as the after-load step, so GetAppealOverlapAmplification is a plain lookup
 * that depends on loading having finished.
 */
#include "game/ai/opponent/ai_category_config.h"

#include <set>

void AICategoryConfig::CategorySettings::Describe(engine::TypeBuilder<CategorySettings>& type) {
    type.Record("CategorySettings");
    ENGINE_FIELDS(m_overlapAmplification);
}

void AICategoryConfig::CategorySettingsMapping::Describe(engine::TypeBuilder<CategorySettingsMapping>& type) {
    type.Record("CategorySettingsMapping");
    ENGINE_FIELDS(m_category, m_settings);
}

void AICategoryConfig::Describe(engine::TypeBuilder<AICategoryConfig>& type) {
    type.Class<engine::Asset>("AICategoryConfig");
    ENGINE_FIELDS(m_settingsEditorMappings);
    type.AfterLoad(&AICategoryConfig::FillSettings);
}

void AICategoryConfig::FillSettings() {
    std::set<AICategory> seen;
    for (const CategorySettingsMapping& mapping : m_settingsEditorMappings) {
        const AICategory category = mapping.m_category;
        // A second entry would silently replace the first one's value, so a duplicate stops the
        // load with an error instead.
        if (!seen.insert(category).second) {
            throw engine::Error("the category " + std::string(engine::EnumName(category)) + " is listed twice");
        }
        // Categories that are not listed keep the 0 from the array's initialiser, which makes
        // their contributions simply add up.
        m_overlapAmplifications.at(AICategoryIndex(category)) = mapping.m_settings.m_overlapAmplification;
    }
}

float AICategoryConfig::GetAppealOverlapAmplification(AICategory category) const {
    return m_overlapAmplifications.at(AICategoryIndex(category));
}
