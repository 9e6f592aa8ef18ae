#pragma once

// For the files of this folder only.

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "engine/content/content_node.h"
#include "engine/content/loading.h"

namespace engine {

// Puts the values of a template's parameters where its text says "$name" or "...${name}...". Each value remembers where
// it was written: its references are those of that file, and its faults name that place.
class TemplateParameters {
public:
    using Values = std::vector<ContentNode::Member>;

    static bool IsSet(const ContentNode& value);  // not none, false or empty

    // What `with` gives; `loading` stands at that member.
    Values Given(const ContentNode& with, Loading& loading);

    // The template's text for these values. Those that it has a parameter for are taken out of `given`.
    const ContentNode& Apply(const ContentNode& text, Values& given, Loading& loading);

private:
    // Nothing where a parameter has no value: the member is then left out.
    static std::optional<ContentNode> Replace(const ContentNode& node, const Values& values, Loading& loading);
    static std::optional<ContentNode> ReplaceInText(const ContentNode& node, const Values& values, Loading& loading);
    static ContentNode ReplaceInObject(const ContentNode& node, const Values& values, Loading& loading);

    std::deque<ContentOrigin> m_origins;
    std::deque<ContentNode> m_texts;
};

}  // namespace engine
