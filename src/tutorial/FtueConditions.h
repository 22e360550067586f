#pragma once

#include "platform/object/Ref.h"

class Tile;

/// What the lessons ask before they start.
namespace FtueConditions {

/// The open café is the first one, and is built.
bool IsFirstCafeReady();
/// The café's root screen and its HUD exist.
bool HasCafeScreens();
/// No overlay is open, not even the hand or the manager.
bool IsCafeScreenOnTop();
/// The same, and the splash has gone.
bool IsCafeInView();
/// The panel of the areas is neither open nor sliding.
bool IsAreasOverlayIdle();
/// The table place that the lessons use. None, with an error line, in a café without one.
Ref<Tile> FindFtueTile();
/// What both lessons on happiness need.
bool CanTeachHappiness();

}  // namespace FtueConditions
