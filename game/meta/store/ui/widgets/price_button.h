#pragma once

#include "game/ui/input/buttons/button_new.h"
#include "game/widgets/currency/cost.h"

// In the look of the currency that it asks for. Without a cost nothing changes.
void ShowPrice(UIButton_Cor_New& button, const UICostPtr& cost);
