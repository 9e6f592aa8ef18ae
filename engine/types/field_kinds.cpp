/*
 * Turns content nodes into stored values and copies the kinds here that can hold references. The
 * number helpers report a mismatch to Loading and return nothing or 0, so their callers assign
 * only after success. Color and Color32 share one set of spellings by handing each other the forms
 * they don't read themselves. Value picks its type from the node's kind, and AuthoredCall uses
 * Value for its argument. A call's target goes through Loading::Resolve with a callback that
 * accepts or refuses an object.
 */
#include <array>
#include <charconv>
#include <cmath>

#include "engine/base/color_text.h"
#include "engine/content/palette.h"
#include "engine/types/type_info.h"

namespace engine {
namespace {

bool IsNull(const ContentNode& node) {
    return node.GetKind() == ContentNode::Kind::Null;
}

std::optional<double> LoadNumber(const ContentNode& node, Loading& loading) {
    if (node.IsNumber()) return node.Number();
    loading.Fault("expected a number");
    return std::nullopt;
}

// Number of items, or 0 after a fault. A list must have from `fewest` to `most` numbers.
template <std::size_t most>
std::size_t LoadNumbers(const ContentNode& node, std::array<double, most>& numbers, std::size_t fewest,
                        Loading& loading) {
    const bool isList = node.IsList();
    const std::size_t count = isList ? node.Items().size() : 0;
    if (!isList || count < fewest || count > most || !std::ranges::all_of(node.Items(), &ContentNode::IsNumber)) {
        std::string expected = "expected a list of " + std::to_string(fewest);
        if (most > fewest) expected += " to " + std::to_string(most);
        loading.Fault(expected + " numbers");
        return 0;
    }
    // Slots past the count keep what the caller put there; Color relies on this for its alpha.
    for (std::size_t i = 0; i < count; ++i) numbers[i] = node.Items()[i].Number();
    return count;
}

// For vectors, whose members are all numbers of one type.
template <std::size_t count, class V, class Convert>
void LoadVector(const ContentNode& node, V& value, Loading& loading, Convert convert) {
    // Fewest and most are the same here, so a Vec3 takes exactly three numbers.
    std::array<double, count> numbers{};
    if (!LoadNumbers(node, numbers, count, loading)) return;
    // Expands to V{convert(numbers[0]), convert(numbers[1]), ...}, so the order in content is the
    // order in which V takes its initialisers.
    value = [&]<std::size_t... i>(std::index_sequence<i...>) {
        return V{convert(numbers[i])...};
    }
    (std::make_index_sequence<count>());
}

// The explicit cast is needed: initialisers in braces may not narrow a computed double to float.
float ToFloat(double number) {
    return static_cast<float>(number);
}

}  // namespace

bool ExpectList(const ContentNode& node, Loading& loading) {
    if (!node.IsList()) loading.Fault("expected a list: [ ... ]");
    return node.IsList();
}

bool ExpectObject(const ContentNode& node, Loading& loading) {
    if (!node.IsObject()) loading.Fault("expected an object: { ... }");
    return node.IsObject();
}

void FieldKind<bool>::Load(const ContentNode& node, bool& value, Loading& loading) {
    if (node.GetKind() != ContentNode::Kind::Bool) return loading.Fault("expected true or false");
    value = node.Bool();
}

std::optional<std::int64_t> LoadWholeNumber(const ContentNode& node, std::int64_t lowest, std::int64_t highest,
                                            Loading& loading) {
    // Both bounds are included. A Decimal node is refused even when its value is whole, and the
    // kind is tested before Integer() is called.
    if (node.GetKind() == ContentNode::Kind::Integer && node.Integer() >= lowest && node.Integer() <= highest) {
        return node.Integer();
    }
    loading.Fault("expected a whole number from " + std::to_string(lowest) + " to " + std::to_string(highest));
    return std::nullopt;
}

void FieldKind<double>::Load(const ContentNode& node, double& value, Loading& loading) {
    if (const auto number = LoadNumber(node, loading)) value = *number;
}

void FieldKind<float>::Load(const ContentNode& node, float& value, Loading& loading) {
    if (const auto number = LoadNumber(node, loading)) value = ToFloat(*number);
}

void FieldKind<Fixed>::Load(const ContentNode& node, Fixed& value, Loading& loading) {
    if (const auto number = LoadNumber(node, loading)) value = Fixed::CreateFromDouble(*number);
}

void FieldKind<std::string>::Load(const ContentNode& node, std::string& value, Loading& loading) {
    if (!node.IsText()) return loading.Fault("expected a text");
    value = node.Text();
}

// A name gives its member's number. A number is refused, even one that a member has.
std::optional<std::int64_t> LoadEnum(const ContentNode& node, const EnumTable& table, Loading& loading) {
    if (node.IsText()) {
        if (const EnumMember* const member = table.Find(node.Text())) return member->number;
        loading.Fault(std::string(table.name) + " has no \"" + node.Text() + "\"");
        return std::nullopt;
    }
    if (!table.flags || !node.IsList()) {
        loading.Fault("expected a name of " + std::string(table.name));
        return std::nullopt;
    }
    // Flags are joined by OR: names numbered 1 and 4 give 5, and an empty list gives 0. One faulty
    // item rejects the whole list.
    std::int64_t all = 0;
    for (const ContentNode& item : node.Items()) {
        const auto flag = LoadEnum(item, table, loading);
        if (!flag) return std::nullopt;
        all |= *flag;
    }
    return all;
}

void FieldKind<Vec2>::Load(const ContentNode& node, Vec2& value, Loading& loading) {
    LoadVector<2>(node, value, loading, ToFloat);
}

void FieldKind<Vec3>::Load(const ContentNode& node, Vec3& value, Loading& loading) {
    LoadVector<3>(node, value, loading, ToFloat);
}

void FieldKind<Vec4>::Load(const ContentNode& node, Vec4& value, Loading& loading) {
    LoadVector<4>(node, value, loading, ToFloat);
}

void FieldKind<Rect>::Load(const ContentNode& node, Rect& value, Loading& loading) {
    LoadVector<4>(node, value, loading, ToFloat);
}

void FieldKind<FixedVec2>::Load(const ContentNode& node, FixedVec2& value, Loading& loading) {
    LoadVector<2>(node, value, loading, &Fixed::CreateFromDouble);
}

void FieldKind<FixedVec3>::Load(const ContentNode& node, FixedVec3& value, Loading& loading) {
    LoadVector<3>(node, value, loading, &Fixed::CreateFromDouble);
}

void FieldKind<Quat>::Load(const ContentNode& node, Quat& value, Loading& loading) {
    std::array<double, 4> n{};
    // The count tells the two spellings apart; 0, after a fault, matches neither and leaves the
    // value.
    const std::size_t count = LoadNumbers(node, n, 3, loading);
    if (count == 3) value = Quat::Euler({ToFloat(n[0]), ToFloat(n[1]), ToFloat(n[2])});
    if (count == 4) value = {ToFloat(n[0]), ToFloat(n[1]), ToFloat(n[2]), ToFloat(n[3])};
}

void FieldKind<Color>::Load(const ContentNode& node, Color& value, Loading& loading) {
    if (node.IsText()) {
        // Starts from the present value because the result is written back even when the text was
        // refused.
        Color32 color = ToColor32(value);
        // Can't recurse forever: Color passes on only texts, and Color32 passes on only what is no
        // text.
        FieldKind<Color32>::Load(node, color, loading);
        value = ToColor(color);
        return;
    }
    // Alpha starts at 1, so [1, 0.5, 0] gives an opaque colour.
    std::array<double, 4> n{0, 0, 0, 1};
    if (LoadNumbers(node, n, 3, loading)) value = {ToFloat(n[0]), ToFloat(n[1]), ToFloat(n[2]), ToFloat(n[3])};
}

void FieldKind<Color32>::Load(const ContentNode& node, Color32& value, Loading& loading) {
    if (!node.IsText()) {
        Color color = ToColor(value);
        FieldKind<Color>::Load(node, color, loading);
        value = ToColor32(color);
    } else if (const auto color = ColorFromText(node.Text())) {
        value = *color;
    } else if (const auto named = Palette::Find(node.Text())) {
        // Reached only when ColorFromText can't read the text, which therefore wins over a palette
        // entry with the same name.
        value = *named;
    } else {
        loading.Fault("expected a colour of the palette or one such as \"#ff8800\", not \"" + node.Text() + "\"");
    }
}

void FieldKind<Value>::Load(const ContentNode& node, Value& value, Loading& loading) {
    switch (node.GetKind()) {
        case ContentNode::Kind::Null:
            value = std::monostate();
            break;
        case ContentNode::Kind::Bool:
            value = node.Bool();
            break;
        case ContentNode::Kind::Integer:
            // The narrower type is used where it fits: 2147483647 is stored as 32 bits, 2147483648
            // as 64.
            if (std::in_range<std::int32_t>(node.Integer())) {
                value = static_cast<std::int32_t>(node.Integer());
            } else {
                value = node.Integer();
            }
            break;
        case ContentNode::Kind::Decimal:
            value = ToFloat(node.Number());
            break;
        case ContentNode::Kind::Text:
            value = node.Text();
            break;
        case ContentNode::Kind::List: {
            std::array<double, 4> n{};
            // Two, three or four numbers choose Vec2, Vec3 or Vec4; after a fault the count is 0
            // and the value stays.
            const std::size_t count = LoadNumbers(node, n, 2, loading);
            if (count == 2) value = Vec2{ToFloat(n[0]), ToFloat(n[1])};
            if (count == 3) value = Vec3{ToFloat(n[0]), ToFloat(n[1]), ToFloat(n[2])};
            if (count == 4) value = Vec4{ToFloat(n[0]), ToFloat(n[1]), ToFloat(n[2]), ToFloat(n[3])};
            break;
        }
        case ContentNode::Kind::Object: {
            const ContentNode* const reference = node.Find("ref");
            // The reference must stand alone: a second member beside it is a fault, too.
            if (!reference || node.Members().size() != 1) return loading.Fault("expected {\"ref\": \"...\"}");
            Ref<Object> target;
            FieldKind<Ref<Object>>::Load(*reference, target, loading);
            value = target;
            break;
        }
    }
}

void FieldKind<Value>::Copy(const Value& from, Value& to, const CopyMap& copies) {
    to = from;
    // The assignment gave both sides the same alternative, so std::get below can't throw; only a
    // reference has to be redirected into the copied tree.
    if (auto* const reference = std::get_if<Ref<Object>>(&to)) {
        FieldKind<Ref<Object>>::Copy(std::get<Ref<Object>>(from), *reference, copies);
    }
}

void FieldKind<AuthoredCall>::Load(const ContentNode& node, AuthoredCall& value, Loading& loading) {
    if (!ExpectObject(node, loading)) return;
    for (const auto& [name, member] : node.Members()) {
        if (name != "target" && name != "operation" && name != "argument") {
            // Loading goes on after this, so several wrong names are reported at once and the
            // valid members still count.
            loading.Fault("a call has no member \"" + name + "\"");
        }
    }
    const ContentNode* const target = node.Find("target");
    const ContentNode* const operation = node.Find("operation");
    if (!target || !operation || !operation->IsText()) return loading.Fault("a call needs a target and an operation");
    // Set before Resolve, whose callback reads it to judge an object.
    value.operation = operation->Text();
    // A null target is allowed: the call keeps the target it had, and RunAuthoredCall skips the
    // call while that is empty.
    if (!IsNull(*target)) {
        loading.Resolve(*target, "operation \"" + value.operation + "\"", [&](Object& object) {
            if (!object.Type().FindOperation(value.operation)) return false;
            value.target = object;
            return true;
        });
    }
    if (const ContentNode* const argument = node.Find("argument")) {
        const Loading::Place place(loading, "argument");
        FieldKind<Value>::Load(*argument, value.argument, loading);
    }
}

void FieldKind<AuthoredCall>::Copy(const AuthoredCall& from, AuthoredCall& to, const CopyMap& copies) {
    // The name holds for the copy as well; the target and the argument may both point into the
    // tree and have to be redirected.
    to.operation = from.operation;
    FieldKind<Ref<Object>>::Copy(from.target, to.target, copies);
    FieldKind<Value>::Copy(from.argument, to.argument, copies);
}

}  // namespace engine
