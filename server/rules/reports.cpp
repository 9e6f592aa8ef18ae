#include "engine/text/one_line.h"
#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/guilds.h"
#include "server/rules/guilds/membership.h"

// What players report about others. docs/backend.md says how to read it.
namespace server {
namespace {

Json ReportToService(Call& call) {
    const std::string& target = call.Text("targetId");
    const std::string& type = call.Text("reportType");
    if (type != "Player" && type != "Guild") throw Refusal("INVALID_ATTRIBUTE");
    const std::optional<Profile> player = type == "Player" ? ProfileOf(call, target) : std::nullopt;
    const std::optional<Guild> guild = type == "Guild" ? FindGuild(call, target) : std::nullopt;
    if (!player && !guild) throw Refusal("UNKNOWN_TARGET");
    if (!call.world.lobby.reports.Take(call.player.Id(), call.now)) throw Refusal("TOO_MANY_REQUESTS");
    // As it was then: it may be what the report is about.
    const std::string targetSaid = player ? player->displayName : guild->name + ": " + guild->description;
    const int kept = call.database.Run(
        "INSERT OR IGNORE INTO reports VALUES (?, ?, ?, ?, ?, ?, ?, ?)",
        {call.player.Id(), target, call.now / kMillisecondsADay, type, engine::OneLine(targetSaid),
         engine::OneLine(call.Text("reportReason")), engine::OneLine(call.Text("reportDetail")), call.now});
    if (kept == 0) throw Refusal("ALREADY_REPORTED");
    return {};
}

}  // namespace

Feature ReportsFeature() {
    return {
        .name = "reports",
        .rules = {{"ReportToCS",
                   {Attribute::Text("targetId"), Attribute::Text("reportType"), Attribute::Text("reportReason"),
                    Attribute::Text("reportDetail", 0, 4096)},
                   ReportToService}},
        .tables = {R"(CREATE TABLE reports (reporter TEXT, target TEXT, day INTEGER, type TEXT, target_said TEXT,
                       reason TEXT, detail TEXT, time INTEGER, PRIMARY KEY (reporter, target, day)))",
                   R"(UPDATE reports SET target_said = replace(target_said, char(10), ' '),
                       reason = replace(reason, char(10), ' '), detail = replace(detail, char(10), ' '))"},
    };
}

}  // namespace server
