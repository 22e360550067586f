#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/Recording.h"
#include "platform/input/TouchScript.h"

/// What the program was asked for on the command line.
struct Options {
    bool isOffscreen = false;
    bool hasInterstitials = false;
    bool wantsHelp = false;
    bool wantsVersion = false;
    int width = 540, height = 960;
    /// By --size. Otherwise the window may open larger.
    bool isSizeWanted = false;
    /// A scene's name, or a file.
    std::string scene;
    /// Of game time, then it quits.
    std::optional<double> seconds;
    /// Game seconds in a real one; 0 = as fast as it can.
    double speed = 1;
    std::string shot;
    TouchScript touches;
    /// Played like the touches, once the window's size is known.
    std::vector<Recording> recordings;
    /// Where the player's own touches are written at the end, for --replay.
    std::string record;
    /// How the player's next visits to services end, by the texts that PlayerScript knows.
    std::vector<std::string> outcomes;
    std::string saveFolder;
    /// Where newer configuration files are fetched; empty for nowhere.
    std::string server;
    /// The prize-campaign service; empty for none.
    std::string campaigns;
    std::optional<std::uint64_t> seed;

    /// Throws std::invalid_argument with one clear line.
    static Options Read(const std::vector<std::string>& arguments);
    static const char* Help();
};
