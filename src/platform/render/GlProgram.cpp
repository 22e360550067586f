/*
 * Compiles two shaders, links them into one program and lists it among the loaded assets. Failures
 * are logged rather than thrown, so the object holds a program name either way.
 */
#include "platform/render/GlProgram.h"

#include <fmt/format.h>

#include "platform/base/Log.h"

namespace render {

namespace {
GLuint Compile(GLenum kind, std::string_view source, std::string_view definitions) {
    // The version must be the very first line, so definitions and source can only follow it.
    const std::string text = fmt::format("#version 300 es\n{}{}", definitions, source);
    const GLuint shader = glCreateShader(kind);
    const char* start = text.c_str();
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    GLint isFine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isFine);
    if (isFine) return shader;
    char problem[1024] = "";
    glGetShaderInfoLog(shader, sizeof problem, nullptr, problem);
    Log::Error(fmt::format("Cannot compile a drawing program: {}", problem));
    // A shader that failed is handed back too: the caller attaches it like a good one, and linking
    // then reports its own error.
    return shader;
}
}  // namespace

GlProgram::GlProgram(std::string_view title, std::string_view vertex, std::string_view fragment,
                     std::string_view definitions)
    : _name(glCreateProgram()) {
    const GLuint shaders[2] = {Compile(GL_VERTEX_SHADER, vertex, definitions),
                               Compile(GL_FRAGMENT_SHADER, fragment, definitions)};
    for (const GLuint shader : shaders) glAttachShader(_name, shader);
    glLinkProgram(_name);
    // An attached shader is only marked here and lives on until the program is deleted.
    for (const GLuint shader : shaders) glDeleteShader(shader);
    // The driver would have to make the program's binary to tell its size; that of the sources is near enough.
    const auto bytes = static_cast<long long>(vertex.size() + fragment.size());
    _listed = LoadedAssets::Add(LoadedAssets::Shader{std::string(title), bytes});
    GLint isFine = 0;
    glGetProgramiv(_name, GL_LINK_STATUS, &isFine);
    if (isFine) return;
    char problem[1024] = "";
    glGetProgramInfoLog(_name, sizeof problem, nullptr, problem);
    Log::Error(fmt::format("Cannot link a drawing program: {}", problem));
}

bool GlProgram::RunOnProcessor() {
    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    // glGetString answers null when it fails, and a string_view must not be made from null.
    const std::string_view card = name ? name : "";
    return card.find("llvmpipe") != card.npos || card.find("softpipe") != card.npos ||
           card.find("SwiftShader") != card.npos;
}

}  // namespace render
