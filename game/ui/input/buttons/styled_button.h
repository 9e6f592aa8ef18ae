#pragma once

#include <string>
#include <string_view>

#include "engine/canvas/pointer_event.h"
#include "engine/types/event.h"
#include "game/ui/input/button_handler.h"
#include "game/ui/text/label_format.h"
#include "game/ui/text/ui_text.h"

enum class TextMode { None, StringID, Manual };
const engine::EnumTable& EnumTableOf(TextMode);
using TextMode_New = TextMode;

enum class MouseAction { Down, Click, Up };

// What both families of buttons share: a switch, a label, an id for the bus, and for each of down, up and click three
// events: while enabled, while disabled, and always. So a screen can tell why a button does nothing. The restrictions
// of ButtonHandler hold for the bus alone, never for these events.
class StyledButton : public engine::CanvasComponent,
                     public engine::PointerClickHandler,
                     public engine::PointerDownHandler,
                     public engine::PointerUpHandler,
                     public engine::PressLostHandler {
public:
    using ButtonClickedEvent = engine::Event<>;

    static void Describe(engine::TypeBuilder<StyledButton>& type);

    bool Interactable() const { return m_interactable; }
    bool IsInteractable() const { return m_interactable; }
    void SetInteractable(bool interactable);
    bool IsEnabled() const { return m_interactable && IsActiveAndEnabled(); }
    virtual bool Sounds() const { return false; }  // when it is tapped while enabled

    // --- Its id
    const std::string& ButtonID() const { return m_buttonID; }
    void SetButtonID(std::string id);
    void SetupButtonHandler();         // hands id and never-disable to the handler, if the button controls them
    void FindOrCreateButtonHandler();  // one that is there gives the button its id

    // --- Its label
    UIText* Label() const { return m_label.Get(); }
    TextMode GetTextMode() const { return m_labelTextMode; }
    void SetTextMode(TextMode textMode) { m_labelTextMode = textMode; }
    const std::string& StringID() const { return m_labelStringID; }
    void SetStringID(std::string stringID);
    void LocaliseText();
    const std::string& ManualText() const { return m_labelRawText; }
    void SetManualText(const std::string& text) { SetTextManual(text); }
    // The fallback, if there is one, is shown where the label's font lacks a character of the preferred text.
    void SetTextManual(const std::string& preferredText, const std::string& fallbackText = {});
    template <class... Arguments>
    void SetTextFormatted(std::string_view format, const Arguments&... arguments) {
        SetTextManual(FormatLabel(format, arguments...));
    }

    ButtonClickedEvent& onClick_Any() { return m_onClickEvent_Any; }
    ButtonClickedEvent& onDown_Any() { return m_onDownEvent_Any; }
    ButtonClickedEvent& onUp_Any() { return m_onUpEvent_Any; }

    // How many calls content has connected.
    std::size_t EventCount_ClickEnabled() const { return m_onClickEvent_Enabled.authored.size(); }
    std::size_t EventCount_ClickDisabled() const { return m_onClickEvent_Disabled.authored.size(); }
    std::size_t EventCount_ClickAny() const { return m_onClickEvent_Any.authored.size(); }
    std::size_t EventCount_DownEnabled() const { return m_onDownEvent_Enabled.authored.size(); }
    std::size_t EventCount_DownDisabled() const { return m_onDownEvent_Disabled.authored.size(); }
    std::size_t EventCount_DownAny() const { return m_onDownEvent_Any.authored.size(); }
    std::size_t EventCount_UpEnabled() const { return m_onUpEvent_Enabled.authored.size(); }
    std::size_t EventCount_UpDisabled() const { return m_onUpEvent_Disabled.authored.size(); }
    std::size_t EventCount_UpAny() const { return m_onUpEvent_Any.authored.size(); }

    void OnPointerClick(engine::PointerEvent& event) override;
    void OnPointerDown(engine::PointerEvent& event) override;
    void OnPointerUp(engine::PointerEvent& event) override;
    void OnPressLost(engine::PointerEvent& event) override;
    void OnCreated() override;

protected:
    virtual void _OnClick_Base();
    virtual void _OnDown_Base();
    virtual void _OnUp_Base();
    virtual void PlayClickSound(bool /*enabled*/) {}

    // After the events, and only while it is enabled.
    virtual void OnPressWhileEnabled() = 0;
    virtual void OnMouseDown() = 0;
    virtual void OnMouseUp() = 0;  // also when a block took the release away
    virtual void OnSetInteractable(bool interactable) = 0;

    ButtonClickedEvent m_onClickEvent_Enabled, m_onClickEvent_Disabled, m_onClickEvent_Any;
    ButtonClickedEvent m_onDownEvent_Enabled, m_onDownEvent_Disabled, m_onDownEvent_Any;
    ButtonClickedEvent m_onUpEvent_Enabled, m_onUpEvent_Disabled, m_onUpEvent_Any;
    engine::Ref<engine::RectTransform> m_backgroundRect;
    engine::Ref<UIText> m_label;

private:
    bool Takes(const engine::PointerEvent& event) const;
    bool IsInLeavingDialog() const;
    void Announce(MouseAction action);

    bool m_actAsButtonHandler = false;
    bool m_controlBtnHandlerID = true;
    std::string m_buttonID;
    bool m_neverDisableHandler = false;
    engine::Ref<ButtonHandler> m_buttonHandler;
    bool m_interactable = true;
    TextMode m_labelTextMode = TextMode::None;
    std::string m_labelStringID = "STR_OK";
    std::string m_labelRawText;
};
