/*
 * Hands the colour stops and halo of a light to a shader program and draws one triangle with them.
 * Draw copies both lists into fixed arrays and uploads only the filled part. It leaves depth
 * testing, culling and blending off, so later drawing that needs them must switch them on again.
 */
#include "platform/render/Backdrop.h"

#include <algorithm>

#include "platform/render/WorldShaders.h"

namespace render {

Backdrop::Backdrop() : _program("backdrop", WorldShaders::BACKDROP_VERTEX, WorldShaders::BACKDROP_FRAGMENT) {
    glGenVertexArrays(1, &_noVertices);
}

void Backdrop::Draw(const WorldLight& light, float heightByWidth) const {
    constexpr std::size_t MOST = 8;
    Vec4 stops[MOST], halo[MOST];
    float haloAt[MOST];
    // Stops past the eighth are dropped, and a halo of radius 0 or less counts as having none.
    const std::size_t stopCount = std::min(light.backdrop.size(), MOST),
                      haloCount = light.halo.radius > 0 ? std::min(light.halo.stops.size(), MOST) : 0;
    for (std::size_t i = 0; i < stopCount; ++i) {
        const WorldLight::Stop& stop = light.backdrop[i];
        // The fourth component carries the stop's place. In the halo it is taken by alpha, hence
        // the separate haloAt.
        stops[i] = {stop.colour.r, stop.colour.g, stop.colour.b, stop.at};
    }
    for (std::size_t i = 0; i < haloCount; ++i) {
        const WorldLight::Stop& stop = light.halo.stops[i];
        halo[i] = {stop.colour.r, stop.colour.g, stop.colour.b, stop.colour.a};
        haloAt[i] = stop.at;
    }
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    _program.Use();
    if (stopCount) glUniform4fv(_program["uStops"], static_cast<GLsizei>(stopCount), &stops[0].x);
    if (haloCount) {
        glUniform4fv(_program["uHalo"], static_cast<GLsizei>(haloCount), &halo[0].x);
        glUniform1fv(_program["uHaloAt"], static_cast<GLsizei>(haloCount), haloAt);
    }
    // Sent even when 0: uniforms keep their values between draws, so an old count would bring back
    // old stops.
    _program.Set("uStopCount", static_cast<int>(stopCount));
    _program.Set("uHaloCount", static_cast<int>(haloCount));
    _program.Set("uHaloPlace", Vec3(light.halo.centre, std::max(light.halo.radius, 1e-5f)));
    _program.Set("uHeight", heightByWidth);
    glBindVertexArray(_noVertices);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace render
