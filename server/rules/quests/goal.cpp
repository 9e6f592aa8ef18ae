/*
 * Decides whether a deed counts for a goal and what the score is afterwards, and checks that goals
 * in the data make sense. Callers ask IsAbout first, because ScoreAfter takes it for granted that
 * the deed fits.
 */
#include "server/rules/quests/goal.h"

#include <algorithm>

#include "server/rules/quests.h"

namespace server {

bool IsAbout(const GameData& data, const Json& goal, const Deed& deed) {
    if (goal["deed"].AsString() != deed.name) return false;
    const Json& only = goal["only"];
    if (only.IsNull()) return true;
    // With "any" the other restrictions are not looked at. Without it, all that are given must
    // hold together, and a deed without a known card never fits.
    if (only.Has("any")) return std::ranges::count(only["any"].Items(), Json(deed.with)) > 0;
    const CardDefinition* const card = data.FindCard(deed.with);
    return card && (!only.Has("alliance") || only["alliance"].AsString() == card->alliance) &&
           (!only.Has("category") || only["category"].AsString() == card->category) &&
           (!only.Has("rarity") || only["rarity"].AsInt() == card->rarity);
}

// With a target of 10 and a score of 7, an amount of 5 gives 10 when adding up, but leaves 7 with
// "highest". The amount is cut to the target before it is added, so a huge one cannot overflow the
// sum.
int64_t ScoreAfter(const Json& goal, int64_t score, const Deed& deed) {
    const int64_t target = goal["target"].AsInt();
    const int64_t after =
        goal["keeps"].AsString() == "highest" ? std::max(score, deed.amount) : score + std::min(deed.amount, target);
    return std::min(after, target);
}

void CheckDeed(const DataCheck& deed, const GameData& data) {
    const std::string& name = deed.Text();
    deed.Require(std::ranges::count(deeds::kAll, name) > 0 || data.File("quests")["reports"].Has(name),
                 "nobody counts this");
}

void CheckGoal(const DataCheck& goal, const GameData& data) {
    CheckDeed(goal["deed"], data);
    goal["target"].Int(1);
    const std::string& keeps = goal.Value()["keeps"].AsString();
    goal.Require(keeps.empty() || keeps == "highest" || keeps == "each", "\"keeps\" is \"highest\" or \"each\"");
    if (!goal.Value().Has("only")) return;
    // A misspelled restriction also ends here: it fits none of the three names, so no card has it
    // and the data is refused.
    const auto isSome = [&](const std::string& what, const DataCheck& value) {
        return std::ranges::any_of(data.Cards(), [&](const CardDefinition& card) {
            return what == "alliance"   ? value.Value() == card.alliance
                   : what == "category" ? value.Value() == card.category
                                        : what == "rarity" && value.Value() == card.rarity;
        });
    };
    for (const auto& [what, value] : goal["only"].Members()) {
        if (what == "any") {
            for (const DataCheck& one : value.Items(1)) one.Text();
        } else {
            value.Require(isSome(what, value), "no card has this");
        }
    }
}

}  // namespace server
