/*
 * Reads loosely typed values out of a string-keyed map and converts them to the type a caller asks
 * for. The scalar getters look the key up first and return the caller's default when it is
 * missing; then they test the stored kind, with WholeNumber or AnyNumber doing the shared
 * conversions and MapIn finding maps in whatever form they are held. The Convert functions do the
 * same for list elements, but the numeric ones refuse null. An object made from JSON keeps that
 * text beside the map, and changes to the map don't touch it.
 */
#include "game/core/data/data_object.h"

#include <array>
#include <charconv>
#include <cmath>
#include <limits>

#include "engine/base/error.h"
#include "game/core/data/json.h"
#include "game/core/text/text_format.h"
#include "game/core/text/unicode.h"

namespace QM {

namespace {

using Int32 = std::numeric_limits<std::int32_t>;
using Int64 = std::numeric_limits<std::int64_t>;

[[noreturn]] void Raise(std::string_view key, std::string_view fault) {
    throw engine::Error("data object: \"" + std::string(key) + "\" " + std::string(fault));
}

// Hands std::visit the variant base itself, so the calls don't rely on a library that accepts
// classes derived from std::variant.
const DataVariant& Kinds(const DataValue& value) {
    return value;
}

// Despite the name, the cast cuts toward zero: 2.7 gives 2. WholeNumber rounds before it calls
// this, GetLong doesn't. The test is written as a negation so that NaN, which fails both
// comparisons, raises too; casting it or a number out of range would be undefined.
std::int64_t Rounded(std::string_view key, double number) {
    // 2^63 itself is the first double beyond the range.
    if (!(number >= -0x1p63 && number < 0x1p63)) Raise(key, "is out of range");
    return static_cast<std::int64_t>(number);
}

// Null, bools, numbers and texts as a whole number, halves to the even neighbour. Nothing for other kinds.
std::optional<std::int64_t> WholeNumber(std::string_view key, const DataValue& value) {
    return std::visit(
        [&]<class T>(const T& held) -> std::optional<std::int64_t> {
            // Null counts as 0 here, so callers that refuse null must test for it first.
            if constexpr (std::is_same_v<T, std::monostate>) {
                return 0;
            } else if constexpr (std::is_integral_v<T>) {
                // Takes bools as well, since bool is an integral type: true gives 1.
                return held;
            } else if constexpr (std::is_floating_point_v<T>) {
                // In the default rounding mode 2.5 gives 2 and 3.5 gives 4.
                return Rounded(key, std::nearbyint(held));
            } else if constexpr (std::is_same_v<T, std::string>) {
                if (const auto number = ParseInteger(held)) return number;
                Raise(key, "holds a text that is no whole number");
            } else {
                // A Fixed ends up here too, as it is a class and no built-in number; GetInt
                // therefore handles it beforehand.
                return std::nullopt;
            }
        },
        Kinds(value));
}

// Raises instead of wrapping: 2147483648 is an error and doesn't turn negative.
std::int32_t Narrowed(std::string_view key, std::int64_t number) {
    if (number < Int32::min() || number > Int32::max()) Raise(key, "is beyond 32 bits");
    return static_cast<std::int32_t>(number);
}

// Like WholeNumber but without rounding or a range check. 64-bit integers beyond 2^53 may lose
// their last digits in the double.
std::optional<double> AnyNumber(std::string_view key, const DataValue& value) {
    return std::visit(
        [&]<class T>(const T& held) -> std::optional<double> {
            if constexpr (std::is_same_v<T, std::monostate>) {
                return 0;
            } else if constexpr (std::is_arithmetic_v<T>) {
                return static_cast<double>(held);
            } else if constexpr (std::is_same_v<T, std::string>) {
                if (const auto number = ParseNumber(held)) return number;
                Raise(key, "holds a text that is no number");
            } else {
                return std::nullopt;
            }
        },
        Kinds(value));
}

// Through its text: 0.35 becomes the same Fixed on every device, whatever the double's last bits are.
Fixed FixedFromDouble(double number) {
    // Fifteen significant digits hide the noise of binary fractions: 0.1 + 0.2 is written as 0.3.
    // Sign, point and exponent still fit in the 32 characters.
    std::array<char, 32> text;
    const auto written = std::to_chars(text.begin(), text.end(), number, std::chars_format::general, 15);
    return Fixed::ParseFromString({text.begin(), written.ptr});
}

// The pointer refers into what the value holds and doesn't keep it alive. Unlike DataValue::Map
// this also accepts records, whose entries come as a const reference with no shared pointer to
// hand out.
const DataMap* MapIn(const DataValue& value) {
    if (const auto* map = std::get_if<DataMapPtr>(&value)) return map->get();
    if (const auto* object = std::get_if<QMDataObjectPtr>(&value)) return object->get();
    if (const auto* record = std::get_if<DataRecordPtr>(&value)) return &(*record)->Entries();
    return nullptr;
}

}  // namespace

namespace data_object {

void RaiseWrongKind(std::string_view key) {
    Raise(key, "holds a value of another kind");
}

// WholeNumber would read null as 0, so null is turned away first: a null inside a list of integers
// is an error, though GetLong reads a stored null as 0.
template <>
std::int64_t Convert(std::string_view key, const DataValue& value) {
    const auto number = value.IsNull() ? std::nullopt : WholeNumber(key, value);
    if (!number) RaiseWrongKind(key);
    return *number;
}

// Goes through 64 bits so that an element such as 3000000000 raises in Narrowed.
template <>
std::int32_t Convert(std::string_view key, const DataValue& value) {
    return Narrowed(key, Convert<std::int64_t>(key, value));
}

template <>
double Convert(std::string_view key, const DataValue& value) {
    const auto number = value.IsNull() ? std::nullopt : AnyNumber(key, value);
    if (!number) RaiseWrongKind(key);
    return *number;
}

template <>
std::string Convert(std::string_view key, const DataValue& value) {
    // Null, bools, built-in numbers and texts go on to ToText; MapIn covers the three kinds that
    // hold a map.
    if (std::holds_alternative<Fixed>(value) || std::holds_alternative<DataListPtr>(value) || MapIn(value)) {
        RaiseWrongKind(key);
    }
    return ToText(value);
}

}  // namespace data_object

// A shallow copy: lists and maps inside the values stay shared with the source. Raw JSON text
// isn't taken over, even when the pairs belong to a data object.
QMDataObject::QMDataObject(const DataMap& pairs) {
    for (const auto& [key, value] : pairs) (*this)[key] = value;
}

QMDataObject::QMDataObject(std::string key, DataValue value) {
    (*this)[std::move(key)] = std::move(value);
}

QMDataObject::QMDataObject(std::string_view json) {
    // Deserialize raises an error for an empty text, while here it just means an empty object.
    if (json.empty()) return;
    const DataValue value = Json::Deserialize(json, false);
    // Kept even when the text holds no object: "[1]" gives an empty map with "[1]" as its raw
    // text.
    m_rawJson = json;
    // The map was parsed just now and has no other holder, so its contents can be moved out.
    if (DataMapPtr map = value.Map()) static_cast<DataMap&>(*this) = std::move(*map);
}

// Writes the map only when no text is kept. After a change, setting an empty text makes the next
// call write it afresh.
const std::string& QMDataObject::CachedRawJson() {
    if (m_rawJson.empty()) m_rawJson = Json::Serialize(static_cast<const DataMap&>(*this), true);
    return m_rawJson;
}

std::string QMDataObject::GetString(std::string_view key, std::string_view absent) const {
    const DataValue* value = Find(key);
    if (!value) return std::string(absent);
    if (value->IsNull()) return {};
    // No conversion: a stored number raises, whereas GetList turns numbers into texts.
    if (const auto* text = std::get_if<std::string>(value)) return *text;
    data_object::RaiseWrongKind(key);
}

std::int32_t QMDataObject::GetInt(std::string_view key, std::int32_t absent) const {
    const DataValue* value = Find(key);
    if (!value) return absent;
    if (const auto* fixed = std::get_if<Fixed>(value)) return fixed->IntValue();
    const auto number = WholeNumber(key, *value);
    // A list, map or record gives the default here, while GetLong raises for them.
    return number ? Narrowed(key, *number) : absent;
}

std::int64_t QMDataObject::GetLong(std::string_view key, std::int64_t absent) const {
    const DataValue* value = Find(key);
    if (!value) return absent;
    // Caught before WholeNumber can round it: 3.7 gives 3 here but 4 from GetInt. A stored float
    // still goes through WholeNumber and is rounded.
    if (const auto* number = std::get_if<double>(value)) return Rounded(key, *number);
    if (const auto number = WholeNumber(key, *value)) return *number;
    data_object::RaiseWrongKind(key);
}

float QMDataObject::GetFloat(std::string_view key, float absent) const {
    const DataValue* value = Find(key);
    if (!value) return absent;
    if (const auto* number = std::get_if<float>(value)) return *number;
    if (const auto* fixed = std::get_if<Fixed>(value)) return fixed->FloatValue();
    // The key is known to exist, so GetDouble needs no default.
    return static_cast<float>(GetDouble(key));
}

double QMDataObject::GetDouble(std::string_view key, double absent) const {
    const DataValue* value = Find(key);
    if (!value) return absent;
    if (const auto number = AnyNumber(key, *value)) return *number;
    data_object::RaiseWrongKind(key);
}

Fixed QMDataObject::GetFixed(std::string_view key, Fixed absent) const {
    const DataValue* value = Find(key);
    if (!value) return absent;
    if (const auto* fixed = std::get_if<Fixed>(value)) return *fixed;
    if (const auto* number = std::get_if<std::int32_t>(value)) return Fixed::CreateFromInt(*number);
    // A whole number beyond 32 bits raises an error instead of being cut.
    if (const auto* number = std::get_if<std::int64_t>(value)) return Fixed::CreateFromInt(Narrowed(key, *number));
    if (const auto* number = std::get_if<double>(value)) return FixedFromDouble(*number);
    // Other kinds, null included, give the default without an error.
    return absent;
}

bool QMDataObject::GetBool(std::string_view key, bool absent) const {
    const DataValue* value = Find(key);
    if (!value) return absent;
    if (const auto* flag = std::get_if<bool>(value)) return *flag;
    if (const auto* number = std::get_if<std::int64_t>(value)) return *number != 0;
    if (const auto* fixed = std::get_if<Fixed>(value)) return fixed->RawValue != 0;
    // Other texts are false, such as "yes" or "0"; "TRUE" is true.
    if (const auto* text = std::get_if<std::string>(value)) return *text == "1" || FoldCase(*text) == "true";
    data_object::RaiseWrongKind(key);
}

DataMapPtr QMDataObject::GetDict(std::string_view key) const {
    const DataValue* value = Find(key);
    return value ? value->Map() : nullptr;
}

QMDataObjectPtr QMDataObject::GetQMDataObject(std::string_view key) {
    DataValue* value = Find(key);
    if (!value) return nullptr;
    if (const auto* object = std::get_if<QMDataObjectPtr>(value)) return *object;
    const DataMap* map = MapIn(*value);
    if (!map) return nullptr;
    // Copied before the assignment below, which may free the old map. Whoever still holds that map
    // no longer shares changes with this object; later calls return this same new object.
    auto object = std::make_shared<QMDataObject>(*map);
    *value = object;
    return object;
}

std::optional<std::vector<QMDataObjectPtr>> QMDataObject::GetQMDataObjectList(std::string_view key) const {
    const DataValue* value = Find(key);
    const auto* list = value ? std::get_if<DataListPtr>(value) : nullptr;
    if (!list) return std::nullopt;
    std::vector<QMDataObjectPtr> objects;
    for (const DataValue& element : **list) {
        const DataMap* map = MapIn(element);
        // One element that is no map discards the whole result, not just that element.
        if (!map) return std::nullopt;
        objects.push_back(std::make_shared<QMDataObject>(*map));
    }
    return objects;
}

// Null raises too. The reference lasts only while someone holds the list.
const DataList& QMDataObject::ListAt(std::string_view key, const DataValue& value) const {
    if (const auto* list = std::get_if<DataListPtr>(&value)) return **list;
    data_object::RaiseWrongKind(key);
}

QMDataObjectArray::QMDataObjectArray(std::string_view json) {
    const DataValue value = Json::Deserialize(json, false);
    const auto* list = std::get_if<DataListPtr>(&value);
    if (!list) throw engine::Error("data object array: the text holds no list");
    for (const DataValue& element : **list) {
        const DataMap* map = MapIn(element);
        if (!map) throw engine::Error("data object array: an element is no object");
        m_dataArray.push_back(std::make_shared<QMDataObject>(*map));
    }
}

// Raises no error of its own for a kind that doesn't fit. With requireSafeDecimalCasting a double
// such as 1.5 becomes zero, while a Fixed is returned unchanged in either mode.
Fixed CreateFromObject(const DataValue& value, bool requireSafeDecimalCasting) {
    if (const auto* fixed = std::get_if<Fixed>(&value)) return *fixed;
    if (const auto* number = std::get_if<std::int64_t>(&value)) {
        return Fixed::CreateFromInt(static_cast<std::int32_t>(*number));
    }
    if (const auto* number = std::get_if<double>(&value)) {
        return requireSafeDecimalCasting ? Fixed::Zero : Fixed::CreateFromDouble(*number);
    }
    if (const auto* text = std::get_if<std::string>(&value))
        return Fixed::ParseNumber(*text, requireSafeDecimalCasting);
    return Fixed::Zero;
}

}  // namespace QM
