/*
 * Checks that movie textures share one camera holder across scene loads, that stopping at a frame
 * gives a share of the movie's length, and that a quad hands its mesh to the filter beside it.
 */
#include <gtest/gtest.h>

#include "platform/frame/App.h"
#include "platform/object/SceneObject.h"
#include "platform/scene/Scenes.h"
#include "platform/world/MeshFilter.h"
#include "ui/movies/MovieTextureInfo.h"
#include "ui/movies/MovieTextureManager.h"
#include "ui/movies/MovieTextureQuad.h"

TEST(MovieTextures, OneCameraHolderServesAllScenes) {
    App app;
    Scenes::Load("tests/scenes/gallery/scenes/gallery.json");
    // No movie comes back, but the call still has to create the holder that is read next.
    EXPECT_FALSE(MovieTextureManager::getMovie("intro", {64, 64}, 20, false));
    const Ref<SceneObject> holder = *MovieTextureManager::cameraHolder;
    // Loading again would remove an ordinary object of the scene; the holder must survive it.
    Scenes::Load("tests/scenes/gallery/scenes/gallery.json");
    app.Frame(0.02);
    MovieTextureManager::getMovie("intro", {64, 64}, 20, false);
    EXPECT_EQ(*MovieTextureManager::cameraHolder, holder);
    EXPECT_EQ(holder->Position(), Vec3(0, 1000, 0));
}

TEST(MovieTextures, AFrameIsAShareOfTheMovieAndTheQuadFillsItsFilter) {
    MovieTextureInfo movie{.frames = 20};
    movie.goToAndStop(5);
    // 5 of 20 frames.
    EXPECT_EQ(movie.stopTimeindex, 0.25f);

    App app;
    SceneObject& screen = SceneObject::Make("Screen");
    // Added before the quad, which fills it.
    const MeshFilter& filter = screen.Add<MeshFilter>();
    const MovieTextureQuad& quad = screen.Add<MovieTextureQuad>();
    EXPECT_EQ(filter.mesh->vertices, quad.newVertices);
    EXPECT_EQ(filter.mesh->triangles, quad.newTriangles);
}
