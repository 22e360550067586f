#include "online/AssetBundle.h"

#include "platform/base/Log.h"
#include "platform/io/Files.h"
#include "platform/scene/Resources.h"

namespace {
Files::Path UnpackedFolder() { return Files::PersistentFolder() / "bundles"; }
}  // namespace

AssetBundle::AssetBundle(std::string_view sceneName, std::string_view bytes) {
    const Files::Path name = Files::Path(sceneName).filename();
    const Files::Path file = UnpackedFolder() / "scenes" / (name.string() + ".json");
    if (!Files::Write(file, bytes)) {
        Log::Error("A scene bundle cannot be unpacked", file.string());
        return;
    }
    _file = file.string();
    Resources::AddFolder(UnpackedFolder());
}

void AssetBundle::Unload() {
    if (_file.empty()) return;
    std::error_code error;
    std::filesystem::remove(_file, error);
    _file.clear();
    Resources::AddFolder(UnpackedFolder());  // looks afresh, and so forgets the file
}
