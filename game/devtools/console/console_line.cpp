/*
 * Edits the line typed into the console, proposes how it could go on and steps through earlier
 * lines. Suggestions looks the text up in the command table: without a space it completes the
 * command's name, after one it completes the argument that the cursor has reached. Complete takes
 * over the first suggestion, and Enter empties the line and files it in the history that Recall
 * walks.
 */
#include "game/devtools/console/console_line.h"

#include <algorithm>
#include <utility>

#include "game/core/text/string_extension_methods.h"
#include "game/devtools/console/console_commands.h"

namespace {

bool IsPartOf(std::string_view text, std::string_view part) {
    return QM::StringExtensionMethods::Contains(text, part, QM::StringComparison::OrdinalIgnoreCase);
}

// Within a piece as long as the part, containing it means being equal to it but for upper and
// lower case.
bool BeginsWith(std::string_view text, std::string_view part) {
    return IsPartOf(text.substr(0, part.size()), part) && text.size() >= part.size();
}

// Those that begin with it first.
template <class Items, class NameOf>
auto Matching(const Items& items, std::string_view typed, NameOf nameOf) {
    // Pointers into the items, so the container must outlive the result.
    std::vector<typename Items::const_pointer> found;
    // Comparing with begins puts an item into one pass only: for "mem", memory comes from the
    // first and purgeMem from the second.
    for (const bool begins : {true, false}) {
        for (const auto& item : items) {
            if (found.size() == ConsoleLine::c_mostSuggestions) return found;
            if (BeginsWith(nameOf(item), typed) == begins && IsPartOf(nameOf(item), typed)) found.push_back(&item);
        }
    }
    return found;
}

}  // namespace

std::vector<ConsoleLine::Suggestion> ConsoleLine::Suggestions() const {
    std::vector<Suggestion> suggestions;
    const ConsoleCommands::Table& commands = ConsoleCommands::All();
    const std::size_t lastSpace = m_text.rfind(' ');
    if (lastSpace == std::string::npos) {
        const auto nameOf = [](const auto& command) -> std::string_view { return command.first; };
        for (const auto* const found : Matching(commands, m_text, nameOf)) {
            const ConsoleCommand& command = found->second;
            // The space leads straight on to the suggestions for the first argument.
            const std::string line = command.name + (command.arguments.empty() ? "" : " ");
            suggestions.push_back({line, command.Usage(), command.description});
        }
        return suggestions;
    }

    // Looked up exactly, unlike the suggestions: a name in the wrong case finds nothing here.
    const auto found = commands.find(std::string_view(m_text).substr(0, m_text.find(' ')));
    if (found == commands.end()) return suggestions;
    const ConsoleCommand& command = found->second;
    // With two spaces, as in "disrupt X ", the index is 1: the second argument is being typed.
    const auto argument = static_cast<std::size_t>(std::ranges::count(m_text, ' ')) - 1;
    const std::string before = m_text.substr(0, lastSpace + 1);
    if (argument < command.arguments.size() && command.arguments[argument].suggestions) {
        const std::vector<std::string> words = command.arguments[argument].suggestions();
        const auto itself = [](const std::string& word) -> std::string_view { return word; };
        for (const std::string* const word : Matching(words, std::string_view(m_text).substr(lastSpace + 1), itself)) {
            suggestions.push_back({before + *word, *word, ""});
        }
    }
    // With nothing to choose from, the usage is shown. The line stays as it is, so Complete
    // changes nothing then.
    if (suggestions.empty()) suggestions.push_back({m_text, command.Usage(), command.description});
    return suggestions;
}

void ConsoleLine::Type(std::string_view text) {
    m_text += text;
}

void ConsoleLine::Erase() {
    // Bytes of the form 10xxxxxx continue a UTF-8 character. They go first, then the byte that
    // began it: two bytes for an é.
    const auto isInsideCharacter = [](char byte) { return (static_cast<unsigned char>(byte) & 0xC0) == 0x80; };
    while (!m_text.empty() && isInsideCharacter(m_text.back())) m_text.pop_back();
    if (!m_text.empty()) m_text.pop_back();
}

void ConsoleLine::Complete() {
    if (const std::vector<Suggestion> suggestions = Suggestions(); !suggestions.empty())
        m_text = suggestions.front().line;
}

void ConsoleLine::Recall(int step) {
    if (step < 0 && m_recalled > 0) --m_recalled;
    if (step > 0 && m_recalled < m_history.size()) ++m_recalled;
    // An index equal to the history's size stands for a new, empty line. With three entries, the
    // first step back goes from 3 to 2, the latest entry.
    m_text = m_recalled < m_history.size() ? m_history[m_recalled] : "";
}

std::string ConsoleLine::Enter() {
    std::string entered = std::exchange(m_text, {});
    // Repeating the last line adds no second entry.
    if (!entered.empty() && (m_history.empty() || m_history.back() != entered)) m_history.push_back(entered);
    m_recalled = m_history.size();
    return entered;
}
