/*
 * Switches between pages by their tabs. A click on a tab goes up to the group, and the ways to
 * activate a page end in Show, which sets the page objects and tells each button whether its page
 * is active. The buttons then choose their own look from two flags, enabled and active. Disabling
 * the group changes the looks and blocks clicks, but leaves the current page as it is.
 */
#include "game/widgets/navigation/tabs/tab_group.h"

#include <algorithm>
#include <utility>

#include "engine/base/math.h"
#include "engine/canvas/button.h"
#include "game/audio/playback/audio_controller.h"
#include "game/widgets/navigation/tabs/tab_look.h"
#include "game/widgets/parts.h"

void UITabButton::Describe(engine::TypeBuilder<UITabButton>& type) {
    type.Class<engine::Component>("UITabButton");
    ENGINE_FIELDS(m_label, m_dynamicLabel, m_textStyle, m_enableWhenSelected, m_enableWhenUnselected,
                  m_enableWhenNotSelectable, m_audioOnClick, m_clickedEvent, m_pageEnabled);
}

void UITabButton::OnCreated() {
    FindOrAddComponent<engine::Button>(sceneObject()).OnClick().Add([self = engine::Ref<UITabButton>(this)] {
        if (self) self->OnClick();
    });
}

void UITabButton::OnClick() {
    // A click on the tab of the current page ends here, so it plays no sound.
    if (!m_pageEnabled || m_pageActive) return;
    AudioController::Play(m_audioOnClick);
    if (auto* const group = sceneObject().GetComponentAbove<UITabGroup>()) group->ActivatePage(*this);
}

void UITabButton::SetPageActive(bool active) {
    // The event comes only with a change from inactive to active, so showing the same page again
    // doesn't repeat it. The flag is set first, and a handler that asks PageActive already gets
    // true.
    if (std::exchange(m_pageActive, active) != active && active) m_clickedEvent.Raise();
    RefreshState();
}

void UITabButton::SetPageEnabled(bool pageEnabled) {
    m_pageEnabled = pageEnabled;
    RefreshState();
}

void UITabButton::RefreshState() {
    const TabLook look = TabLookOf(m_pageEnabled, m_pageActive);
    ShowPart(m_enableWhenSelected, look == TabLook::Selected);
    ShowPart(m_enableWhenUnselected, look == TabLook::Unselected);
    ShowPart(m_enableWhenNotSelectable, look == TabLook::Disabled);
    // The parts above change even without a text style; only the label colours depend on it.
    if (!m_textStyle) return;
    const engine::Color color = m_textStyle->GetStyleColor(ColorNameOf(look));
    if (m_label) m_label->SetColor(color);
    if (m_dynamicLabel) m_dynamicLabel->SetColor(color);
}

void UITabGroup::TabPage::Describe(engine::TypeBuilder<TabPage>& type) {
    type.Record("UITabGroup.TabPage");
    ENGINE_FIELDS(m_pageId, m_pageRoot, m_tabButton);
}

void UITabGroup::Describe(engine::TypeBuilder<UITabGroup>& type) {
    type.Class<engine::Component>("UITabGroup");
    ENGINE_FIELDS(m_initialPage, m_pages, m_autoActivatePage);
    type.Operation("SetTabGroupEnabled", &UITabGroup::SetTabGroupEnabled);
}

void UITabGroup::OnStarted() {
    if (m_autoActivatePage) ActivatePage(m_initialPage);
}

void UITabGroup::ActivatePage(const std::string& pageId) {
    const auto page = std::ranges::find(m_pages, pageId, &TabPage::m_pageId);
    // An unknown id leaves the current page in place.
    if (page == m_pages.end()) return;
    // Only this way in checks for a hidden tab. The overload that takes a button shows its page
    // directly.
    if (!page->m_tabButton->sceneObject().IsActive()) return ActivateFirstAvailablePage();
    Show(*page);
}

void UITabGroup::ActivatePage(const UITabButton& button) {
    if (const TabPage* const page = PageOf(button)) Show(*page);
}

// Takes the first in the order of m_pages. If each tab is hidden, nothing changes.
void UITabGroup::ActivateFirstAvailablePage() {
    for (const TabPage& page : m_pages) {
        if (page.m_tabButton->sceneObject().IsActive()) return Show(page);
    }
}

void UITabGroup::Show(const TabPage& chosen) {
    for (const TabPage& page : m_pages) {
        const bool isChosen = &page == &chosen;
        // Pages that share the chosen one's object are passed over. If A and B share one object
        // and C has another, choosing A shows the shared object, skips B and hides C's. Without
        // the test, B would hide the object that A has just shown.
        if (isChosen || page.m_pageRoot != chosen.m_pageRoot) ShowPart(page.m_pageRoot, isChosen);
        page.m_tabButton->SetPageActive(isChosen);
    }
}

void UITabGroup::SetTabGroupEnabled(bool groupEnabled) {
    // The active flags stay, so enabling the group again brings back the selected look.
    // ActivatePage doesn't ask for the enabled flag and still works in between.
    for (const TabPage& page : m_pages) page.m_tabButton->SetPageEnabled(groupEnabled);
}

// The result points into m_pages, so it holds only as long as that vector isn't changed.
const UITabGroup::TabPage* UITabGroup::PageOf(const UITabButton& button) const {
    for (const TabPage& page : m_pages) {
        if (page.m_tabButton == &button) return &page;
    }
    return nullptr;
}

// Empty for a button that belongs to no page here, which keeps it apart from a page whose id is an
// empty string.
std::optional<std::string> UITabGroup::GetPageID(const UITabButton& button) const {
    const TabPage* const page = PageOf(button);
    return page ? std::optional(page->m_pageId) : std::nullopt;
}
