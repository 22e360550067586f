#pragma once

/// What look-ups answer for a value that is missing. The game knows the same ones from GlobalDefines.
namespace InvalidValues {

inline constexpr int INVALID_INT = 9898989;
inline constexpr unsigned INVALID_UID = 9898989;
inline constexpr float INVALID_FLOAT = 98989896.0f;
inline constexpr char INVALID_STRING[] = "INVALID";

}  // namespace InvalidValues
