#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/text/text.h"
#include "game/meta/events/ui/events_ui_types.h"
#include "game/meta/events/ui/list/future_event.h"
#include "game/online/requests/server_time.h"
#include "tests/game/client/online/test_client.h"
#include "tests/game/ui/test_widgets.h"

namespace {

FutureTimedEventPtr Announced(QM::DateTime start) {
    const auto theme = ReadRecord<GenericEventUIConfig>(ParseJson(R"({"strings": {"title": "STR_OK"},
        "colors": {"title": "#FF0000", "vortex2": "#00FF00"}, "specialEffects": {"snow": true}, "textures": {"eventIcon": "frost_icon"}})"));
    return std::make_shared<FutureTimedEvent>("frost", start, 72, TimedEventUIType::Generic, theme);
}

class Announcements : public testing::Test, public TestClient {
protected:
    Announcements() { Start(); }
};
class EventThemes : public WidgetsTest {};

}  // namespace

TEST_F(Announcements, SayWhenTheyBegin) {
    ServerTime::SetClientOffset(0);
    auto& view = engine::SceneObject::New("View").AddComponent<FutureEventView>();
    EXPECT_EQ(view.RelativeTimeString(), "");
    const struct {
        const char *now, *start;
        std::string text;
    } cases[] = {
        {"2024-01-05T00:00:00Z", "2024-03-01T00:00:00Z", "March"},
        {"2024-03-01T00:00:00Z", "2024-03-28T00:00:00Z", "In 27 days"},
        {"2024-03-01T00:00:00Z", "2024-03-03T00:00:00Z", "Soon"},
        {"2024-03-01T00:00:00Z", "2024-03-03T00:00:01Z", "In 2 days"},
        {"2024-03-01T00:00:00Z", "2024-02-03T00:00:00Z", "Soon"},
    };
    for (const auto& [now, start, text] : cases) {
        const auto time = QM::DateTimeHelper::ToUnixTime_Milliseconds(*QM::DateTimeHelper::ParseISOString(now));
        ServerTime::SetServerTime(static_cast<std::int64_t>(time));
        view.SetFutureEvent(Announced(*QM::DateTimeHelper::ParseISOString(start)));
        EXPECT_EQ(view.RelativeTimeString(), text) << now << " " << start;
    }
    EXPECT_EQ(view.EventTitle(), QM::Text::Get("STR_OK"));
    EXPECT_EQ(FutureEventView::GetSeasonString(*QM::DateTimeHelper::ParseISOString("2024-12-01T00:00:00Z")), "WINTER");
    EXPECT_EQ(FutureEventView::GetSeasonString(*QM::DateTimeHelper::ParseISOString("2024-09-01T00:00:00Z")), "FALL");
}

TEST_F(EventThemes, DressWhateverStandsForTheirSlots) {
    RegisterEventsUITypes();
    const FutureTimedEventPtr frost = Announced(QM::DateTime());
    Make(R"({"components": [{"class": "Image"}, {"class": "GenericEventUITint", "m_identifier": "title"},
                            {"class": "GenericEventRendererTint", "m_identifier": "vortex2"},
                            {"class": "GenericEventUIImage", "m_identifier": "eventIcon"},
                            {"class": "SpecialEffectsDisplay", "m_mappings": [{"Key": "snow", "SceneObject": "*/Snow"},
                                                                              {"Key": "rain", "SceneObject": "*/Rain"}]}],
             "children": [{"name": "Snow"}, {"name": "Rain"}]})");
    const auto isShown = [&](const char* child) { return m_made->FindChild(child)->IsActive(); };
    The<GenericEventUITint>().PopulateFromGenericEvent(nullptr);
    EXPECT_EQ(The<engine::Image>().GetColor(), engine::Color());
    The<GenericEventUITint>().PopulateFromGenericEvent(frost);
    EXPECT_EQ(The<engine::Image>().GetColor(), (engine::Color{1, 0, 0, 1}));

    The<SpecialEffectsDisplay>().SetEventUI(frost);
    EXPECT_TRUE(isShown("Snow"));
    EXPECT_FALSE(isShown("Rain"));
    The<SpecialEffectsDisplay>().SetEventUI(nullptr);
    EXPECT_FALSE(isShown("Snow"));

    engine::MeshRenderer& vortex = m_made->AddComponent<engine::MeshRenderer>();
    engine::Material shared;
    vortex.SetSharedMaterial(&shared);
    The<GenericEventRendererTint>().PopulateFromGenericEvent(frost);
    EXPECT_EQ(vortex.OwnMaterial()->MainColor(), (engine::Color{0, 1, 0, 1}));
    EXPECT_NE(shared.MainColor(), (engine::Color{0, 1, 0, 1}));

    The<GenericEventUIImage>().PopulateFromGenericEvent(frost);
    EXPECT_EQ(The<GenericEventUIImage>().m_assetName, "frost_icon");
    EXPECT_EQ(The<GenericEventUIImage>().m_assetBundleName, "ui/events_dressing");
}
