/*
 * Fills the attributes of a request on the way out, and on the way back picks errors, ids,
 * currencies and attached payloads out of the backend's JSON.
 */
#include "game/online/requests/base_request.h"

#include "engine/base/letter_case.h"

void BaseRequest::SetEventAttribute(std::string_view key, services::Json value) {
    m_request.attributes[key] = value.IsBool() ? services::Json(value.AsBool() ? 1 : 0) : std::move(value);
}

void BaseRequest::SetEventAttribute(std::string_view key, const QM::DataMap& object) {
    m_request.attributes[key] = ToJson(object);
}

void BaseRequest::SetEventAttribute(std::string_view key, const std::vector<std::string>& texts) {
    // The reference points at the array stored in the request, so the loop fills it in place. An
    // empty list is still sent, as an empty array.
    services::Json& list = m_request.attributes[key] = services::Json::Array();
    for (const std::string& text : texts) list.Add(text);
}

LogEventError LogEventError::Of(const services::BackendAnswer& answer) {
    return TryReadRecord<LogEventError>(answer.body["error"]).value_or(LogEventError());
}

// A code of "not_enough" gives "STR_USER_ERROR_NOT_ENOUGH".
std::string LogEventError::GetUserErrorStringId() const {
    return std::string(c_userErrorLocPrefix) + engine::UpperCase(userErrorLocCode);
}

std::optional<std::string> DataObjectWithDollarOID::OID() const {
    const auto found = _id.find("$oid");
    return found == _id.end() ? std::nullopt : std::optional(found->second);
}

CurrencyType ServerCost::CurrencyType() const {
    // The leading :: is needed because inside this class the plain name means the method.
    if (const auto type = engine::EnumFromName<::CurrencyType>(CurrencyName())) return *type;
    throw RecordError("Unable to map currency string '" + CurrencyName() + "' to a known currency type.");
}

services::Json ContextAgnosticPayloadHelper::Find(std::string_view json, std::string_view key) {
    if (key.empty()) return {};
    const std::optional<services::Json> scriptData = services::Json::Parse(json);
    // Text that does not parse gives an empty Json, from which Get then reads its record.
    return scriptData ? scriptData->Get(c_contextAgnosticPayloadsKey).Get(key) : services::Json();
}
