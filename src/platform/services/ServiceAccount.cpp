#include "platform/services/ServiceAccount.h"

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/io/Files.h"

namespace {
PerRun<Json> data;

Files::Path File() { return Files::PersistentFolder() / "services.json"; }

Json Load() {
    const auto text = Files::Read(File());
    if (!text) return Json::Object();
    try {
        if (const Json read = Json::Parse(*text); read.IsObject()) return read;
        Log::Error("What services knew about the player is lost: the file holds something else", File().string());
    } catch (const JsonError& error) {
        Log::Error(std::string("What services knew about the player is lost: ") + error.what(), File().string());
    }
    return Json::Object();
}
}  // namespace

Json ServiceAccount::Data() {
    if (!*data) *data = Load();
    return *data;
}

bool ServiceAccount::Save() {
    if (Files::Write(File(), Data().ToJson(true))) return true;
    Log::Error("Services cannot remember anything: the file cannot be written", File().string());
    return false;
}
