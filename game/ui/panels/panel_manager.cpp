/*
 * Keeps a table of panels by id and loads and unloads the scenes they lie in. Lists enter panels
 * as not loaded; RequestPanel starts loading a scene, and the UIPanelRegister in the scene that
 * arrives hands its panels over, which makes them available to GetPanel. UIPanelLoader drives this
 * by group for as long as it lives. Lists must be registered before the groups or panels they name
 * are asked for.
 */
#include "game/ui/panels/panel_manager.h"

#include <algorithm>

#include "engine/objects/scene.h"

void UIPanelListEntry::Describe(engine::TypeBuilder<UIPanelListEntry>& type) {
    type.Record("UIPanelListEntry");
    ENGINE_FIELDS(m_panelId, m_sceneName, m_panelGroupId);
}

void UIPanelList::Describe(engine::TypeBuilder<UIPanelList>& type) {
    type.Class<engine::Asset>("UIPanelList");
    ENGINE_FIELDS(m_panels);
}

// --- The manager

void UIPanelManager::Describe(engine::TypeBuilder<UIPanelManager>& type) {
    type.Class<Singleton>("UIPanelManager");
}

UILoadablePanel& UIPanelManager::GetOrCreateLoadablePanel(const std::string& panelId, const std::string& sceneName,
                                                          const std::optional<std::string>& panelGroup) {
    // An existing entry keeps its load state and its instance; registering it again only renews
    // its scene.
    const auto [place, isNew] = m_loadablePanels.try_emplace(panelId);
    UILoadablePanel& entry = place->second;
    entry.m_panelId = panelId;
    entry.m_panelScene = sceneName;
    // The first registration decides the group. RegisterLoadedPanel passes none, and must not wipe
    // the group that a list gave the panel.
    if (isNew) entry.m_panelGroup = panelGroup;
    return entry;
}

void UIPanelManager::RegisterPanelList(UIPanelList& pl) {
    // A list is remembered once, however many scenes register it, but its entries are gone through
    // each time.
    if (std::find(m_panelLists.begin(), m_panelLists.end(), &pl) == m_panelLists.end()) m_panelLists.emplace_back(pl);
    for (const UIPanelListEntry& listed : pl.m_panels) {
        GetOrCreateLoadablePanel(listed.m_panelId, listed.m_sceneName, listed.m_panelGroupId);
    }
}

void UIPanelManager::RegisterLoadedPanels(engine::SceneObject& root) {
    for (UIPanel* panel : root.GetComponentsBelow<UIPanel>(engine::Inactive::Include))
        RegisterLoadedPanel(*panel, root);
    // Marks where the root came from, and reads the scene's name before the root moves below the
    // manager.
    root.SetName(root.Name() + " [" + root.GetScene()->Name() + "]");
    root.SetParent(&sceneObject(), engine::Keep::LocalValues);
}

void UIPanelManager::RegisterLoadedPanel(UIPanel& panel, engine::SceneObject& root) {
    UILoadablePanel& entry = GetOrCreateLoadablePanel(panel.GetPanelId(), root.GetScene()->Name(), std::nullopt);
    // Panels arrive hidden, whatever their scene had them at, and wait until someone shows them.
    panel.sceneObject().SetActive(false);
    entry.m_panelInstance = panel;
    entry.m_panelSceneRoot = root;
    entry.m_loadState = UIPanelLoadState::Loaded;
}

void UIPanelManager::BeginSceneLoad(const std::string& sceneName) {
    engine::Scenes::LoadAsync(sceneName, engine::LoadSceneMode::Additive);  // first: it refuses an unknown scene
    for (auto& [id, entry] : m_loadablePanels) {
        // Marks every panel of that scene and not just the requested one, so a request for its
        // neighbour does not load the scene a second time.
        if (entry.m_panelScene == sceneName) entry.m_loadState = UIPanelLoadState::Loading;
    }
}

void UIPanelManager::PreloadPanelGroup(const std::string& group) {
    for (const auto& [id, entry] : m_loadablePanels) {
        // If two panels of the group share a scene, the request for the first marks both as
        // loading, and the second request just returns that state. Panels without a group match no
        // name.
        if (entry.m_panelGroup == group) RequestPanel(id);
    }
}

void UIPanelManager::UnloadPanelGroup(const std::string& group) {
    // First collects the roots of the group's loaded panels, then clears every loaded panel below
    // those roots. If A of this group and B of another came in one scene, both go, since
    // destroying the root takes both. A panel that is still loading is not touched.
    std::vector<engine::Ref<engine::SceneObject>> roots;
    for (const auto& [id, entry] : m_loadablePanels) {
        if (entry.m_panelGroup == group && entry.m_loadState == UIPanelLoadState::Loaded) {
            roots.push_back(entry.m_panelSceneRoot);
        }
    }
    for (auto& [id, entry] : m_loadablePanels) {
        const bool goes = std::ranges::find(roots, entry.m_panelSceneRoot) != roots.end();
        if (!goes || entry.m_loadState != UIPanelLoadState::Loaded) continue;
        entry.m_loadState = UIPanelLoadState::NotLoaded;
        entry.m_panelInstance = nullptr;
        entry.m_panelSceneRoot = nullptr;
    }
    // Comes after the entries are cleared, so code that runs during the destruction gets no dying
    // panel from GetPanel.
    for (const engine::Ref<engine::SceneObject>& root : roots) engine::Destroy(root.Get());
}

UIPanelLoadState UIPanelManager::RequestPanel(const std::string& panelId) {
    const auto found = m_loadablePanels.find(panelId);
    // An id that no list or scene has registered cannot be loaded, as its scene is not known.
    if (panelId.empty() || found == m_loadablePanels.end()) return UIPanelLoadState::NotLoaded;
    if (found->second.m_loadState == UIPanelLoadState::NotLoaded) BeginSceneLoad(found->second.m_panelScene);
    // Read after BeginSceneLoad, which changes this very entry: a first request returns Loading
    // and not NotLoaded.
    return found->second.m_loadState;
}

UIPanel* UIPanelManager::GetPanel(const std::string& panelId) const {
    const auto found = m_loadablePanels.find(panelId);
    const bool isLoaded = found != m_loadablePanels.end() && found->second.m_loadState == UIPanelLoadState::Loaded;
    return isLoaded ? found->second.m_panelInstance.Get() : nullptr;
}

// --- What scenes place

void UIPanelRegister::Describe(engine::TypeBuilder<UIPanelRegister>& type) {
    type.Class<engine::Component>("UIPanelRegister");
    ENGINE_FIELDS(m_panelList, m_bootSceneName, m_destroyOnAwake);
}

void UIPanelRegister::OnCreated() {
    // Asked before the first use of Instance(), after which the answer could no longer tell
    // whether this scene came first.
    const bool cameFirst = !UIPanelManager::IsInstanceCreated();
    // The list goes before the panels of this scene. The other way round, their entries would be
    // created without a group, and the list could not add it afterwards.
    if (m_panelList) UIPanelManager::Instance()->RegisterPanelList(*m_panelList);
    UIPanelManager::Instance()->RegisterLoadedPanels(sceneObject());
    if (cameFirst && !m_bootSceneName.empty()) engine::Scenes::Load(m_bootSceneName);
    engine::Destroy(std::exchange(m_destroyOnAwake, nullptr).Get());
}

void UIPanelLoader::Describe(engine::TypeBuilder<UIPanelLoader>& type) {
    type.Class<engine::Component>("UIPanelLoader");
    ENGINE_FIELDS(m_panelListsToRegister, m_panelGroupsToPreload, m_panelGroupsToUnloadOnDestroy);
}

void UIPanelLoader::OnCreated() {
    // Lists first: preloading finds a group by searching the registered entries, and a group that
    // is not there yet loads nothing.
    for (const engine::Ref<UIPanelList>& list : m_panelListsToRegister) {
        if (list) UIPanelManager::Instance()->RegisterPanelList(*list);
    }
    for (const std::string& group : m_panelGroupsToPreload) {
        if (!group.empty()) UIPanelManager::Instance()->PreloadPanelGroup(group);
    }
}

void UIPanelLoader::OnDestroyed() {
    if (!UIPanelManager::IsInstanceValid()) return;  // the application quits
    for (const std::string& group : m_panelGroupsToUnloadOnDestroy) {
        if (!group.empty()) UIPanelManager::Instance()->UnloadPanelGroup(group);
    }
}
