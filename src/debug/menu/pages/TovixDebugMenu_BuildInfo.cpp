#include "debug/menu/pages/TovixDebugMenu_BuildInfo.h"

#include "debug/menu/pages/InfoLines.h"
#include "online/TruskBuildInfo.h"

TovixDebugMenu_BuildInfo::TovixDebugMenu_BuildInfo(std::string title) : TovixDebugMenu(std::move(title)) {
    AddInfoTextFunction(BuildFacts, false);
}

std::string TovixDebugMenu_BuildInfo::BuildFacts() {
    return InfoLines({
        {"AppName: ", TruskBuildInfo::_pAppName()},
        {"BambooVersion: ", TruskBuildInfo::_pBambooVersion()},
        {"BuildDate: ", TruskBuildInfo::_pBuildDate()},
        {"BuildId: ", TruskBuildInfo::_pBuildId()},
        {"BundleId: ", TruskBuildInfo::_pBundleId()},
        {"BundleVersion: ", TruskBuildInfo::_pBundleVersion()},
        {"Certificate: ", TruskBuildInfo::_pCertificate()},
        {"Defines: ", TruskBuildInfo::_pDefines()},
        {"DeviceCapabilities: ", TruskBuildInfo::_pDeviceCapabilities()},
        {"OsVersion: ", TruskBuildInfo::_pOsVersion()},
        {"Platform: ", TruskBuildInfo::_pPlatform()},
        {"ProjectCode: ", TruskBuildInfo::_pProjectCode()},
        {"SplitApk: ", TruskBuildInfo::_pSplitApk()},
        {"Title: ", TruskBuildInfo::_pTitle()},
        {"Version: ", TruskBuildInfo::_pVersion()},
    });
}
