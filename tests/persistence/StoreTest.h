#pragma once

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/io/Files.h"
#include "platform/io/Preferences.h"

/// Preferences in a folder of their own, and nothing in them.
class StoreTest : public testing::Test {
protected:
    StoreTest() {
        Run::End();
        std::filesystem::remove_all(_folder);
        Files::SetPersistentFolder(_folder);
    }
    ~StoreTest() override {
        Run::End();
        Files::SetPersistentFolder(_before);
        std::filesystem::remove_all(_folder);
    }

    /// As after a pause: what the platform flushed is there again.
    static void Restart() {
        Preferences::Flush();
        Run::End();
    }

    const Files::Path _before = Files::PersistentFolder();
    const Files::Path _folder = std::filesystem::temp_directory_path() / fmt::format("store-{}", getpid());
    LogCapture _log;
};
