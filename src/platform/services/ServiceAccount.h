#pragma once

#include "platform/io/Json.h"

/// What services remember about the player on machines of their own: it outlives the game's data, and crashes. Here it
/// is the file "services.json" beside them.
class ServiceAccount {
public:
    /// An object. Changes count once they are saved.
    static Json Data();
    /// False, with an error line, when it cannot be written.
    static bool Save();
};
