#pragma once
#include "engine/reflect/enum.h"

ENUM(DeviceLanguage, Unknown, Arabic, Catalan, ChineseSimplified, ChineseTraditional, Czech, Danish, Dutch, English,
     Finnish, French, German, Greek, Hebrew, Hungarian, Indonesian, Italian, Japanese, Korean, Norwegian, Polish,
     Portuguese, Romanian, Russian, Spanish, Swedish, Thai, Turkish, Ukrainian, Vietnamese)

// The short names under which tables of texts keep their languages, such as "DE". One without is called by its whole
// name, "polish".
std::string ToSmall(DeviceLanguage language);
DeviceLanguage ToLanguage(std::string_view code);
