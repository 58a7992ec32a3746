#pragma once
#include <string>

std::string GetUniqueID();  // 36 characters that nobody else has
