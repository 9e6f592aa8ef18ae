/*
 * Checks the collectable cards of the content and returns what is wrong as lines of text. The
 * cards are read from the unit definitions, and each is held against the ids found in the deck
 * files, the art in the unit metadata index and its own texts. One card can bring several faults,
 * and the check goes on after each, so a single run lists them all.
 */
#include "game/player/catalogue/cards_check.h"

#include <set>

#include "game/core/data/data_file.h"
#include "game/player/catalogue/deck_data.h"
#include "game/player/catalogue/unit_meta_data_index.h"

namespace {

std::set<std::string> CardsInDecks() {
    std::set<std::string> cards;
    for (const QM::DataFile* file : engine::Resources::LoadAll<QM::DataFile>("decks")) {
        if (!file->data.Map()) continue;
        QM::QMDataObject content(*file->data.Map());
        DeckData deck;
        // The deck class does the reading, so the ids are found here by the same rules as
        // elsewhere. Each file gets a new DeckData.
        deck.OnDeckUpdateReceived(content);
        cards.insert(deck.GeneralUnitId());
        for (const std::string& card : deck.UnitIds()) cards.insert(card);
    }
    return cards;
}

bool HasItsPictures(const UnitDefinition& card) {
    // Without an index there is no art, so each card is then reported as lacking a picture.
    UnitMetaDataIndex* const index = UnitMetaDataIndex::Instance();
    UnitMetaDataIndex::UnitMetaData* const art = index ? index->GetUnitMetaData(card.UnitId()) : nullptr;
    if (!art || !art->GetCardSprite() || !art->GetMiniCardSprite()) return false;
    // The third picture is required only where the ability has a card of its own.
    return !HasAbilityCard(card) || art->GetAbiltyCardSprite();
}

}  // namespace

// A general always has one. A hero needs an ability definition that isn't marked "IsSpell", and an
// absent mark counts as false.
bool HasAbilityCard(const UnitDefinition& card) {
    return card.IsGeneral() ||
           (card.IsHero() && card.HeroAbilityDef() && !card.HeroAbilityDef()->GetBool("IsSpell", false));
}

std::vector<UnitDefinition> CardsOfTheContent() {
    const auto* const file = engine::Resources::Load<QM::DataFile>("units/definitions");
    const auto* const units = file ? std::get_if<QM::DataListPtr>(&file->data) : nullptr;
    // A file that is absent, or whose top level isn't a list, gives no cards.
    if (!units) return {};
    std::vector<UnitDefinition> cards;
    for (const QM::DataValue& data : **units) {
        if (!data.Map()) continue;
        const UnitDefinition unit(std::make_shared<QM::QMDataObject>(*data.Map()));
        if (unit.IsCollectable()) cards.push_back(unit);
    }
    return cards;
}

std::vector<std::string> CheckCards() {
    const std::set<std::string> inDecks = CardsInDecks();
    std::vector<std::string> faults;
    for (const UnitDefinition& card : CardsOfTheContent()) {
        const auto fault = [&](const std::string& what) {
            faults.push_back("content/resources/units/definitions.json: \"" + card.UnitId() + "\" " + what);
        };
        const auto requireText = [&](const std::string& member) {
            // An absent text and an empty one are the same fault.
            if (card.BaseData()->GetString(member, "").empty()) fault("has no \"" + member + "\"");
        };
        if (!inDecks.contains(card.UnitId())) fault("is in no deck of resources/decks");
        if (!HasItsPictures(card)) fault("lacks a picture: run \"corvane draw-portraits\"");
        for (const char* member : {"name", "unitDesc"}) requireText(member);
        if (!HasAbilityCard(card)) continue;
        for (const char* member : {"abilityName", "abilityDesc"}) requireText(member);
    }
    return faults;
}
