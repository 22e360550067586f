/*
 * Reads the bundle's version text and parses it strictly: one bad part rejects the whole version.
 */
#include "services/device/AppVersionFacade.h"

#include <array>

#include "online/TruskBuildInfo.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"

std::string AppVersionFacade::_pAppVersionString() { return TruskBuildInfo::_pBundleVersion(); }

std::optional<AppVersionFacade::Version> AppVersionFacade::_pAppVersion() {
    Version version;
    // Pointers in the order of the text, so part i fills number i.
    const std::array numbers{&version.major, &version.minor, &version.build, &version.revision};
    const std::string text = _pAppVersionString();
    const auto parts = Text::Split(text, '.');
    // "1" and "1.2.3.4.5" give none; "1.4" sets major and minor and leaves the rest at their
    // defaults.
    if (parts.size() < 2 || parts.size() > numbers.size()) return {};
    for (std::size_t i = 0; i < parts.size(); ++i) {
        const auto number = NumberText::ToInt(parts[i]);
        if (!number || *number < 0) return {};
        *numbers[i] = *number;
    }
    return version;
}
