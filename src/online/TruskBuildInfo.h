#pragma once

#include <string>
#include <string_view>

/// What the build wrote down about this version of the game, in the text resource "BuildInfo": KEY=VALUE lines.
/// Read on first use. What is missing there answers a fixed text.
class TruskBuildInfo {
public:
    static void Initialize();
    /// In place of the resource.
    static void Initialize(std::string_view data);
    /// An empty value counts as missing. The first line of a key decides.
    static std::string GetVar(std::string_view key, std::string_view defaultValue);
    /// What follows the given beginning in the first define that contains it.
    static std::string GetDefine(std::string_view partialKey, std::string_view defaultValue);
    static const std::string& GetData();

    static std::string _pBuildDate() { return GetVar("BUILD_DATE", "1985-08-26 01:20:00"); }
    /// The number of the build: every build has a higher one.
    static std::string _pBambooVersion() { return GetVar("BAMBOO_VERSION", "0"); }
    static std::string _pProject() { return GetVar("PROJECT", "PALMIR"); }
    static std::string _pProjectCode() { return GetVar("PROJECT_CODE", "PALMIR"); }
    static std::string _pBuildId() { return GetVar("BUILD_ID", "Internal"); }
    static std::string _pTitle() { return GetVar("TITLE", "Project Title"); }
    static std::string _pPlatform() { return GetVar("PLATFORM", "Web"); }
    static std::string _pOsVersion() { return GetVar("OS_VERSION", ""); }
    /// A whole number, which remote configuration compares.
    static std::string _pVersion() { return GetVar("VERSION", "0"); }
    /// The one for players, such as 1.4.2.
    static std::string _pBundleVersion() { return GetVar("BUNDLE_VERSION", "0"); }
    static std::string _pDeviceCapabilities() { return GetVar("DEVICE_CAPS", ""); }
    /// In pixels; the screen's own unless the build fixed it. They stay as they were when first asked for.
    static int _pWidth();
    static int _pHeight();
    static std::string _pColour() { return GetVar("COLOR", "#000"); }
    static std::string _pBundleId() { return GetVar("BUNDLE_ID", ""); }
    static std::string _pCertificate() { return GetVar("CERTIFICATE", ""); }
    static std::string _pAppName() { return GetVar("APP_NAME", "PALMIR"); }
    static std::string _pExportFormat() { return GetVar("EXPORT_FORMAT", ""); }
    static bool _pSplitApk();
    /// Separated by blanks.
    static std::string _pDefines() { return GetVar("DEFINES", ""); }
    static bool _pWantAab();
    static bool _pWantBitcode();
};
