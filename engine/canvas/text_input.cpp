#include "engine/canvas/text_input.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <utility>

#include "engine/base/process_state.h"
#include "engine/canvas/event_system.h"
#include "engine/text/utf8.h"
#include "engine/time/clock.h"

namespace engine {
namespace {

constexpr double c_repeatDelay = 0.5, c_repeatInterval = 0.04;  // seconds
constexpr double c_blinkSeconds = 0.5;
constexpr float c_caretWidth = 0.06f, c_caretDepth = 0.2f;  // in parts of the font size; below the base line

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

struct LastEdited {
    std::int64_t frame = -1;
};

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
    type.Member("text", &TextInput::Text, &TextInput::SetText);
    type.Member("characterLimit", &TextInput::CharacterLimit, &TextInput::SetCharacterLimit);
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
    Show();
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

void TextInput::SetLabel(Ref<TextLabel> label) {
    m_label = label;
    Show();
}

void TextInput::Show() {
    if (m_placeholder) m_placeholder->SetEnabled(m_text.empty() && m_composed.text.empty());
    if (!m_label) return;
    const std::u32string composed = CharactersOf(m_composed.text);
    std::u32string shown = CharactersOf(m_text).insert(m_caret, composed);
    if (m_inputType == InputType::Password) shown.assign(shown.size(), '*');
    m_label->SetMarkup(false);  // the player's text can't dress itself up
    m_label->SetWrap(IsMultiLine());
    m_label->SetText(ToUtf8(shown));
    m_firstShown = m_editing && !IsMultiLine() ? FirstShown() : 0;
    if (m_firstShown > 0) m_label->SetText(ToUtf8(shown.substr(m_firstShown)));
    const int composedFrom = m_caret - m_firstShown;
    m_label->SetUnderlined(composedFrom, composedFrom + static_cast<int>(composed.size()));
}

// A line that is longer than its field begins so far to the left that the caret can be seen.
int TextInput::FirstShown() const {
    m_label->LayOutNow();
    const std::vector<float>& pens = m_label->Layout().pens;
    const float room = m_label->rectTransform().GetRect().width;
    int first = 0;
    while (first < ShownCaret() && pens[ShownCaret()] - pens[first] > room) ++first;
    return first;
}

void TextInput::MoveCaret(int characters) {
    m_caret = std::clamp(m_caret + characters, 0, static_cast<int>(CharactersOf(m_text).size()));
    Show();
}

// --- Editing

bool TextInput::TookKeys() {
    return ProcessState<LastEdited>().frame == Clock::FrameCount();
}

void TextInput::Activate() {
    if (m_editing || !IsActiveAndEnabled() || !IsInteractable()) return;
    m_editing = true;
    m_textBefore = m_text;
    m_nextRepeat = std::numeric_limits<double>::infinity();  // the key that led here does nothing in the field
    m_caret = static_cast<int>(CharactersOf(m_text).size());
    Show();
    if (EventSystem* const events = EventSystem::Current()) events->SetSelected(&sceneObject());
    if (!OnScreenKeyboard::IsSupported()) return;
    OnScreenKeyboard::SetHidesInput(m_hideMobileInput);
    m_keyboard = OnScreenKeyboard::Open(m_text, {.type = m_keyboardType,
                                                 .autocorrection = m_inputType == InputType::AutoCorrect,
                                                 .multiline = IsMultiLine(),
                                                 .secure = m_inputType == InputType::Password});
}

void TextInput::End(EditEnd how) {
    if (!std::exchange(m_editing, false)) return;
    m_lastEnd = how;
    m_composed = {};
    const std::string composed = Input::EndComposition();
    if (how != EditEnd::Cancelled) Insert(CharactersOf(m_text), m_caret, composed);
    Show();
    if (m_caretMark) m_caretMark->SetEnabled(false);
    const auto keyboard = std::exchange(m_keyboard, nullptr);
    if (keyboard && keyboard->GetStatus() == OnScreenKeyboard::Status::Visible) {
        keyboard->Close(OnScreenKeyboard::Status::Done);
    }
    m_onEndEdit.Raise(m_text);
}

void TextInput::Cancel() {
    SetText(m_textBefore);
    End(EditEnd::Cancelled);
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
    ProcessState<LastEdited>().frame = Clock::FrameCount();
    if (m_keyboard) return;
    const Composition before = std::exchange(m_composed, Input::Composed());
    Insert(CharactersOf(m_text), m_caret, Input::TypedText());
    if (m_composed != before) Show();
    if (!m_composed.text.empty()) return;  // until it is accepted, the other keys are the input method's
    // Some hand on the key that ended a composition. Enter goes on to submit the text, but Escape has done its work.
    if (Input::WasPressed(Key::Escape) && before.text.empty()) return Cancel();
    if (IsDue(Key::Backspace)) Remove(m_caret - 1);
    if (IsDue(Key::Delete)) Remove(m_caret);
    if (IsDue(Key::Left)) MoveCaret(-1);
    if (IsDue(Key::Right)) MoveCaret(1);
    if (!IsDue(Key::Enter)) return;
    if (m_lineType != LineType::MultiLineNewline) return End(EditEnd::Submitted);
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
    if (m_keyboard) return FollowKeyboard();
    if (m_editing && m_label) PlaceCaret();
}

void TextInput::PlaceCaret() {
    if (m_label->HasPendingChanges()) m_label->LayOutNow();
    if (!m_caretMark) {
        SceneObject& object = SceneObject::New("Caret", &m_label->sceneObject());
        object.AddComponent<RectTransform>().SetPivot({0.5f, c_caretDepth});
        m_caretMark = object.AddComponent<Graphic>();
        m_caretMark->SetRaycastTarget(false);
    }
    RectTransform& place = m_caretMark->rectTransform();
    const float size = m_label->FontSize();
    const Vec2 pen = m_label->PenAt(ShownCaret() - m_firstShown);
    const double now = Clock::SinceStartUnscaled();
    if (place.LocalPosition() != Vec3{pen.x, pen.y, 0}) m_caretMoved = now;
    place.SetLocalPosition({pen.x, pen.y, 0});
    place.SetSizeDelta({size * c_caretWidth, size});
    m_caretMark->SetColor(m_label->GetColor());
    m_caretMark->SetEnabled(std::fmod(now - m_caretMoved, 2 * c_blinkSeconds) < c_blinkSeconds);
    Input::AskForText(m_caretMark->ScreenRect());
}

void TextInput::FollowKeyboard() {
    const auto keyboard = m_keyboard;
    if (keyboard->GetStatus() == OnScreenKeyboard::Status::Canceled) return Cancel();
    SetText(keyboard->Text());
    keyboard->SetText(m_text);  // without what was refused
    if (keyboard->GetStatus() == OnScreenKeyboard::Status::Done) return End(EditEnd::Submitted);
    if (keyboard->GetStatus() == OnScreenKeyboard::Status::LostFocus) Deactivate();
}

void TextInput::OnEnabled() {
    Show();
}

void TextInput::OnDisabled() {
    Deactivate();
}

}  // namespace engine
