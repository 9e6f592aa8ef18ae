/*
 * Selects by a member's type the code that loads it from content and copies it into an
 * instantiated tree. Numbers, texts, enumerations and vectors of numbers inherit a plain
 * assignment from PlainField; references, and the kinds that may contain them, copy through a
 * CopyMap instead. Containers, events and records call the FieldKind of their parts, so kinds can
 * be nested. Lists and maps open a Loading::Place for an item before they load it.
 */
#pragma once

// Part of type_info.h: the kinds of fields that are there from the start.

#include <algorithm>
#include <concepts>
#include <limits>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/content/loading.h"
#include "engine/fixed/fixed_vector.h"
#include "engine/types/event.h"
#include "engine/types/field_kind.h"

namespace engine {

// The cast demands this exact signature, so a class that merely inherits Describe from a base,
// where it takes that base's TypeBuilder, doesn't count as described.
template <class T>
concept Described = requires {
    static_cast<void (*)(TypeBuilder<T>&)>(&T::Describe);
};

// Looks only at whether isPlain exists, not at its value; a kind gets it by deriving from
// PlainField.
template <class M>
concept PlainKind = requires {
    FieldKind<M>::isPlain;
};

// --- Numbers and text

template <>
struct FieldKind<bool> : PlainField<bool> {
    static void Load(const ContentNode& node, bool& value, Loading& loading);
};

// Reports a fault when the node is no whole number from `lowest` to `highest`.
std::optional<std::int64_t> LoadWholeNumber(const ContentNode& node, std::int64_t lowest, std::int64_t highest,
                                            Loading& loading);

template <std::integral M>
struct FieldKind<M> : PlainField<M> {
    static void Load(const ContentNode& node, M& value, Loading& loading) {
        // Bounds travel as std::int64_t, so an unsigned 64-bit field stops at INT64_MAX; an
        // unsigned 8-bit one takes 0 to 255.
        constexpr auto highest = std::min<std::uint64_t>(std::numeric_limits<M>::max(), INT64_MAX);
        const auto number = LoadWholeNumber(node, std::numeric_limits<M>::min(), highest, loading);
        if (number) value = static_cast<M>(*number);
    }
};

template <>
struct FieldKind<double> : PlainField<double> {
    static void Load(const ContentNode& node, double& value, Loading& loading);
};

template <>
struct FieldKind<float> : PlainField<float> {
    static void Load(const ContentNode& node, float& value, Loading& loading);
};

template <>
struct FieldKind<Fixed> : PlainField<Fixed> {
    static void Load(const ContentNode& node, Fixed& value, Loading& loading);
};

template <>
struct FieldKind<std::string> : PlainField<std::string> {
    static void Load(const ContentNode& node, std::string& value, Loading& loading);
};

// A member's name; for flags a list of names, too.
std::optional<std::int64_t> LoadEnum(const ContentNode& node, const EnumTable& table, Loading& loading);

template <TabledEnum M>
struct FieldKind<M> : PlainField<M> {
    static void Load(const ContentNode& node, M& value, Loading& loading) {
        // M{} only selects the overload of EnumTableOf; no member needs to have the number 0.
        const auto number = LoadEnum(node, EnumTableOf(M{}), loading);
        if (number) value = static_cast<M>(*number);
    }
};

// --- Vectors and the like: lists of numbers

template <>
struct FieldKind<Vec2> : PlainField<Vec2> {
    static void Load(const ContentNode& node, Vec2& value, Loading& loading);
};

template <>
struct FieldKind<Vec3> : PlainField<Vec3> {
    static void Load(const ContentNode& node, Vec3& value, Loading& loading);
};

template <>
struct FieldKind<Vec4> : PlainField<Vec4> {
    static void Load(const ContentNode& node, Vec4& value, Loading& loading);
};

// Euler angles in degrees, or x, y, z and w.
template <>
struct FieldKind<Quat> : PlainField<Quat> {
    static void Load(const ContentNode& node, Quat& value, Loading& loading);
};

// Red, green, blue and, if not 1, alpha from 0 to 1; "#rrggbb" or "#rrggbbaa"; or a name from the Palette.
template <>
struct FieldKind<Color> : PlainField<Color> {
    static void Load(const ContentNode& node, Color& value, Loading& loading);
};

template <>
struct FieldKind<Color32> : PlainField<Color32> {
    // Takes the same spellings as Color; a list of numbers passes through Color and is then
    // converted.
    static void Load(const ContentNode& node, Color32& value, Loading& loading);
};

// x, y, width, height
template <>
struct FieldKind<Rect> : PlainField<Rect> {
    static void Load(const ContentNode& node, Rect& value, Loading& loading);
};

template <>
struct FieldKind<FixedVec2> : PlainField<FixedVec2> {
    static void Load(const ContentNode& node, FixedVec2& value, Loading& loading);
};

template <>
struct FieldKind<FixedVec3> : PlainField<FixedVec3> {
    static void Load(const ContentNode& node, FixedVec3& value, Loading& loading);
};

// --- References

template <class X>
struct FieldKind<Ref<X>> {
    static void Load(const ContentNode& node, Ref<X>& value, Loading& loading) {
        if (node.GetKind() == ContentNode::Kind::Null) {
            // Null clears the reference, unlike the null target of an AuthoredCall, which is left
            // as it was.
            value = nullptr;
            return;
        }
        std::string_view wanted = "object of the field's kind";
        if constexpr (Described<X>) wanted = TypeInfo::Of<X>().ShortName();
        // The cast decides whether an object fits. The reference changes only on a match, so a
        // refused object leaves the old one.
        loading.Resolve(node, wanted, [&value](Object& object) {
            X* const target = dynamic_cast<X*>(&object);
            if (target) value = target;
            return target != nullptr;
        });
    }

    static void Copy(const Ref<X>& from, Ref<X>& to, const CopyMap& copies) {
        Object* const original = AsObject(from.Get());
        Object* const copy = original ? copies.CopyOf(original) : nullptr;
        // Equal pointers cover both an empty reference and an object outside the tree: the
        // reference is taken over as it is. Otherwise the copy is cast back to X, which gives null
        // if it is no X.
        to = copy == original ? from : Ref<X>(dynamic_cast<X*>(copy));
    }
};

// Any simple value: a bool, number or text; two to four numbers as a vector; {"ref": ...} as a reference.
template <>
struct FieldKind<Value> {
    static void Load(const ContentNode& node, Value& value, Loading& loading);
    static void Copy(const Value& from, Value& to, const CopyMap& copies);
};

// {"target": "./Door", "operation": "Open", "argument": 2}: the operation of that object or of one of its components.
template <>
struct FieldKind<AuthoredCall> {
    static void Load(const ContentNode& node, AuthoredCall& value, Loading& loading);
    static void Copy(const AuthoredCall& from, AuthoredCall& to, const CopyMap& copies);
};

// --- Kinds made of others

bool ExpectList(const ContentNode& node, Loading& loading);
bool ExpectObject(const ContentNode& node, Loading& loading);

template <class X>
struct FieldKind<std::vector<X>> {
    static void Load(const ContentNode& node, std::vector<X>& value, Loading& loading) {
        if (!ExpectList(node, loading)) return;
        const auto& items = node.Items();
        // Emptied first, so that items start from their defaults and nothing of the former list
        // shows through. A faulty item keeps its place: three nodes give three items.
        value.clear();
        value.resize(items.size());
        for (std::size_t i = 0; i < items.size(); ++i) {
            const Loading::Place place(loading, i);
            // std::vector<bool> hands out proxies, which can't bind to bool&, so the item goes
            // through a local variable.
            if constexpr (std::same_as<X, bool>) {
                bool item = false;
                FieldKind<bool>::Load(items[i], item, loading);
                value[i] = item;
            } else {
                FieldKind<X>::Load(items[i], value[i], loading);
            }
        }
    }

    static void Copy(const std::vector<X>& from, std::vector<X>& to, const CopyMap& copies) {
        if constexpr (PlainKind<X>) {
            to = from;
        } else {
            // The two vectors must be distinct, since the target is emptied before the source is
            // read. Going item by item also serves items that can't be copied by assignment, such
            // as an Event.
            to.clear();
            to.resize(from.size());
            for (std::size_t i = 0; i < from.size(); ++i) FieldKind<X>::Copy(from[i], to[i], copies);
        }
    }
};

// null: none
template <class X>
struct FieldKind<std::optional<X>> {
    static void Load(const ContentNode& node, std::optional<X>& value, Loading& loading) {
        if (node.GetKind() == ContentNode::Kind::Null) {
            value.reset();
        } else {
            // A value that is there is loaded into, so a record keeps the fields that content
            // doesn't name; otherwise a default one is made first.
            FieldKind<X>::Load(node, value ? *value : value.emplace(), loading);
        }
    }

    static void Copy(const std::optional<X>& from, std::optional<X>& to, const CopyMap& copies) {
        to.reset();
        if (from) FieldKind<X>::Copy(*from, to.emplace(), copies);
    }
};

template <class X>
struct FieldKind<std::map<std::string, X>> {
    static void Load(const ContentNode& node, std::map<std::string, X>& value, Loading& loading) {
        if (!ExpectObject(node, loading)) return;
        value.clear();
        for (const auto& [name, item] : node.Members()) {
            const Loading::Place place(loading, name);
            FieldKind<X>::Load(item, value[name], loading);
        }
    }

    static void Copy(const std::map<std::string, X>& from, std::map<std::string, X>& to, const CopyMap& copies) {
        to.clear();
        // Keys are copied as they are; only the items go through the CopyMap.
        for (const auto& [name, item] : from) FieldKind<X>::Copy(item, to[name], copies);
    }
};

template <class... Args>
struct FieldKind<Event<Args...>> {
    static void Load(const ContentNode& node, Event<Args...>& value, Loading& loading) {
        FieldKind<std::vector<AuthoredCall>>::Load(node, value.authored, loading);
    }

    static void Copy(const Event<Args...>& from, Event<Args...>& to, const CopyMap& copies) {
        // Listeners that code added to the original aren't taken over: they belong to that event.
        // Those already added to the copy stay.
        FieldKind<std::vector<AuthoredCall>>::Copy(from.authored, to.authored, copies);
    }
};

// A record that describes itself. What content doesn't name keeps its value. One that has
//     void LoadShort(const ContentNode& node, Loading& loading);
// may also be written as a single text, number or list.
template <Described M>
requires(!std::derived_from<M, Object>) struct FieldKind<M> {
    static void Load(const ContentNode& node, M& value, Loading& loading) {
        if constexpr (requires { value.LoadShort(node, loading); }) {
            // A node that is an object goes to the fields even if the record has LoadShort.
            if (!node.IsObject()) return value.LoadShort(node, loading);
        }
        if (ExpectObject(node, loading)) loading.LoadFields(TypeInfo::Of<M>(), &value, node);
    }

    static void Copy(const M& from, M& to, const CopyMap& copies) {
        // Field by field, not by assignment, so that references inside the record are redirected
        // as well; members missing from Fields() keep what they had in the copy.
        for (const FieldInfo* field : TypeInfo::Of<M>().Fields()) field->Copy(&from, &to, copies);
    }
};

}  // namespace engine
