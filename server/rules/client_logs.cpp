#include "engine/text/one_line.h"
#include "server/play/feature.h"

// What clients report, and nobody acts on.
namespace server {
namespace {

Json AcceptAndDrop(Call&) {
    return {};
}

Json WantNoAnalytics(Call&) {
    return Json::Object({{"shouldSendAnalytics", false}});
}

Json LogClientMessage(Call& call) {
    constexpr size_t kLongestLine = 500;
    if (!call.world.lobby.linesToLog.Take(call.player.Id(), call.now)) return {};
    // A client's text can't begin a line of its own.
    const std::string text = engine::OneLine(call.attributes.ToText().substr(0, kLongestLine));
    call.world.Log("player " + call.player.Id() + " says " + text);
    return {};
}

}  // namespace

Feature ClientLogsFeature() {
    Feature feature{.name = "client logs"};
    for (const char* key : {"SetPushNotificationToken", "Player_ValidateLevel", "LogDisconnect", "LogLoadingGameplay",
                            "LogMatchmakingRetry"}) {
        feature.rules.push_back({key, {}, AcceptAndDrop});
    }
    feature.rules.push_back({"Tideglass_Analytics_Event", {}, WantNoAnalytics});
    feature.rules.push_back({"GenericLogMessage",
                             {Attribute::Text("bucketName", 0, kMaxRequestBytes).Optional(),
                              Attribute::Text("logMessage", 0, kMaxRequestBytes).Optional()},
                             LogClientMessage});
    return feature;
}

}  // namespace server
