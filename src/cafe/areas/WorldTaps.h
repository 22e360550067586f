#pragma once

/// What everything in the café asks before it answers a tap.
namespace WorldTaps {

/// There is a camera, the finger does not drag it, and no button or lesson has switched taps on the world off.
bool DoesCameraAllow();
/// The camera is on its opening flight.
bool IsCameraPanning();
bool IsCafeScreenShowing();
bool IsAreaPanelShowing();

}  // namespace WorldTaps
