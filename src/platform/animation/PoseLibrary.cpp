#include "platform/animation/PoseLibrary.h"

#include <set>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/io/Files.h"
#include "platform/io/Json.h"
#include "platform/world/FigureRenderer.h"

namespace {
const std::string FILE_NAME = "look/clips.json";

struct Catalogue {
    Catalogue() {
        try {
            const auto text = Files::Read(Files::DataFolder() / FILE_NAME);
            if (text) clips = PoseClip::ReadAll(Json::Parse(*text, JsonComments::ALLOWED), FigureRenderer::People());
        } catch (const JsonError& problem) {
            Log::Error(problem.what(), FILE_NAME);
        }
    }
    std::map<std::string, PoseClip, std::less<>> clips;
    std::set<std::string, std::less<>> missed;
};
PerRun<Catalogue> book;
}  // namespace

const PoseClip* PoseLibrary::Find(std::string_view name) {
    const auto found = book->clips.find(name);
    if (found != book->clips.end()) return &found->second;
    if (book->missed.emplace(name).second) Log::Error("There is no movement " + std::string(name), FILE_NAME);
    return nullptr;
}
