#pragma once

#include <functional>
#include <string>
#include <vector>

class Tourist;

/// One picture of the tour.
struct TourStop {
    using Way = std::function<void(Tourist&)>;
    enum class From { CAFE, LAST_STOP };

    /// The screen's, and after a dash what tells several pictures of it apart: "ScreenOverlayAreas-kitchen".
    std::string name;
    Way way;
    From from = From::CAFE;
    /// Between the way's end and the picture.
    double seconds = 3;

    std::string Screen() const { return name.substr(0, name.find('-')); }
};

/// One run of the game, on a device of its own.
struct TourLeg {
    bool isNewPlayer = false;
    std::function<void()> setOptions = {};
    std::vector<TourStop> stops;
};

std::vector<TourLeg> TourLegs();
