#pragma once

class Button;

class SimulateButtonPress {
public:
    /// Runs the click, whatever lies over the button.
    static void SimulateButtonPressSuccess(Button& button);
    /// Taps its middle over the next two frames, and so presses whatever a finger there would.
    static void SimulateButtonPressAttempt(Button& button);
};
