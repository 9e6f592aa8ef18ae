/*
 * Writes each event as one log line, such as "start  level=3", and answers invite requests with a
 * made-up link.
 */
#include "game/devtools/stand_ins/logged_attribution.h"

#include "engine/time/loop.h"
#include "game/core/services/module_log.h"

void LoggedAttribution::SendEvent(const std::string& name, const Values& values) {
    std::string line = name;
    for (const auto& [key, value] : values) line += "  " + key + "=" + value;
    QM::ModuleLog::Get("Attribution").Warning(line);
}

void LoggedAttribution::GenerateInviteLink(const Values& parameters,
                                           std::function<void(const std::optional<std::string>&)> answered) {
    const std::string link = "https://invite.corvane.example/" + parameters.at("campaign");
    // The answer goes through the loop and works on copies, since parameters may be gone by then.
    engine::Loop::Deliver([=] { answered(link); });
}
