/*
 * Opens a card whose buttons tell the caller that the advert was skipped, failed or finished.
 */
#include "game/devtools/stand_ins/visible_adverts.h"

#include "game/devtools/stand_ins/stand_in_card.h"

bool VisibleAdverts::Show(const std::string& placementId, const std::string& /*playerId*/,
                          std::function<void(Result)> closed) {
    constexpr float c_seconds = 3;
    // Turns a result into an action for a button. Each action holds its own copy of closed, which
    // may be empty and is then passed over.
    const auto with = [closed = std::move(closed)](Result result) {
        return [closed, result] {
            if (closed) closed(result);
        };
    };
    StandInCard::Open("An advert for \"" + placementId + "\"",
                      {{"Skip", with(Result::Skipped)}, {"Fail", with(Result::Failed)}}, with(Result::Failed))
        .CountDown(c_seconds, {"Close", with(Result::Finished)});
    return true;
}
