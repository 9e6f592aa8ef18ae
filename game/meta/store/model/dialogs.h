#pragma once

#include <utility>

#include "game/meta/store/model/catalogue/store_item.h"
#include "game/ui/dialogs/dialog.h"
#include "game/widgets/currency/cost.h"
#include "game/widgets/dialogs/store_dialogs.h"

// Opened for more of a currency. Without a store it says that nothing is on offer.
class UIDialog_MiniStore : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_MiniStore>& type) { type.Class<UIDialog>("UIDialog_MiniStore"); }
};

// What the three dialogs about one entry of the store are told. They have no panels yet.
template <class InstanceType>
class DialogDefinition_StoreItemDetails : public DialogDefinition_Base<InstanceType> {
public:
    DialogDefinition_StoreItemDetails(StoreItemPtr item, UICostPtr cost, bool displayPurchaseUI = true)
        : DialogDefinition_Base<InstanceType>(true),
          Item(std::move(item)),
          DisplayedCost(std::move(cost)),
          DisplayPurchaseUI(displayPurchaseUI) {}

    StoreItemPtr Item;
    UICostPtr DisplayedCost;  // may be none
    bool DisplayPurchaseUI;
};

using DialogInstance_StoreItemDetails_Deal = DialogInstance<UIDialog, class DialogDefinition_StoreItemDetails_Deal>;
using DialogInstance_StoreItemDetails_Comet = DialogInstance<UIDialog, class DialogDefinition_StoreItemDetails_Comet>;
using DialogInstance_StoreItemDetails_Pack = DialogInstance<UIDialog, class DialogDefinition_StoreItemDetails_Pack>;

class DialogDefinition_StoreItemDetails_Deal
    : public DialogDefinition_StoreItemDetails<DialogInstance_StoreItemDetails_Deal> {
public:
    using DialogDefinition_StoreItemDetails::DialogDefinition_StoreItemDetails;
};

class DialogDefinition_StoreItemDetails_Comet
    : public DialogDefinition_StoreItemDetails<DialogInstance_StoreItemDetails_Comet> {
public:
    using DialogDefinition_StoreItemDetails::DialogDefinition_StoreItemDetails;
};

class DialogDefinition_StoreItemDetails_Pack
    : public DialogDefinition_StoreItemDetails<DialogInstance_StoreItemDetails_Pack> {
public:
    using DialogDefinition_StoreItemDetails::DialogDefinition_StoreItemDetails;
};
