#pragma once

#include <epoxy/gl.h>

#include <string_view>

#include "platform/base/LoadedAssets.h"
#include "platform/base/Maths.h"

namespace render {

/// A vertex and a fragment shader, linked. What is wrong with them is an error line.
class GlProgram {
public:
    /// The sources come without their first line; the definitions are put before them. The title is for tools.
    GlProgram(std::string_view title, std::string_view vertex, std::string_view fragment,
              std::string_view definitions = {});
    ~GlProgram() { glDeleteProgram(_name); }
    GlProgram(const GlProgram&) = delete;
    GlProgram& operator=(const GlProgram&) = delete;

    /// Whether there is no graphics card, and the main processor does its work. Needs a current context.
    static bool RunOnProcessor();

    void Use() const { glUseProgram(_name); }
    GLint operator[](const char* uniform) const { return glGetUniformLocation(_name, uniform); }
    // The program must be in use.
    void Set(const char* name, const Mat4& value) const {
        glUniformMatrix4fv((*this)[name], 1, GL_FALSE, &value[0][0]);
    }
    void Set(const char* name, Vec4 value) const { glUniform4fv((*this)[name], 1, &value.x); }
    void Set(const char* name, Vec3 value) const { glUniform3f((*this)[name], value.x, value.y, value.z); }
    void Set(const char* name, Vec2 value) const { glUniform2f((*this)[name], value.x, value.y); }
    void Set(const char* name, float value) const { glUniform1f((*this)[name], value); }
    void Set(const char* name, int value) const { glUniform1i((*this)[name], value); }
    void BindBlock(const char* name, GLuint place) const {
        const GLuint block = glGetUniformBlockIndex(_name, name);
        if (block != GL_INVALID_INDEX) glUniformBlockBinding(_name, block, place);
    }

private:
    GLuint _name;
    LoadedAssets::Entry _listed;
};

}  // namespace render
