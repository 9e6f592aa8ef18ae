#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "engine/types/event.h"

// A name under which code finds an object of the interface while it is enabled: the button that a lesson points at.
class UITag : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UITag>& type);

    static UITag* Find(std::string_view tagName);  // the one that was enabled first, or none
    static const std::vector<engine::Ref<UITag>>& ActiveTags();
    static void AddTag(UITag& tag);
    static void RemoveTag(UITag& tag);
    static engine::Event<UITag*>& OnTagAdded();
    static engine::Event<UITag*>& OnTagRemoved();

    const std::string& TagName() const { return m_tagName; }
    void SetTagName(std::string name) { m_tagName = std::move(name); }

    // How a hint lies over the object.
    engine::Vec2 HintOffset() const { return {m_hintOffset.x, m_hintOffset.y}; }
    void SetHintOffset(engine::Vec2 offset) { m_hintOffset = {offset.x, offset.y, 0}; }
    engine::Vec3 HintRotation() const { return m_hintRotation; }
    engine::Vec3 HintScale() const { return m_hintScale; }
    void SetHintScale(engine::Vec3 scale) { m_hintScale = scale; }

    void OnEnabled() override { AddTag(*this); }
    void OnDisabled() override { RemoveTag(*this); }

private:
    std::string m_tagName;
    engine::Vec3 m_hintOffset;
    engine::Vec3 m_hintRotation;
    engine::Vec3 m_hintScale{1, 1, 1};
};
