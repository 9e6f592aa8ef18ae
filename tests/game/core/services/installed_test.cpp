/*
 * Checks that a service class answers with its own defaults until an object is set, and again
 * after a reset.
 */
#include "game/core/services/installed.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/reset.h"

class Weather : public QM::Installed<Weather> {
public:
    virtual ~Weather() = default;
    virtual int Degrees() const { return 0; }
};

TEST(Installed, AServiceIsMissedUntilItIsHandedInAndAfterAReset) {
    struct Summer : Weather {
        int Degrees() const override { return 30; }
    } summer;
    EXPECT_THAT(QM::InstalledServices::NotHandedIn(), testing::Contains("Weather"));
    // The object is a local of the test, so the reset has to drop it before the test ends.
    Weather::Set(&summer);
    EXPECT_EQ(Weather::Get().Degrees(), 30);
    EXPECT_THAT(QM::InstalledServices::NotHandedIn(), testing::Not(testing::Contains("Weather")));
    engine::ResetProcess();
    EXPECT_EQ(Weather::Get().Degrees(), 0);
}
