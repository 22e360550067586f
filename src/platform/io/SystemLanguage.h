#pragma once

#include "platform/base/Enum.h"

/// Languages by which devices are told apart.
ENUM(SystemLanguage, Unknown, Arabic, Chinese, ChineseSimplified, ChineseTraditional, Czech, Danish, Dutch, English,
     Finnish, French, German, Greek, Hungarian, Italian, Japanese, Korean, Norwegian, Polish, Portuguese, Romanian,
     Russian, SerboCroatian, Spanish, Swedish, Turkish, Ukrainian)

/// What the device speaks.
SystemLanguage PresentSystemLanguage();
/// For tests, until the end of the run.
void UseSystemLanguage(SystemLanguage language);
