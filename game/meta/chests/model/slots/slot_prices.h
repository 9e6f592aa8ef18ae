#pragma once

#include "game/meta/chests/records/chest_slots.h"
#include "game/widgets/currency/timers/time_left.h"

// In hard currency, for opening it now: by the time left, or by the whole duration of one that is only stored.
int GetNowHardCurrencyCost(const MatchWinGachaBox& chest);

// Whether the player may be offered an advert that shortens its unlocking.
bool AdvertValid(const MatchWinGachaBox& chest);

// What one advert takes off: a share of the whole duration, however much of it is left.
TimeLeft TakenOffByAdvert(const MatchWinGachaBox& chest);
