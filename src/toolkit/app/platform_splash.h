#pragma once
#include "engine/render/texture.h"

ENUM(PlatformSplashOrientation, Universal = 0, Portrait = 1, Landscape = 2)

// A picture that a platform shows while the program starts.
struct PlatformSplash {
  std::string SerializedPropertyName;  // under which its settings keep the texture
  std::string Description;
  int Width = 0, Height = 0;  // 0: of no fixed size
  int TargetDevice = 0;
  PlatformSplashOrientation Orientation = PlatformSplashOrientation::Universal;
  Asset<::Texture> Texture = {};

  bool HasFixedSize() const { return Width >= 1 && Height >= 1; }
  std::string ToString() const {
    const bool isBlank = Description.find_first_not_of(" \t\r\n") == std::string::npos;
    const auto size = HasFixedSize() ? fmt::format("{}x{}", Width, Height) : "";
    const auto turn = Orientation == PlatformSplashOrientation::Universal ? "" : NameOf(Orientation);
    const auto facts = size + (size.empty() || turn.empty() ? "" : ", ") + turn;
    return (isBlank ? "" : Description + " ") + (facts.empty() ? "" : "(" + facts + ")");
  }
};
