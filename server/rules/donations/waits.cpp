#include "server/rules/donations/waits.h"

#include <algorithm>

#include "server/data/day.h"
#include "server/play/feature.h"
#include "server/rules/adverts.h"
#include "server/rules/donations.h"

namespace server {
namespace {

struct Wait {
    int64_t endsAt = 0;
    bool rushedWithAdvert = false;
    bool rushedWithCurrency = false;
};

std::optional<Wait> FindWait(const Turn& turn, std::string_view playerId) {
    const std::optional<Row> row =
        turn.database.First("SELECT ends_at, by_advert, by_currency FROM request_waits WHERE player = ?", {playerId});
    return row ? std::optional(Wait{row->Int(0), row->Int(1) != 0, row->Int(2) != 0}) : std::nullopt;
}

void SaveWait(Turn& turn, std::string_view playerId, const Wait& wait) {
    turn.database.Run("INSERT OR REPLACE INTO request_waits VALUES (?, ?, ?, ?)",
                      {playerId, wait.endsAt, int{wait.rushedWithAdvert}, int{wait.rushedWithCurrency}});
}

const Json& WaitSettings(const Turn& turn) {
    return turn.data.Property("CardDonationSettings")["requestTimeIntervalConfig"];
}

int64_t FullWait(const Turn& turn) {
    return WaitSettings(turn)["durationInHours"].AsInt() * kMillisecondsAnHour;
}

// What is left of the wait costs its part of the full price, rounded up.
Json PayForRest(Call& call, int64_t rest) {
    const Json& settings = WaitSettings(call);
    const int64_t full = FullWait(call);
    const int64_t price = std::min(settings["skipCurrencyMaxAmount"].AsInt(),
                                   (settings["skipCurrencyMaxAmount"].AsInt() * rest + full - 1) / full);
    call.player.Spend(settings["skipCurrencyType"].AsString(), price);
    return Json::Object({{"currencyType", settings["skipCurrencyType"]}, {"amount", price}});
}

// After the wait's end it succeeds, and costs nothing.
Json RushWait(Call& call) {
    Wait wait = FindWait(call, call.player.Id()).value_or(Wait());
    const int64_t rest = std::max<int64_t>(0, wait.endsAt - call.now);
    Json answer = Json::Object();
    if (rest > 0 && call.Int("viaAdvert") != 0) {
        if (wait.rushedWithAdvert || !AdvertsPay(call)) throw Refusal("NOT_ALLOWED");
        wait.rushedWithAdvert = true;
        const int64_t percent = WaitSettings(call)["rushPercentageToReduceTimeBy"].AsInt();
        wait.endsAt -= rest * percent / 100;
        SaveWait(call, call.player.Id(), wait);
    } else if (rest > 0) {
        answer["paid"] = PayForRest(call, rest);
        wait.rushedWithCurrency = true;
        wait.endsAt = call.now;
        SaveWait(call, call.player.Id(), wait);
    }
    const Json left = CardRequestWait(call, call.player.Id());
    answer["newBlockData"] = left.IsNull() ? Json::Object() : left;
    if (rest > 0 && call.data.AnswersAreTracked()) {
        call.player.Track("cardDonations_rushRequestBlockTimer", answer);
    }
    return answer;
}

}  // namespace

bool WaitsToAskAgain(const Turn& turn, std::string_view playerId) {
    const std::optional<Wait> wait = FindWait(turn, playerId);
    return wait && wait->endsAt > turn.now;
}

void BeginWait(Turn& turn, std::string_view playerId) {
    SaveWait(turn, playerId, {.endsAt = turn.now + FullWait(turn)});
}

// Without an end when it is over: a client whose clock is slightly behind would go on waiting.
Json CardRequestWait(const Turn& turn, std::string_view playerId) {
    const std::optional<Wait> wait = FindWait(turn, playerId);
    if (!wait) return {};
    Json described =
        Json::Object({{"rushedWithAdvert", wait->rushedWithAdvert}, {"rushedWithCurrency", wait->rushedWithCurrency}});
    if (wait->endsAt > turn.now) described["endTime"] = wait->endsAt;
    return described;
}

Feature CardRequestWaitsFeature() {
    return {
        .name = "card request waits",
        .rules = {{"CardDonation_RushRequestBlockTimer", {Attribute::Flag("viaAdvert")}, RushWait}},
        .tables = {R"(CREATE TABLE request_waits (player TEXT PRIMARY KEY, ends_at INTEGER, by_advert INTEGER,
                       by_currency INTEGER))"},
    };
}

}  // namespace server
