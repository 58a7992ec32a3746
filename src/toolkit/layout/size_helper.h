#pragma once
#include "core/singletons/settings_singleton.h"
#include "engine/math/vec2.h"
#include "engine/reflect/enum.h"

class BoxCollider;
class Camera;
class Grid;
class Node;
class ParticleEmitter;

// How much of the screen's growth over the base size a value takes part in.
ENUM(SizeFactor, One = 0, MaxFactor = 1, MinFactor = 2, TwoFactor = 3, HeightFactor = 4, WidthFactor = 5,
     MirrorTwoFactor = 6, OnlyWidhtFactor = 7, OnlyHeightFactor = 8)
ENUM(Fit, DontFit = 0, Height = 1, Width = 2, Full = 3)  // which sides become as long as the screen's
ENUM(RoundFloatEnum, DontRoundFloat = -1, RoundToInteger = 0, RoundTo1DiginAfterPoint = 1, RoundTo2DiginAfterPoint = 2,
     RoundTo3DiginAfterPoint = 3, RoundTo4DiginAfterPoint = 4)

// The screen that sizes were authored for. It turns with the window.
struct SizeHelperSettings : SettingsSingleton<SizeHelperSettings> {
  float baseHeight = 1136, baseWidth = 640;
  REFLECT(SizeHelperSettings, (baseHeight, .min = 1), (baseWidth, .min = 1))
};

// Brings what was authored for the base size to the size of the screen. For things in the world: a canvas
// scales by itself.
namespace SizeHelper {
Vec2 Factors();  // of width and height; what they are at the first call holds from then on
inline float WidthFactor() { return Factors().x; }
inline float HeightFactor() { return Factors().y; }
inline float Factor() { return HeightFactor() / WidthFactor(); }
inline float MaxFactor() { return std::max(WidthFactor(), HeightFactor()); }
inline float MinFactor() { return std::min(WidthFactor(), HeightFactor()); }

Vec2 RecalculateByFactor(SizeFactor kind, Vec2 value);
Vec2 RecalculateByFit(Fit fit, bool half, Vec2 value);
float RecalculateValue(float value, SizeFactor kind);  // only by one of the four single factors
float RoundFloat(float value, RoundFloatEnum preference);
Vec2 RoundVector2(Vec2 value, RoundFloatEnum preference);

Vec2 RecalculatePosition(SizeFactor kind, RoundFloatEnum preference, Vec2 position);
void RecalculatePosition(Node& node, SizeFactor kind, RoundFloatEnum preference);
void RecalculateScale(Node& node, SizeFactor kind, RoundFloatEnum preference);
void RecalculateCollider(BoxCollider& collider, SizeFactor kind, Fit fit, RoundFloatEnum preference);
void RecalculateFOV(Camera& camera, SizeFactor kind, RoundFloatEnum preference);
void RecalculateGrid(Grid& grid, SizeFactor kind, RoundFloatEnum preference);
void RecalculateSizeParticleSystem(ParticleEmitter& particles, SizeFactor kind, RoundFloatEnum preference);
}  // namespace SizeHelper
