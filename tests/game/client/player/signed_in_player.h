/*
 * Gives tests a signed-in player and a recorder of messages. A fixture calls Enter first, which
 * signs in and runs the client until definitions, inventory, decks and season are there. Only then
 * do the upgrade dialog and the comparison of belongings have data to work on.
 */
#pragma once

#include <gmock/gmock.h>

#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/player/model/player_manager.h"
#include "game/player/ui/levels/upgrade_dialog.h"
#include "tests/game/client/online/test_client.h"

// Writes down the ids of the messages that it listens to.
class Heard : public QM::MessageTarget {
public:
    // The message goes along twice: as a template argument, so that Note knows which one arrived,
    // and as a plain argument, from which the parameter types are deduced.
    template <const auto& Message>
    void Listen() {
        Listen<Message>(Message);
    }
    // Hands over the ids and empties the list, so the next call gives only what came later.
    std::vector<std::string> Take() { return std::exchange(m_ids, {}); }

private:
    template <const auto& Message, class... Args>
    void Listen(const QM::Message<Args...>&) {
        Messaging::AddListener(Message, this, &Heard::Note<Message, Args...>);
    }
    template <const auto& Message, class... Args>
    void Note(Args...) {
        m_ids.emplace_back(Message.id);
    }

    std::vector<std::string> m_ids;
};

// A new player of the default server, with everything that the front end waits for.
class SignedInPlayer : public testing::Test, public TestClient {
public:
    static constexpr CurrencyType c_gold = CurrencyType::softCurrency;

    static PlayerData& Player() { return PlayerManager::Player(); }
    static bool HasEverything() {
        return GameConfigurationProvider::GotUnitDefs() && Player().HasReceivedInventory() &&
               Player().HasReceivedDecks() && SeasonsProvider::Instance()->IsReady();
    }
    void Enter() {
        SignIn();
        // A failed assertion leaves only this method; the calling test goes on.
        ASSERT_TRUE(RunUntil(HasEverything));
        RunFor(0.3);
    }
    void EnterAgain() {
        Stop();
        Enter();
    }
    engine::Ref<UIDialog_UpgradeUnit> Offer(const std::string& id) {
        const auto offer = DialogDefinition_UpgradeUnit(UnitCatalogue::Current().Find(id),
                                                        UnitContainerFrontEnd::Find(id), UpgradeMethod::Level)
                               .EnqueueNow();
        // The outcome isn't checked, so callers get whatever is bound by then, possibly null.
        RunUntil([&] { return offer->BoundDialogUI(); });
        RunFor(0.3);
        return offer->BoundDialogUI();
    }
    // All that the server keeps, as a text to compare.
    static std::string Belongings() {
        std::string text = "level " + std::to_string(Player().Level()) + ", xp " + std::to_string(Player().XP());
        // Only the currency keys of a fresh Currencies are used; the amounts come from the player.
        for (const auto& [currency, none] : Currencies().Amounts()) {
            text += ", " + std::to_string(Player().GetCurrencyCount(currency));
        }
        // Written in list order, so two texts agree only if the cards come in the same order.
        for (const auto& card : Player().Inventory()->unitList) {
            text += "\n" + card.unitId + " " + std::to_string(card.level) + " " + std::to_string(card.levelProgress);
        }
        return text;
    }
};
