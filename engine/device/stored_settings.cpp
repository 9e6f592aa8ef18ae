#include "engine/device/stored_settings.h"

#include <charconv>
#include <map>
#include <optional>
#include <utility>
#include <variant>

#include "engine/base/log.h"
#include "engine/base/process_state.h"
#include "engine/device/data_folder.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"

namespace engine {

namespace {

using Setting = std::variant<std::int32_t, float, std::string>;
constexpr std::string_view kindNames[] = {"int", "float", "text"};

struct SettingsState {
    std::filesystem::path file;  // the one that the settings were read from
    std::map<std::string, Setting, std::less<>> settings;
    bool changed = false;
    double lastSave = 0;  // by the frame loop
    bool joinedLoop = false;
};

// A line is KEY tab KIND tab VALUE; tabs, line breaks and backslashes inside are written as \t, \n and \\.
std::string Escaped(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        if (c == '\t')
            escaped += "\\t";
        else if (c == '\n')
            escaped += "\\n";
        else if (c == '\\')
            escaped += "\\\\";
        else
            escaped += c;
    }
    return escaped;
}

std::string Unescaped(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '\\' || i + 1 == text.size()) {
            plain += text[i];
            continue;
        }
        const char code = text[++i];
        plain += code == 't' ? '\t' : code == 'n' ? '\n' : code;
    }
    return plain;
}

template <class Number>
std::string NumberText(Number number) {
    char text[32];
    return std::string(text, std::to_chars(text, text + sizeof text, number).ptr);
}

template <class Number>
std::optional<Setting> ParseNumber(std::string_view text) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::optional<Setting> ParseSetting(std::string_view kind, std::string_view value) {
    if (kind == kindNames[0]) return ParseNumber<std::int32_t>(value);
    if (kind == kindNames[1]) return ParseNumber<float>(value);
    if (kind == kindNames[2]) return Unescaped(value);
    return std::nullopt;
}

bool ReadLine(std::string_view line, SettingsState& state) {
    const std::size_t kind = line.find('\t');
    const std::size_t value = line.find('\t', kind + 1);
    if (kind == line.npos || value == line.npos) return false;
    std::optional<Setting> setting = ParseSetting(line.substr(kind + 1, value - kind - 1), line.substr(value + 1));
    if (!setting) return false;
    state.settings[Unescaped(line.substr(0, kind))] = std::move(*setting);
    return true;
}

// Takes what is whole. A last line without its end was cut off: part of a value is worse than none.
void Read(SettingsState& state) {
    const std::string text = ReadFile(state.file).value_or("");
    std::string_view rest = text;
    int lost = 0;
    for (std::size_t end = rest.find('\n'); end != rest.npos; end = rest.find('\n')) {
        lost += !ReadLine(rest.substr(0, end), state);
        rest.remove_prefix(end + 1);
    }
    lost += !rest.empty();
    if (lost > 0) Log(LogLevel::Warning, state.file.string() + ": damaged settings left out: " + std::to_string(lost));
}

void SaveNowAndThen();

SettingsState& Stored() {
    SettingsState& state = ProcessState<SettingsState>();
    if (state.file.parent_path() != DataFolder::Path()) {
        state.settings.clear();
        state.changed = false;
        state.file = DataFolder::Path() / "settings.txt";
        Read(state);
    }
    if (!std::exchange(state.joinedLoop, true)) Loop::Join(FrameStep::EndOfFrame, SaveNowAndThen);
    return state;
}

void SaveNowAndThen() {
    constexpr double c_secondsBetween = 1;
    if (!ProcessState<SettingsState>().changed) return;  // without looking at paths, in every frame
    SettingsState& state = Stored();
    if (!state.changed || Clock::SinceStartUnscaled() < state.lastSave + c_secondsBetween) return;
    state.lastSave = Clock::SinceStartUnscaled();
    StoredSettings::Save();
}

template <class Kind>
const Kind* Find(std::string_view key) {
    const SettingsState& state = Stored();
    const auto found = state.settings.find(key);
    return found == state.settings.end() ? nullptr : std::get_if<Kind>(&found->second);
}

void Set(std::string_view key, Setting value) {
    SettingsState& state = Stored();
    const auto [entry, isNew] = state.settings.try_emplace(std::string(key));
    if (!isNew && entry->second == value) return;
    entry->second = std::move(value);
    state.changed = true;
}

}  // namespace

std::int32_t StoredSettings::GetInt(std::string_view key, std::int32_t fallback) {
    const std::int32_t* value = Find<std::int32_t>(key);
    return value ? *value : fallback;
}
float StoredSettings::GetFloat(std::string_view key, float fallback) {
    const float* value = Find<float>(key);
    return value ? *value : fallback;
}
std::string StoredSettings::GetText(std::string_view key, std::string_view fallback) {
    const std::string* value = Find<std::string>(key);
    return value ? *value : std::string(fallback);
}

void StoredSettings::SetInt(std::string_view key, std::int32_t value) {
    Set(key, value);
}
void StoredSettings::SetFloat(std::string_view key, float value) {
    Set(key, value);
}
void StoredSettings::SetText(std::string_view key, std::string_view value) {
    Set(key, std::string(value));
}

bool StoredSettings::Has(std::string_view key) {
    return Stored().settings.contains(key);
}

void StoredSettings::Delete(std::string_view key) {
    SettingsState& state = Stored();
    const auto found = state.settings.find(key);
    if (found == state.settings.end()) return;
    state.settings.erase(found);
    state.changed = true;
}

void StoredSettings::DeleteAll() {
    Stored().settings.clear();
    Stored().changed = true;
}

void StoredSettings::Save() {
    SettingsState& state = Stored();
    std::string text;
    for (const auto& [key, setting] : state.settings) {
        text += Escaped(key) + '\t' + std::string(kindNames[setting.index()]) + '\t';
        if (const std::string* words = std::get_if<std::string>(&setting)) text += Escaped(*words);
        if (const std::int32_t* number = std::get_if<std::int32_t>(&setting)) text += NumberText(*number);
        if (const float* number = std::get_if<float>(&setting)) text += NumberText(*number);
        text += '\n';
    }
    state.changed = false;  // also when the writing fails: the next change tries again, not every frame
    WriteFileSafely(state.file, text);
}

void StoredSettings::SaveChanges() {
    if (Stored().changed) Save();
}

}  // namespace engine
