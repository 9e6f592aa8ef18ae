/*
 * Reads and writes a member of an object by its name, converting values to the kind that the
 * member holds. CacheRef looks the name up in the object's type description once and keeps the
 * result for later calls. GetValue reads through that cached member, and SetValue first converts
 * the new value after the example of the current one. The name "active" falls back to the activity
 * of the component's object when the type has no such member.
 */
#include "game/ui/text/binding_reference.h"

#include <cmath>

#include "engine/objects/scene_object.h"
#include "game/core/text/text_format.h"
#include "game/core/utilities/reflection_helper.h"

namespace {

using engine::Value;

// Goes by the exact alternative of the variant: a value holding an int32 isn't found by asking for
// int64 alone.
template <class... Kinds>
bool HoldsOneOf(const Value& value) {
    return (std::holds_alternative<Kinds>(value) || ...);
}

// Numbers as the current language writes them. What has no text stays as it is.
Value ConvertedToText(const Value& value) {
    return std::visit(
        []<class T>(const T& held) -> Value {
            if constexpr (std::same_as<T, std::monostate>) {
                // No data becomes an empty text, so a label is cleared instead of keeping its old
                // words.
                return std::string();
            } else if constexpr (std::same_as<T, bool>) {
                // Has to be tested before the numbers, because std::is_arithmetic_v is true for
                // bool as well.
                return std::string(held ? "True" : "False");
            } else if constexpr (std::is_arithmetic_v<T> || std::same_as<T, Fixed>) {
                return QM::ToText(held, QM::Culture::Current());
            } else if constexpr (std::same_as<T, engine::EnumValue>) {
                // An enum value without a name is shown as its number.
                return held.Name().empty() ? std::to_string(held.number) : std::string(held.Name());
            } else {
                return held;
            }
        },
        value);
}

// A text that says nothing of that kind stays a text, which the member then refuses.
Value ParsedLike(const std::string& text, const Value& example) {
    if (HoldsOneOf<bool>(example)) {
        if (QM::EqualIgnoringCase(text, "true")) return true;
        if (QM::EqualIgnoringCase(text, "false")) return false;
    } else if (HoldsOneOf<std::int32_t, std::int64_t>(example)) {
        if (const auto whole = QM::ParseInteger(text)) return *whole;
    } else if (HoldsOneOf<float, double, Fixed>(example)) {
        if (const auto number = QM::ParseNumber(text)) return *number;
    }
    return text;
}

// What a member holds now tells its kind. Between numbers the member converts by itself, but cuts fractions off.
Value ConvertedLike(const Value& value, const Value& example) {
    if (value.index() == example.index()) return value;
    if (HoldsOneOf<std::string>(example)) return ConvertedToText(value);
    if (const auto* text = std::get_if<std::string>(&value)) return ParsedLike(*text, example);
    if (HoldsOneOf<std::int32_t, std::int64_t>(example) && HoldsOneOf<float, double, Fixed>(value)) {
        // Rounds here, before the member can cut the fraction off: 2.7 becomes 3, not 2. With the
        // default rounding mode halves go to the even neighbour, so 2.5 becomes 2.
        return std::nearbyint(*engine::NumberIn(value));
    }
    return value;
}

}  // namespace

bool BindingReference::CacheRef(bool isSource) {
    if (IsRefCached()) return true;
    if (!IsSerializedDataValid()) return false;
    // Flags left by an earlier attempt that failed would otherwise mix with the new ones.
    ClearCache();
    if (isSource) SetFlag(InfoFlags::Source);

    const engine::TypeInfo& type = m_component->Type();
    // The described members come first, so a member that is itself called "active" wins over the
    // object's activity.
    if (const engine::MemberInfo* const member = type.FindMember(m_propName)) {
        if (!isSource && !member->write) return false;
        m_member = member;
        if (type.FindField(m_propName)) SetFlag(InfoFlags::Field);
    } else if (m_propName == "active") {
        SetFlag(InfoFlags::ActiveRef);
    }
    return IsRefCached();
}

void BindingReference::ClearCache() {
    m_member = nullptr;
    m_flags = 0;
}

Value BindingReference::GetValue() {
    // The object is tested separately, since a filled cache only says that the member was found.
    return CacheRef(true) && m_member && m_component ? m_member->read(*m_component) : Value();
}

void BindingReference::SetValue(const Value& value) {
    if (!CacheRef(false) || !m_component) return;
    if (m_propName == "active" && HoldsOneOf<std::monostate>(value))
        return SetValue(false);  // no data, nothing to show
    if (m_member) {
        const Value converted = ConvertedLike(value, m_member->read(*m_component));
        // CacheRef accepts a filled cache without asking about the setter again, and a read may
        // have filled it, so the setter is checked here too. A refused write empties the cache,
        // and the next call looks the member up anew.
        if (!m_member->write || !m_member->write(*m_component, converted)) ClearCache();
    } else if (auto* const component = dynamic_cast<engine::Component*>(m_component.Get())) {
        const auto active = engine::ValueAs<bool>(ConvertedLike(value, false));
        if (active) component->sceneObject().SetActive(*active);
    }
}

// --- In content

void BindingReference::Describe(engine::TypeBuilder<BindingReference>& type) {
    type.Record("BindingReference");
    ENGINE_FIELDS(m_component, m_propName);
}

// Starts from an empty reference, so that no member cached for earlier content survives. A null
// node leaves it empty.
void BindingReference::LoadShort(const engine::ContentNode& node, engine::Loading& loading) {
    *this = {};
    if (node.GetKind() != engine::ContentNode::Kind::Null) loading.ResolveMember(node, m_component, m_propName);
}

void BindingTarget::Describe(engine::TypeBuilder<BindingTarget>& type) {
    type.Record<BindingReference>("BindingTarget");
}

void BindingTarget::LoadShort(const engine::ContentNode& node, engine::Loading& loading) {
    // An empty target isn't reported, only one that names a member which can't be found or
    // written. A successful check also leaves the member cached for the first write.
    BindingReference::LoadShort(node, loading);
    if (IsSerializedDataValid() && !CacheRef(false))
        loading.Fault("the member \"" + PropName() + "\" can't be written");
}
