#pragma once

#include <functional>
#include <string>

#include "game/meta/store/model/catalogue/store_item.h"

// Buys at once, with a wait dialog over everything. Whoever asks may be gone before it ends: the page builds anew while
// a purchase runs. A player who is short is shown where to get more instead.
void StartInstantPurchase(const StoreItem& item, const UICostPtr& cost, const std::string& offerInstanceId,
                          std::function<void(bool success)> onComplete = {});
