/*
 * Takes connections from greeting to answer and settles finished matches. Receive checks and
 * charges each message, then queues requests on the connection's line; Serve works from the front,
 * so a waiting request holds back those behind it. TryToFinish admits a request, waits for the
 * password brake and hash, and runs its rule, which commits before the answer goes out. Tick
 * retries the lines in m_attended, drops late greeters, settles leftover matches and lets the
 * features run. Sessions change through SetSession, which keeps the lobby and the callers in step.
 */
#include "server/core.h"

#include <algorithm>
#include <chrono>

#include "server/accounts/sessions.h"
#include "server/rules/match_results.h"
#include "services/crypto.h"

namespace server {
namespace {

constexpr int64_t kTimeToGreet = 10'000;
constexpr size_t kMostWaitingRequests = 512;
constexpr size_t kMostWaitingOfStrangers = 16;  // until somebody is signed in
constexpr size_t kMostConnectionsOfPlayer = 4;
// Parsing is paid by these, not by bytes. The replay of the longest battle has some 5,000.
constexpr std::ptrdiff_t kMostValues = 50'000;

// At least as many as the text has, if it is JSON.
std::ptrdiff_t CountValues(std::string_view text) {
    // [1,2,3] holds four values and gives 1 + 1 + 2 = 4. Marks inside strings are counted as well,
    // so the result may be too high but not too low.
    return 1 + std::ranges::count_if(text, [](char one) { return one == ',' || one == '[' || one == '{'; });
}

// The second half is spent on refusals: who asks on and on is dropped.
Allowance RequestsOfOne(const Settings& settings) {
    constexpr int kSecondsSavedUp = 4;
    // At 10 requests a second this saves up 80: of 100 small requests at once, 40 are served, the
    // next 40 refused, and the one after them drops the connection.
    return {settings.requestsPerSecond, 2 * kSecondsSavedUp * settings.requestsPerSecond};
}

Json WorkSince(std::chrono::steady_clock::time_point begin, Database& database) {
    Json queries = Json::Object();
    // Taking the counts also starts them anew, which is why Run takes them once before the rule
    // begins.
    for (const auto& [table, count] : database.TakeQueryCounts()) queries[table] = count;
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - begin;
    return Json::Object({{"milliseconds", Json(time.count())}, {"queries", queries}});
}

}  // namespace

Server::Core::Core(Settings settings, MatchRooms& rooms)
    : m_world(settings, LoadGameData(settings.contentFolder), rooms, *this),
      m_requests(RequestsOfOne(settings)),
      m_hasher(settings.hashPasswordsOnThread) {
    m_world.database.Claim();
    // One transaction spans the upgrades of all features and the loading of the time. The features
    // start only after it is committed, when each can rely on the tables of the others.
    Database::Transaction transaction(m_world.database);
    for (const Feature& feature : Features()) m_world.database.Upgrade(feature.name, feature.tables);
    m_world.time.Load(m_world.database);
    transaction.Commit();
    m_world.Now();
    for (const Feature& feature : Features()) {
        if (feature.onStart) feature.onStart(m_world);
    }
    // Whole minutes only: less than one gives 0 and isn't logged.
    if (const int64_t minutes = m_world.time.Ahead() / 60'000) {
        m_world.Log("the clock was set back: the server's time is " + std::to_string(minutes) + " minutes ahead of it");
    }
}

// --- Connections

std::optional<ConnectionId> Server::Core::Connect(Link link) {
    if (m_offline || m_lines.size() >= m_world.settings.maxConnections) return std::nullopt;
    const ConnectionId id = m_world.callers.Add(std::move(link)).id;
    m_lines.emplace(id, Line{.openedAt = Now(), .requests = RequestsOfOne(m_world.settings)});
    // Attended from the start, though nothing waits yet, so that Tick notices when no greeting
    // comes.
    m_attended.insert(id);
    return id;
}

void Server::Core::Forget(ConnectionId id) {
    const Caller* const caller = m_world.callers.Find(id);
    // Copied, because the caller is gone after Remove. The features are told last, when this
    // connection no longer counts as one of the player's.
    const std::string userId = caller ? caller->userId : "";
    m_world.lobby.EndSearchOn(id);
    m_world.callers.Remove(id);
    m_lines.erase(id);
    m_attended.erase(id);
    TellIfGone(userId);
}

void Server::Core::Drop(ConnectionId id, std::string_view why) {
    // The link is moved out first, since Forget destroys the caller that owns it. References to
    // this caller and its line are invalid after Drop, so whoever calls it has to return or touch
    // neither again.
    const Link link = std::move(m_world.callers.Find(id)->link);
    Forget(id);
    const bool isLogged =
        m_world.lobby.linesToLog.Take(link.address, Now());  // who comes again and again fills no disk
    if (isLogged) m_world.Log("dropped " + link.address + ": " + std::string(why));
    if (link.close) link.close();
}

void Server::Core::Receive(ConnectionId id, std::string_view text) {
    Caller* caller = m_world.callers.Find(id);
    // A message may still arrive for a connection that has been dropped.
    if (!caller) return;
    Line& line = m_lines.at(id);
    // The cheap checks come first: length, allowance and the count of values are all settled
    // before anything is parsed.
    if (text.size() > LongestMessageFrom(id)) return Drop(id, "a message is too long");
    const Charged charged = Charge(*caller, line, text.size());
    if (charged == Charged::FarTooMany) return Drop(id, "too many requests");
    if (CountValues(text) > kMostValues) return Drop(id, "a message has too many values");
    std::optional<Json> message = Json::Parse(text);
    if (!message) return Drop(id, "a message is no JSON");

    const std::string& type = message->Get("type").AsString();
    if (!line.greeted && type == "connect") return Greet(*caller, line, *message);
    const bool isRequest = type == "request" && message->Get("id").IsInt();
    // A second "connect" ends up here too, since it is neither a request nor an "endSession".
    if (!line.greeted || (!isRequest && type != "endSession")) return Drop(id, "an unexpected message");
    Enqueue(*caller, line, std::move(*message), text.size(), charged == Charged::OneTooMany);
}

size_t Server::Core::LongestMessageFrom(ConnectionId id) {
    const Caller* const caller = m_world.callers.Find(id);
    // Until somebody is signed in, only the smaller limit applies.
    return caller && !caller->userId.empty() ? kMaxMessageBytes : kMaxRequestBytes;
}

// A player's allowance is one for all his connections, and a new one doesn't renew it.
Server::Core::Charged Server::Core::Charge(const Caller& caller, Line& line, size_t bytes) {
    Allowance& allowance = caller.userId.empty() ? line.requests : m_requests.Of(caller.userId, Now());
    // A message costs 1, and 1 more for each full kMaxRequestBytes: one of two and a half times
    // that size costs 3.
    if (!allowance.Take(Now(), static_cast<int>(1 + bytes / kMaxRequestBytes))) return Charged::FarTooMany;
    return allowance.IsHalfSpent() ? Charged::OneTooMany : Charged::Fits;
}

void Server::Core::Greet(Caller& caller, Line& line, const Json& message) {
    const bool knowsKey = services::SecretsEqual(message["apiKey"].AsString(), m_world.settings.apiKey);
    const bool knowsSecret = services::SecretsEqual(message["apiSecret"].AsString(), m_world.settings.apiSecret);
    if (!knowsKey || !knowsSecret) return Drop(caller.id, "wrong API key or secret");

    const std::string client = message["client"].AsString().substr(0, 64);
    const std::vector<ConnectionId> others = m_world.callers.ConnectionsOfClient(client);
    // Greetings may be handled out of order. If a newer connection of the same client has greeted
    // already, this older one gives way to it. That relies on IDs that rise and on a list that
    // ends with the newest.
    const bool isLate = !others.empty() && others.back() > caller.id;
    if (isLate) return Drop(caller.id, "its client has come anew");
    caller.client = client;

    const std::string& token = message["token"].AsString();
    const std::string session = sessions::HashOf(token);
    try {
        const std::optional<std::string> userId = sessions::UserOf(m_world.database, session);
        if (userId) m_world.callers.SetUser(caller, *userId);  // first: he isn't gone for a moment
        for (const ConnectionId id : others) DropGivenUp(id, session);
        // Comes after the old connections are dropped, so that they don't count towards the most a
        // player may have.
        if (userId) SetSession(caller, *userId, session);
    } catch (const std::exception& error) {
        return Drop(caller.id, error.what());  // not "refused": the client would erase a good token
    }
    line.greeted = true;
    // The token is called refused only if one was sent and no user belongs to it. A client without
    // a token is just a stranger.
    m_world.callers.Send(caller.id, Json::Object({{"type", "connected"},
                                                  {"userId", caller.userId},
                                                  {"tokenRefused", !token.empty() && caller.userId.empty()}}));
}

// Its client has come anew, and told the player that whatever had no answer is lost. So it must not happen any more.
void Server::Core::DropGivenUp(ConnectionId id, const std::string& sessionNow) {
    Caller& caller = *m_world.callers.Find(id);
    if (caller.session != sessionNow) EndSession(caller);  // it has signed out, and that word may be under way still
    Drop(id, "its client has come anew");
}

void Server::Core::Tick() {
    const int64_t now = Now();
    for (auto next = m_attended.begin(); next != m_attended.end();) {
        // Steps on before the line is served, because dropping or erasing this ID would invalidate
        // an iterator that still points to it.
        const ConnectionId id = *next++;
        Line& line = m_lines.at(id);
        Serve(*m_world.callers.Find(id), line);
        if (!line.greeted && now - line.openedAt > kTimeToGreet) {
            Drop(id, "no greeting in time");
        } else if (line.greeted && line.waiting.empty()) {
            // A quiet line needs no more ticks. Enqueue attends to it again with the next request.
            m_attended.erase(id);
        }
    }
    SettleAgain();
    for (const Feature& feature : Features()) {
        if (feature.onTick) Guard(feature, "by the clock", [&] { feature.onTick(m_world); });
    }
}

// --- Requests

void Server::Core::Enqueue(Caller& caller, Line& line, Json message, size_t bytes, bool isOneTooMany) {
    size_t waitingBytes = bytes;
    for (const Request& request : line.waiting) waitingBytes += request.bytes;
    const size_t mostWaiting = caller.userId.empty() ? kMostWaitingOfStrangers : kMostWaitingRequests;
    // Two limits, on the number and on the bytes. The bytes include the new message, so at most
    // twice the longest allowed message can wait.
    if (line.waiting.size() >= mostWaiting || waitingBytes > 2 * LongestMessageFrom(caller.id)) {
        return Drop(caller.id, "too many requests wait");
    }
    Request request;
    request.message = std::move(message);
    request.bytes = bytes;
    request.arrivedAt = Now();
    request.isOneTooMany = isOneTooMany;
    const std::string& key = request.message.Get("key").AsString();
    // A mishap is kept under a request's key and taken out here, so it befalls one request only.
    if (const auto first = m_mishaps.lower_bound(key); first != m_mishaps.end() && first->first == key) {
        request.mishap = std::move(m_mishaps.extract(first).mapped());
    }
    Remember(caller, request);
    // Such a request gets no answer at all, but it has been passed to Remember like the others.
    if (request.mishap.losesRequest) return;
    line.waiting.push_back(std::move(request));
    m_attended.insert(caller.id);
    // Tried at once; only what can't be finished now is left to the ticks.
    Serve(caller, line);
}

// What takes longer goes on with the next tick: all others and their matches wait meanwhile. At least one is tried,
// however busy the machine is.
void Server::Core::Serve(Caller& caller, Line& line) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(20);
    while (!line.waiting.empty()) {
        if (!TryToFinish(caller, line.waiting.front())) return;
        line.waiting.pop_front();
        if (std::chrono::steady_clock::now() >= end) return;
    }
}

// False while the request has to wait.
bool Server::Core::TryToFinish(Caller& caller, Request& request) {
    if (request.mishap.delay > 0 && Now() < request.arrivedAt + request.mishap.delay) return false;
    if (request.mishap.body) {
        // The mishap's body stands in for the rule's answer. It is inserted as it is, so it has to
        // be valid JSON, and the rule doesn't run.
        caller.link.send(R"({"type":"answer","id":)" + request.message.Get("id").ToText() + R"(,"body":)" +
                         *request.mishap.body + "}");
        return true;
    }
    const bool endsSession = request.message.Get("type").AsString() == "endSession";
    try {
        if (endsSession) {
            EndSession(caller);
            return true;
        }
        Admit(caller, request);
        // Nothing has been run yet at this point, so the whole request can be tried again later.
        if (!IsReady(caller, request)) return false;
        Run(caller, request);
    } catch (const Refusal& refusal) {
        Json body = Json::Object({{"error", refusal.error}});
        if (!refusal.scriptData.IsNull()) body["scriptData"] = refusal.scriptData;
        Answer(caller, request, Json::Object({{"body", body}}));
    } catch (const std::exception& error) {
        // The rule is still null if Admit threw before it chose one.
        m_world.Log(std::string(request.rule ? request.rule->key : "a request") + " failed: " + error.what());
        // Clients take an error for a refusal there, and offer a new player in this one's place. Without an answer they
        // ask again.
        const bool isSignIn = request.rule && request.rule->key == ".authentication";
        const Json body = Json::Object({{"error", Refusal("SERVER_ERROR").error}});
        if (!endsSession && !isSignIn) Answer(caller, request, Json::Object({{"body", body}}));
    }
    // Refused and failed requests are finished as well: they leave the queue and aren't tried
    // again.
    return true;
}

// Asked again whenever a waiting request is tried: its session may have ended since.
void Server::Core::Admit(const Caller& caller, Request& request) const {
    if (request.isOneTooMany) throw Refusal("TOO_MANY_REQUESTS");
    const Rule* rule = FindRule(request.message.Get("key").AsString());
    // Judged before the key itself, so a stranger gets the same refusal for an unknown key as for
    // one that needs a sign-in.
    if (caller.userId.empty() && (!rule || rule->access != Rule::Access::SignIn)) throw Refusal("NOT_AUTHENTICATED");
    if (!rule || (rule->access == Rule::Access::Development && !m_world.settings.development)) {
        // Outside development, a development rule looks just like a key that doesn't exist.
        throw Refusal("UNKNOWN_EVENT");
    }
    if (request.bytes > rule->mostBytes) throw Refusal("REQUEST_TOO_LARGE");
    // A null rule marks the first round. Later rounds keep the attributes that were checked then.
    if (!request.rule) request.attributes = CheckedAttributes(rule->attributes, request.message.Get("attributes"));
    request.rule = rule;
}

bool Server::Core::IsReady(const Caller& caller, Request& request) {
    const Rule& rule = *request.rule;
    // The brake counts a failure with each TryBegin that passes. The flag keeps a request that
    // goes on waiting for its hash from being counted again at every tick.
    if (rule.checksPassword && !request.passedBrake) {
        request.passedBrake =
            m_brake.TryBegin(caller.link.address, request.attributes.Get("userName").AsString(), Now());
        if (!request.passedBrake) return false;
    }
    if (rule.password && !request.password) {
        // May return null when there is nothing to hash; the request is then ready at once. The
        // request holds the shared pointer and the hasher's queue a weak one, so dropping the line
        // also gives up a job that hasn't begun.
        request.password = rule.password(m_world, caller, request.attributes);
        if (request.password) {
            // The name under which the hasher gives turns: strangers share that of their address,
            // while a signed-in player has his own.
            m_hasher.Start(caller.userId.empty() ? caller.link.address : caller.userId, request.password);
        }
    }
    return !request.password || request.password->done;
}

void Server::Core::Run(Caller& caller, const Request& request) {
    const auto begin = std::chrono::steady_clock::now();
    // Throws away what was counted before, so that the profile shows this request's queries only.
    if (m_world.settings.tellsItsWork) m_world.database.TakeQueryCounts();
    Json answer = Json::Object();
    std::function<void()> afterAnswer;
    Verbatim verbatim;
    {
        // The call ends with this block, before the answer is sent. What is needed later, the
        // verbatim part and the step after the answer, is moved out of it first.
        Call call(m_world, caller, request.attributes);
        if (request.password) {
            // Ends in the general handler of TryToFinish, not as a refusal by the rule.
            if (request.password->stored.empty()) throw std::runtime_error("the password could not be hashed");
            call.hashedPassword = request.password->stored;
        }
        Json result = request.rule->run(call);
        // Keys with a leading dot fill the whole body. Other results go under "scriptData",
        // together with the server's time.
        if (request.rule->key.starts_with('.')) {
            answer["body"] = std::move(result);
        } else {
            result["SERVER_TIME"] = call.now;
            answer["body"]["scriptData"] = std::move(result);
        }
        if (!call.signInAs.empty()) {
            const std::string token = sessions::Open(call.database, call.signInAs);
            answer["token"] = token;
            answer["userId"] = call.signInAs;
            // The caller is signed in only once the session is committed; if the commit fails, the
            // connection stays as it was. The token is captured by value because it goes out of
            // scope before Commit runs.
            call.AfterCommit([&, token] {
                SetSession(caller, call.signInAs, sessions::HashOf(token));
                // Takes back the failure that the brake booked in advance.
                if (request.passedBrake) m_brake.Succeeded(caller.link.address);
            });
        }
        if (call.endsOtherSessions) {
            sessions::EndOthersOf(call.database, caller.userId, caller.session);
            // The other connections are told after the commit, so none loses its session over a
            // change that didn't last.
            call.AfterCommit([&] { TerminateOthersOf(caller); });
        }
        // Throws if it fails, and then the answer below, with its token, is never sent.
        call.Commit();
        for (const auto& [payload, value] : call.AddedToAnswer().Members()) {
            answer["body"]["scriptData"]["contextAgnosticPayloads"][payload] = value;
        }
        afterAnswer = std::move(call.afterAnswer);
        verbatim = std::move(call.verbatim);
    }
    if (m_world.settings.tellsItsWork) answer["body"]["profiler"] = WorkSince(begin, m_world.database);
    Answer(caller, request, std::move(answer), verbatim);
    // Caught here because the answer is out already: if the error reached TryToFinish, it would
    // send a second one for the same request.
    try {
        if (afterAnswer) afterAnswer();
    } catch (const std::exception& error) {
        m_world.Log(std::string(request.rule->key) + " failed after its answer: " + error.what());
    }
}

void Server::Core::Answer(Caller& caller, const Request& request, Json answer, const Verbatim& verbatim) {
    // The rule has run and its changes are committed; only the client doesn't hear of it.
    if (request.mishap.losesAnswer) return;
    answer["type"] = "answer";
    answer["id"] = request.message["id"];
    std::string text = answer.ToText();
    if (!verbatim.placeholder.empty()) {
        // Swaps the quoted placeholder for ready JSON: with the placeholder P, {"x":"P"} becomes
        // {"x":[1,2]}. The placeholder has to occur in the answer, and only its first occurrence
        // is replaced.
        const std::string quoted = '"' + verbatim.placeholder + '"';
        text.replace(text.find(quoted), quoted.size(), verbatim.json);
    }
    caller.link.send(std::move(text));
}

// --- Sessions

void Server::Core::SetSession(Caller& caller, std::string userId, std::string session) {
    // A search and a conflict belong to the player, not to the connection. A new session of the
    // same player leaves both alone.
    if (userId != caller.userId) {
        m_world.lobby.EndSearchOn(caller.id);
        caller.conflict.reset();
    }
    // Kept because SetUser overwrites it. The features hear of a departure only afterwards, when
    // this connection no longer counts for the old player; if the player is the same, he is still
    // connected and nothing is told.
    const std::string userBefore = caller.userId;
    m_world.callers.SetUser(caller, std::move(userId));
    caller.session = std::move(session);
    TellIfGone(userBefore);
    EndOldestIfTooMany(caller.userId);
}

// Its client is told, and forgets the token: it would otherwise come back and end the next one.
void Server::Core::EndOldestIfTooMany(const std::string& userId) {
    const std::vector<ConnectionId> connections = m_world.callers.ConnectionsOf(userId);
    // With four allowed, a fifth connection ends the one at the front of the list.
    if (connections.size() <= kMostConnectionsOfPlayer) return;
    Caller& oldest = *m_world.callers.Find(connections.front());
    // Copied before Terminate, which empties the caller's session.
    const std::string session = oldest.session;
    Terminate(oldest);
    // After a break of the line the same client has come anew, with the same token.
    const auto isOfSession = [&](ConnectionId id) { return m_world.callers.Find(id)->session == session; };
    // The stored session survives as long as a remaining connection uses it.
    if (std::any_of(connections.begin() + 1, connections.end(), isOfSession)) return;
    try {
        sessions::End(m_world.database, session);
    } catch (const std::exception& error) {
        m_world.Log("a session goes on without a connection: " + std::string(error.what()));
    }
}

void Server::Core::TellIfGone(const std::string& userId) {
    if (userId.empty() || m_world.callers.IsConnected(userId)) return;
    for (const Feature& feature : Features()) {
        if (feature.onPlayerGone) Guard(feature, "as a player left", [&] { feature.onPlayerGone(m_world, userId); });
    }
}

// The database may be busy, or the disk full: the other features and all matches go on.
void Server::Core::Guard(const Feature& feature, std::string_view when, const std::function<void()>& step) const {
    try {
        step();
    } catch (const std::exception& error) {
        m_world.Log(std::string(feature.name) + " failed " + std::string(when) + ": " + error.what());
    }
}

void Server::Core::EndSession(Caller& caller) {
    const std::string session = caller.session;
    // Nothing to end for a stranger, or for a caller whose session was ended from elsewhere.
    if (session.empty()) return;
    const std::string userId = caller.userId;
    // This caller is signed out first, so the loop below doesn't meet it and sends it no
    // "sessionTerminated". The others of the session are told before the stored row goes, so they
    // are signed out even if the database fails.
    SetSession(caller, "", "");
    for (const ConnectionId id : m_world.callers.ConnectionsOf(userId)) {
        Caller& other = *m_world.callers.Find(id);
        if (other.session == session) Terminate(other);
    }
    sessions::End(m_world.database, session);
}

void Server::Core::Terminate(Caller& caller) {
    // Only the session ends. The connection stays open, and its next requests are treated as a
    // stranger's.
    SetSession(caller, "", "");
    m_world.callers.Send(caller.id, Json::Object({{"type", "sessionTerminated"}}));
}

void Server::Core::TerminateOthersOf(const Caller& caller) {
    for (const ConnectionId id : m_world.callers.ConnectionsOf(caller.userId)) {
        Caller& other = *m_world.callers.Find(id);
        // Connections that share this caller's session stay signed in.
        if (other.session != caller.session) Terminate(other);
    }
}

void Server::Core::OnMatchEnded(const std::string& matchId, const RoomOutcome& outcome) {
    // Taken out of the lobby at once, so a second report of the same match finds nothing and is
    // ignored.
    auto match = m_world.lobby.matches.extract(matchId);
    if (!match) return;
    if (outcome.kind == RoomOutcome::Kind::NeverStarted) return RememberWhoStayedAway(match.mapped(), outcome);
    EndedMatch ended{matchId, std::move(match.mapped()), outcome};
    // What can't be settled is kept with its match and outcome for SettleAgain.
    if (!TryToSettle(ended)) m_unsettled.push_back(std::move(ended));
}

// Also who leaves again and again before the start: whoever meets him doesn't get to fight.
void Server::Core::RememberWhoStayedAway(const Lobby::Match& match, const RoomOutcome& outcome) {
    Lobby& lobby = m_world.lobby;
    for (const int side : {0, 1}) {
        const std::string& userId = match.userIds[side];
        const bool hasLeft = outcome.leftEarly[side] && match.battle.kind != MatchKind::Unranked;
        // Take is reached only by a side that left early, so others spend nothing. A player is
        // remembered as missing only when his allowance for leaving is used up.
        const bool leavesTooOften = hasLeft && !lobby.startsMissed.Take(userId, Now());
        if (outcome.stayedAway[side] || leavesTooOften) lobby.RememberMissed(userId, Now());
    }
}

bool Server::Core::TryToSettle(EndedMatch& ended) {
    // Both are noted before the attempt, so one that throws counts too. Steady time keeps the
    // pause even if the clock is set.
    ended.triedAt = m_world.SteadyNow();
    ++ended.attempts;
    try {
        Turn turn(m_world);
        SettleRoom(turn, ended.match, ended.outcome);
        // Comes last: if settling throws, the turn is never committed.
        turn.Commit();
        return true;
    } catch (const std::exception& error) {
        m_world.Log("match " + ended.matchId + " could not be settled: " + error.what());
        return false;
    }
}

// The disk may be full for a while, or the database busy.
void Server::Core::SettleAgain() {
    constexpr int64_t kPause = 5'000;
    constexpr int kMostAttempts = 100;
    std::erase_if(m_unsettled, [&](EndedMatch& ended) {
        const bool isDue = m_world.SteadyNow() - ended.triedAt >= kPause;
        // An entry leaves the list when it is settled or after its hundredth attempt. At 5 s
        // apart, with the first made as the match ended, that is a little over 8 minutes.
        return isDue && (TryToSettle(ended) || ended.attempts >= kMostAttempts);
    });
}

}  // namespace server
