#include "server/rules/store/goods.h"

#include <algorithm>
#include <charconv>
#include <regex>
#include <set>

#include "server/data/day.h"
#include "server/rules/reward_items.h"

namespace server {
namespace {

// The number between the two in a tag, as 3 in "tiers_3+".
std::optional<int> NumberIn(std::string_view tag, std::string_view before, std::string_view after = {}) {
    if (!tag.starts_with(before) || !tag.ends_with(after)) return std::nullopt;
    int number = 0;
    const char* const end = tag.data() + tag.size() - after.size();
    const auto [stop, error] = std::from_chars(tag.data() + before.size(), end, number);
    return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}

std::optional<int> FirstNumber(const Json& tags, std::string_view before, std::string_view after = {}) {
    for (const Json& tag : tags.Items()) {
        if (const auto number = NumberIn(tag.AsString(), before, after)) return number;
    }
    return std::nullopt;
}

// Of a tag that names tiers: the first of them.
std::optional<int> TierIn(std::string_view tag) {
    const std::optional<int> only = NumberIn(tag, "tier_");
    return only ? only : NumberIn(tag, "tiers_", "+");
}

// Clients pass over a tag that they don't know without a word.
void CheckTag(const DataCheck& tag) {
    static const std::regex known(
        "buyonce|buymulti_[1-9]\\d*|tier_[1-9]|tiers_[1-9]\\+|group_tier_[A-Za-z]+|expiry_timer_[1-9]\\d*h|"
        "lbl_(sale|hot|epic|new)|packs?|specialpack|bannerPack|starterpack|tierpack|comet|offer_vg|customVisibility|"
        "vipPass|comet_carousel_(mystery_mode|sort_rarity_first|sort_tier_first)|"
        "comet_carousel_(incude|string_ignore|string_prefer)_(common|rare|epic|legendary|general|specificUnit)|"
        "value_\\+\\d+%|value_x\\d+(\\.\\d+)?|valueFX_(Normal|Medium|High|Super)|primary_[A-Za-z]+[1-5]?");
    tag.Require(std::regex_match(tag.Text(), known), "no such tag");
}

}  // namespace

Json Good::ForCatalogue() const {
    Json good = *m_record;
    good.Erase("rewardItems");
    return good;
}

Json Good::RewardDefinition() const {
    return Json::Object({{"rewardId", Id()}, {"rewardItems", Rewards()}});
}

bool Good::HasTag(std::string_view tag) const {
    return std::ranges::any_of((*m_record)["tags"].Items(), [=](const Json& one) { return one.AsString() == tag; });
}

std::optional<int64_t> Good::PurchaseLimit() const {
    return HasTag("buyonce") ? 1 : FirstNumber((*m_record)["tags"], "buymulti_");
}

std::optional<int64_t> Good::TimeOnSale() const {
    const std::optional<int> hours = FirstNumber((*m_record)["tags"], "expiry_timer_", "h");
    return hours ? std::optional(*hours * kMillisecondsAnHour) : std::nullopt;
}

bool Good::IsOfferedIn(int tier) const {
    bool isEverywhere = true;
    for (const Json& tag : (*m_record)["tags"].Items()) {
        const std::optional<int> first = TierIn(tag.AsString());
        if (first && (*first == tier || (*first < tier && tag.AsString().ends_with('+')))) return true;
        isEverywhere = isEverywhere && !first;
    }
    return isEverywhere;
}

int Good::LowestTier() const {
    std::optional<int> lowest;
    for (const Json& tag : (*m_record)["tags"].Items()) {
        if (const auto tier = TierIn(tag.AsString())) lowest = std::min(*tier, lowest.value_or(*tier));
    }
    return lowest.value_or(1);
}

std::string_view Good::TierGroup() const {
    constexpr std::string_view kPrefix = "group_tier_";
    for (const Json& tag : (*m_record)["tags"].Items()) {
        if (tag.AsString().starts_with(kPrefix)) return std::string_view(tag.AsString()).substr(kPrefix.size());
    }
    return {};
}

std::optional<Good> FindGood(const GameData& data, std::string_view id) {
    for (const Json& good : data.File("store")["goods"].Items()) {
        if (good["shortCode"].AsString() == id) return Good(good);
    }
    return std::nullopt;
}

std::vector<Good> AllGoods(const GameData& data) {
    std::vector<Good> goods;
    for (const Json& good : data.File("store")["goods"].Items()) goods.emplace_back(good);
    return goods;
}

void CheckGoods(const DataCheck& goods, const GameData& data) {
    std::set<std::string> ids;
    for (const DataCheck& record : goods.Items(1)) {
        const Good good(record.Value());
        record["shortCode"].Require(ids.insert(record["shortCode"].Text()).second, "is sold twice");
        for (const DataCheck& tag : record["tags"].Items()) CheckTag(tag);
        record["tags"].Require(good.LowestTier() <= data.TierCount(), "no tier has it");
        const auto costs = record["currencyCosts"].Members();
        record.Require(!costs.empty(), "has no price");
        for (const auto& [currency, amount] : costs) {
            amount.Require(IsCurrency(currency), "no such currency");
            amount.Int(1);
        }
        for (const DataCheck& item : record["rewardItems"].Items(1)) CheckReward(item, data, good.LowestTier());
    }
}

}  // namespace server
