/*
 * Answers which scene holds a screen and which tweens play between two, from lists that Describe
 * registers as fields. Look-ups by name go through the type registry and then through the
 * mappings, so a class that exists but isn't mapped counts as none.
 */
#include "game/ui/screens/screen_manifest.h"

#include <algorithm>

void ScreenSceneProxy::Describe(engine::TypeBuilder<ScreenSceneProxy>& type) {
    type.Record<QM::SceneProxy>("ScreenSceneProxy");
    ENGINE_FIELDS(m_screenType);
}

void ScreenManifest::ManifestScreenMetaData::Describe(engine::TypeBuilder<ManifestScreenMetaData>& type) {
    type.Record("ScreenManifest.ManifestScreenMetaData");
    ENGINE_FIELDS(KeepLoaded, PreventDuplicates);
}

void ScreenManifest::ManifestMapping::Describe(engine::TypeBuilder<ManifestMapping>& type) {
    type.Record("ScreenManifest.ManifestMapping");
    ENGINE_FIELDS(m_sceneAsset, m_screensMetaData);
}

void ScreenManifest::ScreenTransitionInfo::Describe(engine::TypeBuilder<ScreenTransitionInfo>& type) {
    type.Record("ScreenManifest.ScreenTransitionInfo");
    ENGINE_FIELDS(m_source, m_destination, m_tweenerGroupId, m_bidirectional);
}

void ScreenManifest::Describe(engine::TypeBuilder<ScreenManifest>& type) {
    type.Class<engine::Asset>("ScreenManifest");
    ENGINE_FIELDS(m_mappings, m_transitions);
}

bool ScreenManifest::ScreenTransitionInfo::Matches(std::string_view source, std::string_view destination) const {
    const auto leads = [this](std::string_view from, std::string_view to) {
        // An entry with an empty source and the destination Store matches Home to Store. If it is
        // bidirectional, the swapped call makes it match Store to Home as well.
        return (m_source.empty() || m_source == from) && (m_destination.empty() || m_destination == to);
    };
    return leads(source, destination) || (m_bidirectional && leads(destination, source));
}

const ScreenManifest::ManifestMapping* ScreenManifest::GetMapping(ScreenType screenType) const {
    const auto found = std::ranges::find(m_mappings, screenType, &ManifestMapping::ScreenType);
    // Without the check on screenType, none would match a mapping whose own type name resolves to
    // none. The pointer leads into m_mappings, so an Include that adds entries can invalidate it.
    return screenType && found != m_mappings.end() ? &*found : nullptr;
}

const ScreenManifest::ManifestMapping* ScreenManifest::GetMapping(std::string_view screenName) const {
    return GetMapping(engine::TypeRegistry::Find(screenName));
}

ScreenType ScreenManifest::GetScreenType(std::string_view screenName) const {
    const ManifestMapping* const mapping = GetMapping(screenName);
    return mapping ? mapping->ScreenType() : nullptr;
}

std::string ScreenManifest::GetTweenerGroupIDForTransition(std::string_view sourceScreenType,
                                                           std::string_view destScreenType) const {
    // The order of the entries decides: one with empty names must stand after the more specific
    // ones, or it hides them.
    for (const ScreenTransitionInfo& transition : m_transitions) {
        if (transition.Matches(sourceScreenType, destScreenType)) return transition.TweenerGroupId();
    }
    return {};
}

void ScreenManifest::Include(const ScreenManifest& other) {
    for (const ManifestMapping& mapping : other.m_mappings) {
        // Entries that are already here win. Transitions aren't taken over.
        if (!GetMapping(mapping.SceneAsset().ScreenTypeName())) m_mappings.push_back(mapping);
    }
}
