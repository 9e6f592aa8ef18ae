/*
 * Checks turning, stamping and JPEG encoding on pictures of a few pixels. Pixels are listed row by
 * row from the bottom, so the expected lists read upside down.
 */
#include "engine/shown/pictures/picture_edits.h"

#include <gtest/gtest.h>

namespace {

using engine::Color32;
using engine::Picture;

constexpr Color32 c_redPixel{255, 0, 0, 255}, c_bluePixel{0, 0, 255, 255}, c_greenPixel{0, 255, 0, 255},
    c_whitePixel{255, 255, 255, 255};

// Red and blue below, green and white above.
const Picture c_fourColors{2, 2, {c_redPixel, c_bluePixel, c_greenPixel, c_whitePixel}};

TEST(PictureEdits, AQuarterTurnEachWay) {
    // True turns clockwise: green goes from the upper left to the upper right, and red from the
    // lower left to the upper left.
    EXPECT_EQ(engine::TurnedByQuarter(c_fourColors, true).pixels,
              (std::vector{c_bluePixel, c_whitePixel, c_redPixel, c_greenPixel}));
    EXPECT_EQ(engine::TurnedByQuarter(c_fourColors, false).pixels,
              (std::vector{c_greenPixel, c_redPixel, c_whitePixel, c_bluePixel}));
    const Picture wide{3, 1, {c_redPixel, c_greenPixel, c_bluePixel}};
    EXPECT_EQ(engine::TurnedByQuarter(wide, true).height, 3);
}

TEST(PictureEdits, AStampMayReachBeyondTheEdge) {
    Picture picture = c_fourColors;
    // White lands on the lower right pixel; the transparent one would be at x = 2 and is dropped.
    engine::Stamp(picture, {2, 1, {c_whitePixel, {0, 0, 0, 0}}}, 1, -0);
    EXPECT_EQ(picture.pixels, (std::vector{c_redPixel, c_whitePixel, c_greenPixel, c_whitePixel}));
    engine::Stamp(picture, c_fourColors, -1, -1);
    // Only the stamp's upper right pixel, white, hits the picture, at (0, 0), where red had no
    // green.
    EXPECT_EQ(picture.At(0, 0).g, 255);
}

TEST(PictureEdits, AJpegIsReadBackInItsSize) {
    const Picture large{64, 32, std::vector<Color32>(64 * 32, c_redPixel)};
    const std::optional<Picture> read = Picture::Decode(engine::ToJpeg(large));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->width, 64);
    // JPEG is lossy, so the colour may be slightly off.
    EXPECT_NEAR(read->At(10, 10).r, 255, 6);
}

}  // namespace
