#pragma once

#include <string>
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/layout_element.h"
#include "engine/canvas/paged_view.h"
#include "game/core/components/cached_component.h"

// Makes a row of objects the buttons for the pages of the main menu's paged view. Off until Init.
class UIScrollPageIndex : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<UIScrollPageIndex>& type);

    virtual void Init();
    void ToggleInteractivityEnabled(bool isEnabled) { m_interactionEnabled = isEnabled; }
    void HandleButtonClick(int buttonIndex);  // refused while screens change, or the carousel is hidden

    void OnCreated() override;
    void OnDestroyed() override;

protected:
    int ItemCount() const { return static_cast<int>(m_childButtons.size()); }

    engine::Ref<engine::PagedView> m_scrollSnapComponent;
    std::vector<engine::Ref<engine::SceneObject>> m_usableChildren;  // one for each page
    std::string m_clickAudioID = "UI_Click";

    std::vector<engine::Ref<engine::LayoutElement>> m_childLayouts;
    std::vector<engine::Ref<engine::Button>> m_childButtons;
    bool m_init = false;

private:
    void Disconnect();

    bool m_interactionEnabled = true;
};
