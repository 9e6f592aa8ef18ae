#pragma once

#include <optional>
#include <string>

#include "engine/canvas/scroll_view.h"
#include "engine/content/text_asset.h"
#include "game/ui/screens/base_screen.h"
#include "game/ui/text/ui_text.h"

// The credits roll upwards, over and over, and rest for a while after the player has moved them.
class CreditsScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<CreditsScreen>& type);

    static std::string WithLocalisedIds(const std::string& text);  // each STR_... becomes its text

    void OnDragScrollRect();
    void ForceRefreshCreditsText() { m_creditsText->SetText(GetCreditsText(true)); }

    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void Process(float timeStep) override;

private:
    const std::string& GetCreditsText(bool forceReload);
    void MoveTo(float height);
    static engine::Routine RewindNextFrame(engine::Ref<CreditsScreen> screen);

    engine::Ref<engine::TextAsset> m_creditsContentTextFile;
    engine::Ref<UIText> m_creditsText;
    engine::Ref<engine::RectTransform> m_contentTransform;
    engine::Ref<engine::ScrollView> m_scrollRect;
    float m_autoScrollSpeed = 80;  // units a second

    std::string m_creditsTextContent;
    std::optional<double> m_lastTimeDraggedTime;  // while it rests
    float m_scrollRectParentHeight = 0;
};

// Beside a scroll view: tells when it is the player who moves it.
class ScrollByHandEvent : public engine::Component, public engine::DragHandler, public engine::ScrollHandler {
public:
    static void Describe(engine::TypeBuilder<ScrollByHandEvent>& type);

    void OnDrag(engine::PointerEvent& /*event*/) override { m_onMoved.Raise(); }
    void OnScroll(engine::PointerEvent& /*event*/) override { m_onMoved.Raise(); }

private:
    engine::Event<> m_onMoved;
};
