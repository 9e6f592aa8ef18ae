#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/canvas/button.h"
#include "engine/canvas/text_label.h"
#include "engine/device/input.h"
#include "engine/device/on_screen_keyboard.h"

namespace engine {

enum class ContentType { Standard, Autocorrected, Integer, Decimal, Alphanumeric, Name, Email, Password, Custom };
const EnumTable& EnumTableOf(ContentType);
enum class InputType { Standard, AutoCorrect, Password };
const EnumTable& EnumTableOf(InputType);
enum class LineType { SingleLine, MultiLineSubmit, MultiLineNewline };
const EnumTable& EnumTableOf(LineType);

enum class EditEnd { Submitted, Cancelled, Left };  // by Enter or the keyboard's own key; by Escape; by anything else

// A line or block of text that the player types.
class TextInput : public Control,
                  public PointerClickHandler,
                  public SelectHandler,
                  public DeselectHandler,
                  public UpdateSelectedHandler,
                  public SubmitHandler {
public:
    static void Describe(TypeBuilder<TextInput>& type);

    const std::string& Text() const { return m_text; }
    void SetText(std::string text);                          // cut to the limit, without what the validation refuses
    int CharacterLimit() const { return m_characterLimit; }  // 0: none
    void SetCharacterLimit(int limit);
    // The character as it may stand at that place of the text, or 0 to refuse it. Wins over the content type.
    using Validation = std::function<char32_t(const std::string& text, int position, char32_t character)>;
    void SetValidation(Validation validation) { m_validation = std::move(validation); }

    void SetContentType(ContentType type);  // sets the next three
    InputType GetInputType() const { return m_inputType; }
    KeyboardType GetKeyboardType() const { return m_keyboardType; }
    bool IsMultiLine() const { return m_lineType != LineType::SingleLine; }
    bool HidesMobileInput() const { return m_hideMobileInput; }

    TextLabel* Label() const { return m_label.Get(); }
    void SetLabel(Ref<TextLabel> label);
    Graphic* Placeholder() const { return m_placeholder.Get(); }  // shown while there is no text

    void Activate();  // the player edits it from now on
    void Deactivate() { End(EditEnd::Left); }
    bool IsEditing() const { return m_editing; }
    EditEnd LastEnd() const { return m_lastEnd; }  // already known to those who hear OnEndEdit
    static bool TookKeys();                        // in this frame some field was edited: they mean nothing else

    Event<std::string>& OnValueChanged() { return m_onValueChanged; }
    Event<std::string>& OnEndEdit() { return m_onEndEdit; }

    void OnPointerClick(PointerEvent& event) override;
    void OnSelect(UiEvent& event) override;  // starts editing
    void OnDeselect(UiEvent& event) override;
    void OnUpdateSelected(UiEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnEnabled() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

private:
    void TakeContentType();
    char32_t Validated(const std::u32string& text, int position, char32_t character) const;
    void Insert(std::u32string text, int position, std::string_view added);
    void Remove(int position);
    void Change(std::string text);
    void Show();
    int FirstShown() const;
    int ShownCaret() const { return m_caret + m_composed.caret; }
    void MoveCaret(int characters);
    void PlaceCaret();
    bool IsDue(Key key);
    void FollowKeyboard();
    void End(EditEnd how);
    void Cancel();

    std::string m_text;
    int m_characterLimit = 0;
    Validation m_validation;
    ContentType m_contentType = ContentType::Standard;
    InputType m_inputType = InputType::Standard;
    KeyboardType m_keyboardType = KeyboardType::Default;
    LineType m_lineType = LineType::SingleLine;
    bool m_hideMobileInput = false;
    Ref<TextLabel> m_label;
    Ref<Graphic> m_placeholder;
    Event<std::string> m_onValueChanged;
    Event<std::string> m_onEndEdit;
    std::shared_ptr<OnScreenKeyboard> m_keyboard;
    bool m_editing = false;
    EditEnd m_lastEnd = EditEnd::Left;
    std::string m_textBefore;  // it was edited
    int m_caret = 0;           // characters before it
    Composition m_composed;    // shown there, and no part of the text yet
    int m_firstShown = 0;      // the first character that is drawn
    double m_nextRepeat = 0;   // of a held key
    Ref<Graphic> m_caretMark;
    double m_caretMoved = 0;  // when
};

}  // namespace engine
