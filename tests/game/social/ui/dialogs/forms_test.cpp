#include "engine/text/utf8.h"
#include "game/core/text/text.h"
#include "game/social/ui/dialogs/configure_guild_dialog.h"
#include "tests/game/social/ui/guild_life.h"

namespace {

using services::Json;
using Form = UIDialog_ConfigureGuild;

TEST(GuildForm, TakesOnlyWhatMayStandInAField) {
    const auto typed = [](auto validate, const std::string& text) {
        std::string taken;
        int position = 0;
        for (const char32_t character : engine::CharactersOf(text)) {
            if (validate(taken, position, character) == Form::c_emptyChar) continue;
            engine::AppendCharacter(taken, character);
            ++position;
        }
        return taken;
    };
    EXPECT_EQ(typed(Form::OnValidateNameInput, "  Ü-Owls  of <b>7!"), "ÜOwls of b7");
    EXPECT_EQ(typed(Form::OnValidateInfoInput, " Hi,  you!\n  Come in"), "Hi, you!\nCome in");
    EXPECT_EQ(typed(Form::OnValidateMinRankInput, "-1 2a0"), "120");
}

class FoundedGuild : public GuildLife {
protected:
    // In place of what stood there: whoever cancels an edit begins anew.
    static void Write(const std::string& field, const std::string& text) {
        Tap("DLG_ConfigureGuild/" + field + "/Field");
        PressEscape();
        Tap("DLG_ConfigureGuild/" + field + "/Field");
        Type(text);
        Frame();
    }
    static std::string Written(const std::string& field) {
        return At("DLG_ConfigureGuild/" + field + "/Field").GetComponent<engine::TextInput>()->Text();
    }
    static void OpenForm(GuildProfilePtr guild = {}) {
        DialogDefinition_ConfigureGuild(std::move(guild)).EnqueueNow();
        AwaitInReach("DLG_ConfigureGuild/Name/Field");
    }
    static std::string Caption(const std::string& field) { return TextAt("DLG_ConfigureGuild/" + field + "/Caption"); }
    std::vector<Json> Sent(const std::string& key) {
        std::vector<Json> seen;
        for (const auto& request : Levers().RequestsSeen()) {
            if (request.key == key) seen.push_back(request.attributes["guildConfig"]);
        }
        return seen;
    }
};

TEST_F(FoundedGuild, IsFilledInMendedPaidAndEdited) {
    EnterAsFounder();
    const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    OpenForm();
    Tap("Found");
    EXPECT_EQ(Caption("Name"), QM::Text::Get("STR_GUILD_FORM_NAME_MISSING"));
    EXPECT_EQ(Caption("Info"), QM::Text::Get("STR_GUILD_FORM_INFO_MISSING"));
    Write("Name", "Ow");
    Write("Info", "We <b>hoot</b>.");
    Write("Points", std::to_string(Me().RankPoints() + 1));
    Tap("Found");
    EXPECT_EQ(Caption("Points"), QM::Text::Get("STR_GUILD_FORM_POINTS_INVALID"));
    EXPECT_TRUE(Sent("Guilds_CreateAndJoin").empty());
    Step("founding");
    Write("Points", "");
    EXPECT_EQ(Written("Points"), "0");
    Tap("Found");
    Await("the refusal", [] { return Caption("Name") == QM::Text::Get("STR_GUILD_FORM_NAME_REJECTED"); });
    EXPECT_EQ(Written("Info"), "We <b>hoot</b>.");
    Write("Name", "Owls");
    Tap("Private");
    Tap("Found");
    Await("the guild", [] { return Dialog().empty() && Store().LocalPlayerIsInGuild(); });
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::softCurrency), gold - 500);

    const GuildProfilePtr guild = Store().CurrentGuild()->Profile();
    const std::string emblem = guild->EmblemConfig();
    OpenForm(guild);
    EXPECT_EQ(Written("Name") + ": " + Written("Info"), "Owls: We <b>hoot</b>.");
    Step("editing");
    Tap("Everybody");
    Tap("Save");
    Await("the change", [&] { return Dialog().empty() && !guild->IsPrivate(); });
    EXPECT_EQ(guild->EmblemConfig(), emblem);
    OpenForm(guild);
    Tap("AnotherEmblem");
    Tap("Save");
    Await("another emblem", [&] { return guild->EmblemConfig() != emblem; });
}

TEST_F(FoundedGuild, AFormThatDidNotArriveClosesAndSaysSo) {
    EnterAsFounder();
    OpenForm();
    Write("Name", "Owls");
    Write("Info", "We hoot.");
    Levers().FailNext("Guilds_CreateAndJoin", "SERVER_ERROR");
    Tap("Found");
    Await("the excuse", [] { return Dialog() == "DLG_General"; });
    EXPECT_EQ(Sent("Guilds_CreateAndJoin").size(), 1u);
}

}  // namespace
