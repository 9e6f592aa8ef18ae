/*
 * Reads typed values out of JSON and stops with a RecordError at the first that doesn't fit. The
 * Read overloads check through Expect before they store, so a refused value leaves its member
 * untouched, while members read earlier keep their new values. The functions at the end convert
 * between text, JSON and the game's data objects.
 */
#include "game/online/requests/record.h"

#include <cmath>
#include <limits>
#include <utility>

#include "game/core/data/json.h"
#include "game/core/services/module_log.h"

void RecordFields::Read(bool& flag) const {
    Expect(m_value.IsBool(), "true or false");
    flag = m_value.AsBool();
}

void RecordFields::Read(std::int32_t& number) const {
    // The kind is tested first, so AsInt runs on whole numbers only; 2147483648 is refused, not
    // wrapped.
    Expect(m_value.IsInt() && std::in_range<std::int32_t>(m_value.AsInt()), "a whole number of 32 bits");
    number = static_cast<std::int32_t>(m_value.AsInt());
}

void RecordFields::Read(std::int64_t& number) const {
    Expect(m_value.IsInt(), "a whole number");
    number = m_value.AsInt();
}

void RecordFields::Read(float& number) const {
    // Rules out infinity, NaN and numbers such as 1e39 that fit a double but not a float.
    Expect(m_value.IsNumber() && std::abs(m_value.AsDouble()) <= std::numeric_limits<float>::max(), "a number");
    number = static_cast<float>(m_value.AsDouble());
}

void RecordFields::Read(double& number) const {
    Expect(m_value.IsNumber() && std::isfinite(m_value.AsDouble()), "a number");
    number = m_value.AsDouble();
}

void RecordFields::Read(std::string& text) const {
    Expect(m_value.IsString(), "a text");
    text = m_value.AsString();
}

void RecordFields::Read(QM::QMDataObjectPtr& data) {
    Expect(m_value.IsObject(), "an object");
    data = ToDataObject(m_value);
}

// The value itself is not told: it may be a secret.
void RecordFields::Expect(bool fits, std::string_view what) const {
    if (fits) return;
    std::string path;
    // Goes from the innermost field outwards, putting names in front; a wrong amount inside
    // creationCost gives a path ending in /creationCost/amount.
    for (const RecordFields* at = this; at->m_outer; at = at->m_outer) path = "/" + std::string(at->m_name) + path;
    throw RecordError((path.empty() ? "/" : path) + ": expected " + std::string(what));
}

// Only logs: the caller has to decide how to go on without the data.
void LogUnreadable(const engine::Error& error) {
    QM::ModuleLog::Get("BaseRequest").Warning(std::string("Can't read what the backend sent: ") + error.what());
}

services::Json ParseJson(std::string_view text) {
    std::optional<services::Json> json = services::Json::Parse(text);
    if (!json) throw RecordError("the text is no JSON");
    return std::move(*json);
}

services::Json ToJson(const QM::DataMap& data) {
    return ParseJson(QM::Json::Serialize(data));
}

QM::QMDataObjectPtr ToDataObject(const services::Json& json) {
    // Null for anything but an object, so check the result.
    return json.IsObject() ? std::make_shared<QM::QMDataObject>(json.ToText()) : nullptr;
}
