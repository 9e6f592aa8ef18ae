#include "engine/device/on_screen_keyboard.h"
#include "game/social/ui/page/guild_chat_button.h"
#include "game/social/ui/social_ui_types.h"
#include "tests/game/ui/test_widgets.h"

// The chat is lifted above the keyboard, and never lowered while the player writes.
TEST(GuildChatButton, LiftsTheChatAboveTheKeyboard) {
    struct Screen : WidgetsTest {
        void TestBody() override {}
        using WidgetsTest::Make;
        using WidgetsTest::The;
    } screen;
    RegisterSocialUITypes();
    engine::OnScreenKeyboard::SetSupported(true);
    screen.Make(R"({"place": "fill", "components": [{"class": "Canvas"}], "children": [
        {"name": "Panel", "place": {"at": "Bottom", "size": [800, 100]}, "children": [
            {"name": "Field", "place": "fill", "components": [{"class": "InputFieldEx", "label": "*/Typed"}], "children": [
                {"name": "Typed", "place": "fill", "components": [{"class": "UIText"}]}]},
            {"name": "Padding", "place": {"size": [10, 20]}}]},
        {"name": "Lift", "components": [{"class": "GuildChatButton", "m_inputField": "*/Field", "m_inputFieldText": "*/Typed",
            "m_scrollPanel": "*/Panel", "m_fullScreenTransform": "./", "m_feedBottomPadding": "*/Padding"}]}]})");
    engine::Loop::RunFrame(0.01);
    auto& field = screen.The<engine::TextInput>("Panel/Field");
    const auto& panel = screen.The<engine::RectTransform>("Panel");
    const auto heightAfter = [&](float covered) {
        engine::OnScreenKeyboard::SetCoveredPart(covered);
        for (int frame = 0; frame < 60; ++frame) engine::Loop::RunFrame(0.1);
        return panel.Position().y;
    };
    const float before = panel.Position().y;
    field.Activate();
    const float raised = heightAfter(0.4f);
    EXPECT_GT(raised, before);
    EXPECT_EQ(heightAfter(0.2f), raised);
    EXPECT_GT(heightAfter(0.5f), raised);
    field.Deactivate();
    EXPECT_EQ(heightAfter(0.5f), before);
}
