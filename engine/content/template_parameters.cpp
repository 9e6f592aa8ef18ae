#include "engine/content/template_parameters.h"

#include <algorithm>
#include <cctype>

#include "engine/types/type_info.h"

namespace engine {
namespace {

// None for a parameter without a value.
const ContentNode* ValueOfParameter(const std::string& name, const TemplateParameters::Values& values,
                                    Loading& loading) {
    const auto found = std::ranges::find(values, name, &ContentNode::Member::first);
    if (found == values.end()) {
        loading.Fault("no parameter \"" + name + "\"");
        return nullptr;
    }
    return found->second.GetKind() == ContentNode::Kind::Null ? nullptr : &found->second;
}

}  // namespace

bool TemplateParameters::IsSet(const ContentNode& value) {
    if (value.GetKind() == ContentNode::Kind::Bool) return value.Bool();
    return value.IsText() ? !value.Text().empty() : value.GetKind() != ContentNode::Kind::Null;
}

TemplateParameters::Values TemplateParameters::Given(const ContentNode& with, Loading& loading) {
    if (!ExpectObject(with, loading)) return {};
    Values values = with.Members();
    for (auto& [name, value] : values) {
        if (value.m_origin) continue;  // passed on
        value.m_origin = &m_origins.emplace_back(ContentOrigin{&loading, loading.m_place + "/" + name});
    }
    return values;
}

const ContentNode& TemplateParameters::Apply(const ContentNode& text, Values& given, Loading& loading) {
    const ContentNode* const declared = text.Find("parameters");
    if (!declared) return text;
    Values values;
    {
        const Loading::Place place(loading, "parameters");
        values = Given(*declared, loading);
    }
    for (auto& [name, value] : values) {
        const auto set = std::ranges::find(given, name, &ContentNode::Member::first);
        if (set == given.end()) continue;
        value = std::move(set->second);
        given.erase(set);
    }
    return m_texts.emplace_back(ReplaceInObject(text, values, loading));
}

std::optional<ContentNode> TemplateParameters::Replace(const ContentNode& node, const Values& values,
                                                       Loading& loading) {
    if (node.IsText()) return ReplaceInText(node, values, loading);
    if (node.IsObject()) return ReplaceInObject(node, values, loading);
    if (!node.IsList()) return node;
    std::vector<ContentNode> items;
    for (const ContentNode& item : node.Items()) {
        const Loading::Place place(loading, items.size());
        items.push_back(Replace(item, values, loading).value_or(ContentNode()));
    }
    ContentNode list;
    list.m_value = std::move(items);
    return list;
}

ContentNode TemplateParameters::ReplaceInObject(const ContentNode& node, const Values& values, Loading& loading) {
    Values members;
    for (const auto& [name, member] : node.Members()) {
        if (name == "parameters" && member.IsObject()) continue;
        const Loading::Place place(loading, name);
        std::optional<ContentNode> value = Replace(member, values, loading);
        if (value || name == "if") members.emplace_back(name, std::move(value).value_or(ContentNode()));
    }
    ContentNode object;
    object.m_value = std::move(members);
    return object;
}

std::optional<ContentNode> TemplateParameters::ReplaceInText(const ContentNode& node, const Values& values,
                                                             Loading& loading) {
    std::string text = node.Text();
    const bool namesOne = text.size() > 1 && text[0] == '$' && std::isalpha(static_cast<unsigned char>(text[1]));
    const bool negates = text.starts_with("$!");
    if (negates || (namesOne && text.ends_with('?'))) {
        const ContentNode* const value =
            ValueOfParameter(text.substr(negates ? 2 : 1, text.size() - 2), values, loading);
        ContentNode answer;
        answer.m_value = (value && IsSet(*value)) != negates;
        return answer;
    }
    if (namesOne) {
        const ContentNode* const value = ValueOfParameter(text.substr(1), values, loading);
        return value ? std::optional(*value) : std::nullopt;
    }
    ContentNode replaced;
    for (std::size_t begin = text.find("${"); begin != text.npos; begin = text.find("${", begin)) {
        const std::size_t end = text.find('}', begin);
        if (end == text.npos) break;
        const ContentNode* const value = ValueOfParameter(text.substr(begin + 2, end - begin - 2), values, loading);
        if (!value) return std::nullopt;
        if (!value->IsText()) {
            loading.AtOrigin(*value, [](Loading& origin) { origin.Fault("expected a text"); });
            return std::nullopt;
        }
        text.replace(begin, end + 1 - begin, value->Text());
        begin += value->Text().size();
        replaced.m_origin = value->m_origin;
    }
    replaced.m_value = std::move(text);
    return replaced;
}

}  // namespace engine
