#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

// The line that a developer types: it knows what could follow, and what was typed before.
class ConsoleLine {
public:
    struct Suggestion {
        std::string line;  // what the line becomes by it
        std::string shown, description;
    };
    static constexpr std::size_t c_mostSuggestions = 6;

    const std::string& Text() const { return m_text; }
    std::vector<Suggestion> Suggestions() const;

    void Type(std::string_view text);
    void Erase();  // one character
    void Complete();
    void Recall(int step);  // -1: the line before
    std::string Enter();    // what was typed; the line is empty then

private:
    std::string m_text;
    std::vector<std::string> m_history;
    std::size_t m_recalled = 0;
};
