#pragma once

#include <functional>
#include <string_view>

#include "server/play/feature.h"
#include "server/rules/chests/contents.h"

namespace server {

// Draws what is in the chest and gives it. Answers what a claim tells of that: the kind, and "awarded".
Json OpenClaimed(Turn& turn, Player& player, const Chest& chest);

// The rule answers that, or why no chest was opened.
void AnswerClaims(std::string_view claimType, std::function<Json(Call&)> rule);

}  // namespace server
