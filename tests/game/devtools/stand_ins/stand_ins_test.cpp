#include "services/adverts.h"
#include "tests/game/devtools/developers_client.h"

namespace {

class VisibleStandIns : public DevelopersClient {};

TEST_F(VisibleStandIns, AnAdvertIsSkippedFailedOrWatchedToItsEnd) {
    using Result = services::Adverts::Result;
    GoHome();
    std::vector<Result> results;
    const auto show = [&] {
        ASSERT_TRUE(services::Adverts::Get().Show("cometTimer", "", [&](Result result) { results.push_back(result); }));
    };
    show();
    Wait(0.3);
    SavePicture("/tmp/platform/advert.png");
    Tap("Card/First");
    show();
    Tap("Card/Second");
    show();
    Wait(3.1);
    EXPECT_EQ(TextAt("Card/First/Label"), "Close");
    Tap("Card/First");
    EXPECT_THAT(results, testing::ElementsAre(Result::Skipped, Result::Failed, Result::Finished));
    EXPECT_TRUE(IsAtHome());
}

}  // namespace
