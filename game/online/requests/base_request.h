#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/online/requests/record.h"
#include "game/player/catalogue/currency_type.h"
#include "services/backend/messages.h"

// One question to the backend: an event by its key, with named attributes. GSRequestTracker sends it.
//
//     struct Gifts_OpenRequest : BaseRequest {
//         explicit Gifts_OpenRequest(int box) : BaseRequest("Gifts_Open") { SetEventAttribute("box", box); }
//     };
//     using Gifts_OpenResponse = ResponseOf<Gift>;
class BaseRequest {
public:
    BaseRequest() = default;
    explicit BaseRequest(std::string eventKey) { m_request.key = std::move(eventKey); }

    const services::BackendRequest& Request() const { return m_request; }

    // A whole answer, push or error object as a record. What can't be read raises a RecordError.
    template <class Record>
    static Record ParseResponseOrMessage(std::string_view json) {
        return ReadRecord<Record>(ParseJson(json));
    }

protected:
    void SetEventAttribute(std::string_view key, services::Json value);  // a flag travels as 0 or 1
    void SetEventAttribute(std::string_view key, const QM::DataMap& object);
    void SetEventAttribute(std::string_view key, const std::vector<std::string>& texts);

private:
    services::BackendRequest m_request;
};

// A whole answer whose script data is a `Data`.
template <class Data>
struct ResponseOf {
    using ScriptData = Data;
    void Fields(RecordFields& field) { field("scriptData", scriptData); }
    std::optional<Data> scriptData;
};

// Nothing for an answer with errors, without script data, or one that can't be read.
template <class Data>
std::optional<Data> ScriptDataOf(const services::BackendAnswer& answer) {
    if (answer.HasErrors() || !answer.HasScriptData()) return std::nullopt;
    return TryReadRecord<Data>(answer.ScriptData());
}

// A whole push message whose data is a `Data`.
template <class Data>
struct BaseMessage {
    void Fields(RecordFields& field) { field("data", data); }
    std::optional<Data> data;
};

// The error object of an answer.
struct LogEventError {
    static constexpr std::string_view c_userErrorLocPrefix = "STR_USER_ERROR_";
    static LogEventError Of(const services::BackendAnswer& answer);  // without a code when it can't be read
    void Fields(RecordFields& field) { field("userErrorLocCode", userErrorLocCode); }

    bool HasUserFacingError() const { return !userErrorLocCode.empty(); }
    std::string GetUserErrorStringId() const;

    std::string userErrorLocCode;
};

// Base of a record that carries the id of a database object.
struct DataObjectWithDollarOID {
    void Fields(RecordFields& field) { field("_id", _id); }
    std::optional<std::string> OID() const;

    std::map<std::string, std::string> _id;
};

// What the server attaches to any answer or push, whatever was asked.
class ContextAgnosticPayloadHelper {
public:
    static constexpr std::string_view c_contextAgnosticPayloadsKey = "contextAgnosticPayloads";

    // Of script data as text. The default when there is no such payload.
    template <class T>
    static T Get(std::string_view json, std::string_view key) {
        return ReadRecord<T>(Find(json, key));
    }

private:
    static services::Json Find(std::string_view json, std::string_view key);
};

// A price, as answers name it.
struct ServerCost {
    void Fields(RecordFields& field) { field("currency", currency)("currencyType", currencyType)("amount", amount); }

    const std::string& CurrencyName() const { return currencyType.empty() ? currency : currencyType; }
    ::CurrencyType CurrencyType() const;  // raises an error for an unknown one
    std::int64_t Amount() const { return amount; }

    std::string currency;  // of older answers
    std::string currencyType;
    std::int64_t amount = 0;
};
