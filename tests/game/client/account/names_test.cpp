#include "game/frontend/account/display_name.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/dialogs/account_dialogs.h"
#include "services/backend/messages.h"
#include "tests/game/client/account/account_fixture.h"

namespace {

class Names : public AccountTest {
protected:
    static engine::TextInput& Field() { return *engine::Scenes::FindAll<engine::TextInput>().at(0); }
    static std::string Name() { return PlayerManager::Player().DisplayName(); }
    void RefuseNextName() { Levers().FailNext(services::BackendRequest::ChangeDisplayName("").key, "TAKEN"); }
    void OpenDialog() {
        DialogDefinition_RenamePlayer().EnqueueNow();
        RunFor(1.5);
    }
    void PlaceField() { Make("frontend/account/name_field", &Make("ui/canvas")).SetName("Field"); }
};

TEST_F(Names, WhatIsTypedIsFiltered) {
    const struct {
        const char *typed, *inDialog, *inPlace;
    } cases[] = {{" Ada", "Ada", "Ada"},
                 {"Ada  L", "Ada  L", "Ada L"},
                 {"<b>A-d_a!😀", "bAda", "bAda"},
                 {"Jörg Яの星٣", "Jörg Яの星٣", "Jörg Яの星٣"},
                 {"1234567890123456", "123456789012345", "123456789012345"}};
    const auto kept = [&](const char* typed) {
        Field().SetText("");
        Type(typed);
        return Field().Text();
    };
    OpenDialog();
    for (const auto& row : cases) EXPECT_EQ(kept(row.typed), row.inDialog);
    AnswerDialog(std::nullopt);
    RunFor(2);
    EXPECT_FALSE(PlayerManager::Player().HasName()) << "what was half typed is not sent";

    PlaceField();
    Click("Field");
    for (const auto& row : cases) EXPECT_EQ(kept(row.typed), row.inPlace);
}

TEST_F(Names, TheDialogStaysUntilTheServerTakesAName) {
    OpenDialog();
    EXPECT_FALSE(IsShown("Close"));
    Type("Al ");
    EXPECT_FALSE(IsShown("Tick"));
    Confirm();
    EXPECT_TRUE(IsShown("TooShort"));

    Type("Bo");  // the field still listens
    EXPECT_TRUE(IsShown("Tick"));
    RefuseNextName();
    Confirm();
    EXPECT_TRUE(IsShown("Refused"));

    Levers().LoseNextRequest(services::BackendRequest::ChangeDisplayName("").key);
    Click("Confirm");
    RunFor(12);  // a time-out refuses nothing
    EXPECT_FALSE(HasDialog());
    EXPECT_EQ(Name(), "Al Bo");

    Restart();
    OpenDialog();
    EXPECT_EQ(Field().Text(), "Al Bo");
    Confirm();
    EXPECT_TRUE(HasDialog()) << "the present name is no answer";
    Click("Close");
    EXPECT_FALSE(HasDialog());
}

TEST_F(Names, OnlyWhoAsksForATooShortNameIsToldAndNoLongerThanItIs) {
    OpenDialog();
    Click("Title");  // beside the field
    EXPECT_FALSE(Field().IsEditing());
    EXPECT_FALSE(IsShown("TooShort"));
    for (const char* rest : {"Zo", "\u00eb"}) {
        Click("Confirm");
        EXPECT_TRUE(IsShown("TooShort"));
        Type(rest);
        EXPECT_FALSE(IsShown("TooShort")) << rest;
    }
    EXPECT_TRUE(IsShown("Tick"));
    Click("Title");
    EXPECT_EQ(Name(), "Zo\u00eb") << "leaving the field sends what can be sent";
}

TEST_F(Names, InPlaceARefusedNameGivesWayToThePresentOne) {
    const struct {
        const char* typed;
        bool serverRefuses;
        const char* shown;
    } cases[] = {{"Al", false, "Commander"}, {"Ada ", false, "Ada"}, {"Grace", true, "Ada"}, {"Ada", false, "Ada"}};
    PlaceField();
    for (const auto& [typed, serverRefuses, shown] : cases) {
        if (serverRefuses) RefuseNextName();
        Click("Field");
        Type(typed);
        Confirm();
        EXPECT_EQ(Field().Text(), "") << typed;
        EXPECT_EQ(TextAt("Placeholder"), shown) << typed;
        EXPECT_EQ(Name(), shown) << typed;
    }
}

}  // namespace
