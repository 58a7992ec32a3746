#pragma once
#include <string>

std::string GetUniqueID();  // 36 characters that no other call gives, in any run on any computer
