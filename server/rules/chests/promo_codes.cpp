#include <algorithm>
#include <set>

#include "engine/base/letter_case.h"
#include "server/data/day.h"
#include "server/rules/chests.h"
#include "server/rules/chests/claims.h"

// A code that somebody has read somewhere gives each player one chest.
namespace server {
namespace {

const Json& FindCode(const GameData& data, const std::string& typed) {
    const std::string code = engine::UpperCase(typed);
    for (const Json& known : data.File("promo_codes")["codes"].Items()) {
        if (known["code"].AsString() == code) return known;
    }
    static const Json none;
    return none;
}

std::string_view WhyNot(Call& call, const Json& code) {
    if (code.IsNull()) return "CODE_NOT_RECOGNIZED";
    if (call.now < MidnightOf(code["from"].AsString()).value()) return "CODE_NOT_VALID_YET";
    if (call.now >= MidnightOf(code["until"].AsString()).value() + kMillisecondsADay) return "CODE_EXPIRED";
    const int isFirst = call.database.Run("INSERT OR IGNORE INTO used_promo_codes VALUES (?, ?)",
                                          {call.player.Id(), code["code"].AsString()});
    return isFirst ? "" : "CODE_ALREADY_CLAIMED";
}

Json OpenPromoChest(Call& call) {
    const Json& code = FindCode(call.data, call.Text("promoCode"));
    if (const std::string_view failure = WhyNot(call, code); !failure.empty()) {
        return Json::Object({{"promoFailureCode", failure}});
    }
    return OpenClaimed(call, call.player, {code["chest"].AsString(), call.player.Load().tier});
}

// By the field in the options, which leaves out what it doesn't take.
bool CanBeTyped(const GameData& data, const std::string& code) {
    const Json& field = data.Property("PromoCodes");
    const bool takesLetters = field["forceAlphaNumeric"].AsBool();
    const bool takesAll = !takesLetters && !field["forceNumeric"].AsBool();
    const auto isTaken = [&](char one) {
        return takesAll || (one >= '0' && one <= '9') || (takesLetters && one >= 'A' && one <= 'Z');
    };
    const int64_t limit = field["characterLimit"].AsInt(100);  // 0: none
    return (limit <= 0 || std::ssize(code) <= limit) && std::ranges::all_of(code, isTaken);
}

void CheckPromoCodes(const DataCheck& file, const GameData& data) {
    std::set<std::string> seen;
    for (const DataCheck& code : file["codes"].Items()) {
        const std::string& text = code["code"].Text();
        code["code"].Require(text == engine::UpperCase(text), "expected capitals: players may write it as they like");
        code["code"].Require(CanBeTyped(data, engine::UpperCase(text)),
                             "players can't type it: see \"PromoCodes\" in properties.json");
        code["code"].Require(seen.insert(text).second, "is there twice");
        CheckChestKind(code["chest"], data);
        const int64_t from = code["from"].Day();
        code["until"].Require(code["until"].Day() >= from, "is before it begins");
    }
}

}  // namespace

Feature PromoCodesFeature() {
    AnswerClaims("Promo", OpenPromoChest);
    return {
        .name = "promo codes",
        .tables = {"CREATE TABLE used_promo_codes (player TEXT, code TEXT, PRIMARY KEY (player, code))"},
        .dataFile = "promo_codes",
        .checkData = CheckPromoCodes,
    };
}

}  // namespace server
