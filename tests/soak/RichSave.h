#pragma once

class TestDevice;

namespace RichSave {

/// For the options of every run on that save: the event runs.
void SetSeason();
/// Leaves the save of a player who has some of everything: all cafés and the event, purchases, decor, goals and stages
/// done, rewards that wait and countdowns that run.
void MakeOn(TestDevice& device);

}  // namespace RichSave
