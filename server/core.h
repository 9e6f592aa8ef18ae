/*
 * Takes text from many connections, charges it against an allowance and queues it as a Request in
 * the line of its connection. From there a Request goes through admission, readiness, running and
 * answer, and carries along what those steps need to know of it. The methods from Levers plant
 * mishaps for later requests and reach into the same World that the rules use. Results of matches
 * come in by way of RoomListener, and those that can't be written yet wait in a list of their own.
 */
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <set>

#include "server/accounts/passwords.h"
#include "server/accounts/sign_in_brake.h"
#include "server/allowance.h"
#include "server/levers.h"
#include "server/play/feature.h"
#include "server/server.h"

namespace server {

// The inside of a Server: takes each connection's requests to their rules, one after the other.
class Server::Core final : public Levers, RoomListener {
public:
    Core(Settings settings, MatchRooms& rooms);

    std::optional<ConnectionId> Connect(Link link);
    void Receive(ConnectionId id, std::string_view text);
    void Forget(ConnectionId id);
    size_t LongestMessageFrom(ConnectionId id);
    void Tick();
    int64_t Now() { return m_world.Now(); }
    void PushToAll(std::string_view extCode) { m_world.callers.PushToAll(extCode, Json::Object()); }

    void LoseNextRequest(std::string key) override;
    void LoseNextAnswer(std::string key) override;
    void DelayNext(std::string key, int64_t milliseconds) override;
    void FailNext(std::string key, Json error) override;
    void AnswerNextWith(std::string key, std::string body) override;
    void Push(const std::string& userId, const std::string& extCode, Json data) override;
    void SendText(const std::string& userId, const std::string& message) override;
    void EndSessions(const std::string& userId) override;
    void RefuseTokens(const std::string& userId) override;
    void SetOffline(bool offline) override;
    void ChangeData(const std::string& file, const std::function<void(Json&)>& edit) override;
    // Adds to the shift and doesn't replace it: 1000 and then 500 move the clock by 1500 in all.
    void MoveClock(int64_t milliseconds) override { m_world.clockShift += milliseconds; }
    void Seed(uint64_t seed) override { m_world.random.seed(seed); }
    // Hands out a copy, so the list stays as it is while further requests come in.
    std::vector<SeenRequest> RequestsSeen() const override { return {m_seen.begin(), m_seen.end()}; }
    std::vector<QueuedSearch> Queue() const override;
    int64_t TakeDatabaseSteps() override { return m_world.database.TakeSteps(); }

private:
    // What a lever has in store for a request.
    struct Mishap {
        bool losesRequest = false;
        bool losesAnswer = false;
        int64_t delay = 0;
        // Optional, so that an empty text can be told from no text at all.
        std::optional<std::string> body = {};
    };

    struct Request {
        Json message;
        size_t bytes = 0;
        int64_t arrivedAt = 0;
        bool isOneTooMany = false;
        Mishap mishap;
        // Not owned: the rule must outlive the request, and the pointer is null while the request
        // still waits to be admitted.
        const Rule* rule = nullptr;  // set once it is admitted
        Json attributes;
        bool passedBrake = false;
        // Shared ownership: the job lives on while anybody else holds it, even if the request goes
        // away with its line.
        std::shared_ptr<PasswordJob> password;
    };

    struct Line {
        int64_t openedAt = 0;
        bool greeted = false;
        Allowance requests;  // until somebody is signed in
        std::deque<Request> waiting = {};
    };
    enum class Charged { Fits, OneTooMany, FarTooMany };

    void Drop(ConnectionId id, std::string_view why);
    void Greet(Caller& caller, Line& line, const Json& message);
    void DropGivenUp(ConnectionId id, const std::string& sessionNow);
    Charged Charge(const Caller& caller, Line& line, size_t bytes);
    // The verdict of being one too many travels with the request, so it is still known when the
    // turn of that request comes.
    void Enqueue(Caller& caller, Line& line, Json message, size_t bytes, bool isOneTooMany);
    void Remember(const Caller& caller, const Request& request);
    void Serve(Caller& caller, Line& line);
    bool TryToFinish(Caller& caller, Request& request);
    // Const for the Core: what admission finds out goes into the request and nowhere else.
    void Admit(const Caller& caller, Request& request) const;
    bool IsReady(const Caller& caller, Request& request);
    void Run(Caller& caller, const Request& request);
    void Answer(Caller& caller, const Request& request, Json answer, const Verbatim& verbatim = {});
    void EndSession(Caller& caller);
    void SetSession(Caller& caller, std::string userId, std::string session);
    void EndOldestIfTooMany(const std::string& userId);
    void Terminate(Caller& caller);
    void TerminateOthersOf(const Caller& caller);
    void TellIfGone(const std::string& userId);
    void Guard(const Feature& feature, std::string_view when, const std::function<void()>& step) const;
    void OnMatchEnded(const std::string& matchId, const RoomOutcome& outcome) override;

    void RememberWhoStayedAway(const Lobby::Match& match, const RoomOutcome& outcome);

    // A result that could not be written yet.
    struct EndedMatch {
        std::string matchId;
        // Match and outcome are held by value, so a later attempt to write them doesn't depend on
        // the lobby or the room still having them.
        Lobby::Match match;
        RoomOutcome outcome;
        int64_t triedAt = 0;
        int attempts = 0;
    };
    bool TryToSettle(EndedMatch& ended);
    void SettleAgain();

    // Stands first, so it is built before the other members and destroyed after them. Keep it
    // ahead of whatever refers to it.
    World m_world;
    // A map keeps references to a Line valid while other connections come and go. The methods that
    // take a Line& need that; only erasing the line itself ends it.
    std::map<ConnectionId, Line> m_lines;
    std::set<ConnectionId> m_attended;  // those that haven't greeted, or may have requests that wait
    Allowances m_requests;              // of each player, on all his connections together
    std::vector<EndedMatch> m_unsettled;
    SignInBrake m_brake;
    PasswordHasher m_hasher;

    // Several mishaps may wait under one key; equal keys keep the order in which they were put in.
    std::multimap<std::string, Mishap> m_mishaps;
    std::deque<SeenRequest> m_seen;
    bool m_offline = false;
};

}  // namespace server
