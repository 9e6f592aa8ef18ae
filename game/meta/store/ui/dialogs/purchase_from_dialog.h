#pragma once

#include <functional>
#include <string>

#include "game/meta/store/model/catalogue/store_item.h"
#include "game/ui/dialogs/dialog_instance.h"

enum class PurchaseStart { Started, TopupShown, Refused };

// Buys something that a dialog shows, which closes once that has ended, well or badly. A player who is short is shown
// where to get more, and then the dialog again.
PurchaseStart BuyFromDialog(const DialogInstancePtr& dialog, const StoreItem& item, const UICostPtr& cost,
                            const std::string& offerId, std::function<void()> onEnded = {});
// The same for one of today's deals, which a purchase names by its card.
PurchaseStart BuyDealFromDialog(const DialogInstancePtr& dialog, const std::string& unitId, const UICostPtr& cost);
