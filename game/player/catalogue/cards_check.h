#pragma once

#include <string>
#include <vector>

#include "game/player/catalogue/unit_definition.h"

// What players can own, as the content defines it.
std::vector<UnitDefinition> CardsOfTheContent();

// Names each card that is in no deck, or lacks a picture or the sentence that says what it does.
std::vector<std::string> CheckCards();

// Its ability is played apart from it.
bool HasAbilityCard(const UnitDefinition& card);
