#include "platform/services/EventRecord.h"

#include <fstream>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/io/DateTime.h"
#include "platform/io/Files.h"

namespace {
constexpr std::uintmax_t LONGEST = 4 << 20;

/// None when it cannot be written, which is said once.
PerRun<std::ofstream> file;

void Open() {
    const Files::Path path = Files::PersistentFolder() / "events.jsonl";
    Files::MakeFolder(path.parent_path());
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(path, error);
    if (!error && size > LONGEST) std::filesystem::resize_file(path, 0, error);
    file->open(path, std::ios::app);
    if (!*file) Log::Warning("Events are not recorded: the file cannot be written", path.string());
}
}  // namespace

void EventRecord::Add(std::string_view service, std::string_view event, const Json& details) {
    if (!file->is_open() && *file) Open();
    Json line = Json::Object();
    line.Set("at", DateTime::UtcNow().ToIso());
    line.Set("service", service);
    line.Set("event", event);
    if (details) line.Set("details", details);
    *file << line.ToJson() << std::endl;
    // A run may last for days. The next event begins the file anew.
    if (*file && static_cast<std::uintmax_t>(file->tellp()) > LONGEST) file->close();
}
