#include "game/frontend/details/capture_button.h"

#include <algorithm>

#include "game/platform/recording/screen_recording.h"
#include "game/platform/screen_image_capture.h"

void UnitDetailsARCaptureButton::Describe(engine::TypeBuilder<UnitDetailsARCaptureButton>& type) {
    type.Class<engine::Component>("UnitDetailsARCaptureButton");
    ENGINE_FIELDS(m_pressTween, m_holdFill, m_pressAndHoldButton, m_tapInterval);
    type.Operation("OnDown", &UnitDetailsARCaptureButton::OnDown);
    type.Operation("OnUp", &UnitDetailsARCaptureButton::OnUp);
}

void UnitDetailsARCaptureButton::OnEnabled() {
    m_pressTween->SkipReverse();
    UpdateFill();
}

void UnitDetailsARCaptureButton::OnUp() {
    m_pressTween->PlayReverse();
    if (m_latestProgress < TapShare() && !ScreenRecording::IsRecording())
        ScreenImageCapture::Get().OnCaptureScreenPressed();
}

void UnitDetailsARCaptureButton::UpdateFill() {
    m_latestProgress = m_pressAndHoldButton->CurrentlyHeld() ? m_pressAndHoldButton->HoldProgress() : 0;
    const float tap = TapShare();
    m_holdFill->SetFillAmount(tap < 1 ? std::clamp((m_latestProgress - tap) / (1 - tap), 0.0f, 1.0f) : 0);
}

float UnitDetailsARCaptureButton::TapShare() const {
    const float hold = m_pressAndHoldButton->HoldInterval();
    return hold > 0 ? m_tapInterval / hold : 1;
}
