/*
 * Ties each member of the catalogue's larger records to its key in the server's data; the strings
 * must match those keys.
 */
#include "game/meta/store/model/catalogue/virtual_good.h"

void VirtualGood::Fields(RecordFields& field) {
    field("shortCode", shortCode)("name", name)("description", description)("type", type);
    field("tags", tags)("disabled", disabled)("currencyCosts", currencyCosts);
}

void VirtualGoodCompleteData::Fields(RecordFields& field) {
    field("gachaDef", gachaDef)("virtualGood", virtualGood)("rewardDef", rewardDef)("storeTimer", storeTimer);
}
