#pragma once

#include <map>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "engine/content/content.h"
#include "game/core/services/singleton.h"
#include "game/ui/panels/panel.h"

enum class UIPanelLoadState { NotLoaded, Loading, Loaded };

struct UIPanelListEntry {
    static void Describe(engine::TypeBuilder<UIPanelListEntry>& type);

    bool operator<(const UIPanelListEntry& other) const {
        return std::tie(m_sceneName, m_panelId) < std::tie(other.m_sceneName, other.m_panelId);
    }

    std::string m_panelId;
    std::string m_sceneName;
    std::string m_panelGroupId;
};

// Which scene holds each panel, and which are loaded and unloaded together.
class UIPanelList : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<UIPanelList>& type);

    std::vector<UIPanelListEntry> m_panels;
};

struct UILoadablePanel {
    bool operator<(const UILoadablePanel& other) const {
        return std::tie(m_panelScene, m_panelId) < std::tie(other.m_panelScene, other.m_panelId);
    }

    std::string m_panelId;
    std::string m_panelScene;
    std::optional<std::string> m_panelGroup;  // none: no list names it
    UIPanelLoadState m_loadState = UIPanelLoadState::NotLoaded;
    engine::Ref<UIPanel> m_panelInstance;
    engine::Ref<engine::SceneObject> m_panelSceneRoot;
};

// Loads panels that lie in scenes of their own, and keeps them below itself until their group is unloaded.
class UIPanelManager : public QM::Singleton<UIPanelManager> {
public:
    static void Describe(engine::TypeBuilder<UIPanelManager>& type);

    void RegisterPanelList(UIPanelList& pl);
    void RegisterLoadedPanels(engine::SceneObject& root);  // for the UIPanelRegister of a scene that has arrived

    void PreloadPanelGroup(const std::string& group);
    void UnloadPanelGroup(const std::string& group);            // with whatever else came in the same scenes
    UIPanelLoadState RequestPanel(const std::string& panelId);  // loads it if need be
    UIPanel* GetPanel(const std::string& panelId) const;        // none until it is loaded

    const std::map<std::string, UILoadablePanel>& GetLoadablePanels() const { return m_loadablePanels; }
    const std::vector<engine::Ref<UIPanelList>>& GetPanelLists() const { return m_panelLists; }

private:
    UILoadablePanel& GetOrCreateLoadablePanel(const std::string& panelId, const std::string& sceneName,
                                              const std::optional<std::string>& panelGroup);
    void RegisterLoadedPanel(UIPanel& panel, engine::SceneObject& root);
    void BeginSceneLoad(const std::string& sceneName);

    std::map<std::string, UILoadablePanel> m_loadablePanels;
    std::vector<engine::Ref<UIPanelList>> m_panelLists;
};

// On the root of a scene of panels: hands them to the manager.
class UIPanelRegister : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIPanelRegister>& type);

    void OnCreated() override;

private:
    engine::Ref<UIPanelList> m_panelList;
    std::string m_bootSceneName;  // loaded in place of all others when this scene came first of all
    engine::Ref<engine::SceneObject> m_destroyOnAwake;
};

// In a scene that needs groups of panels.
class UIPanelLoader : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIPanelLoader>& type);

    void OnCreated() override;
    void OnDestroyed() override;

private:
    std::vector<engine::Ref<UIPanelList>> m_panelListsToRegister;
    std::vector<std::string> m_panelGroupsToPreload;
    std::vector<std::string> m_panelGroupsToUnloadOnDestroy;
};
