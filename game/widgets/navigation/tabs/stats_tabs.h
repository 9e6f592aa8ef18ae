#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/objects/component.h"
#include "engine/types/event.h"
#include "engine/types/type_info.h"

class UIStatsTab : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIStatsTab>& type);

    const std::string& TabId() const { return m_tabId; }
    void SetHidden(bool hidden) { m_hidden = hidden; }  // then Refresh does nothing
    void Refresh(bool visible, engine::Color bgColor, engine::Color borderColor, float contentAlpha);
    void OnPressed();

private:
    std::string m_tabId;
    engine::Ref<engine::Image> m_background, m_border;
    engine::Ref<engine::CanvasGroup> m_contentCanvasGroup;
    bool m_hidden = false;
};

// Tabs that overlap: the selected one is drawn in front, in colours of its own. They change their order among the
// children, so no layout group may place them.
class UIStatsTabGroup : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIStatsTabGroup>& type);

    enum class TabState { Selected, Unselected, Hidden };
    using TabPressedEvent = engine::Event<std::string>;

    void ActivateTab(std::string tabId, bool invokeTabPressed);
    void SetTabVisible(const std::string& tabId, bool visible);
    TabPressedEvent& OnTabPressed() { return m_onTabPressed; }

    void OnCreated() override;

private:
    void SetState(UIStatsTab& tab, TabState state) const;

    std::vector<engine::Ref<UIStatsTab>> m_tabs;
    engine::Color m_selectedBGCol, m_selectedBorderCol, m_unselectedBGCol, m_unselectedBorderCol;
    float m_selectedContentAlpha = 1, m_unselectedContentAlpha = 1;
    TabPressedEvent m_onTabPressed;
    engine::Ref<UIStatsTab> m_activeTab;
};
