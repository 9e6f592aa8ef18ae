/*
 * Styles a button by its cost's currency and hands it the preferred price with a fallback.
 */
#include "game/meta/store/ui/widgets/price_button.h"

#include "game/widgets/currency/currency_assets.h"

void ShowPrice(UIButton_Cor_New& button, const UICostPtr& cost) {
    if (!cost) return;
    button.SetStyle(CurrencyAssets::GetAssets(cost->CurrencyType()).ButtonStyle);
    button.SetTextManual(cost->PreferredPrice(), cost->FallbackPrice());
}
