#pragma once

#include <memory>
#include <string>

namespace engine {

enum class KeyboardType { Default, Ascii, Numbers, NumberPad, Email, Url };

struct KeyboardOptions {
    KeyboardType type = KeyboardType::Default;
    bool autocorrection = false;
    bool multiline = false;
    bool secure = false;  // shows no letters
};

// The keyboard that a touch device lays over the screen for one text. Most devices have none.
class OnScreenKeyboard {
public:
    enum class Status { Visible, Done, Canceled, LostFocus };

    static bool IsSupported();
    static void SetSupported(bool supported);
    static bool HidesInput();  // the line of text above the keyboard
    static void SetHidesInput(bool hides);
    static float CoveredPart();  // of the screen's height: what lies below the keyboard
    static void SetCoveredPart(float part);

    // Visible from this call on; a keyboard that is open already loses the focus. An error where there is none.
    static std::shared_ptr<OnScreenKeyboard> Open(std::string text, const KeyboardOptions& options = {});
    static std::shared_ptr<OnScreenKeyboard> Shown();  // the visible one, or none
    static bool IsAnyVisible() { return Shown() != nullptr; }

    const std::string& Text() const { return m_text; }
    void SetText(std::string text) { m_text = std::move(text); }  // by the player, or by the field that limits it
    const KeyboardOptions& Options() const { return m_options; }
    Status GetStatus() const { return m_status; }
    void Close(Status how) { m_status = how; }

private:
    std::string m_text;
    KeyboardOptions m_options;
    Status m_status = Status::Visible;
};

}  // namespace engine
