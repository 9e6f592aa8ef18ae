#include "game/ui/standard_dialogs/ask.h"

#include "engine/text/markup.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "tests/game/ui/test_widgets.h"

namespace {

class Asking : public WidgetsTest {
protected:
    Asking() {
        WriteTexts(R"(<Str ID="STR_KICK" Loc="&lt;b&gt;{0}&lt;/b&gt; leaves, {1} stay in {2}. {3}"/>
                      <Str ID="STR_SURE" Loc="{0}?"/><Str ID="STR_HOME" Loc="the guild"/>)");
        Make("{}");
    }
};

TEST_F(Asking, AButtonMeansWhatItIsCalled) {
    const struct {
        Question question;
        DialogChoice choice;
        bool yes;
    } cases[] = {
        {{.buttons = {No("STR_HOME"), Yes("STR_HOME")}}, "button1", true},
        {{.buttons = {No("STR_HOME"), Yes("STR_HOME")}}, "button0", false},
        {{.buttons = {Yes("STR_HOME"), No("STR_HOME")}}, "button0", true},
        {{.buttons = {Yes("STR_HOME"), No("STR_HOME")}}, "button1", false},
        {{.buttons = {Yes("STR_HOME")}}, "button0", true},
        {{.buttons = {Yes("STR_HOME")}}, std::nullopt, false},
        {{.buttons = {Yes("STR_HOME")}}, "", false},
    };
    for (const auto& c : cases) {
        std::optional<bool> answer;
        Ask(c.question, [&](bool yes) { answer = yes; })->CloseNow(c.choice);
        EXPECT_EQ(answer, c.yes) << c.choice.value_or("closed");
    }
    Ask({.body = "STR_HOME"})->CloseNow("button0");  // nobody wants to know
}

TEST_F(Asking, WhatPlayersWroteIsNeitherMarkupNorAnId) {
    const std::string escaped = engine::EscapeMarkup("<size=99>{1}");
    const auto dialog = Ask({.title = Words("STR_HOME"),
                             .subtitle = "STR_SURE",
                             .body = {"STR_KICK", Words("<size=99>{1}"), 1234, "STR_HOME", Words("STR_HOME")}});
    EXPECT_EQ(dialog->Definition()->Title, "STR_HOME");
    EXPECT_EQ(dialog->Definition()->Subtitle, "{0}?");
    EXPECT_EQ(dialog->Definition()->BodyText, "<b>" + escaped + "</b> leaves, 1234 stay in the guild. STR_HOME");
    EXPECT_EQ(dialog->Definition()->Button1Text, "");
}

}  // namespace
