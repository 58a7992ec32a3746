/*
 * Multiplies authored sizes by the ratio of the screen to the base size, then rounds them.
 * RecalculateByFactor handles pairs and RecalculateValue single numbers; the functions for nodes,
 * colliders, cameras, grids and particles build on these two. Those write the result back over
 * what they read, so a second call scales what is already scaled.
 */
#include "toolkit/layout/size_helper.h"

#include "engine/physics/collider.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/render/particle_emitter.h"
#include "engine/scene/node.h"
#include "toolkit/layout/grid.h"

Vec2 SizeHelper::Factors() {
  // The base must already be turned to the window at the first call: a 1136x640 window gives 1 and
  // 1 over a turned base, but 1.775 and 0.563 over the upright one.
  static const Vec2 factors{Screen::size.x / SizeHelperSettings::Instance().baseWidth,
                            Screen::size.y / SizeHelperSettings::Instance().baseHeight};
  return factors;
}

Vec2 SizeHelper::RecalculateByFactor(SizeFactor kind, Vec2 value) {
  const auto [width, height] = Factors();
  switch (kind) {
    case SizeFactor::TwoFactor:
      return value * Vec2{width, height};
    case SizeFactor::MirrorTwoFactor:
      return value * Vec2{height, width};
    case SizeFactor::OnlyWidhtFactor:
      return value * Vec2{width, 1};
    case SizeFactor::OnlyHeightFactor:
      return value * Vec2{1, height};
    // The remaining kinds are one number for both sides, got by scaling 1; One leaves the value as
    // it is.
    default:
      return value * RecalculateValue(1, kind);
  }
}
Vec2 SizeHelper::RecalculateByFit(Fit fit, bool half, Vec2 value) {
  const Vec2 screen = half ? Screen::size / 2 : Screen::size;
  // A fitted side ignores its value: on an 800x600 screen, Width makes 50x20 into 800x20, or
  // 400x20 with half.
  return {fit == Fit::Width || fit == Fit::Full ? screen.x : value.x,
          fit == Fit::Height || fit == Fit::Full ? screen.y : value.y};
}
float SizeHelper::RecalculateValue(float value, SizeFactor kind) {
  switch (kind) {
    case SizeFactor::MaxFactor:
      return value * MaxFactor();
    case SizeFactor::MinFactor:
      return value * MinFactor();
    case SizeFactor::HeightFactor:
      return value * HeightFactor();
    case SizeFactor::WidthFactor:
      return value * WidthFactor();
    // Kinds that treat the sides differently have no single factor and end here with One,
    // unchanged.
    default:
      return value;
  }
}
float SizeHelper::RoundFloat(float value, RoundFloatEnum preference) {
  if (preference < RoundFloatEnum::RoundToInteger || preference > RoundFloatEnum::RoundTo4DiginAfterPoint) return value;
  // The enum's number is the count of decimals: 2 gives 100, so 1.236 becomes 123.6, then 124,
  // then 1.24.
  const double whole = std::pow(10, static_cast<int>(preference));
  return static_cast<float>(std::round(value * whole) / whole);
}
Vec2 SizeHelper::RoundVector2(Vec2 value, RoundFloatEnum preference) {
  return {RoundFloat(value.x, preference), RoundFloat(value.y, preference)};
}

Vec2 SizeHelper::RecalculatePosition(SizeFactor kind, RoundFloatEnum preference, Vec2 position) {
  return RoundVector2(RecalculateByFactor(kind, position), preference);
}
void SizeHelper::RecalculatePosition(Node& node, SizeFactor kind, RoundFloatEnum preference) {
  node.SetPosition(RecalculatePosition(kind, preference, node.Position()));
}
void SizeHelper::RecalculateScale(Node& node, SizeFactor kind, RoundFloatEnum preference) {
  node.SetScale(RoundVector2(RecalculateByFactor(kind, node.Scale()), preference));
}
void SizeHelper::RecalculateCollider(BoxCollider& collider, SizeFactor kind, Fit fit, RoundFloatEnum preference) {
  // Fitting comes after the factor, so a fitted side is the screen's length itself and isn't
  // scaled again.
  const Vec2 size = RecalculateByFit(fit, false, RecalculateByFactor(kind, collider.Size()));
  collider.SetSize(RoundVector2(size, preference));
  collider.offset = RoundVector2(RecalculateByFactor(kind, collider.offset), preference);
}
void SizeHelper::RecalculateFOV(Camera& camera, SizeFactor kind, RoundFloatEnum preference) {
  // Takes one number, so a kind such as TwoFactor only rounds it.
  camera.size = RoundFloat(RecalculateValue(camera.size, kind), preference);
}
void SizeHelper::RecalculateGrid(Grid& grid, SizeFactor kind, RoundFloatEnum preference) {
  const Vec2 cell = RoundVector2(RecalculateByFactor(kind, {grid.cellWidth, grid.cellHeight}), preference);
  // Only the cell size changes here; the children move at the grid's next Reposition.
  grid.cellWidth = cell.x;
  grid.cellHeight = cell.y;
}
void SizeHelper::RecalculateSizeParticleSystem(ParticleEmitter& particles, SizeFactor kind, RoundFloatEnum preference) {
  RecalculateScale(particles.GetNode(), kind, preference);
  // Both ends of the range take a single factor: with TwoFactor the node's scale changes, but
  // these are only rounded.
  particles.size = {RoundFloat(RecalculateValue(particles.size.from, kind), preference),
                    RoundFloat(RecalculateValue(particles.size.to, kind), preference)};
}
