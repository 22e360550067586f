/*
 * Holds what services remember as one Json object, read from its file when first needed and
 * written back whole by Save. Data hands out shared content, so callers change it in place and
 * then save.
 */
#include "platform/services/ServiceAccount.h"

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/io/Files.h"

namespace {
PerRun<Json> data;
/// The file is there but could not be read: it is not written over.
PerRun<std::error_code> accountReadError;

Files::Path File() { return Files::PersistentFolder() / "services.json"; }

Json Load() {
    const auto text = Files::Read(File(), *accountReadError);
    if (*accountReadError)
        Log::Error("Services cannot read their file: " + accountReadError->message(), File().string());
    // A missing file is no error: the account then begins as an empty object.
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
    // Data comes before the look at the error, because loading is what sets it. The other way
    // round, a Save as the very first call could write over a file that could not be read.
    const std::string text = Data().ToJson(true);
    if (!*accountReadError && Files::Write(File(), text)) return true;
    Log::Error("Services cannot remember anything: the file cannot be written", File().string());
    return false;
}
