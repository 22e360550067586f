#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/io/DateTime.h"
#include "platform/io/Http.h"

/// The response headers of a download. They are kept in a file beside it, and tell later how long the copy is good for.
/// Names are compared exactly, and the first of each name counts.
class HeaderInfo {
public:
    static constexpr std::string_view DATE_KEY = "DATE";
    static constexpr std::string_view CACHE_CONTROL_KEY = "CACHE-CONTROL";

    void Add(std::string name, std::string value);
    const std::string* Find(std::string_view name) const;
    const HttpHeaders& Entries() const { return _entries; }

    /// The file's text.
    std::string ToText() const;
    /// Takes over what the file says; names that are there already keep their value.
    void AddFrom(std::string_view text);
    /// The file's text in one line, without tabs and braces.
    static std::string WithoutLayout(std::string_view text);

    /// In local time. Without a date it is now; with an unreadable one it is none, so that the copy is as old as can
    /// be.
    DateTime DownloadDate() const;
    /// Negative when the copy must not be used again. None when the server said nothing about it.
    std::optional<TimeSpan> CacheTimeout() const;

private:
    bool AddFromLines(std::string_view text);
    void AddFromPairs(std::string_view text);

    HttpHeaders _entries;
};
