#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/io/Json.h"

/// A part of the table of texts. An entry has a text for each language, by its code:
///
///     "SETTINGS": { "ON": { "EN": "On", "DE": "An" } }
///
/// and is found by its path, "SETTINGS/ON" or "SETTINGS.ON".
class LocalisationNode {
public:
    /// For an entry in neither the wanted nor the default language.
    static constexpr const char* INVALID_STRING = "INVALID";

    LocalisationNode() = default;
    explicit LocalisationNode(Json localisation) : _localisation(std::move(localisation)) {}
    virtual ~LocalisationNode() = default;

    int _numChildren() const { return _localisation.Size(); }

    /// In the player's language. Empty when there is no such entry: show the key then.
    virtual std::string GetString(std::string_view key) const;
    std::string GetString(std::string_view key, std::string_view language) const;
    /// The part of the table at the path; none when there is nothing.
    std::unique_ptr<LocalisationNode> GetNode(std::string_view path) const;

protected:
    Json Find(std::string_view path) const;

    Json _localisation;
};
