/*
 * Drives a small set of screens for looking at the interface. A starter component shows the home
 * screen on a reset stack, and the home screen opens others by the class name given to its
 * operation. The overlay, toast and art screen each add one behaviour to a base class.
 */
#include "game/client/gallery/screens.h"

#include "engine/canvas/image.h"
#include "game/core/text/text.h"
#include "game/ui/screens/screen_manager.h"

void GalleryStart::Describe(engine::TypeBuilder<GalleryStart>& type) {
    type.Class<engine::Component>("GalleryStart");
}

void GalleryStart::OnStarted() {
    ScreenManager::Instance()->Show<GalleryHomeScreen>({}, StackInteraction::Reset);
}

void GalleryOverlay::Describe(engine::TypeBuilder<GalleryOverlay>& type) {
    type.Class<BaseOverlay>("GalleryOverlay");
    ENGINE_FIELDS(m_gold);
}

void GalleryOverlay::TweenIn(std::string_view tweenerGroupId, bool immediate) {
    constexpr int c_allowance = 1250;
    BaseOverlay::TweenIn(tweenerGroupId, immediate);
    // The sum grows on immediate calls too, so the ticker has a new target each time: 1250, then
    // 2500, then 3750.
    m_owned += c_allowance;
    m_gold->TickToValue(m_owned, immediate);
}

void GalleryHomeScreen::Describe(engine::TypeBuilder<GalleryHomeScreen>& type) {
    type.Class<BaseScreen>("GalleryHomeScreen");
    type.Operation("Open", &GalleryHomeScreen::Open);
}

void GalleryHomeScreen::Open(const std::string& screenClass) {
    if (m_screenManager) m_screenManager->Show(engine::TypeRegistry::Find(screenClass));
}

void GalleryControlsScreen::Describe(engine::TypeBuilder<GalleryControlsScreen>& type) {
    type.Class<BaseScreen>("GalleryControlsScreen");
}

void GalleryToast::Describe(engine::TypeBuilder<GalleryToast>& type) {
    type.Class<AbstractNotificationToast<>>("GalleryToast");
    type.Operation("Announce", &GalleryToast::Announce);
}

void GalleryToast::Announce() {
    // Must be set before the refresh is asked for: DetermineMessageToShow hands the text out once
    // and leaves nullopt behind.
    m_news = QM::Text::Get("STR_GALLERY_NEWS");
    RequestRefreshUI();
}

void GalleryArtScreen::Describe(engine::TypeBuilder<GalleryArtScreen>& type) {
    type.Class<BaseScreen>("GalleryArtScreen");
    ENGINE_FIELDS(m_icons, m_iconTemplate);
}

void GalleryArtScreen::OnCreated() {
    BaseScreen::OnCreated();
    for (const std::string& path : engine::Content::Paths("ui/icons")) {
        engine::SceneObject& icon = engine::Instantiate(*m_iconTemplate, m_icons.Get());
        // The cast gives null for an asset that is not a sprite; its copy of the template is made
        // all the same.
        icon.GetComponent<engine::Image>()->SetSprite(dynamic_cast<engine::Sprite*>(engine::Content::Load(path)));
    }
}
