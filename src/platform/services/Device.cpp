/*
 * Describes the machine from SDL, OpenGL and Linux's system files, and carries out small requests
 * such as clipboard and screen saver. The description is read once and then kept for the run.
 * Without SDL's video part the screen saver is left alone and the clipboard is only a string of
 * the game's own.
 */
#include "platform/services/Device.h"

#include <SDL2/SDL.h>
#include <epoxy/gl.h>
#include <sys/utsname.h>

#include <fstream>

#include "platform/base/PerRun.h"
#include "platform/io/Preferences.h"
#include "platform/io/Text.h"
#include "platform/services/Answers.h"

namespace {
constexpr const char* ADVERTISING_ID = "AdvertisingId";
/// Desktops share their memory with the graphics card, or have a card with about so much.
constexpr int SHARE_FOR_GRAPHICS = 4;

PerRun<std::unique_ptr<Device>> current;
PerRun<std::string> clipboard;

// Empty when the file is missing or cannot be read, which Read takes as "unknown".
std::string FirstLine(const char* file) {
    std::string line;
    std::getline(std::ifstream(file), line);
    return line;
}

std::string Processor() {
    std::ifstream file("/proc/cpuinfo");
    for (std::string line; std::getline(file, line);) {
        // A line such as "model name : Quick 3000" gives "Quick 3000". The file repeats it for
        // each processor; the first is enough.
        const auto colon = line.find(':');
        if (line.starts_with("model name") && colon != std::string::npos)
            return std::string(Text::Trim(line.substr(colon + 1)));
    }
    return {};
}

std::string Region() {
    // The list is a single allocation, sorted by preference, so one SDL_free releases it all. The
    // first entry may name a language without a country.
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(), &SDL_free);
    return locales && locales->country ? locales->country : "";
}

std::string GraphicsText(GLenum what) {
    const GLubyte* text = glGetString(what);
    return text ? reinterpret_cast<const char*>(text) : "";
}

std::unique_ptr<Device> Read() {
    auto device = std::make_unique<Device>();
    device->region = Region();
    device->platform = SDL_GetPlatform();
    if (utsname system; uname(&system) == 0) {
        device->name = system.nodename;
        device->operatingSystem = std::string(system.sysname) + " " + system.release;
    }
    device->model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
    if (device->model.empty()) device->model = device->platform;
    device->processor = Processor();
    device->processors = SDL_GetCPUCount();
    device->memory = SDL_GetSystemRAM();
    // With 16384 megabytes of memory this gives 4096.
    device->graphicsMemory = device->memory / SHARE_FOR_GRAPHICS;
    // OpenGL can be asked only with a current context. Without one the texts stay empty and
    // largestTexture stays 0.
    if (SDL_GL_GetCurrentContext()) {
        device->graphicsName = GraphicsText(GL_RENDERER);
        device->graphicsVendor = GraphicsText(GL_VENDOR);
        device->graphicsVersion = GraphicsText(GL_VERSION);
        glGetIntegerv(GL_MAX_TEXTURE_SIZE, &device->largestTexture);
    }
    return device;
}

bool HasWindow() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }
}  // namespace

Device& Device::Current() {
    // What the first call finds holds for the run: made before there is an OpenGL context, it
    // leaves the graphics fields empty.
    if (!*current) *current = Read();
    return **current;
}

void Device::SetScreenCanSleep(bool canSleep) {
    if (!HasWindow()) return;
    canSleep ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

void Device::SetClipboard(const std::string& text) {
    *clipboard = text;
    if (HasWindow()) SDL_SetClipboardText(text.c_str());
}

std::string Device::Clipboard() {
    if (!HasWindow()) return *clipboard;
    // SDL hands over a copy that the caller has to free.
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

void Device::RequestAdvertisingId(Callback<const std::string&, const std::string&> onAnswer) {
    // Made only when none is stored, so that later requests get the same one.
    if (!Preferences::HasKey(ADVERTISING_ID)) Preferences::SetText(ADVERTISING_ID, Text::NewGuid());
    Answers::After(0, Callback<>::Unowned([onAnswer] { onAnswer(Preferences::GetText(ADVERTISING_ID), ""); }));
}
