#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/content/content.h"
#include "game/ui/screens/scene_proxy.h"
#include "game/ui/screens/show_request.h"

// A scene, and the screen that it holds.
class ScreenSceneProxy : public QM::SceneProxy {
public:
    static void Describe(engine::TypeBuilder<ScreenSceneProxy>& type);

    const std::string& ScreenTypeName() const { return m_screenType; }
    ::ScreenType ScreenType() const { return engine::TypeRegistry::Find(m_screenType); }

private:
    std::string m_screenType;
};

// Which scene holds each screen that is loaded on demand, and which tweens play between two screens.
class ScreenManifest : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<ScreenManifest>& type);

    struct ManifestScreenMetaData {
        static void Describe(engine::TypeBuilder<ManifestScreenMetaData>& type);

        bool KeepLoaded = false;         // when it leaves the stack
        bool PreventDuplicates = false;  // pushing it again cuts the stack back to its earlier entry
    };

    class ManifestMapping {
    public:
        static void Describe(engine::TypeBuilder<ManifestMapping>& type);

        const ScreenSceneProxy& SceneAsset() const { return m_sceneAsset; }
        const ManifestScreenMetaData& ScreenMetaData() const { return m_screensMetaData; }
        ::ScreenType ScreenType() const { return m_sceneAsset.ScreenType(); }

    private:
        ScreenSceneProxy m_sceneAsset;
        ManifestScreenMetaData m_screensMetaData;
    };

    class ScreenTransitionInfo {
    public:
        static void Describe(engine::TypeBuilder<ScreenTransitionInfo>& type);

        const std::string& SourceScreenType() const { return m_source; }  // empty: any
        const std::string& DestScreenType() const { return m_destination; }
        const std::string& TweenerGroupId() const { return m_tweenerGroupId; }
        bool Bidirectional() const { return m_bidirectional; }

        bool Matches(std::string_view source, std::string_view destination) const;

    private:
        std::string m_source;
        std::string m_destination;
        std::string m_tweenerGroupId;
        bool m_bidirectional = false;
    };

    static constexpr std::string_view c_noScreen = "None";  // as a transition's source or destination

    const ManifestMapping* GetMapping(ScreenType screenType) const;  // or none
    const ManifestMapping* GetMapping(std::string_view screenName) const;
    const std::vector<ManifestMapping>& GetAllMappings() const { return m_mappings; }
    void Include(const ScreenManifest& other);  // its screens, but for those that are here
    const std::vector<ScreenTransitionInfo>& Transitions() const { return m_transitions; }

    ScreenType GetScreenType(std::string_view screenName) const;  // in any letter case; none unless it is mapped

    // Of the first entry that matches; empty without one.
    std::string GetTweenerGroupIDForTransition(std::string_view sourceScreenType,
                                               std::string_view destScreenType) const;

private:
    std::vector<ManifestMapping> m_mappings;
    std::vector<ScreenTransitionInfo> m_transitions;
};
