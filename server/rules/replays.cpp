#include "server/rules/replays.h"

#include "server/play/feature.h"

namespace server {
namespace {

Json PostReplay(Call& call) {
    // Of the match that he has just settled, where an event names it. Others, such as lessons, only developers watch.
    std::string sessionId = call.world.lobby.awaitedReplays[call.player.Id()];
    call.AfterCommit([&call] { call.world.lobby.awaitedReplays.erase(call.player.Id()); });
    if (sessionId.empty() && !call.world.settings.development) return {};
    if (sessionId.empty()) sessionId = NewId();
    KeepReplay(call, call.player, sessionId, call.attributes["replayData"]);
    return Json::Object({{"sessionId", sessionId}});
}

Json RequestReplay(Call& call) {
    const std::optional<Row> row =
        call.database.First("SELECT document FROM replays WHERE session = ? LIMIT 1", {call.Text("sessionId")});
    if (!row) throw Refusal("UNKNOWN_REPLAY");
    call.verbatim = {NewId(), row->Text(0)};
    return Json::Object({{"replayData", call.verbatim.placeholder}});
}

}  // namespace

void KeepReplay(Turn& turn, const Player& player, const std::string& sessionId, Json document) {
    constexpr int kKeptForEachPlayer = 20;                   // and those that an event names
    constexpr int64_t kMostBytesOfPlayer = 2 * 1024 * 1024;  // of all that he has
    document["sessionId"] = sessionId;
    if (document.Get("gameSettings").IsObject()) document["gameSettings"]["sessionId"] = sessionId;
    // Without it no client plays the replay.
    document["matchMakingVersion"] = turn.data.File("versions")["matchMakingVersion"];
    turn.database.Run("INSERT OR REPLACE INTO replays VALUES (?, ?, ?)", {sessionId, player.Id(), document.ToText()});
    // With the + the comparison takes no type from the column: only then the index of feed events serves it.
    turn.database.Run(
        "DELETE FROM replays WHERE rowid IN "
        "(SELECT rowid FROM replays WHERE player = ? ORDER BY rowid DESC LIMIT -1 OFFSET ?) AND NOT EXISTS "
        "(SELECT 1 FROM feed_events WHERE json_extract(payload, '$.sessionId') = +session)",
        {player.Id(), kKeptForEachPlayer});
    // An event may outlive its replay: its client says that it is lost.
    turn.database.Run(
        "DELETE FROM replays WHERE rowid IN (SELECT rowid FROM (SELECT rowid, sum(length(CAST(document AS BLOB))) "
        "OVER (ORDER BY rowid DESC) AS bytes FROM replays WHERE player = ?) WHERE bytes > ?)",
        {player.Id(), kMostBytesOfPlayer});
}

void ForgetReplay(Turn& turn, std::string_view sessionId) {
    turn.database.Run(
        "DELETE FROM replays WHERE session = ?1 AND NOT EXISTS "
        "(SELECT 1 FROM feed_events WHERE json_extract(payload, '$.sessionId') = ?1)",
        {sessionId});
}

Feature ReplaysFeature() {
    return {
        .name = "replays",
        .rules = {{.key = "Replay_PostClientReplay",
                   .attributes = {Attribute::Object("replayData", kMaxReplayBytes)},
                   .run = PostReplay,
                   .mostBytes = kMaxMessageBytes},
                  {"Replay_RequestData", {Attribute::Text("sessionId")}, RequestReplay}},
        .tables = {"CREATE TABLE replays (session TEXT, player TEXT, document TEXT, PRIMARY KEY (session, player))",
                   "CREATE INDEX replays_by_player ON replays (player)"},
    };
}

}  // namespace server
