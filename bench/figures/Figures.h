#pragma once

#include "platform/io/Files.h"

class Scoreboard;

// All of these throw when the game does not get to where it is to be measured.

/// Plays until all cafés are the player's and have everything, and leaves that saved game in the folder.
void WriteFullSave(const Files::Path& save);

// ---- without drawing

/// The longest frame on the way to each screen of the tour.
void MeasureScreens(Scoreboard& board);
void MeasureSaving(Scoreboard& board, const Files::Path& save);

// ---- in a window

/// From the start of this process to the first picture with a loaded café under the splash.
void MeasureStart(Scoreboard& board, const Files::Path& save);
/// Goes from café to café by the globe: the waits, pictures a second, draw calls and memory.
void MeasureCafes(Scoreboard& board, const Files::Path& save);
