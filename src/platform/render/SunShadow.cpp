#include "platform/render/SunShadow.h"

#include <algorithm>
#include <cmath>

namespace render {

namespace {
/// How far the map reaches along the light.
constexpr float DISTANCE = 80, NEAR = 1, FAR = 160;
/// The whole map covers so much on each side. A smaller reach uses a part of it, so that shadows are equally soft
/// everywhere.
constexpr float FULL_REACH = 24;
}  // namespace

void SunShadow::SetSize(int size) {
    if (_size == size) return;
    Delete();
    _size = std::max(size, 0);
}

bool SunShadow::Look(const WorldLight& light) {
    const Vec3 centre = light.shadowCentre;
    const float reach = std::max(light.shadowReach, 0.01f);
    _direction = glm::normalize(light.sunFrom);
    const Vec3 up = std::abs(_direction.z) > 0.99f ? UP : FORWARD;
    const Mat4 toSun = glm::orthoLH_NO(-reach, reach, -reach, reach, NEAR, FAR) *
                       glm::lookAtLH(centre + _direction * DISTANCE, centre, up);
    const bool isOther = toSun != _toSun;
    _toSun = toSun;

    _pixels = static_cast<GLsizei>(std::lround(static_cast<float>(_size) * std::min(1.0f, reach / FULL_REACH)));
    _share = static_cast<float>(std::max(_pixels, 1)) / static_cast<float>(std::max(_size, 1));
    Mat4 toMap(0.5f);
    toMap[0][0] = toMap[1][1] = _share / 2;
    toMap[3] = Vec4(_share / 2, _share / 2, 0.5f, 1);
    _toMap = toMap * toSun;
    return isOther;
}

void SunShadow::Make() {
    if (_all.texture) return;
    // Much faster than a blit where pictures are drawn without a graphics card.
    _canCopy = epoxy_gl_version() >= 32;
    for (Map* map : {&_still, &_all}) {
        glGenTextures(1, &map->texture);
        glBindTexture(GL_TEXTURE_2D, map->texture);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, _size, _size);
        map->listed =
            LoadedAssets::Add(LoadedAssets::Texture{"shadow", 4LL * _size * _size, "2D", "DEPTH24", _size, _size});
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
        for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
        for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
            glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
        glGenFramebuffers(1, &map->framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, map->framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, map->texture, 0);
        const GLenum none = GL_NONE;
        glDrawBuffers(1, &none);
        glReadBuffer(GL_NONE);
    }
}

void SunShadow::Delete() {
    for (Map* map : {&_still, &_all}) {
        glDeleteFramebuffers(1, &map->framebuffer);
        glDeleteTextures(1, &map->texture);
        *map = {};
    }
}

void SunShadow::BeginStill() {
    Make();
    glBindFramebuffer(GL_FRAMEBUFFER, _still.framebuffer);
    glViewport(0, 0, _pixels, _pixels);
    glClear(GL_DEPTH_BUFFER_BIT);
}

void SunShadow::BeginMoving() {
    Make();
    if (_canCopy) {
        glCopyImageSubData(_still.texture, GL_TEXTURE_2D, 0, 0, 0, 0, _all.texture, GL_TEXTURE_2D, 0, 0, 0, 0, _pixels,
                           _pixels, 1);
    } else {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, _still.framebuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _all.framebuffer);
        glBlitFramebuffer(0, 0, _pixels, _pixels, 0, 0, _pixels, _pixels, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, _all.framebuffer);
    glViewport(0, 0, _pixels, _pixels);
}

void SunShadow::Use() const {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, _all.texture);
}

}  // namespace render
