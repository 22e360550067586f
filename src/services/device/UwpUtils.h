#pragma once

#include <string_view>

/// What only a build for Windows would know.
class UwpUtils {
public:
    static constexpr std::string_view PRODUCT_CODE = "cafe";
    static constexpr std::string_view EXE_NAME = "cafe.exe";

    static bool _pIsDeviceMobile() { return false; }
    static bool _pIsDeviceDesktop() { return false; }
};
