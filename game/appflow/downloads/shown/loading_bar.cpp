#include "game/appflow/downloads/shown/loading_bar.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/objects/scene.h"
#include "game/core/text/text.h"
#include "game/core/text/text_format.h"

namespace {

struct BarSwitches {
    bool canShow = false;
    bool isScreenVisible = false;
};

}  // namespace

void AssetBundleLoadingBar::Describe(engine::TypeBuilder<AssetBundleLoadingBar>& type) {
    type.Class<engine::Component>("AssetBundleLoadingBar");
    ENGINE_FIELDS(m_canvas, m_innerBar, m_percentTextIdPrefix, m_percentText, m_megabyteText);
}

bool& AssetBundleLoadingBar::CanShowLoadingBar() {
    return engine::ProcessState<BarSwitches>().canShow;
}

void AssetBundleLoadingBar::OnUpdate() {
    if (m_followed && !CanShowLoadingBar()) return Hide();
    if (m_followed || !CanShowLoadingBar() || !BundledContentManager::IsInstanceCreated()) return;
    m_followed = BundledContentManager::Instance();
    m_subscription = m_followed->OnProgressChanged.Add([this](bool inProgress, std::int64_t current, std::int64_t,
                                                              std::int64_t max) { Show(inProgress, current, max); });
}

void AssetBundleLoadingBar::Hide() {
    if (m_followed) m_followed->OnProgressChanged.Remove(m_subscription);
    m_followed = nullptr;
    if (m_canvas) m_canvas->SetEnabled(false);
}

void AssetBundleLoadingBar::Show(bool inProgress, std::int64_t currentBytes, std::int64_t maxBytes) {
    const auto current = static_cast<double>(currentBytes), max = static_cast<double>(maxBytes);
    const double fill = max > 0 ? std::clamp(current / max, 0.0, 1.0) : 0;
    m_canvas->SetEnabled(inProgress);
    m_innerBar->SetFillAmount(static_cast<float>(fill));
    if (m_percentText) {
        m_percentText->SetText(QM::Text::GetIfNotNullOrEmpty(m_percentTextIdPrefix) +
                               QM::Text::GetFormatted("STR_PERCENTAGE", static_cast<int>(fill * 100)));
    }
    if (m_megabyteText)
        m_megabyteText->SetText(QM::Format("{0:F1}MB / {1:F1}MB", current / (1 << 20), max / (1 << 20)));
}

void BundleLoadingScreen::Describe(engine::TypeBuilder<BundleLoadingScreen>& type) {
    type.Class<engine::Component>("BundleLoadingScreen");
    ENGINE_FIELDS(m_bigBar);
}

bool BundleLoadingScreen::IsVisible() {
    return engine::ProcessState<BarSwitches>().isScreenVisible;
}

void BundleLoadingScreen::OnStarted() {
    for (AssetBundleLoadingBar* bar : engine::Scenes::FindAll<AssetBundleLoadingBar>())
        bar->sceneObject().SetActive(false);
    m_bigBar->sceneObject().SetActive(true);
}

void BundleLoadingScreen::OnEnabled() {
    engine::ProcessState<BarSwitches>() = {true, true};
}

void BundleLoadingScreen::OnDisabled() {
    engine::ProcessState<BarSwitches>() = {};
}
