#include "server/play/feature.h"
#include "server/rules/seasons.h"

// The least that lets a client boot without the progress track. That takes its keys from here when it gets a file
// of its own.
namespace server {
namespace {

Json NoTrackProgress(Call&) {
    return Json::Object({{"playerRovorodProgressData", Json::Object({{"rovorodRewardProgress", Json::Array()}})}});
}

Json NoTrackRewards(Call& call) {
    return Json::Object({{"results", Json::Array()}, {"seasonIndex", RunningSeason(call)}});
}

}  // namespace

Feature NotYetOfferedFeature() {
    return {
        .name = "not yet offered",
        .rules = {{"Player_GetRovorodRewardProgress", {}, NoTrackProgress},
                  {"GetCombinedRovorodRewardDefinitions", {}, NoTrackRewards}},
    };
}

}  // namespace server
