/*
 * Reports a closed purchase to the TrackedResponsesProvider; an empty id or a missing provider
 * makes it do nothing.
 */
#include "game/meta/store/model/dialogs.h"

#include "game/online/providers/claims/tracked_responses_provider.h"

void OnClosePurchaseSuccessDialog(const std::string& purchaseId) {
    if (!purchaseId.empty() && TrackedResponsesProvider::HasInstance())
        TrackedResponsesProvider::Instance()->OnClosePurchaseSuccessDialog(purchaseId);
}
