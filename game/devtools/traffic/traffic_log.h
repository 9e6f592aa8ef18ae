#pragma once

#include <deque>
#include <filesystem>
#include <map>
#include <memory>

#include "game/devtools/traffic/displayed_entries.h"

// The last thousand requests, pushes and packets of this run, oldest first. Nothing secret is kept.
class TrafficLog {
public:
    static TrafficLog& Instance();
    void Follow();  // from here on

    const std::deque<std::shared_ptr<BaseDisplayedEntry>>& Entries() const { return m_entries; }
    int Changes() const { return m_changes; }  // grows with each entry and answer

    std::filesystem::path Save() const;            // the requests; answers where
    bool Open(const std::filesystem::path& file);  // adds them; false when there is none

    // Passwords, tokens and secrets, at any depth, read "***".
    static services::Json Masked(const services::Json& json);

private:
    static constexpr std::size_t c_most = 1000;

    void Add(std::shared_ptr<BaseDisplayedEntry> entry);
    void OnRequestSent(std::int64_t number, const services::BackendRequest& request, const std::source_location& from);
    void OnRequestAnswered(std::int64_t number, const services::BackendAnswer& answer);
    void OnPacketPassed(const services::Packet& packet, services::Traffic::PacketDirection direction);

    std::deque<std::shared_ptr<BaseDisplayedEntry>> m_entries;
    std::map<std::int64_t, std::shared_ptr<DisplayedRequestResponsePair>> m_running;  // by the request's number
    int m_changes = 0;
};
