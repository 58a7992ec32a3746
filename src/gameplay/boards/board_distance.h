#pragma once
#include <string>

// A distance as the boards write it: "1 235 m".
std::string BoardDistanceText(float distance);
