// Shows what a scene or template looks like, in a picture:
//     interface-view NAME OUT.png [WIDTH HEIGHT [SECONDS]]
// The name is that of a scene, or of a template, which gets a canvas of its own when it has none. For one outside the
// game's data, its file, wherever it lies: tests/platform/ui/data/templates/offer.json. In a folder called templates it
// can use those beside it.

#include <epoxy/gl.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "platform/frame/App.h"
#include "platform/input/Screen.h"
#include "platform/io/Files.h"
#include "platform/io/Json.h"
#include "platform/render/Display.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Interface.h"
#include "platform/ui/paint/Painter.h"

namespace {
/// Of a file only its content tells: a scene lists its objects, and a template is one.
bool IsScene(const std::string& name) {
    if (!name.ends_with(".json")) return Scenes::CanLoad(name);
    try {
        return Json::Parse(Files::Read(name).value_or(""), JsonComments::ALLOWED)["objects"].IsArray();
    } catch (const JsonError&) {
        return false;  // an error line tells why when it is read as a template
    }
}
}  // namespace

int main(int count, char** words) {
    if (count < 3) {
        std::fprintf(stderr, "interface-view NAME OUT.png [WIDTH HEIGHT [SECONDS]]\n");
        return 2;
    }
    const int width = count > 4 ? std::atoi(words[3]) : 540, height = count > 4 ? std::atoi(words[4]) : 960;
    const auto display = Display::Open({.width = width, .height = height, .isOffscreen = true});
    if (!display) return 1;

    App app;
    Screen::Set({width, height});
    const std::string name = words[1];
    if (name.ends_with(".json")) Resources::AddFolder(std::filesystem::path(name).parent_path().parent_path());
    if (IsScene(name)) {
        Scenes::Load(name);
    } else if (const Ref<SceneObject> original = Resources::Template(name)) {
        SceneObject* parent = nullptr;
        if (const Ref<Canvas> canvas = original->Get<Canvas>(); !canvas || canvas->IsSorting()) {
            parent = &SceneObject::Make("Canvas");
            parent->Add<Canvas>();
        }
        SceneObject::Copy(*original, parent);
    } else {
        std::fprintf(stderr, "There is no scene or template \"%s\"\n", name.c_str());
        return 1;
    }
    app.RunFor(count > 5 ? std::atof(words[5]) : 1);

    Painter painter;
    glClearColor(0.62f, 0.78f, 0.72f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    painter.Begin(width, height);
    Interface::Paint(painter);
    painter.End();
    return display->Read().WritePng(words[2]) ? 0 : 1;
}
