/*
 * Runs a group of tabs of which one is selected. A press goes from the tab up to its group, which
 * reorders and recolours its tabs and raises the event with the tab's id. Hiding a tab is separate
 * from selecting one: a hidden tab keeps its place in the group and ignores Refresh until
 * SetTabVisible shows it again.
 */
#include "game/widgets/navigation/tabs/stats_tabs.h"

#include "engine/objects/scene_object.h"

void UIStatsTab::Describe(engine::TypeBuilder<UIStatsTab>& type) {
    type.Class<engine::Component>("UIStatsTab");
    ENGINE_FIELDS(m_tabId, m_background, m_border, m_contentCanvasGroup, m_hidden);
    type.Operation("OnPressed", &UIStatsTab::OnPressed);
}

void UIStatsTab::Refresh(bool visible, engine::Color bgColor, engine::Color borderColor, float contentAlpha) {
    // Without this, the next ActivateTab would show a hidden tab again, as it refreshes each tab
    // as visible.
    if (m_hidden) return;
    sceneObject().SetActive(visible);
    if (m_background) m_background->SetColor(bgColor);
    if (m_border) m_border->SetColor(borderColor);
    if (m_contentCanvasGroup) m_contentCanvasGroup->SetAlpha(contentAlpha);
}

void UIStatsTab::OnPressed() {
    if (auto* const group = sceneObject().GetComponentAbove<UIStatsTabGroup>()) group->ActivateTab(m_tabId, true);
}

void UIStatsTabGroup::Describe(engine::TypeBuilder<UIStatsTabGroup>& type) {
    type.Class<engine::Component>("UIStatsTabGroup");
    ENGINE_FIELDS(m_tabs, m_selectedBGCol, m_selectedBorderCol, m_selectedContentAlpha, m_unselectedBGCol,
                  m_unselectedBorderCol, m_unselectedContentAlpha, m_onTabPressed);
}

void UIStatsTabGroup::OnCreated() {
    // A tab activated before this point is kept. The default one is selected without raising the
    // event.
    if (!m_activeTab && !m_tabs.empty()) ActivateTab(m_tabs.front()->TabId(), false);
}

void UIStatsTabGroup::ActivateTab(std::string tabId, bool invokeTabPressed) {
    for (const engine::Ref<UIStatsTab>& tab : m_tabs) {
        engine::SceneObject& object = tab->sceneObject();
        const bool selected = tab->TabId() == tabId;
        // Selecting B among A, B and C puts A at 0, B at 2 and C at 0, which leaves the order C,
        // A, B. The others go to the front of the order, so they can't end up after the selected
        // one.
        object.SetSiblingIndex(selected ? object.Parent()->ChildCount() - 1 : 0);
        SetState(*tab, selected ? TabState::Selected : TabState::Unselected);
        if (!selected) continue;
        m_activeTab = tab;
        if (invokeTabPressed) m_onTabPressed.Raise(tabId);
    }
}

void UIStatsTabGroup::SetTabVisible(const std::string& tabId, bool visible) {
    for (const engine::Ref<UIStatsTab>& tab : m_tabs) {
        if (tab->TabId() != tabId) continue;
        // Refresh does nothing while the tab is hidden, so the flag is lifted for the change and
        // set to its final value afterwards.
        tab->SetHidden(false);
        // The active tab stays active while hidden, so it comes back in the selected colours.
        SetState(*tab, !visible ? TabState::Hidden : tab == m_activeTab ? TabState::Selected : TabState::Unselected);
        tab->SetHidden(!visible);
    }
}

void UIStatsTabGroup::SetState(UIStatsTab& tab, TabState state) const {
    if (state == TabState::Selected)
        return tab.Refresh(true, m_selectedBGCol, m_selectedBorderCol, m_selectedContentAlpha);
    tab.Refresh(state != TabState::Hidden, m_unselectedBGCol, m_unselectedBorderCol, m_unselectedContentAlpha);
}
