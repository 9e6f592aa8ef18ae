#include "server/play/attribute.h"

#include <algorithm>

#include "server/play/turn.h"

namespace server {
namespace {

bool NestsWithin(const Json& value, int levels) {
    if (!value.IsArray() && !value.IsObject()) return true;
    return levels > 0 &&
           std::ranges::all_of(value.Items(), [=](const Json& item) { return NestsWithin(item, levels - 1); }) &&
           std::ranges::all_of(value.Members(),
                               [=](const Json::Member& member) { return NestsWithin(member.second, levels - 1); });
}

bool FitsAttribute(const Attribute& attribute, const Json& value) {
    const auto within = [&](int64_t number) { return number >= attribute.least && number <= attribute.most; };
    const auto isId = [](const Json& item) {
        return item.IsString() && std::ssize(item.AsString()) <= Attribute::kIdBytes;
    };
    switch (attribute.kind) {
        case Attribute::Kind::Int:
            return value.IsInt() && within(value.AsInt());
        case Attribute::Kind::Text:
            return value.IsString() && within(std::ssize(value.AsString()));
        case Attribute::Kind::Texts:
            return value.IsArray() && within(std::ssize(value.Items())) && std::ranges::all_of(value.Items(), isId);
        case Attribute::Kind::Object:
            // It may be passed on deep inside a message, which another player's client must still be able to read.
            return value.IsObject() && NestsWithin(value, Json::MaxDepth / 2) && within(std::ssize(value.ToText()));
    }
    return false;
}

}  // namespace

Json CheckedAttributes(std::span<const Attribute> listed, const Json& sent) {
    Json checked = Json::Object();
    for (const Attribute& attribute : listed) {
        const Json& value = sent[attribute.name];
        if (value.IsNull() && attribute.optional) continue;
        if (!FitsAttribute(attribute, value)) {
            Refusal refusal("INVALID_ATTRIBUTE");
            refusal.error["attribute"] = attribute.name;
            throw refusal;
        }
        checked[attribute.name] = value;
    }
    return checked;
}

}  // namespace server
