#pragma once

#include <string>
#include <vector>

#include "platform/base/Enum.h"
#include "platform/io/Json.h"

/// A sound as a list of notes for made-up instruments, read from a short text. data/sounds/README.md describes the
/// text.
struct SoundRecipe {
    /// A value that glides in the given time.
    struct Glide {
        float from = 0;
        float to = 0;
        float seconds = 0;

        float At(float time) const;
    };
    struct Partial {
        float ratio;
        float gain;
        float seconds;  ///< Until it has faded away.
    };
    /// One source of sound; an instrument has some of them, heard together.
    struct Layer {
        MEMBER_ENUM(Wave, PARTIALS, STRING, SINE, TRIANGLE, SAW, NOISE)

        Wave wave = Wave::SINE;
        float gain = 1;
        float attack = 0.003f, decay = 0, sustain = 1, release = 0.08f;
        std::vector<Partial> partials;
        float bright = 0.5f;  ///< Of a string, 0 to 1.
        float seconds = 1.5f;
        int voices = 1;
        float detune = 0;  ///< In cents, between the outer voices.
        float vibrato = 0;
        float vibratoRate = 5;
        Glide bend{1, 1, 0};  ///< Times the pitch.
        Glide low;            ///< Lets pass what is lower (Hz). 0 lets everything pass.
        Glide high;           ///< Lets pass what is higher.
    };
    struct Note {
        int instrument = 0;
        double start = 0;
        float length = 0.2f;
        float pitch = 440;
        float gain = 1;
        float pan = 0;
    };

    std::string name;
    double seconds = 1;
    bool isLoop = false;
    bool isTune = false;
    int channels = 1;
    float gain = 1;
    float room = 0.1f;  ///< How much of it is heard, 0 to 1.
    float roomSeconds = 0.5f;
    float warmth = 0;  ///< What is higher is dulled (Hz); 0 for nothing.
    float wobble = 0;  ///< Of an old tape, in cents.
    std::vector<std::vector<Layer>> instruments;
    std::vector<Note> notes;  ///< In the order in which they begin.

    /// Mistakes are logged, one line each, and left out. The band holds instruments that the recipe need not bring
    /// along.
    static SoundRecipe Read(const std::string& name, const Json& text, const Json& band);
};
