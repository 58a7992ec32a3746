#pragma once
#include "engine/reflect/enum.h"

// How a value travels from 0 to 1. Named as the clips name them.
ENUM(Ease, linear, sineIn, sineOut, sineInOut, quadIn, quadOut, quadInOut, cubicIn, cubicOut, cubicInOut, quartIn,
     quartOut, quartInOut, quintIn, quintOut, quintInOut, backIn, backOut, backInOut, elasticIn, elasticOut,
     elasticInOut, bounceIn, bounceOut, bounceInOut, step)

float Eased(Ease ease, float t);  // t is clamped to 0…1
