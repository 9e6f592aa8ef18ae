#include "game/ui/scrolling/page_index.h"

#include "game/audio/playback/audio_controller.h"
#include "game/ui/overlays/overlay_manager.h"
#include "game/ui/screens/screen_manager.h"

namespace {

template <class T>
T& FoundOrAddedOn(engine::SceneObject& object) {
    T* const found = object.GetComponent<T>();
    return found ? *found : object.AddComponent<T>();
}

}  // namespace

void UIScrollPageIndex::Describe(engine::TypeBuilder<UIScrollPageIndex>& type) {
    type.Class<QM::CachedComponent>("UIScrollPageIndex");
    ENGINE_FIELDS(m_scrollSnapComponent, m_usableChildren, m_clickAudioID);
}

void UIScrollPageIndex::OnCreated() {
    if (!m_init) SetEnabled(false);
}

void UIScrollPageIndex::OnDestroyed() {
    Disconnect();
}

void UIScrollPageIndex::Init() {
    Disconnect();
    for (const engine::Ref<engine::SceneObject>& child : m_usableChildren) {
        m_childLayouts.emplace_back(FoundOrAddedOn<engine::LayoutElement>(*child));
        auto& button = FoundOrAddedOn<engine::Button>(*child);
        button.OnClick().Add([self = engine::Ref<UIScrollPageIndex>(this), page = ItemCount()] {
            if (self) self->HandleButtonClick(page);
        });
        m_childButtons.emplace_back(button);
    }
    m_init = true;
    SetEnabled(true);
}

void UIScrollPageIndex::Disconnect() {
    for (const engine::Ref<engine::Button>& button : m_childButtons) {
        if (button) button->OnClick().RemoveAll();
    }
    m_childButtons.clear();
    m_childLayouts.clear();
}

void UIScrollPageIndex::HandleButtonClick(int buttonIndex) {
    if (!m_interactionEnabled || !Enabled()) return;
    const engine::Ref<OverlayManager> overlays = OverlayManager::Instance();
    if (!overlays || !overlays->IsOverlayActiveAndEnabled("CarouselOverlay")) return;
    if (ScreenManager::Instance() && ScreenManager::Instance()->IsActiveTransition()) return;
    m_scrollSnapComponent->GoToPage(buttonIndex);
    AudioController::Play(m_clickAudioID);
}
