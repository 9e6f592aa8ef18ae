/*
 * Defines what each store dialog carries and ties it to the panel that shows it. A definition
 * names its instance type, and that alias names the panel and the definition in turn; the word
 * "class" inside the alias declares both on the spot, so this header needs no panel's header.
 * Dialogs for finished purchases use DialogInstance_Purchase, which passes the definition's
 * PurchaseId on when it closes. The definitions hold their data as members of their own, so they
 * don't depend on the caller's variables.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/meta/store/model/catalogue/store_item.h"
#include "game/player/model/rewards/reward_item.h"
#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"
#include "game/widgets/currency/cost.h"
#include "game/widgets/dialogs/store_dialogs.h"

// What the dialogs about the store's goods are told. Their panels lie in the feature's ui.

// --- Details of one entry, with a button to buy it

struct StoreItemDetails {
    // Inside this struct the member's name hides the type StoreItem, so the type can't be named
    // plainly here.
    StoreItemPtr StoreItem;
    UICostPtr Cost;  // may be none
    bool DisplayPurchaseUI = true;
};

// The details sit in a base that is no template, so code can read them from a Comet, Deal or Pack
// dialog without knowing its InstanceType. That type is built from the derived class, which is
// still incomplete at this point.
template <class InstanceType>
class DialogDefinition_StoreItemDetails : public DialogDefinition_Base<InstanceType>, public StoreItemDetails {
public:
    // Passes an empty skin on. Four arguments fit only the constructor below, so the braces can't
    // be taken for an item.
    DialogDefinition_StoreItemDetails(StoreItemPtr item, UICostPtr cost, bool displayPurchaseUI = true)
        : DialogDefinition_StoreItemDetails({}, std::move(item), std::move(cost), displayPurchaseUI) {}
    DialogDefinition_StoreItemDetails(engine::Ref<UIStyle_Dialog> skin, StoreItemPtr item, UICostPtr cost,
                                      bool displayPurchaseUI = true)
        : DialogDefinition_Base<InstanceType>(true, skin, true, true),
          StoreItemDetails{std::move(item), std::move(cost), displayPurchaseUI} {}
};

using DialogInstance_StoreItemDetails_Comet =
    DialogInstance<class UIDialog_StoreItemDetails_Comet, class DialogDefinition_StoreItemDetails_Comet>;
using DialogInstance_StoreItemDetails_Deal =
    DialogInstance<class UIDialog_StoreItemDetails_Deal, class DialogDefinition_StoreItemDetails_Deal>;
using DialogInstance_StoreItemDetails_Pack =
    DialogInstance<class UIDialog_StoreItemDetails_Pack, class DialogDefinition_StoreItemDetails_Pack>;

// Inherits the constructors with and without a skin, and with them the choice to pass
// displayPurchaseUI as false.
class DialogDefinition_StoreItemDetails_Comet
    : public DialogDefinition_StoreItemDetails<DialogInstance_StoreItemDetails_Comet> {
public:
    using DialogDefinition_StoreItemDetails::DialogDefinition_StoreItemDetails;
};

class DialogDefinition_StoreItemDetails_Deal
    : public DialogDefinition_StoreItemDetails<DialogInstance_StoreItemDetails_Deal> {
public:
    // Has constructors of its own that leave out displayPurchaseUI, so a deal's details start with
    // it at true.
    DialogDefinition_StoreItemDetails_Deal(StoreItemPtr item, UICostPtr cost)
        : DialogDefinition_StoreItemDetails(std::move(item), std::move(cost)) {}
    DialogDefinition_StoreItemDetails_Deal(engine::Ref<UIStyle_Dialog> skin, StoreItemPtr item, UICostPtr cost)
        : DialogDefinition_StoreItemDetails(skin, std::move(item), std::move(cost)) {}
};

// As with Comet, the inherited constructors let the caller turn the purchase UI off.
class DialogDefinition_StoreItemDetails_Pack
    : public DialogDefinition_StoreItemDetails<DialogInstance_StoreItemDetails_Pack> {
public:
    using DialogDefinition_StoreItemDetails::DialogDefinition_StoreItemDetails;
};

// --- What was bought. Once it is closed the player has seen it, and the server need not show it again.

void OnClosePurchaseSuccessDialog(const std::string& purchaseId);

// DefinitionType needs a member called PurchaseId. It may be incomplete when the aliases below are
// written, but must be complete by the time OnClose is instantiated.
template <class UIType, class DefinitionType>
class DialogInstance_Purchase : public DialogInstance<UIType, DefinitionType> {
public:
    using DialogInstance<UIType, DefinitionType>::DialogInstance;

protected:
    // The base closes first, and the definition has to outlive that call because its id is read
    // afterwards. The name Definition comes from a base that depends on the template's parameters,
    // so the compiler finds it only through "this".
    void OnClose() override {
        DialogInstance<UIType, DefinitionType>::OnClose();
        OnClosePurchaseSuccessDialog(this->Definition()->PurchaseId);
    }
};

using DialogInstance_PurchaseSuccess =
    DialogInstance_Purchase<class UIDialog_PurchaseSuccess, class DialogDefinition_PurchaseSuccess>;
using DialogInstance_PurchaseSuccess_DailyDeal =
    DialogInstance_Purchase<class UIDialog_PurchaseSuccess_DailyDeal, class DialogDefinition_PurchaseSuccess_DailyDeal>;
using DialogInstance_PurchaseSuccess_VipPass =
    DialogInstance_Purchase<class UIDialog_PurchaseSuccess_VipPass, class DialogDefinition_PurchaseSuccess_VipPass>;

// What was granted is shown as it was, whatever the good gives or costs today. The purchase's id is that of its tracked
// response, and may be empty; so may the offer's.
class DialogDefinition_PurchaseSuccess : public DialogDefinition_Base<DialogInstance_PurchaseSuccess> {
public:
    // The arguments are taken by value and moved, so a caller that still needs its list of rewards
    // can pass a copy and one that doesn't can move it in.
    DialogDefinition_PurchaseSuccess(StoreItemPtr item, std::vector<RewardItem> granted, std::string purchaseId,
                                     std::string offerInstanceId, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin),
          StoreItem(std::move(item)),
          Granted(std::move(granted)),
          PurchaseId(std::move(purchaseId)),
          OfferInstanceId(std::move(offerInstanceId)) {}

    StoreItemPtr StoreItem;
    std::vector<RewardItem> Granted;
    // DialogInstance_Purchase reads PurchaseId by this name, so renaming it here breaks that
    // template.
    std::string PurchaseId, OfferInstanceId;
};

// Holds a single reward. The purchase of a deal passes its first one, and any others are not shown
// by this dialog.
class DialogDefinition_PurchaseSuccess_DailyDeal
    : public DialogDefinition_Base<DialogInstance_PurchaseSuccess_DailyDeal> {
public:
    DialogDefinition_PurchaseSuccess_DailyDeal(RewardItem reward, std::string purchaseId,
                                               engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin), Reward(std::move(reward)), PurchaseId(std::move(purchaseId)) {}

    RewardItem Reward;
    std::string PurchaseId;
};

// Carries neither an item nor rewards, so the panel gets nothing about the pass from here but the
// purchase's id.
class DialogDefinition_PurchaseSuccess_VipPass : public DialogDefinition_Base<DialogInstance_PurchaseSuccess_VipPass> {
public:
    // The skin has a default, so one string would be enough to call this; "explicit" keeps a
    // string from turning into a dialog unasked.
    explicit DialogDefinition_PurchaseSuccess_VipPass(std::string purchaseId, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin), PurchaseId(std::move(purchaseId)) {}

    std::string PurchaseId;
};

// --- Others

using DialogInstance_FullScreenStorePack =
    DialogInstance<class UIDialog_FullScreenStorePack, class DialogDefinition_FullScreenStorePack>;

// Packs over the whole screen, a page for each.
class DialogDefinition_FullScreenStorePack : public DialogDefinition_Base<DialogInstance_FullScreenStorePack> {
public:
    // The other definitions here fix the base's first argument at true. This one leaves it to the
    // caller, who must choose it to suit the title.
    DialogDefinition_FullScreenStorePack(std::vector<StoreItemPtr> storeItems, bool preLocalised, std::string title,
                                         engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(preLocalised, skin), StoreItems(std::move(storeItems)), Title(std::move(title)) {}

    // Taken as given, neither sorted nor checked for null entries, so order and content are up to
    // the caller.
    std::vector<StoreItemPtr> StoreItems;
    std::string Title;
};
