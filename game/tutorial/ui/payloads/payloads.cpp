/*
 * Finds the rule for a kind of payload and turns the texts of a step into values. Text that cannot
 * be read raises no error but gives nothing, -1 or 0, so a caller that must tell bad text from a
 * value needs Flag or Whole.
 */
#include "game/tutorial/ui/payloads/payloads.h"

#include <algorithm>
#include <utility>

#include "engine/base/letter_case.h"
#include "game/core/text/text_format.h"
#include "game/core/text/unicode.h"

const TutorialPayloadRule* FindPayloadRule(PayloadType_Game kind) {
    for (const auto& rules : {BattlePayloads(), FrontEndPayloads(), LessonPayloads()}) {
        const auto found = std::ranges::find(rules, kind, &TutorialPayloadRule::kind);
        // Points into one of the static arrays, not into the temporary list of spans, so it stays
        // valid.
        if (found != rules.end()) return &*found;
    }
    return nullptr;
}

std::optional<bool> PayloadText::Flag(const std::string& text) {
    const std::string word = engine::LowerCase(QM::TrimWhiteSpace(text));
    if (word == "true") return true;
    if (word == "false") return false;
    return std::nullopt;
}
std::optional<int> PayloadText::Whole(const std::string& text) {
    const std::optional<std::int64_t> number = QM::ParseInteger(text);
    // 3000000000 parses as 64 bits but does not fit an int, and gives nothing rather than a
    // wrapped number.
    return number && std::in_range<int>(*number) ? std::optional(static_cast<int>(*number)) : std::nullopt;
}
int PayloadText::Integer(const std::string& text) {
    return Whole(text).value_or(-1);
}
float PayloadText::Seconds(const std::string& text) {
    return static_cast<float>(QM::ParseNumber(text).value_or(0));
}

std::vector<std::string> PayloadText::Split(std::string text) {
    std::erase(text, ' ');
    std::vector<std::string> entries;
    std::size_t begin = 0;
    for (std::size_t comma = text.find(','); comma != std::string::npos; comma = text.find(',', begin)) {
        entries.push_back(text.substr(begin, comma - begin));
        begin = comma + 1;
    }
    // What follows the last comma: "a, b,,c" gives a, b, an empty entry and c.
    entries.push_back(text.substr(begin));
    return entries;
}
std::vector<std::string> PayloadText::List(TutorialStep& step) {
    std::vector<std::string> data = step.PayloadData();
    // Needs at least one text.
    std::erase(data.front(), ' ');
    step.SetPayloadData(data);
    return Split(data.front());
}
