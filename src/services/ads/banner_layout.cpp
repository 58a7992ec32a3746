/*
 * Turns banner settings into a rectangle in pixels: the anchor picks an edge or the centre, and
 * the shift moves the banner's middle inwards by half its size, then past the home button area or
 * the notch.
 */
#include "services/ads/banner_layout.h"

#include <array>
#include <cmath>

BannerLayout BannerLayout::Of(const CustomBannerSettings& settings, DeviceOrientation orientation) {
  constexpr float kBaseDpi = 160;
  static constexpr std::array<Vec2, 4> kSizes{{{320, 50}, {300, 250}, {728, 90}, {160, 600}}};
  using enum BannerPosition;
  const auto position = settings.position;
  const bool isTop = position == Top || position == TopLeft || position == TopRight;
  const bool isLeft = position == TopLeft || position == BottomLeft;
  const bool isRight = position == TopRight || position == BottomRight;

  BannerLayout layout;
  const Vec2 size = settings.sizeType == BannerSizeType::BannerType_Custom
                        ? settings.customBannerSize
                        : kSizes.at(static_cast<std::size_t>(settings.sizeType));
  // The scale is a whole number: 420 dpi gives 2.625, rounded to 3, so 320x50 becomes 960x150.
  // Halves go to the even number by default, so 400 dpi gives 2.
  layout.size = size * std::nearbyint(static_cast<float>(settings.CurrentDeviceDPI()) / kBaseDpi);
  const Vec2 half = layout.size / 2;
  layout.anchor = {isLeft ? 0.f : isRight ? 1.f : 0.5f, isTop ? 1.f : 0.f};
  layout.shift = {isLeft ? half.x : isRight ? -half.x : 0, isTop ? -half.y : half.y + settings.HomeButtonAreaSize()};

  const float notch = settings.NotchAreaSize();
  using enum DeviceOrientation;
  // Only a banner on the notch's side moves, and y grows upwards, so a top banner goes down by
  // subtracting.
  if (orientation == Portrait && isTop) layout.shift.y -= notch;
  if (orientation == PortraitUpsideDown && !isTop) layout.shift.y += notch;
  if (orientation == LandscapeLeft && isRight) layout.shift.x -= notch;
  if (orientation == LandscapeRight && isLeft) layout.shift.x += notch;
  return layout;
}
