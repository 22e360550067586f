#include "debug/menu/pages/TovixDebugMenu_SystemInfo.h"

#include <optional>

#include "debug/menu/pages/InfoLines.h"
#include "platform/io/NumberText.h"
#include "platform/services/Device.h"
#include "platform/world/WorldView.h"
#include "services/device/DeviceAnalyser.h"
#include "services/device/DeviceInfoFacade.h"

namespace {
/// For what the platform does not find out.
constexpr const char* UNKNOWN_FACT = "Unknown";
/// The platform asks for OpenGL ES 3.0, and uses no more than every such driver has.
constexpr const char* GRAPHICS_INTERFACE = "OpenGLES3";
constexpr int SHADER_LEVEL = 30, RENDER_TARGETS = 4;
}  // namespace

TovixDebugMenu_SystemInfo::TovixDebugMenu_SystemInfo(std::string title)
    : TovixDebugMenu_TwoInfoColumns(std::move(title)) {
    AddInfoTextFunction(DeviceFacts, GraphicsFacts, false);
    AddButton(MakeQualityPage());
    AddButton(MakeAnalyserPage());
}

std::string TovixDebugMenu_SystemInfo::DeviceFacts() {
    const Device& device = Device::Current();
    const bool canDraw = !device.graphicsName.empty();
    return InfoLines({{"DeviceModel: ", device.model},
                      {"DeviceName: ", device.name},
                      {"DeviceType: ", DeviceInfoFacade::_pIsMobile() ? "Handheld" : "Desktop"},
                      {"MaxTextureSize: ", device.largestTexture},
                      {"NpotSupport: ", canDraw ? "Full" : "None"},
                      {"OperatingSystem: ", device.operatingSystem},
                      {"ProcessorCount: ", device.processors},
                      {"ProcessorType: ", device.processor},
                      {"Region: ", device.region},
                      {"SystemMemorySize: ", device.memory},
                      {"SupportedRenderTargetCount: ", canDraw ? RENDER_TARGETS : 0},
                      {"Supports3DTextures: ", canDraw},
                      {"SupportsAccelerometer: ", false},
                      {"SupportsComputeShaders: ", false},
                      {"SupportsGyroscope: ", false}});
}

std::string TovixDebugMenu_SystemInfo::GraphicsFacts() {
    const Device& device = Device::Current();
    const bool canDraw = !device.graphicsName.empty();
    return InfoLines({{"SupportsImageEffects: ", canDraw},
                      {"SupportsLocationService: ", false},
                      {"SupportsRenderTextures: ", canDraw},
                      {"SupportsRenderToCubemap: ", canDraw},
                      {"SupportsShadows: ", canDraw},
                      {"SupportsSparseTextures: ", false},
                      {"SupportsVibration: ", UNKNOWN_FACT},
                      {"GraphicsDeviceID: ", UNKNOWN_FACT},
                      {"GraphicsDeviceName: ", device.graphicsName},
                      {"GraphicsDeviceType: ", canDraw ? GRAPHICS_INTERFACE : "Null"},
                      {"GraphicsDeviceVendor: ", device.graphicsVendor},
                      {"GraphicsDeviceVendorID: ", UNKNOWN_FACT},
                      {"GraphicsDeviceVersion: ", device.graphicsVersion},
                      {"GraphicsMemorySize: ", device.graphicsMemory},
                      {"GraphicsMultiThreaded: ", false},
                      {"GraphicsShaderLevel: ", canDraw ? SHADER_LEVEL : 0}});
}

std::shared_ptr<TovixDebugMenu> TovixDebugMenu_SystemInfo::MakeQualityPage() {
    auto page = std::make_shared<TovixDebugMenu>("QUALITY");
    page->AddInfoTextFunction([] { return "Level:\t" + EnumText(WorldView::Level()); }, true);
    for (const EnumTable::Member& member : TableOf<QualityLevel>().Members()) {
        const auto level = static_cast<QualityLevel>(member.value);
        page->AddButton(EnumText(level), [level] { WorldView::SetLevel(level); });
    }
    return page;
}

std::shared_ptr<TovixDebugMenu> TovixDebugMenu_SystemInfo::MakeAnalyserPage() {
    const auto scores = [analyser = std::optional<DeviceAnalyser>()]() mutable {
        if (!analyser) analyser.emplace().CalculateScores();
        return "OVERALL SCORE: " + NumberText::Of(analyser->_pOverallScore()) + NEW_LINE +
               "Processor Score: " + NumberText::Of(analyser->_pProcessorScore()) + NEW_LINE +
               "RAM Score: " + NumberText::Of(analyser->_pRAMScore()) + NEW_LINE +
               "Graphics RAM Score: " + NumberText::Of(analyser->_pGraphicsRAMScore());
    };
    auto page = std::make_shared<TovixDebugMenu>("DEVICE ANALYSER");
    page->AddInfoTextFunction(scores, true);
    return page;
}
