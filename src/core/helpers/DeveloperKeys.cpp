/*
 * Answers developer shortcuts from the input state, and false wherever NDEBUG is defined.
 */
#include "core/helpers/DeveloperKeys.h"

#include "platform/input/Input.h"

bool IsDeveloperKeyPressed([[maybe_unused]] std::string_view key) {
#ifdef NDEBUG
    return false;
#else
    return Input::HasKeyGoneDown(key) && !Input::IsTextWanted();
#endif
}
