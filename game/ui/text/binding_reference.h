#pragma once

#include <string>

#include "engine/types/type_info.h"

// One end of a binding: a member of an object, as its class described it. On a component, "active" stands for the
// activity of its object.
//
// In content: one text, the object and then the member. "*/Title.text" takes the first component that has such a
// member, "*/Title:UIText.enabled" names the class.
class BindingReference {
public:
    enum class InfoFlags { None = 0, Source = 1, Field = 2, ActiveRef = 8 };

    static void Describe(engine::TypeBuilder<BindingReference>& type);
    void LoadShort(const engine::ContentNode& node, engine::Loading& loading);

    BindingReference() = default;
    BindingReference(engine::Ref<engine::Object> object, std::string propName)
        : m_component(object), m_propName(std::move(propName)) {}

    engine::Object* Object() const { return m_component.Get(); }
    const std::string& PropName() const { return m_propName; }
    bool IsSerializedDataValid() const { return m_component && !m_propName.empty(); }

    engine::Value GetValue();  // none when there is no such member
    // Numbers, bools and texts convert to each other. What doesn't fit is not written.
    void SetValue(const engine::Value& value);

    bool CacheRef(bool isSource);  // false without such a member, or with a target that can't be written
    bool IsRefCached() const { return m_member || IsFlagSet(InfoFlags::ActiveRef); }
    void ClearCache();

    void SetFlag(InfoFlags flag) { m_flags |= static_cast<int>(flag); }
    void ClearFlag(InfoFlags flag) { m_flags &= ~static_cast<int>(flag); }
    bool IsFlagSet(InfoFlags flag) const { return (m_flags & static_cast<int>(flag)) == static_cast<int>(flag); }

private:
    engine::Ref<engine::Object> m_component;
    std::string m_propName;

    const engine::MemberInfo* m_member = nullptr;
    int m_flags = 0;
};

// The end that is written: content that names a member without a setter is at fault.
class BindingTarget : public BindingReference {
public:
    static void Describe(engine::TypeBuilder<BindingTarget>& type);
    void LoadShort(const engine::ContentNode& node, engine::Loading& loading);
};
