#pragma once

#include <string>

#include "platform/object/Callback.h"

/// What the game may know of the device. Its language: PresentSystemLanguage. Its screen: Screen.
struct Device {
    /// Two capital letters such as "US"; empty when unknown.
    std::string region;
    std::string model, name, platform, operatingSystem, processor;
    int processors = 1;
    /// In megabytes.
    int memory = 0, graphicsMemory = 0;
    /// Empty without a display.
    std::string graphicsName, graphicsVendor, graphicsVersion;
    int largestTexture = 0;
    /// Dots per inch: with the screen's size they tell a tablet from a phone. 0 when the device does not say, as
    /// windows do.
    float screenDensity = 0;
    /// Desktops do not.
    bool canVibrate = false;

    /// Read when first asked for. Tests may change it; that holds until the end of the run.
    static Device& Current();

    /// Whether the screen may go dark when nobody touches it.
    static void SetScreenCanSleep(bool canSleep);
    static void SetClipboard(const std::string& text);
    static std::string Clipboard();
    /// Answers in a later frame with the identifier, or with why there is none. Here it is a random one that stays the
    /// same.
    static void RequestAdvertisingId(Callback<const std::string&, const std::string&> onAnswer);
};
