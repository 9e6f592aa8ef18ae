/*
 * Keeps a process-wide list of enabled tags, in the order they were added, and two events that
 * tell of changes. Enabling and disabling a component lead to AddTag and RemoveTag, which change
 * the list before they raise their event, so a handler already sees the new state.
 */
#include "game/ui/text/tag.h"

#include <algorithm>

#include "engine/base/process_state.h"

namespace {

struct EnabledTags {
    std::vector<engine::Ref<UITag>> list;
    engine::Event<UITag*> added;
    engine::Event<UITag*> removed;
};

EnabledTags& Tags() {
    return engine::ProcessState<EnabledTags>();
}

}  // namespace

void UITag::Describe(engine::TypeBuilder<UITag>& type) {
    type.Class<engine::Component>("UITag");
    ENGINE_FIELDS(m_tagName, m_hintOffset, m_hintRotation, m_hintScale);
    type.Member("TagName", &UITag::TagName, &UITag::SetTagName);
}

UITag* UITag::Find(std::string_view tagName) {
    // Compares the present names, so a renamed tag is found without being added again. Empty
    // references are skipped.
    const auto found =
        std::ranges::find_if(Tags().list, [&](const auto& tag) { return tag && tag->m_tagName == tagName; });
    return found == Tags().list.end() ? nullptr : found->Get();
}

const std::vector<engine::Ref<UITag>>& UITag::ActiveTags() {
    return Tags().list;
}

void UITag::AddTag(UITag& tag) {
    Tags().list.emplace_back(tag);
    Tags().added.Raise(&tag);
}

void UITag::RemoveTag(UITag& tag) {
    auto& list = Tags().list;
    // Erasing keeps the order, so the next tag of the same name takes over. The event follows even
    // if the tag wasn't listed.
    if (const auto found = std::find(list.begin(), list.end(), &tag); found != list.end()) list.erase(found);
    Tags().removed.Raise(&tag);
}

engine::Event<UITag*>& UITag::OnTagAdded() {
    return Tags().added;
}

engine::Event<UITag*>& UITag::OnTagRemoved() {
    return Tags().removed;
}
