#pragma once

#include "game/ui/overlays/base_overlay.h"
#include "game/ui/screens/base_screen.h"
#include "game/ui/text/number_ticker.h"
#include "game/ui/tooltips/notification_toast.h"

// Shows the first screen.
class GalleryStart : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GalleryStart>& type);
    void OnStarted() override;
};

// A purse that counts up whenever it comes in.
class GalleryOverlay : public BaseOverlay {
public:
    static void Describe(engine::TypeBuilder<GalleryOverlay>& type);
    void TweenIn(std::string_view tweenerGroupId, bool immediate) override;

private:
    engine::Ref<UITextNumberTicker> m_gold;
    std::int64_t m_owned = 0;
};

class GalleryHomeScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<GalleryHomeScreen>& type);
    void Open(const std::string& screenClass);
};

class GalleryControlsScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<GalleryControlsScreen>& type);
};

// Shows when it is asked to, and not when it is enabled.
class GalleryToast : public AbstractNotificationToast<GalleryHomeScreen> {
public:
    static void Describe(engine::TypeBuilder<GalleryToast>& type);
    std::string ToastId() const override { return "Gallery"; }
    void Announce();

private:
    std::optional<std::string> DetermineMessageToShow() override { return std::exchange(m_news, std::nullopt); }

    std::optional<std::string> m_news;
};

// Type, colours and icons. It finds the icons itself, so that a new one is seen at once.
class GalleryArtScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<GalleryArtScreen>& type);
    void OnCreated() override;

private:
    engine::Ref<engine::SceneObject> m_icons;
    engine::Ref<engine::SceneObject> m_iconTemplate;
};
