/*
 * Opens a display without a window, paints it red with a green strip, and reads the pixels back.
 */
#include <epoxy/gl.h>
#include <gmock/gmock.h>

#include "platform/render/Display.h"

TEST(DisplayTest, DrawsWithoutAWindow) {
    const auto display = Display::Open({.width = 64, .height = 32, .isOffscreen = true});
    ASSERT_TRUE(display);
    glClearColor(1, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 0, 64, 1);
    glClearColor(0, 1, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    const Picture picture = display->Read();
    ASSERT_EQ(picture.width * picture.height, 64 * 32);
    EXPECT_THAT(std::vector<int>(picture.pixels.begin(), picture.pixels.begin() + 4),
                testing::ElementsAre(255, 0, 0, 255));
    // OpenGL counts rows from the bottom, so the strip ends the picture. Alpha reads 255 although
    // it was cleared to 0.
    EXPECT_THAT(std::vector<int>(picture.pixels.end() - 4, picture.pixels.end()), testing::ElementsAre(0, 255, 0, 255));
}
