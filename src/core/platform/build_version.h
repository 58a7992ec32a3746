#pragma once

// The version that players see and that stored records are compared with.
inline constexpr auto kBuildVersion = "1.0.0";
