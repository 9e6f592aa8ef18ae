/*
 * Declares tabs and the group that connects each of them with a page. The group owns the choice:
 * it sets a button's active flag, and the button turns its flags into a look and an event. A
 * button finds its group by searching upwards, while the group knows its buttons from its list of
 * pages, so a tab needs both links for its clicks to work.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/types/event.h"
#include "engine/types/type_info.h"
#include "game/ui/text/text_style.h"
#include "game/ui/text/ui_text.h"

// A tab of a UITabGroup above it.
class UITabButton : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UITabButton>& type);

    bool PageActive() const { return m_pageActive; }
    void SetPageActive(bool active);
    bool PageEnabled() const { return m_pageEnabled; }
    void SetPageEnabled(bool pageEnabled);
    void RefreshState();
    engine::Event<>& ClickedEvent() { return m_clickedEvent; }  // its page has become the one that is shown

    void OnCreated() override;
    // Brings the look in line with the flags whenever the button is enabled, even if no page has
    // been activated yet.
    void OnEnabled() override { RefreshState(); }

private:
    void OnClick();

    // Either kind of label may be absent; those that are set get the same colour.
    engine::Ref<UIText> m_label;
    engine::Ref<engine::TextLabel> m_dynamicLabel;
    engine::Ref<UITextStyle> m_textStyle;
    engine::Ref<engine::SceneObject> m_enableWhenSelected, m_enableWhenUnselected, m_enableWhenNotSelectable;
    std::string m_audioOnClick = "UI_Click";
    engine::Event<> m_clickedEvent;
    // Independent of m_pageActive: the active page's tab can be disabled and keeps that flag
    // meanwhile.
    bool m_pageEnabled = true;
    // Starts as false, so the first page to be shown raises its button's event too.
    bool m_pageActive = false;
};

// A row of tabs, each of which shows one page. Pages may share their object.
class UITabGroup : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UITabGroup>& type);

    struct TabPage {
        static void Describe(engine::TypeBuilder<TabPage>& type);

        std::string m_pageId;
        engine::Ref<engine::SceneObject> m_pageRoot;
        engine::Ref<UITabButton> m_tabButton;
    };

    // Matters only before OnStarted, which reads the flag once. A caller that turns it off must
    // activate a page itself.
    void SetAutoActivatePage(bool activates) { m_autoActivatePage = activates; }
    void ActivatePage(const std::string& pageId);  // where that tab is hidden: the first that isn't
    void ActivatePage(const UITabButton& button);
    void ActivateFirstAvailablePage();
    void SetTabGroupEnabled(bool groupEnabled);
    std::optional<std::string> GetPageID(const UITabButton& button) const;

    void OnStarted() override;

private:
    const TabPage* PageOf(const UITabButton& button) const;
    void Show(const TabPage& chosen);

    std::string m_initialPage;
    std::vector<TabPage> m_pages;
    bool m_autoActivatePage = true;
};
