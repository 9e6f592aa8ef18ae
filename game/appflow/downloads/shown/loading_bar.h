#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text_label.h"
#include "game/appflow/downloads/bundled_content_manager.h"

// Shows how far the downloads are, while there are any.
class AssetBundleLoadingBar : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AssetBundleLoadingBar>& type);
    static bool& CanShowLoadingBar();  // bars follow downloads only while it is set

    void Hide();

    void OnCreated() override { Hide(); }
    void OnUpdate() override;
    void OnDisabled() override { Hide(); }

private:
    void Show(bool inProgress, std::int64_t currentBytes, std::int64_t maxBytes);

    engine::Ref<engine::Canvas> m_canvas;
    engine::Ref<engine::Image> m_innerBar;
    std::string m_percentTextIdPrefix;
    engine::Ref<engine::TextLabel> m_percentText;
    engine::Ref<engine::TextLabel> m_megabyteText;

    engine::Ref<BundledContentManager> m_followed;
    decltype(BundledContentManager::OnProgressChanged)::Token m_subscription{};
};

// Of the scene in which the player waits for downloads: its large bar takes the place of all others.
class BundleLoadingScreen : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<BundleLoadingScreen>& type);
    static bool IsVisible();

    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    engine::Ref<AssetBundleLoadingBar> m_bigBar;
};
