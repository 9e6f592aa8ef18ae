/*
 * Declares what the traffic inspector can list: requests with their answers, pushes of the server
 * and packets of a match. All share one base through which the log keeps them and the panel
 * filters, sorts and shows a line; for the details the panel casts to the concrete type. A request
 * is the one kind that changes after it is listed, as its answer comes later.
 */
#pragma once

#include <chrono>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "game/core/text/date_time_helper.h"
#include "services/backend/messages.h"
#include "services/backend/traffic.h"

// The header uses it by reference alone, so a declaration will do.
class NetMessage;

// A line of the traffic inspector.
class BaseDisplayedEntry {
public:
    virtual ~BaseDisplayedEntry() = default;

    bool HasErrors() const { return m_hasErrors; }
    // Needed for requests, whose errors are known only with the answer.
    void SetHasErrors(bool hasErrors) { m_hasErrors = hasErrors; }

    // An empty list matches nothing in the classes below.
    virtual bool MatchesSearch(const std::vector<std::string>& splitSearch) const = 0;  // any of them
    virtual std::string Message() const = 0;
    // What is measured depends on the kind: the answer for a request, the whole text for a push,
    // the encoded packet for a packet.
    virtual int SizeInBytes() const = 0;
    virtual bool InProgress() const = 0;
    // The panel sorts by this, so it has to stay the same during an entry's life.
    virtual QM::DateTime InitialTime() const = 0;

protected:
    bool m_hasErrors = false;
};

// A text of JSON, laid out once somebody looks at it.
class PrettyJson {
public:
    // Lays out the first text that isn't empty and returns that from then on, whatever is passed
    // later. The text should therefore be final before anybody looks. The reference lasts as long
    // as this object.
    const std::string& Of(const std::string& json);

private:
    std::string m_laidOut;
};

// Exists from the moment of sending, with the answer's fields empty until it comes.
class DisplayedRequestResponsePair : public BaseDisplayedEntry {
public:
    bool MatchesSearch(const std::vector<std::string>& splitSearch) const override;
    std::string Message() const override { return RequestClass + " " + RequestEventKey; }
    int SizeInBytes() const override { return static_cast<int>(ResponseJSON.size()); }
    // An empty answer text is the sign that none has come, so whoever fills in the answer must
    // write something there.
    bool InProgress() const override { return ResponseJSON.empty(); }
    QM::DateTime InitialTime() const override { return RequestTime; }

    // Not const, because the first call keeps the laid out text.
    const std::string& RequestJSONPretty() { return m_requestPretty.Of(RequestJSON); }
    const std::string& ResponseJSONPretty() { return m_responsePretty.Of(ResponseJSON); }
    // Means something only after the answer; before that ResponseTime is still its default. Ask
    // InProgress first.
    std::chrono::nanoseconds RequestResponseDuration() const { return ResponseTime - RequestTime; }

    services::Json ToJson() const;
    static DisplayedRequestResponsePair From(const services::Json& stored);  // what is damaged reads as empty

    // In entries from TrafficLog this is the request's number as text.
    std::string GUID;
    std::string RequestStackTrace;
    std::string RequestClass;
    std::string RequestEventKey;
    std::string RequestJSON, ResponseJSON;
    // In universal time, as set by TrafficLog; the panel turns it into local time.
    QM::DateTime RequestTime, ResponseTime;
    double ProfilerTime = -1;                // the server's own work in milliseconds; below 0: it didn't say
    std::map<std::string, int> QueryCounts;  // how often it asked each table for that

private:
    PrettyJson m_requestPretty, m_responsePretty;
};

// A push of the server.
class DisplayedMessage : public BaseDisplayedEntry {
public:
    // Expects a push that is already masked, as its whole text is kept.
    explicit DisplayedMessage(const services::Json& push);

    bool MatchesSearch(const std::vector<std::string>& splitSearch) const override;
    std::string Message() const override { return RequestClass + " " + RequestEventKey; }
    int SizeInBytes() const override { return static_cast<int>(RequestJSON.size()); }
    bool InProgress() const override { return false; }
    QM::DateTime InitialTime() const override { return MessageTime; }

    const std::string& RequestJSONPretty() { return m_pretty.Of(RequestJSON); }

    QM::DateTime MessageTime;
    std::string RequestClass;
    std::string RequestEventKey;
    std::string RequestJSON;

private:
    PrettyJson m_pretty;
};

// A packet of a match.
class DisplayedRealTimePacket : public BaseDisplayedEntry {
public:
    using Direction = services::Traffic::PacketDirection;

    DisplayedRealTimePacket(const NetMessage& netMessage, const services::NetData& data, int packetSize,
                            Direction direction);
    DisplayedRealTimePacket(const services::Packet& packet, Direction direction);
    // Leaves the contents empty and the size at -1; the other two constructors build on it and
    // fill in both.
    DisplayedRealTimePacket(int opCode, Direction direction);

    bool MatchesSearch(const std::vector<std::string>& splitSearch) const override;
    std::string Message() const override;
    int SizeInBytes() const override { return m_packetSize; }
    bool InProgress() const override { return false; }
    QM::DateTime InitialTime() const override { return PacketTime; }

    QM::DateTime PacketTime;
    std::string PacketContents;
    Direction PacketDirection = Direction::Unknown;

private:
    int m_opCode = -1;
    int m_packetSize = -1;
};
