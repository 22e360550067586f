/*
 * Builds the mesh from the component's four lists once, at creation, and sets it on the MeshFilter
 * beside it.
 */
#include "ui/movies/MovieTextureQuad.h"

#include <memory>

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/world/MeshFilter.h"

REGISTER(MovieTextureQuad)

void MovieTextureQuad::OnCreate() {
    Component::OnCreate();
    Get<MeshFilter>()->mesh = std::make_shared<TexturedMesh>(TexturedMesh{newVertices, newUV, newUV2, newTriangles});
}
