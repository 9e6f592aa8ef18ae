#include "engine/canvas/text_input.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <utility>

#include "engine/canvas/event_system.h"
#include "engine/text/utf8.h"
#include "engine/time/clock.h"

namespace engine {
namespace {

constexpr double c_repeatDelay = 0.5, c_repeatInterval = 0.04;  // seconds

bool IsDigit(char32_t c) {
    return c >= '0' && c <= '9';
}
bool IsLatinLetter(char32_t c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

// What may stand at a position of a text.
using Text = std::u32string;

bool AllowsInteger(const Text& text, int position, char32_t c) {
    const bool isBeforeSign = position == 0 && text.starts_with(U'-');
    return !isBeforeSign && (IsDigit(c) || (c == '-' && position == 0));
}
bool AllowsDecimal(const Text& text, int position, char32_t c) {
    return AllowsInteger(text, position, c) || (c == '.' && text.find(c) == Text::npos);
}
bool AllowsAlphanumeric(const Text& /*text*/, int /*position*/, char32_t c) {
    return IsDigit(c) || IsLatinLetter(c);
}
// Letters of all languages, and single marks between them.
bool AllowsName(const Text& text, int position, char32_t c) {
    const auto isMark = [](char32_t mark) { return mark == ' ' || mark == '\'' || mark == '-'; };
    if (isMark(c)) return position > 0 && !isMark(text[position - 1]);
    return IsLatinLetter(c) || c >= 0x80;
}
bool AllowsEmail(const Text& text, int /*position*/, char32_t c) {
    if (c == '@') return text.find(c) == Text::npos;
    return IsDigit(c) || IsLatinLetter(c) || std::u32string_view(U".!#$%&'*+-/=?^_`{|}~").find(c) != Text::npos;
}

struct ContentRules {
    InputType input;
    KeyboardType keyboard;
    bool singleLine;
    bool (*allows)(const Text& text, int position, char32_t character);  // none: everything
};

// In the order of ContentType.
constexpr ContentRules c_contentRules[] = {
    {InputType::Standard, KeyboardType::Default, false, nullptr},
    {InputType::AutoCorrect, KeyboardType::Default, false, nullptr},
    {InputType::Standard, KeyboardType::NumberPad, true, AllowsInteger},
    {InputType::Standard, KeyboardType::Numbers, true, AllowsDecimal},
    {InputType::Standard, KeyboardType::Ascii, true, AllowsAlphanumeric},
    {InputType::Standard, KeyboardType::Default, true, AllowsName},
    {InputType::Standard, KeyboardType::Email, true, AllowsEmail},
    {InputType::Password, KeyboardType::Default, true, nullptr},
    {InputType::Standard, KeyboardType::Default, false, nullptr},
};

const ContentRules& RulesOf(ContentType type) {
    return c_contentRules[static_cast<int>(type)];
}

std::string ToUtf8(const Text& characters) {
    std::string text;
    for (const char32_t character : characters) AppendCharacter(text, character);
    return text;
}

}  // namespace

const EnumTable& EnumTableOf(ContentType) {
    static constexpr EnumMember members[] = {{"Standard", 0}, {"Autocorrected", 1}, {"Integer", 2},
                                             {"Decimal", 3},  {"Alphanumeric", 4},  {"Name", 5},
                                             {"Email", 6},    {"Password", 7},      {"Custom", 8}};
    static constexpr EnumTable table{"ContentType", members};
    return table;
}

const EnumTable& EnumTableOf(InputType) {
    static constexpr EnumMember members[] = {{"Standard", 0}, {"AutoCorrect", 1}, {"Password", 2}};
    static constexpr EnumTable table{"InputType", members};
    return table;
}

const EnumTable& EnumTableOf(LineType) {
    static constexpr EnumMember members[] = {{"SingleLine", 0}, {"MultiLineSubmit", 1}, {"MultiLineNewline", 2}};
    static constexpr EnumTable table{"LineType", members};
    return table;
}

void TextInput::Describe(TypeBuilder<TextInput>& type) {
    type.Class<Control>("TextInput");
    type.Field("text", &TextInput::m_text);
    type.Field("characterLimit", &TextInput::m_characterLimit);
    type.Field("contentType", &TextInput::m_contentType);
    type.Field("lineType", &TextInput::m_lineType);
    type.Field("hideMobileInput", &TextInput::m_hideMobileInput);
    type.Field("label", &TextInput::m_label);
    type.Field("placeholder", &TextInput::m_placeholder);
    type.Field("onValueChanged", &TextInput::m_onValueChanged);
    type.Field("onEndEdit", &TextInput::m_onEndEdit);
    type.AfterLoad(&TextInput::TakeContentType);
}

// --- The text

void TextInput::SetText(std::string text) {
    Insert({}, 0, text);
}

void TextInput::SetCharacterLimit(int limit) {
    m_characterLimit = limit;
    SetText(m_text);
}

void TextInput::SetContentType(ContentType type) {
    m_contentType = type;
    TakeContentType();
}

void TextInput::TakeContentType() {
    const ContentRules& rules = RulesOf(m_contentType);
    m_inputType = rules.input;
    m_keyboardType = rules.keyboard;
    if (rules.singleLine) m_lineType = LineType::SingleLine;
}

char32_t TextInput::Validated(const std::u32string& text, int position, char32_t character) const {
    const bool isControl = character < ' ' || character == 0x7F;
    if (isControl && !(character == '\n' && IsMultiLine())) return 0;
    if (m_validation) return m_validation(ToUtf8(text), position, character);
    const auto allows = RulesOf(m_contentType).allows;
    return !allows || allows(text, position, character) ? character : 0;
}

void TextInput::Insert(std::u32string text, int position, std::string_view added) {
    for (const char32_t character : CharactersOf(added)) {
        if (m_characterLimit > 0 && std::ssize(text) >= m_characterLimit) break;
        const char32_t accepted = Validated(text, position, character);
        if (accepted) text.insert(position++, 1, accepted);
    }
    m_caret = position;
    Change(ToUtf8(text));
}

void TextInput::Remove(int position) {
    std::u32string text = CharactersOf(m_text);
    if (position < 0 || position >= std::ssize(text)) return;
    text.erase(position, 1);
    m_caret = position;
    Change(ToUtf8(text));
}

void TextInput::Change(std::string text) {
    if (text == m_text) return;
    m_text = std::move(text);
    Show();
    m_onValueChanged.Raise(m_text);
}

void TextInput::Show() {
    if (m_placeholder) m_placeholder->SetEnabled(m_text.empty());
    if (!m_label) return;
    m_label->SetMarkup(false);  // the player's text can't dress itself up
    m_label->SetText(m_inputType == InputType::Password ? std::string(CharactersOf(m_text).size(), '*') : m_text);
}

// --- Editing

void TextInput::Activate() {
    if (m_editing || !IsActiveAndEnabled() || !IsInteractable()) return;
    m_editing = true;
    m_textBefore = m_text;
    m_nextRepeat = std::numeric_limits<double>::infinity();  // the key that led here does nothing in the field
    m_caret = static_cast<int>(CharactersOf(m_text).size());
    if (EventSystem* const events = EventSystem::Current()) events->SetSelected(&sceneObject());
    if (!OnScreenKeyboard::IsSupported()) return;
    OnScreenKeyboard::SetHidesInput(m_hideMobileInput);
    m_keyboard = OnScreenKeyboard::Open(m_text, {.type = m_keyboardType,
                                                 .autocorrection = m_inputType == InputType::AutoCorrect,
                                                 .multiline = IsMultiLine(),
                                                 .secure = m_inputType == InputType::Password});
}

void TextInput::Deactivate() {
    if (!std::exchange(m_editing, false)) return;
    const auto keyboard = std::exchange(m_keyboard, nullptr);
    if (keyboard && keyboard->GetStatus() == OnScreenKeyboard::Status::Visible) {
        keyboard->Close(OnScreenKeyboard::Status::Done);
    }
    m_onEndEdit.Raise(m_text);
}

void TextInput::Cancel() {
    SetText(m_textBefore);
    Deactivate();
}

void TextInput::OnPointerClick(PointerEvent& event) {
    if (Takes(event)) Activate();
}

void TextInput::OnSelect(UiEvent& /*event*/) {
    Activate();
}

void TextInput::OnDeselect(UiEvent& /*event*/) {
    Deactivate();
}

void TextInput::OnSubmit(UiEvent& /*event*/) {
    Activate();
}

void TextInput::OnUpdateSelected(UiEvent& event) {
    if (!m_editing) return;
    event.Use();  // the keys that edit neither leave the field nor press it
    if (m_keyboard) return;
    if (Input::WasPressed(Key::Escape)) return Cancel();
    Insert(CharactersOf(m_text), m_caret, Input::TypedText());
    if (IsDue(Key::Backspace)) Remove(m_caret - 1);
    if (IsDue(Key::Delete)) Remove(m_caret);
    if (IsDue(Key::Left)) m_caret = std::max(0, m_caret - 1);
    if (IsDue(Key::Right)) m_caret = std::min(m_caret + 1, static_cast<int>(CharactersOf(m_text).size()));
    if (!IsDue(Key::Enter)) return;
    if (m_lineType != LineType::MultiLineNewline) return Deactivate();
    Insert(CharactersOf(m_text), m_caret, "\n");
}

// Now, and again while it is held.
bool TextInput::IsDue(Key key) {
    const double now = Clock::SinceStartUnscaled();
    const bool pressed = Input::WasPressed(key);
    if (!pressed && !(Input::IsHeld(key) && now >= m_nextRepeat)) return false;
    m_nextRepeat = now + (pressed ? c_repeatDelay : c_repeatInterval);
    return true;
}

void TextInput::OnLateUpdate() {
    if (m_keyboard) FollowKeyboard();
}

void TextInput::FollowKeyboard() {
    const auto keyboard = m_keyboard;
    if (keyboard->GetStatus() == OnScreenKeyboard::Status::Canceled) return Cancel();
    SetText(keyboard->Text());
    keyboard->SetText(m_text);  // without what was refused
    if (keyboard->GetStatus() != OnScreenKeyboard::Status::Visible) Deactivate();
}

void TextInput::OnEnabled() {
    Show();
}

void TextInput::OnDisabled() {
    Deactivate();
}

}  // namespace engine
