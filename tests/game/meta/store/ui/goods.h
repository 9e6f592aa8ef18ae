#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "game/core/data/json.h"
#include "game/meta/store/model/catalogue/store_item.h"
#include "game/online/requests/record.h"

// A good as the server would send it, for tests that need no store.
inline StoreItemPtr Good(const std::string& json, const std::string& rewards = "[]") {
    auto item = std::make_shared<StoreItem>();
    item->SetVirtualGood(ReadRecord<VirtualGood>(ParseJson(json)));
    item->SetRewardItems(ReadRecord<std::vector<RewardItem>>(ParseJson(rewards)));
    return item;
}
